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
import { PointerContext, type PointerEvent } from "./PointerEvent";
import { UIEvent } from "./UIEvent";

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
