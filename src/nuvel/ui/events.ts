/*
 * Wraps DOM events for the listeners of components and follows a pointer from press to release.
 * The static factories of the down event accept pointer, touch or mouse input; later DOM events of
 * the same pointer then reach the move, up and cancel lists of that one object. Static state is
 * shared by all components: a map with one context per pressed pointer, and a list of recent
 * places at which mouse events are taken for echoes of a touch. Taps and drags wrap the pointer
 * event behind them. A drag factory has to be set before drag contexts can be made.
 */
import { config } from "../core/config";
import { IllegalStateError } from "../core/errors";
import { Point } from "../core/geometry";
import { type ListenerList, listOf } from "../core/listener-list";
import { register } from "../core/registry";
import { Vector2 } from "../graphics/vector2";
import type { Component } from "./component";
import type { PositionReference } from "./page";

/** What a component's listeners get: the DOM event and the component whose list fired. */
class UiEvent<E extends Event = Event> {
  static {
    register(this, "nuvel.ui.events.Event");
  }

  /** Swallows an event: `menu.onContextMenu().add(Event.PREVENT_AND_STOP)`. */
  static readonly PREVENT_AND_STOP = (event: Pick<Event, "preventDefault" | "stopPropagation">) => {
    // Needs only these two methods, so it takes native events, as in `fromMouseEvent`, as well as
    // the wrappers of this module.
    event.preventDefault();
    event.stopPropagation();
  };

  constructor(
    private readonly target: Component,
    private readonly originalEvent: E,
    private readonly context: PointerContext | null = null,
  ) {}

  getTarget(): Component {
    return this.target;
  }

  getOriginalEvent(): E {
    return this.originalEvent;
  }

  getContext(): PointerContext | null {
    return this.context;
  }

  preventDefault(): void {
    this.originalEvent.preventDefault();
  }

  stopPropagation(): void {
    this.originalEvent.stopPropagation();
  }
}

/** What all see of one pointer while it is down: notes of the gestures and the drag that it runs. */
export class PointerContext {
  static {
    register(this, "nuvel.ui.events.PointerContext");
  }

  private readonly attributes = new Map<string, unknown>();
  /**
   * Null while no drag runs; `isDragging` is derived from this alone, so whoever ends a drag has
   * to set null again.
   */
  private dragContext: object | null = null;

  setAttribute(name: string, value: unknown): void {
    this.attributes.set(name, value);
  }

  /**
   * The type parameter is an unchecked cast: the caller must ask for the type that was stored
   * under the name. An unknown name gives undefined.
   */
  getAttribute<T = unknown>(name: string): T | undefined {
    return this.attributes.get(name) as T | undefined;
  }

  isDragging(): boolean {
    return this.dragContext !== null;
  }

  setDragContext(context: object | null): void {
    this.dragContext = context;
  }

  getDragContext<T extends object = object>(): T | null {
    return this.dragContext as T | null;
  }
}

type NativePointerEvent = PointerEvent | MouseEvent | TouchEvent;

/** Milliseconds in which a mouse event can still stem from a touch. */
const EMULATION_PERIOD = 2000;

/**
 * Screen coordinates, which do not shift when the page scrolls between the touch and its mouse
 * event, and the time in milliseconds.
 */
interface IgnoredPosition {
  readonly x: number;
  readonly y: number;
  readonly timeStamp: number;
}

/**
 * Separate bits, so that combinations stay distinct: Shift with Ctrl is 1 | 2 = 3.
 */
const Modifier = { Shift: 1, Ctrl: 2, Alt: 4, Meta: 8 } as const;

class UiPointerEvent extends UiEvent<NativePointerEvent> {
  static {
    register(this, "nuvel.ui.events.PointerEvent");
  }

  static readonly PREVENT_AND_STOP_MOUSE = (event: UiPointerEvent) => {
    // Touch and pen events pass untouched.
    if (event.isMouse()) {
      UiEvent.PREVENT_AND_STOP(event);
    }
  };

