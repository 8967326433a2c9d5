import {
  Directive,
  ElementRef,
  inject,
  input,
  type OnChanges,
  type OnDestroy,
  output,
  type SimpleChanges,
} from "@angular/core";
import { prefersReducedMotion } from "@/vrx-ui/motion";

/** The side from which a sheet enters, and to which it leaves. */
export type SlidePosition = "right" | "bottom" | "left" | "top";

const outside = { right: "100% 0", left: "-100% 0", top: "0 -100%", bottom: "0 100%" } as const;

/** Slides its element in when it appears, and out when `slideIn` becomes false; it may turn round on its way. */
@Directive({ selector: "[slide]" })
export class Slide implements OnChanges, OnDestroy {
  readonly slide = input.required<SlidePosition>();
  readonly slideIn = input.required<boolean>();
  /** True when the element is in its place, false when it is outside. */
  readonly slideEnd = output<boolean>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private animation?: Animation;

  ngOnChanges({ slideIn }: SimpleChanges): void {
    if (!slideIn) return;
    const isIn = this.slideIn();
    const away = outside[this.slide()];
    const from = this.animation ? getComputedStyle(this.element).translate : away;
    this.stop();
    this.animation = this.element.animate(
      { translate: [from, isIn ? "none" : away] },
      {
        duration: prefersReducedMotion() ? 0 : 400,
        easing: "cubic-bezier(0.215, 0.61, 0.355, 1)",
        // Nothing may stay on an open sheet: it would carry the fixed elements inside it along.
        fill: isIn ? "none" : "forwards",
      },
    );
    this.animation.onfinish = () => this.slideEnd.emit(isIn);
  }

  ngOnDestroy(): void {
    this.stop();
  }

  /** Cancelling doesn't take back a "finish" that is queued already, as when two sheets leave together. */
  private stop(): void {
    if (!this.animation) return;
    this.animation.onfinish = null;
    this.animation.cancel();
  }
}
