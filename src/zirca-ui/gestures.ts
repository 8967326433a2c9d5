import { Signal } from "@/zirca/Signal";
import type { Element } from "./Element";
import type { PointerDownEvent, PointerUpEvent } from "./PointerDownEvent";
import { PointerEvent } from "./PointerEvent";

export { PinchContext, PinchEvent, PinchGesture } from "./PinchGesture";
export { ResizeEvent } from "./ResizeEvent";
export { WheelEvent } from "./WheelEvent";

/** In pixels, beside the size of the contact. */
const RADIUS_BASE = 5;
// In milliseconds.
const TAP_TIME_LIMIT = 400;
const DOUBLE_TAP_INTERVAL = 500;
export const HOLD_DELAY = 400;

/** How far a pointer may stray and still be in one place. */
function getTapRadius(event: PointerEvent): number {
  return RADIUS_BASE + Math.max(event.getWidth(), event.getHeight());
}

function getDistance(a: PointerEvent, b: PointerEvent): number {
  return Math.hypot(a.getX() - b.getX(), a.getY() - b.getY());
}

/** Whether a press was short and in one place. */
export function isTap(down: PointerEvent, up: PointerEvent): boolean {
  const isShort = up.getTimeStamp() - down.getTimeStamp() < TAP_TIME_LIMIT;
  return isShort && getDistance(up, down) < getTapRadius(down);
}

/** Whether a pointer has moved too far to be held in one place. */
export function isStray(down: PointerEvent, move: PointerEvent): boolean {
  return getDistance(move, down) > getTapRadius(down);
}

/** A short press in one place; its position and time are those of the release. */
export class TapEvent extends PointerEvent {
  constructor(upEvent: PointerUpEvent) {
    super(
      upEvent.getTarget(),
      upEvent.getOriginalEvent(),
      upEvent.getContext(),
      upEvent.getOriginalTouch(),
      upEvent.isPrimary(),
    );
  }
}

/** Feeds taps to the signal until the returned function is called. */
export function recognizeTaps(element: Element, taps: Signal<TapEvent>): () => void {
  const handleDown = (down: PointerDownEvent) => {
    if (!down.isPrimary()) return;
    down.onPointerUp.connect((up) => {
      if (!up.isPropagationStopped() && isTap(down, up)) taps.emit(new TapEvent(up));
    });
  };
  element.onPointerDown.connect(handleDown);
  return () => void element.onPointerDown.disconnect(handleDown);
}

/** Feeds the second tap of each pair to the signal until the returned function is called. */
export function recognizeDoubleTaps<Tap extends PointerEvent>(
  taps: Signal<Tap>,
  doubleTaps: Signal<Tap>,
): () => void {
  let first: Tap | null = null;
  const handleTap = (tap: Tap) => {
    const isSecond =
      first !== null &&
      tap.getTimeStamp() - first.getTimeStamp() <= DOUBLE_TAP_INTERVAL &&
      getDistance(tap, first) <= getTapRadius(tap);
    first = isSecond ? null : tap;
    if (isSecond) doubleTaps.emit(tap);
  };
  taps.connect(handleTap);
  return () => void taps.disconnect(handleTap);
}

/** Feeds presses that stay in one place to the signal until the returned function is called. */
export function recognizeHolds(element: Element, holds: Signal<PointerDownEvent>): () => void {
  const handleDown = (down: PointerDownEvent) => {
    if (!down.isPrimary()) return;
    const timer = setTimeout(() => {
      if (!down.isPropagationStopped()) holds.emit(down);
    }, HOLD_DELAY);
    down.onPointerEnd.connect(() => clearTimeout(timer));
    down.onPointerMove.connect((move) => {
      if (isStray(down, move)) clearTimeout(timer);
    });
  };
  element.onPointerDown.connect(handleDown);
  return () => void element.onPointerDown.disconnect(handleDown);
}
