import { Directive, type OnDestroy } from "@angular/core";

export type Pointer = Pick<MouseEvent, "clientX" | "clientY">;

/** This many moves of a mouse count as the trembling of a click. */
const ignoredMoves = 5;

const stepsByKey: Readonly<Record<string, number>> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: 10,
  PageDown: -10,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
};

let sliders = 0;

/** How the drawn sliders follow mouse, finger and keys. */
@Directive({
  host: {
    role: "slider",
    tabindex: "0",
    "(mousedown)": "handleMouseDown()",
    "(click)": "handleClick($event)",
    "(touchmove)": "handleTouchMove($event)",
    "(keydown)": "handleKey($event)",
  },
})
export abstract class SvgSlider implements OnDestroy {
  /** Several sliders on one screen must not share a filter. */
  protected readonly shadowId = `shadow-${++sliders}`;
  private drag: AbortController | null = null;
  private mousemoveTicks = 0;

  protected abstract moveTo(pointer: Pointer): void;
  protected abstract moveBy(steps: number): void;

  protected clickAt(pointer: Pointer): void {
    this.moveTo(pointer);
  }

  protected dragStarted(): void {}

  protected dragEnded(): void {}

  ngOnDestroy(): void {
    this.drag?.abort();
  }

  protected handleMouseDown(): void {
    if (this.drag) return;
    this.mousemoveTicks = 0;
    this.drag = new AbortController();
    const { signal } = this.drag;
    window.addEventListener("mousemove", (event) => this.handleMouseMove(event), { signal });
    window.addEventListener("mouseup", () => this.handleMouseUp(), { signal });
    this.dragStarted();
  }

  /** The click that ends a drag would be a change of its own. */
  protected handleClick(event: MouseEvent): void {
    if (this.mousemoveTicks <= ignoredMoves) this.clickAt(event);
    this.mousemoveTicks = 0;
  }

  /** Gestures of several fingers belong to the page. */
  protected handleTouchMove(event: TouchEvent): void {
    const { touches, targetTouches, changedTouches } = event;
    const touch = targetTouches[0];
    if (!touch || Math.max(touches.length, targetTouches.length, changedTouches.length) > 1) return;
    event.preventDefault();
    this.moveTo(touch);
  }

  protected handleKey(event: KeyboardEvent): void {
    const steps = stepsByKey[event.key];
    if (steps === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    this.moveBy(steps);
  }

  private handleMouseMove(event: MouseEvent): void {
    event.preventDefault();
    if (++this.mousemoveTicks > ignoredMoves) this.moveTo(event);
  }

  private handleMouseUp(): void {
    this.drag?.abort();
    this.drag = null;
    this.dragEnded();
  }
}