  /**
   * Keys are `pointer-`, `touch-` or `mouse-` with a number. An entry lives from the press to its
   * end, and `touchCount` relies on the prefix.
   */
  private static readonly pointers = new Map<string, PointerContext>();
  private static ignoredMouseEvents: readonly IgnoredPosition[] = [];

  constructor(
    target: Component,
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
    // Both points are in document coordinates: a pointer at (150, 90) and an origin at (100, 50)
    // give (50, 40).
    return reference ? position.sub(reference.getOrigin()) : position;
  }

  /** The size of the contact, 0 for a mouse. */
  getWidth(): number {
    // A touch tells its radius, so it is doubled: a radius of 12 is a width of 24.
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
    // A touch event has no button; a finger counts as the main one.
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
    // The touch is tested first, because a touch event has no pointer type and `getPointerType`
    // would answer "mouse" for it.
    return this.touch === null && this.getPointerType() === "mouse";
  }

  /** Of several fingers only the first is primary. */
  isPrimary(): boolean {
    const event = this.getOriginalEvent();
    if (this.touch) {
      // `touches` lists the fingers on the screen at the time of this event. A lifted finger is no
      // longer among them, which is why the following events ask their down event instead.
      return (event as TouchEvent).touches[0]?.identifier === this.touch.identifier;
    }
    // Plain mouse events do not have the property and count as primary.
    return (event as Partial<PointerEvent>).isPrimary ?? true;
  }

  /** How many pointers are down. */
  getPointerCount(): number {
    return UiPointerEvent.pointers.size;
  }

  private getPlace(): Touch | MouseEvent {
    // With touch events the coordinates belong to the single touch, not to the event.
    return this.touch ?? (this.getOriginalEvent() as MouseEvent);
  }

  private getPointerType(): string {
    return (this.getOriginalEvent() as Partial<PointerEvent>).pointerType ?? "mouse";
  }

  private getPointerSize(side: "width" | "height"): number {
    // Browsers report a width and height of 1 for a mouse pointer; here it has no contact area.
    return this.isMouse() ? 0 : ((this.getOriginalEvent() as Partial<PointerEvent>)[side] ?? 0);
  }

  /** The number of pointers down that are not a mouse's buttons of the older kind of events. */
  static get touchCount(): number {
    // A mouse that arrives through pointer events has a `pointer-` key and is counted too, so its
    // accompanying mouse events are ignored while it is down.
    return [...UiPointerEvent.pointers.keys()].filter((key) => !key.startsWith("mouse-")).length;
  }

  /** The one context of a pointer that is down, however many components listen to it. */
  static registerPointer(key: string): PointerContext {
    // The press bubbles through several components, and each makes its own down event. Looking the
    // key up first lets them share one context and so see each other's attributes and drag.
    const context = UiPointerEvent.pointers.get(key) ?? new PointerContext();
    UiPointerEvent.pointers.set(key, context);
    return context;
  }

  static unregisterPointer(key: string): void {
    // Browsers use pointer ids again, so a leftover entry would give the next press the old
    // attributes and drag. Deleting a key twice does no harm, as when several components follow
    // one pointer.
    UiPointerEvent.pointers.delete(key);
  }

  /** After a touch the web view also sends mouse events at its place; they must not count again. */
  static ignoreMouseEvent(place: Touch | MouseEvent, timeStamp: number): void {
    // Entries older than the period are dropped whenever a new one comes, which keeps the list
    // short.
    UiPointerEvent.ignoredMouseEvents = [
      ...UiPointerEvent.ignoredMouseEvents.filter(
        (ignored) => timeStamp - ignored.timeStamp < EMULATION_PERIOD,
      ),
      { x: place.screenX, y: place.screenY, timeStamp },
    ];
  }

