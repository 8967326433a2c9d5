import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Point } from "@/zirca/math/Point";
import { Signal } from "@/zirca/Signal";
import type { Element } from "./Element";
import type {
  PointerCancelEvent,
  PointerDownEvent,
  PointerMoveEvent,
  PointerUpEvent,
} from "./PointerDownEvent";
import { PointerContext, PointerEvent } from "./PointerEvent";
import { UIEvent } from "./UIEvent";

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

/** By how much an element has grown, in whole pixels. */
export class ResizeEvent {
  constructor(
    private readonly target: Element,
    private readonly widthDelta: number,
    private readonly heightDelta: number,
  ) {}

  getTarget(): Element {
    return this.target;
  }

  getWidthDelta(): number {
    return this.widthDelta;
  }

  getHeightDelta(): number {
    return this.heightDelta;
  }
}

/** In pixels. */
const LINE_HEIGHT = 18;
const LEGACY_WHEEL_STEP = 54;

/** What older browsers report in place of deltas. */
interface LegacyWheelEvent {
  readonly wheelDelta?: number;
  readonly wheelDeltaX?: number;
  readonly wheelDeltaY?: number;
  readonly wheelDeltaZ?: number;
}

type WheelDeltas = readonly [x: number, y: number, z: number];

/** A turn of the wheel in pixels, whatever unit the device reports. */
export class WheelEvent extends PointerEvent {
  private readonly deltas: WheelDeltas;

  constructor(target: Element, originalEvent: Event) {
    super(target, originalEvent);
    const event = originalEvent as Partial<globalThis.WheelEvent>;
    this.deltas =
      event.deltaMode !== undefined && event.deltaY !== undefined
        ? readDeltas(target, event as globalThis.WheelEvent)
        : readLegacyDeltas(event as LegacyWheelEvent);
  }

  getDeltaX(): number {
    return this.deltas[0];
  }

  getDeltaY(): number {
    return this.deltas[1];
  }

  getDeltaZ(): number {
    return this.deltas[2];
  }

  /** The component of greatest magnitude. */
  getDelta(): number {
    const min = Math.min(...this.deltas);
    const max = Math.max(...this.deltas);
    return Math.abs(min) > max ? min : max;
  }
}

function readDeltas(target: Element, event: globalThis.WheelEvent): WheelDeltas {
  const x = Math.trunc(event.deltaX);
  const y = Math.trunc(event.deltaY);
  const z = Math.trunc(event.deltaZ);
  switch (event.deltaMode) {
    case globalThis.WheelEvent.DOM_DELTA_LINE:
      return [x * LINE_HEIGHT, y * LINE_HEIGHT, z * LINE_HEIGHT];
    case globalThis.WheelEvent.DOM_DELTA_PAGE:
      return [x * target.getWidth(), y * target.getHeight(), z];
    default:
      return [x, y, z];
  }
}

function readLegacyDeltas(event: LegacyWheelEvent): WheelDeltas {
  const { wheelDelta = 0, wheelDeltaX, wheelDeltaY = 0, wheelDeltaZ = 0 } = event;
  // Legacy deltas have the opposite sign.
  const toStep = (delta: number) => -LEGACY_WHEEL_STEP * Math.sign(Math.trunc(delta));
  return wheelDeltaX === undefined
    ? [0, toStep(wheelDelta), 0]
    : [toStep(wheelDeltaX), toStep(wheelDeltaY), toStep(wheelDeltaZ)];
}

/** One event for each of the two fingers of a pinch, or null while a finger is missing. */
type FingerEvents<T extends PointerEvent> = [T | null, T | null];

/** The context of one pinch, with the signals by which it goes on. */
export class PinchContext extends PointerContext {
  readonly onPinchChange = new Signal<PinchEvent>();
  readonly onPinchEnd = new Signal<PinchEvent>();
  readonly onPinchCancel = new Signal<PinchEvent>();

  destroy(): void {
    this.onPinchChange.clear();
    this.onPinchEnd.clear();
    this.onPinchCancel.clear();
  }
}

/** Where the two fingers of a pinch are and where they went down. */
export class PinchEvent extends UIEvent<PinchContext> {
  private readonly startEvents: readonly [PointerEvent, PointerEvent];
  private readonly start1: MutableVector2;
  private readonly start2: MutableVector2;
  private readonly current1: MutableVector2;
  private readonly current2: MutableVector2;

