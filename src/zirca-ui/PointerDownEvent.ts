import { Point } from "@/zirca/math/Point";
import { Signal, signal } from "@/zirca/Signal";
import type { Element } from "./Element";
import { PointerContext, PointerEvent } from "./PointerEvent";

/** An event that may belong to a press, whose context it then has. */
class FollowingEvent extends PointerEvent {
  constructor(
    target: Element,
    originalEvent: Event,
    protected readonly downEvent: PointerDownEvent | null = null,
    originalTouch: Touch | null = null,
    primary: boolean | null = null,
  ) {
    super(target, originalEvent, downEvent?.getContext(), originalTouch, primary);
  }
}

export class PointerMoveEvent extends FollowingEvent {
  /** How far the pointer is from where it went down. */
  getDelta(): Point {
    return this.downEvent ? this.getPosition().sub(this.downEvent) : Point.ORIGIN;
  }
}

export class PointerUpEvent extends FollowingEvent {}

export class PointerCancelEvent extends FollowingEvent {}

/** The kind of input that a press is followed by. */
interface Input {
  readonly key: string;
  /** Where the pointer's events arrive, also when it has left the element. */
  readonly source: EventTarget;
  readonly move: string;
  readonly up: string;
  readonly cancel?: string;
  /** The pointer's touch point in a native event, null for other input; undefined when it has no part. */
  find(event: Event): Touch | null | undefined;
  end?(touch: Touch): void;
}

/** A pointer going down. Follows that pointer until it is released or cancelled. */
export class PointerDownEvent extends PointerEvent {
  @signal readonly onPointerMove!: Signal<PointerMoveEvent>;
  @signal readonly onPointerUp!: Signal<PointerUpEvent>;
  @signal readonly onPointerCancel!: Signal<PointerCancelEvent>;
  /** A release or a cancellation. */
  readonly onPointerEnd = this.onPointerUp.merge(this.onPointerCancel);

  constructor(
    target: Element,
    originalEvent: Event,
    originalTouch: Touch | null = null,
    primary: boolean | null = null,
  ) {
    super(target, originalEvent, new PointerContext(), originalTouch, primary);
  }

  static fromPointerEvent(target: Element, event: globalThis.PointerEvent): PointerDownEvent {
    const key = `pointer-${event.pointerId}`;
    PointerEvent.registerPointer(key);
    return new PointerDownEvent(target, event).follow({
      key,
      source: window,
      move: "pointermove",
      up: "pointerup",
      cancel: "pointercancel",
      find: (next) =>
        (next as globalThis.PointerEvent).pointerId === event.pointerId ? null : undefined,
    });
  }

  /** Null for the press that a browser sends after a touch, for pages that know no touches. */
  static fromMouseEvent(target: Element, event: MouseEvent): PointerDownEvent | null {
    if (followsTouch(event)) {
      event.preventDefault();
      event.stopPropagation();
      return null;
    }
    const key = `mouse-${event.button}`;
    PointerEvent.registerPointer(key);
    return new PointerDownEvent(target, event).follow({
      key,
      source: document,
      move: "mousemove",
      up: "mouseup",
      find: (next) => (isSameButton(event, next as MouseEvent) ? null : undefined),
    });
  }

  /** For one of the touches that began with the event. */
  static fromTouchEvent(target: Element, event: TouchEvent, touch: Touch): PointerDownEvent {
    const { identifier } = touch;
    rememberTouch(touch);
    touchCount++;
    const key = `touch-${identifier}`;
    const primary = PointerEvent.registerPointer(key);
    return new PointerDownEvent(target, event, touch, primary).follow({
      key,
      source: touch.target,
      move: "touchmove",
      up: "touchend",
      cancel: "touchcancel",
      find: (next) =>
        Array.from((next as TouchEvent).changedTouches).find(
          (changed) => changed.identifier === identifier,
        ),
      end(last) {
        rememberTouch(last);
        touchCount--;
      },
    });
  }

  override getContext(): PointerContext {
    return this.context!;
  }

  private follow(input: Input): this {
    const { source, move, up, cancel } = input;

    const handle = (event: Event) => {
      const touch = input.find(event);
      if (touch === undefined) return;
      const args = [this.target, event, this, touch, this.primary] as const;
      if (event.type === move) {
        this.onPointerMove.emit(new PointerMoveEvent(...args));
        return;
      }
      if (touch) input.end?.(touch);
      // Handlers of the end already count the pointer out.
      PointerEvent.unregisterPointer(input.key);
      for (const type of types) source.removeEventListener(type, handle);
      if (event.type === up) this.onPointerUp.emit(new PointerUpEvent(...args));
      else this.onPointerCancel.emit(new PointerCancelEvent(...args));
    };
    const types = cancel ? [move, up, cancel] : [move, up];
    for (const type of types) source.addEventListener(type, handle);
    return this;
  }
}

/** Whether a mouse event belongs to the button that `down` pressed. */
function isSameButton(down: MouseEvent, event: MouseEvent): boolean {
  if (event.type === "mouseup" || event.buttons === undefined) return event.button === down.button;
  return (event.buttons & getButtonBit(down.button)) !== 0;
}

/** The platform numbers the middle and the right button one way and orders their bits the other. */
function getButtonBit(button: number): number {
  return [1, 4, 2][button] ?? 2 ** button;
}

/** In milliseconds. */
const MOUSE_EVENT_IGNORE_TIMEOUT = 2000;
/** In pixels on each axis. */
const MOUSE_EVENT_IGNORE_DISTANCE = 5;

interface TouchPoint {
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

/** Where touches began and ended lately, the oldest first. */
const ignoredMouseEvents: TouchPoint[] = [];
let touchCount = 0;

function rememberTouch(touch: Touch): void {
  const time = performance.now();
  while (time - (ignoredMouseEvents[0]?.time ?? time) > MOUSE_EVENT_IGNORE_TIMEOUT) {
    ignoredMouseEvents.shift();
  }
  ignoredMouseEvents.push({ x: Math.floor(touch.pageX), y: Math.floor(touch.pageY), time });
}

function followsTouch(press: MouseEvent): boolean {
  const now = performance.now();
  return (
    touchCount > 0 ||
    ignoredMouseEvents.some(
      ({ x, y, time }) =>
        Math.max(Math.abs(press.pageX - x), Math.abs(press.pageY - y)) <
          MOUSE_EVENT_IGNORE_DISTANCE && now - time < MOUSE_EVENT_IGNORE_TIMEOUT,
    )
  );
}