  static isIgnoredMouseEvent(event: MouseEvent): boolean {
    // While a finger is down no place is compared. Keys of the `mouse-` kind must not count here,
    // or the second component that a mouse press bubbles to would ignore it.
    if (UiPointerEvent.touchCount > 0 || config.getBoolean("nuvel.ui.ignoreMouseEvents", false)) {
      return true;
    }
    const limit = config.getInt("nuvel.ui.events.emulatedMousePosDelta", 5);
    const timeStamp = event.timeStamp || performance.now();
    // Near in place and time, both limits exclusive. With the default of 5, a touch at (100, 100)
    // swallows a mouse event at (103, 98) 300 ms later, since the larger offset is 3; one at (105,
    // 100) counts as a real press.
    return UiPointerEvent.ignoredMouseEvents.some((ignored) => {
      const distance = Math.max(
        Math.abs(event.screenX - ignored.x),
        Math.abs(event.screenY - ignored.y),
      );
      return distance < limit && timeStamp - ignored.timeStamp < EMULATION_PERIOD;
    });
  }
}

/** Made by the drag and drop module, which stands on this one. */
type DragContextFactory = (event: PointerDownEvent, semaphore?: object | null) => object;
/**
 * Set from outside, so that this module need not import the drag and drop module. A later call of
 * the setter replaces the factory.
 */
let createDragContext: DragContextFactory | null = null;

export function setDragContextFactory(factory: DragContextFactory): void {
  createDragContext = factory;
}

