import { Point } from "@/zirca/math/Point";
import type { Element } from "./Element";
import { EventContext, UIEvent } from "./UIEvent";

/** The context of one press, shared by all its events. */
export class PointerContext extends EventContext {
  isDragging(): boolean {
    return false;
  }
}

/** Whether the platform reports mouse, touch and pen alike. */
export function isPointerAPISupported(): boolean {
  return globalThis.PointerEvent !== undefined;
}

/** What a pointer, mouse or touch event may tell, depending on its kind. */
type NativeEvent = Event & Partial<globalThis.PointerEvent>;

/** Older browsers know touch sizes and forces under names of their own. */
type NativeTouch = Partial<Touch> & {
  readonly webkitForce?: number;
  readonly webkitRadiusX?: number;
  readonly webkitRadiusY?: number;
};

/** In pixels, for touches that report none. */
const TOUCH_RADIUS = 7;

/** An input event with a position, whatever the kind of pointer. Positions are page coordinates. */
export class PointerEvent extends UIEvent<PointerContext | null> {
  /** The pointers that are down now, over all elements. */
  private static readonly pointers: string[] = [];

  private readonly x: number;
  private readonly y: number;

  /** `primary` counts only where the native event doesn't know. */
  constructor(
    target: Element,
    originalEvent: Event,
    context: PointerContext | null = null,
    protected readonly originalTouch: Touch | null = null,
    protected readonly primary: boolean | null = null,
  ) {
    super(target, originalEvent, context);
    const { pageX, pageY } = originalTouch ?? (originalEvent as MouseEvent);
    this.x = pageX;
    this.y = pageY;
  }

  /** Returns whether the pointer is the first of those that are down. */
  static registerPointer(key: string): boolean {
    const { pointers } = PointerEvent;
    if (!pointers.includes(key)) pointers.push(key);
    return pointers[0] === key;
  }

  static unregisterPointer(key: string): void {
    const index = PointerEvent.pointers.indexOf(key);
    if (index >= 0) PointerEvent.pointers.splice(index, 1);
  }

  getOriginalTouch(): Touch | null {
    return this.originalTouch;
  }

  getX(reference?: Element | null): number {
    return reference ? this.x - reference.getX("document") : this.x;
  }

  getY(reference?: Element | null): number {
    return reference ? this.y - reference.getY("document") : this.y;
  }

  getPosition(reference?: Element | null): Point {
    const origin = reference?.getPosition("document") ?? Point.ORIGIN;
    return new Point(this.x - origin.getX(), this.y - origin.getY());
  }

  getPointerId(): number {
    return this.originalTouch?.identifier ?? this.getNativeEvent().pointerId ?? 0;
  }

  isPrimary(): boolean {
    return this.getNativeEvent().isPrimary ?? this.primary ?? true;
  }

  getPointerType(): string {
    return this.originalTouch ? "touch" : (this.getNativeEvent().pointerType ?? "mouse");
  }

  isMouse(): boolean {
    return this.getPointerType() === "mouse";
  }

  isTouch(): boolean {
    return this.getPointerType() === "touch";
  }

  isPen(): boolean {
    return this.getPointerType() === "pen";
  }

  /** From 0 to 1. */
  getPressure(): number {
    const touch: NativeTouch | null = this.originalTouch;
    return (touch ? (touch.webkitForce ?? touch.force) : this.getNativeEvent().pressure) ?? 1;
  }

  /** Of the contact with the screen. */
  getWidth(): number {
    const touch: NativeTouch | null = this.originalTouch;
    return touch
      ? toTouchSize(touch.webkitRadiusX ?? touch.radiusX)
      : (this.getNativeEvent().width ?? 1);
  }

  getHeight(): number {
    const touch: NativeTouch | null = this.originalTouch;
    return touch
      ? toTouchSize(touch.webkitRadiusY ?? touch.radiusY)
      : (this.getNativeEvent().height ?? 1);
  }

  /** The pressed buttons as the platform's bit set; touches have none. */
  getButtons(): number | undefined {
    return this.getNativeEvent().buttons;
  }

  /** 0 is the main button. */
  getButton(): number {
    return (this.getNativeEvent().button ?? 0) | 0;
  }

  /** How many pointers are down now, anywhere. */
  getPointerCount(): number {
    return PointerEvent.pointers.length;
  }

  private getNativeEvent(): NativeEvent {
    return this.originalEvent;
  }
}

function toTouchSize(radius = TOUCH_RADIUS): number {
  return Math.max(TOUCH_RADIUS, 2 * radius);
}