  constructor(
    target: Element,
    originalEvent: Event,
    context: PinchContext,
    startEvents: readonly [PointerEvent, PointerEvent],
    currentEvents: readonly [PointerEvent, PointerEvent],
  ) {
    super(target, originalEvent, context);
    this.startEvents = [...startEvents];
    [this.start1, this.start2] = startEvents.map((event) => new MutableVector2(event));
    [this.current1, this.current2] = currentEvents.map((event) => new MutableVector2(event));
  }

  /** The whole pixel between the places where the fingers went down. */
  getCenter(reference?: Element | null): Point {
    const [first, second] = this.startEvents;
    return new Point(
      getMiddle(first.getX(reference), second.getX(reference)),
      getMiddle(first.getY(reference), second.getY(reference)),
    );
  }

  /** Above 1 when the fingers have spread. */
  getScale(): number {
    const start = this.start1.getDistance(this.start2);
    // Fingers that went down on one spot give no measure.
    return start === 0 ? 1 : this.current1.getDistance(this.current2) / start;
  }
}

function getMiddle(a: number, b: number): number {
  return Math.round(Math.min(a, b) + Math.abs(a - b) / 2);
}

/** Under which a press remembers which finger it is. */
const FINGER = "pointer";

/** Recognizes pinches of the first two fingers on an element. */
export class PinchGesture {
  private startEvents: FingerEvents<PointerDownEvent> = [null, null];
  private lastEvents: FingerEvents<PointerEvent> = [null, null];
  private context: PinchContext | null = null;

  constructor(private readonly element: Element) {
    element.onPointerDown.connect(this.handlePointerDown, this);
  }

  destroy(): void {
    this.reset();
    this.element.onPointerDown.disconnect(this.handlePointerDown, this);
  }

  private handlePointerDown(down: PointerDownEvent): void {
    const finger = this.startEvents.indexOf(null);
    if (!down.isTouch() || finger < 0) return;

    this.startEvents[finger] = down;
    this.lastEvents[finger] = down;
    down.getContext().setAttribute(FINGER, finger);
    down.onPointerUp.connect(this.handlePointerUp, this);
    down.onPointerCancel.connect(this.handlePointerCancel, this);
    down.onPointerMove.connect(this.handlePointerMove, this);

    if (this.lastEvents.includes(null)) return;
    this.context = new PinchContext();
    this.element.onPinchStart.emit(this.createEvent(down, this.context));
  }

  private handlePointerMove(move: PointerMoveEvent): void {
    const event = this.update(move);
    if (event) event.getContext().onPinchChange.emit(event);
  }

  private handlePointerUp(up: PointerUpEvent): void {
    const event = this.update(up);
    if (event) event.getContext().onPinchEnd.emit(event);
    this.reset();
  }

  private handlePointerCancel(cancel: PointerCancelEvent): void {
    const event = this.update(cancel);
    if (event) event.getContext().onPinchCancel.emit(event);
    this.reset();
  }

  /** The state of the pinch after a finger's event; null while there is no pinch. */
  private update(event: PointerEvent): PinchEvent | null {
    const finger = event.getContext()?.getAttribute(FINGER) as 0 | 1;
    this.lastEvents[finger] = event;
    return this.context && this.createEvent(event, this.context);
  }

  private createEvent(cause: PointerEvent, context: PinchContext): PinchEvent {
    return new PinchEvent(
      this.element,
      cause.getOriginalEvent(),
      context,
      this.startEvents as [PointerDownEvent, PointerDownEvent],
      this.lastEvents as [PointerEvent, PointerEvent],
    );
  }

  /** Forgets both fingers: one that stays down takes no part in the next pinch. */
  private reset(): void {
    for (const down of this.startEvents) {
      down?.onPointerUp.disconnect(this.handlePointerUp, this);
      down?.onPointerCancel.disconnect(this.handlePointerCancel, this);
      down?.onPointerMove.disconnect(this.handlePointerMove, this);
    }
    this.startEvents = [null, null];
    this.lastEvents = [null, null];
    this.context?.destroy();
    this.context = null;
  }
}