/** A pointer that went down on a component. The event follows it until it is lifted or cancelled. */
class PointerDownEvent extends UiPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerDownEvent");
  }

  constructor(
    target: Component,
    originalEvent: NativePointerEvent,
    touch: Touch | null = null,
    private readonly pointerContext = new PointerContext(),
  ) {
    super(target, originalEvent, touch, pointerContext);
  }

  onPointerMove(): ListenerList<PointerMoveEvent> {
    return listOf(this, "onPointerMove");
  }

  onPointerUp(): ListenerList<PointerUpEvent> {
    return listOf(this, "onPointerUp");
  }

  onPointerCancel(): ListenerList<PointerCancelEvent> {
    return listOf(this, "onPointerCancel");
  }

  override getContext(): PointerContext {
    return this.pointerContext;
  }

  /** Drags with the same semaphore exclude each other. */
  createDragContext<T extends object = object>(semaphore?: object | null): T {
    if (!createDragContext) {
      throw new IllegalStateError("Drag and drop is not loaded");
    }
    // This is the module's variable, not the method of the same name.
    return createDragContext(this, semaphore) as T;
  }

  static fromPointerEvent(target: Component, event: PointerEvent): PointerDownEvent {
    const key = `pointer-${event.pointerId}`;
    const down = new PointerDownEvent(target, event, null, UiPointerEvent.registerPointer(key));
    UiPointerEvent.ignoreMouseEvent(event, event.timeStamp);
    const listeners = new AbortController();
    // Listens at the window, so that the pointer is still followed after it leaves the component.
    // Other pointers fire there as well and are told apart by their id.
    const follow = (type: string, handle: (later: PointerEvent) => void) => {
      const listener = (later: PointerEvent) => {
        if (later.pointerId === event.pointerId) {
          handle(later);
        }
      };
      window.addEventListener(type as "pointermove", listener, { signal: listeners.signal });
    };
    // Removes the three listeners together. The place is noted again because the pointer may have
    // moved, or been held longer than the 2000 ms for which the first note holds.
    const end = (later: PointerEvent) => {
      listeners.abort();
      UiPointerEvent.ignoreMouseEvent(later, later.timeStamp);
      UiPointerEvent.unregisterPointer(key);
    };
    follow("pointermove", (later) => {
      down.onPointerMove().trigger(new PointerMoveEvent(target, later, down));
    });
    follow("pointerup", (later) => {
      // Ends before the listeners run: in an up or cancel listener `getPointerCount` no longer
      // includes this pointer, while the shared context is still reachable through the down event.
      end(later);
      down.onPointerUp().trigger(new PointerUpEvent(target, later, down));
    });
    follow("pointercancel", (later) => {
      end(later);
      down.onPointerCancel().trigger(new PointerCancelEvent(target, later, down));
    });
    return down;
  }

  static fromTouchEvent(target: Component, event: TouchEvent, touch: Touch): PointerDownEvent {
    const key = `touch-${touch.identifier}`;
    const down = new PointerDownEvent(target, event, touch, UiPointerEvent.registerPointer(key));
    UiPointerEvent.ignoreMouseEvent(touch, event.timeStamp);
    const listeners = new AbortController();
    const follow = (type: string, handle: (later: TouchEvent, touch: Touch) => void) => {
      const listener = (later: TouchEvent) => {
        // One touch event can report several fingers; only the one that this down event follows is
        // passed on, with its new coordinates.
        for (const changed of later.changedTouches) {
          if (changed.identifier === touch.identifier) {
            handle(later, changed);
          }
        }
      };
      // Touch events go on at the element where the touch began, even outside of it.
      touch.target.addEventListener(type, listener as EventListener, { signal: listeners.signal });
    };
    const end = (later: TouchEvent, changed: Touch) => {
      listeners.abort();
      UiPointerEvent.ignoreMouseEvent(changed, later.timeStamp);
      UiPointerEvent.unregisterPointer(key);
    };
    follow("touchmove", (later, changed) => {
      down.onPointerMove().trigger(new PointerMoveEvent(target, later, down, changed));
    });
    follow("touchend", (later, changed) => {
      end(later, changed);
      down.onPointerUp().trigger(new PointerUpEvent(target, later, down, changed));
    });
    follow("touchcancel", (later, changed) => {
      // As with a lifted finger, the pointer is unregistered before the listeners hear of it.
      end(later, changed);
      down.onPointerCancel().trigger(new PointerCancelEvent(target, later, down, changed));
    });
    return down;
  }

  /** Nothing for a mouse event that a touch has caused; it is swallowed. */
  static fromMouseEvent(target: Component, event: MouseEvent): PointerDownEvent | null {
    if (UiPointerEvent.isIgnoredMouseEvent(event)) {
      UiEvent.PREVENT_AND_STOP(event);
      return null;
    }
    // Each button is a pointer of its own: holding the main and the secondary button gives
    // `mouse-0` and `mouse-2`, thus a pointer count of 2.
    const key = `mouse-${event.button}`;
    const down = new PointerDownEvent(target, event, null, UiPointerEvent.registerPointer(key));
    const listeners = new AbortController();
    const options = { signal: listeners.signal };
    // Listens at the document, so that a drag goes on outside of the component. Nothing here
    // triggers the cancel list, as the DOM has no cancel event for a mouse.
    document.addEventListener(
      "mousemove",
      (later) => down.onPointerMove().trigger(new PointerMoveEvent(target, later, down)),
      options,
    );
    document.addEventListener(
      "mouseup",
      (later) => {
        // Releasing another button must not end this press.
        if (later.button === event.button) {
          listeners.abort();
          UiPointerEvent.unregisterPointer(key);
          down.onPointerUp().trigger(new PointerUpEvent(target, later, down));
        }
      },
      options,
    );
    return down;
  }
}

/** The later events of a pointer, which know where it went down. */
class FollowingPointerEvent extends UiPointerEvent {
  constructor(
    target: Component,
    originalEvent: NativePointerEvent,
    private readonly down: PointerDownEvent | null = null,
    touch: Touch | null = null,
  ) {
    // Without a down event this passes undefined, which the base constructor's default turns into
    // null.
    super(target, originalEvent, touch, down?.getContext());
  }

  getPointerDownEvent(): PointerDownEvent | null {
    return this.down;
  }

