import { Directive, Input, type OnDestroy } from "@angular/core";
import { injectHostElement } from "../hostElement";
import { prefersReducedMotion } from "../motion";

/** An item that slides to its new place when its list is rearranged. */
@Directive({ selector: "[uiReorderAnimation]", exportAs: "uiReorderAnimation" })
export class ReorderAnimationDirective implements OnDestroy {
  private finish: (() => void) | null = null;

  @Input("uiReorderAnimationDisabled") animationDisabled = false;
  readonly element = injectHostElement();

  /**
   * Slides from an offset to where it stands. `onEnd` is called exactly once: a timer ends the slide, since an
   * element that is hidden or removed meanwhile reports no end.
   */
  slide(
    from: { x: number; y: number },
    seconds: number,
    isOnTop: boolean,
    onEnd: () => void,
  ): void {
    const duration = prefersReducedMotion() ? 0 : 1000 * seconds;
    const level = isOnTop ? { zIndex: 9999 } : {};
    const animation = this.element.animate(
      [
        { translate: `${from.x}px ${from.y}px`, ...level },
        { translate: "0 0", ...level },
      ],
      { duration, easing: "ease" },
    );
    const timer = setTimeout(() => this.cancelAnimation(), duration);
    this.finish = () => {
      this.finish = null;
      clearTimeout(timer);
      animation.finish();
      onEnd();
    };
  }

  /** Jumps to its place. */
  cancelAnimation(): void {
    this.finish?.();
  }

  ngOnDestroy(): void {
    queueMicrotask(() => this.cancelAnimation());
  }
}
