import { type AfterViewInit, Directive, Input, type OnDestroy } from "@angular/core";
import { injectHostElement } from "../hostElement";
import { prefersReducedMotion } from "../motion";

/** An item that slides to its new place when its list is rearranged. */
@Directive({ selector: "[uiReorderAnimation]", exportAs: "uiReorderAnimation" })
export class ReorderAnimationDirective implements AfterViewInit, OnDestroy {
  @Input("uiReorderAnimationDisabled") animationDisabled = false;
  readonly element = injectHostElement();

  zIndexWhileAnimating: number | null = null;
  previousElementRect: DOMRect | null = null;
  currentElementRect: DOMRect | null = null;
  /** Its transform ends with the way back to where it stood. */
  translationApplied = false;
  animationCancelHandle: (() => void) | null = null;
  viewInitialized = false;

  ngAfterViewInit(): void {
    this.viewInitialized = true;
  }

  ngOnDestroy(): void {
    queueMicrotask(() => this.cancelAnimation());
  }

  /**
   * Slides from where it was put back to where it stands. `onEnd` is called exactly once: a timer ends the slide,
   * since an element that is hidden or removed meanwhile reports no end.
   */
  slide(seconds: number, onEnd: () => void): void {
    const { style } = this.element;
    const away = style.transform;
    style.transform = away.slice(0, away.lastIndexOf("translate(")).trim();
    this.translationApplied = false;
    const level = this.zIndexWhileAnimating === null ? {} : { zIndex: this.zIndexWhileAnimating };
    const duration = prefersReducedMotion() ? 0 : 1000 * seconds;
    const animation = this.element.animate(
      [
        { transform: away, ...level },
        { transform: style.transform || "none", ...level },
      ],
      { duration, easing: "ease" },
    );
    const timer = setTimeout(() => this.cancelAnimation(), duration);
    this.animationCancelHandle = () => {
      this.animationCancelHandle = this.zIndexWhileAnimating = null;
      clearTimeout(timer);
      animation.finish();
      onEnd();
    };
  }

  /** Jumps to its place. */
  cancelAnimation(): void {
    this.animationCancelHandle?.();
  }
}