  override isPrimary(): boolean {
    // Answered by the press, since the `touches` of a touchend no longer contain the finger. Only
    // a missing down event leads to the fallback; an answer of false stands.
    return this.down?.isPrimary() ?? super.isPrimary();
  }

  /** The way from where the pointer went down. */
  getDelta(): Vector2 {
    // Down at (100, 80) and now at (130, 60) gives (30, -20).
    return this.down
      ? new Vector2(this.getX() - this.down.getX(), this.getY() - this.down.getY())
      : new Vector2();
  }
}

class PointerMoveEvent extends FollowingPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerMoveEvent");
  }

  /** Moves name no button of their own. */
  override getButton(): number {
    // A native pointermove reports -1 when no button has changed, so the button of the press is
    // used. Without a press, as when hovering, -1 is raised to 0.
    return this.getPointerDownEvent()?.getButton() ?? Math.max(0, super.getButton());
  }
}

class PointerUpEvent extends FollowingPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerUpEvent");
  }
}

class PointerCancelEvent extends FollowingPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerCancelEvent");
  }
}

class PointerEnterEvent extends UiPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerEnterEvent");
  }
}

class PointerLeaveEvent extends UiPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerLeaveEvent");
  }
}

/** What a pointer event has turned out to be. It answers as that event does. */
class InterpretedPointerEvent extends UiPointerEvent {
  constructor(
    private readonly source: UiPointerEvent,
    target = source.getTarget(),
  ) {
    // The bracket notation gets at a protected field of another instance, which TypeScript refuses
    // with a dot here.
    super(target, source.getOriginalEvent(), source["touch"], source.getContext());
  }

  getPointerEvent(): UiPointerEvent {
    return this.source;
  }

  /**
   * Asks the source, because its class may override the answer: the raw event of a move can say -1
   * where the move event names the button of the press.
   */
  override getButton(): number {
    return this.source.getButton();
  }

  override isPrimary(): boolean {
    return this.source.isPrimary();
  }
}

/** A short press, made from the event that ended it. */
class TapEvent extends InterpretedPointerEvent {
  static {
    register(this, "nuvel.ui.events.TapEvent");
  }
}

/** A step of a drag, made from the pointer event behind it. */
class DragEvent<C extends object = object> extends InterpretedPointerEvent {
  static {
    register(this, "nuvel.ui.events.DragEvent");
  }

  constructor(
    source: UiPointerEvent,
    private readonly dragContext: C,
    target?: Component,
  ) {
    // An undefined target falls back to the target of the source.
    super(source, target);
  }

  getDragContext(): C {
    return this.dragContext;
  }
}

/** A tap on an item of a list. */
class ListItemTapEvent<V = unknown, C extends Component = Component> extends TapEvent {
  static {
    register(this, "nuvel.ui.events.ListItemTapEvent");
  }

  constructor(
    tap: TapEvent,
    private readonly item: V,
    private readonly itemComponent: C,
  ) {
    // Hands on the pointer event under the tap, not the tap itself, so `getPointerEvent` does not
    // return a tap. The target is therefore that of the pointer event, even if the tap was given
    // another.
    super(tap.getPointerEvent());
  }

  getItem(): V {
    return this.item;
  }

  getItemComponent(): C {
    return this.itemComponent;
  }
}

/** Pixels of a line that a wheel scrolls by. */
const LINE_HEIGHT = 18;
/** Pixels of one notch of a wheel that tells only its direction. */
const NOTCH = 54;

/**
 * Properties of the older wheel events, positive when the wheel turns up or left.
 */
interface LegacyWheelEvent {
  readonly wheelDelta?: number;
  readonly wheelDeltaX?: number;
  readonly wheelDeltaY?: number;
  readonly wheelDeltaZ?: number;
}

/** A turn of the wheel in pixels. */
class UiWheelEvent extends UiEvent<WheelEvent> {
  static {
    register(this, "nuvel.ui.events.WheelEvent");
  }

