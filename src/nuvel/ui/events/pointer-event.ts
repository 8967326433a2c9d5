/*
 * Answers questions about place, size, button and modifier keys alike for mouse, touch and pointer
 * events. A touch, where there is one, decides place, size and kind, because a TouchEvent covers
 * several fingers; otherwise the original event is read as a mouse or pointer event. Time and
 * modifier keys come from the original event in both cases. The counts of pressed pointers are
 * global and come from the registry in the pointers module.
 */
import { Point } from "../../core/geometry";
import { register } from "../../core/registry";
import type { InteractiveElement } from "../interactive-element";
import type { PositionReference } from "../page";
import {
  getPointerCount,
  getTouchCount,
  ignoreMouseEvent,
  isIgnoredMouseEvent,
  type PointerContext,
  registerPointer,
  unregisterPointer,
} from "./pointers";
import { UiEvent } from "./ui-event";

export type NativePointerEvent = PointerEvent | MouseEvent | TouchEvent;

/**
 * Each key has a bit of its own, so they combine without clashing: Shift with Alt gives 1 | 4 = 5.
 */
const Modifier = { Shift: 1, Ctrl: 2, Alt: 4, Meta: 8 } as const;

/** An event of a mouse, a finger or a pen, from whichever kind of DOM event. Published as `PointerEvent`. */
export class UiPointerEvent extends UiEvent<NativePointerEvent> {
  static {
    register(this, "nuvel.ui.events.PointerEvent");
  }

  /**
   * Touch and pen events pass through untouched. As an arrow function it can be handed over as a
   * listener directly.
   */
  static readonly PREVENT_AND_STOP_MOUSE = (event: UiPointerEvent) => {
    if (event.isMouse()) {
      UiEvent.PREVENT_AND_STOP(event);
    }
  };

  static readonly registerPointer = registerPointer;
  static readonly unregisterPointer = unregisterPointer;
  static readonly ignoreMouseEvent = ignoreMouseEvent;
  static readonly isIgnoredMouseEvent = isIgnoredMouseEvent;

  /** The number of pointers down that are not a mouse's buttons of the older kind of events. */
  static get touchCount(): number {
    return getTouchCount();
  }

  /**
   * A TouchEvent needs the touch it is about: without it, the place and button would be read from
   * fields that a TouchEvent does not define.
   */
  constructor(
    target: InteractiveElement,
    originalEvent: NativePointerEvent,
    protected readonly touch: Touch | null = null,
    context: PointerContext | null = null,
  ) {
    super(target, originalEvent, context);
  }

  /** In document coordinates. */
  getX(): number {
    return this.getPlace().pageX;
  }

  getY(): number {
    return this.getPlace().pageY;
  }

  getPosition(reference?: PositionReference | null): Point {
    const position = new Point(this.getX(), this.getY());
    // With the pointer at (120, 80) and an origin of (100, 50) the result is (20, 30).
    return reference ? position.sub(reference.getOrigin()) : position;
  }

  /** The size of the contact, 0 for a mouse. */
  getWidth(): number {
    // A touch gives radii, so a radiusX of 12 makes a width of 24.
    return this.touch ? 2 * this.touch.radiusX : this.getPointerSize("width");
  }

  getHeight(): number {
    return this.touch ? 2 * this.touch.radiusY : this.getPointerSize("height");
  }

  getContactSize(): number {
    return Math.max(this.getWidth(), this.getHeight());
  }

  getTimeStamp(): number {
    return this.getOriginalEvent().timeStamp;
  }

  /** 0 is the main button, 2 the secondary one. */
  getButton(): number {
    return this.touch ? 0 : (this.getOriginalEvent() as MouseEvent).button;
  }

  isCtrlPressed(): boolean {
    return this.getOriginalEvent().ctrlKey;
  }

  isMetaPressed(): boolean {
    return this.getOriginalEvent().metaKey;
  }

  isShiftPressed(): boolean {
    return this.getOriginalEvent().shiftKey;
  }

  /** Greater than 0 while a modifier key is held. */
  getModifiers(): number {
    const { shiftKey, ctrlKey, altKey, metaKey } = this.getOriginalEvent();
    return (
      (shiftKey ? Modifier.Shift : 0) |
      (ctrlKey ? Modifier.Ctrl : 0) |
      (altKey ? Modifier.Alt : 0) |
      (metaKey ? Modifier.Meta : 0)
    );
  }

  isTouch(): boolean {
    return this.touch !== null || this.getPointerType() === "touch";
  }

  isMouse(): boolean {
    // The touch has to be ruled out first: a TouchEvent has no pointerType, and getPointerType
    // would then answer "mouse". A pen is neither mouse nor touch.
    return this.touch === null && this.getPointerType() === "mouse";
  }

  /** Of several fingers only the first is primary. */
  isPrimary(): boolean {
    const event = this.getOriginalEvent();
    if (this.touch) {
      // `touches` holds the fingers still on the surface. With none left the comparison is against
      // undefined and gives false.
      return (event as TouchEvent).touches[0]?.identifier === this.touch.identifier;
    }
    // A plain MouseEvent has no isPrimary and counts as primary.
    return (event as Partial<PointerEvent>).isPrimary ?? true;
  }

  /** How many pointers are down. */
  getPointerCount(): number {
    return getPointerCount();
  }

  private getPlace(): Touch | MouseEvent {
    return this.touch ?? (this.getOriginalEvent() as MouseEvent);
  }

  private getPointerType(): string {
    return (this.getOriginalEvent() as Partial<PointerEvent>).pointerType ?? "mouse";
  }

  private getPointerSize(side: "width" | "height"): number {
    // Pointer events of a mouse usually report a size of 1, so the mouse is set to 0 here; a
    // missing size also becomes 0.
    return this.isMouse() ? 0 : ((this.getOriginalEvent() as Partial<PointerEvent>)[side] ?? 0);
  }
}

export class PointerEnterEvent extends UiPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerEnterEvent");
  }
}

export class PointerLeaveEvent extends UiPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerLeaveEvent");
  }
}