  readonly deltaX: number;
  readonly deltaY: number;
  readonly deltaZ: number;

  constructor(target: Component, event: WheelEvent) {
    super(target, event);
    if (event.deltaMode === undefined || event.deltaY === undefined) {
      const { wheelDelta, wheelDeltaX, wheelDeltaY, wheelDeltaZ } = event as LegacyWheelEvent;
      // Keeps only the direction and flips the sign to match `deltaY`: a `wheelDelta` of 120
      // becomes -54, one of -240 becomes 54.
      const toPixels = (amount = 0) => (amount === 0 ? 0 : -Math.sign(amount) * NOTCH);
      this.deltaX = toPixels(wheelDeltaX);
      // The older single value stands for the vertical axis when there is none per axis.
      this.deltaY = toPixels(wheelDeltaY ?? wheelDelta);
      this.deltaZ = toPixels(wheelDeltaZ);
      return;
    }
    const isLines = event.deltaMode === WheelEvent.DOM_DELTA_LINE;
    const isPages = event.deltaMode === WheelEvent.DOM_DELTA_PAGE;
    const unit = isLines ? LINE_HEIGHT : 1;
    // Fractions are cut before the unit is applied: 2.5 lines give 2 * 18 = 36 pixels, and 0.6
    // pixels give 0. A page is the content size of the target along that axis.
    this.deltaX = Math.trunc(event.deltaX) * (isPages ? target.getWidth() : unit);
    this.deltaY = Math.trunc(event.deltaY) * (isPages ? target.getHeight() : unit);
    this.deltaZ = Math.trunc(event.deltaZ) * unit;
  }

  /** The vertical amount: greater than 0 when scrolling down. */
  getDelta(): number {
    return this.deltaY;
  }

  getX(): number {
    return this.getOriginalEvent().pageX;
  }

  getY(): number {
    return this.getOriginalEvent().pageY;
  }
}

/** Two fingers on a component: where they went down and where they are. */
class PinchEvent<C extends object = object> extends UiEvent {
  static {
    register(this, "nuvel.ui.events.PinchEvent");
  }

  readonly startEvents: readonly PointerDownEvent[];
  readonly currentEvents: readonly UiPointerEvent[];
  readonly start1: Vector2;
  readonly start2: Vector2;
  readonly current1: Vector2;
  readonly current2: Vector2;

  /**
   * Both lists must hold the fingers in the same order, since entries are paired by index without
   * comparing pointers.
   */
  constructor(
    target: Component,
    originalEvent: Event,
    private readonly pinchContext: C,
    startEvents: readonly PointerDownEvent[],
    currentEvents: readonly UiPointerEvent[],
  ) {
    super(target, originalEvent);
    // Copies, so that the event stays as it was when a gesture changes its own arrays later.
    this.startEvents = [...startEvents];
    this.currentEvents = [...currentEvents];
    const toVector = (event: UiPointerEvent | undefined) =>
      new Vector2(event?.getX(), event?.getY());
    this.start1 = toVector(startEvents[0]);
    this.start2 = toVector(startEvents[1]);
    this.current1 = toVector(currentEvents[0]);
    this.current2 = toVector(currentEvents[1]);
  }

  getPinchContext(): C {
    return this.pinchContext;
  }
}

/**
 * The wrappers get the DOM's names only on export. Inside this module `Event`, `PointerEvent` and
 * `WheelEvent` mean the browser's own types, which the code above needs, for example for
 * `WheelEvent.DOM_DELTA_LINE`.
 */
export {
  DragEvent,
  ListItemTapEvent,
  PinchEvent,
  PointerCancelEvent,
  PointerDownEvent,
  PointerEnterEvent,
  PointerLeaveEvent,
  PointerMoveEvent,
  PointerUpEvent,
  TapEvent,
  UiEvent as Event,
  UiPointerEvent as PointerEvent,
  UiWheelEvent as WheelEvent,
};
