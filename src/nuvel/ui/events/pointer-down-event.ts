/*
 * Turns a native pointerdown, touchstart or mousedown into a PointerDownEvent and goes on
 * following that pointer. Each static factory registers the pointer under a key, listens on the
 * window, the touched node or the document, and passes later native events to the down event's own
 * lists. When the pointer ends, the native listeners and the key are removed first, and only then
 * is the list triggered. Later events hold on to the down event and take their context, primary
 * flag and delta from it.
 */
import { IllegalStateError } from "../../core/errors";
import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { Vector2 } from "../../graphics/vector2";
import type { InteractiveElement } from "../interactive-element";
import { type NativePointerEvent, UiPointerEvent } from "./pointer-event";
import {
  ignoreMouseEvent,
  isIgnoredMouseEvent,
  PointerContext,
  registerPointer,
  unregisterPointer,
} from "./pointers";
import { UiEvent } from "./ui-event";

/** Made by the drag and drop module, which stands on this one. */
type DragContextFactory = (event: PointerDownEvent, semaphore?: object | null) => object;
/**
 * Null until setDragContextFactory runs. The function is handed in because an import of the drag
 * and drop module from here would be circular.
 */
let createDragContext: DragContextFactory | null = null;

export function setDragContextFactory(factory: DragContextFactory): void {
  createDragContext = factory;
}

/** A pointer that went down on a component. The event follows it until it is lifted or cancelled. */
export class PointerDownEvent extends UiPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerDownEvent");
  }

  /**
   * The fresh default context belongs to this event alone. The factories pass the one from
   * registerPointer instead, so that down events of several components under one pointer share
   * attributes and drag.
   */
  constructor(
    target: InteractiveElement,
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

  /**
   * Narrows the base type to a context that is never null, which is why the constructor keeps a
   * reference of its own.
   */
  override getContext(): PointerContext {
    return this.pointerContext;
  }

  /** Drags with the same semaphore exclude each other. */
  createDragContext<T extends object = object>(semaphore?: object | null): T {
    if (!createDragContext) {
      throw new IllegalStateError("Drag and drop is not loaded");
    }
    // The cast is unchecked: T has to match what the installed factory returns.
    return createDragContext(this, semaphore) as T;
  }

  static fromPointerEvent(target: InteractiveElement, event: PointerEvent): PointerDownEvent {
    const key = `pointer-${event.pointerId}`;
    const down = new PointerDownEvent(target, event, null, registerPointer(key));
    ignoreMouseEvent(event, event.timeStamp);
    const listeners = new AbortController();
    const follow = (type: string, handle: (later: PointerEvent) => void) => {
      // The window hears all pointers, so those with another id are dropped here.
      const listener = (later: PointerEvent) => {
        if (later.pointerId === event.pointerId) {
          handle(later);
        }
      };
      window.addEventListener(type as "pointermove", listener, { signal: listeners.signal });
    };
    // Runs before the up or cancel list is triggered, so listeners there find the pointer already
    // gone from the counts, and nothing stays attached even if one of them throws.
    const end = (later: PointerEvent) => {
      listeners.abort();
      // Noted again at the end because the pointer may have moved or been held long. Pressed at
      // 1000 and lifted at 4000, the first note is older than 2000 ms and is dropped, while this
      // one lasts until 6000.
      ignoreMouseEvent(later, later.timeStamp);
      unregisterPointer(key);
    };
    follow("pointermove", (later) => {
      down.onPointerMove().trigger(new PointerMoveEvent(target, later, down));
    });
    follow("pointerup", (later) => {
      end(later);
      down.onPointerUp().trigger(new PointerUpEvent(target, later, down));
    });
    follow("pointercancel", (later) => {
      end(later);
      down.onPointerCancel().trigger(new PointerCancelEvent(target, later, down));
    });
    return down;
  }

  static fromTouchEvent(
    target: InteractiveElement,
    event: TouchEvent,
    touch: Touch,
  ): PointerDownEvent {
    const key = `touch-${touch.identifier}`;
    const down = new PointerDownEvent(target, event, touch, registerPointer(key));
    ignoreMouseEvent(touch, event.timeStamp);
    const listeners = new AbortController();
    const follow = (type: string, handle: (later: TouchEvent, touch: Touch) => void) => {
      const listener = (later: TouchEvent) => {
        // One touch event can report several fingers at once; only the entry of the followed
        // finger is handled.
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
      ignoreMouseEvent(changed, later.timeStamp);
      unregisterPointer(key);
    };
    follow("touchmove", (later, changed) => {
      down.onPointerMove().trigger(new PointerMoveEvent(target, later, down, changed));
    });
    follow("touchend", (later, changed) => {
      end(later, changed);
      down.onPointerUp().trigger(new PointerUpEvent(target, later, down, changed));
    });
    follow("touchcancel", (later, changed) => {
      end(later, changed);
      down.onPointerCancel().trigger(new PointerCancelEvent(target, later, down, changed));
    });
    return down;
  }

  /** Nothing for a mouse event that a touch has caused; it is swallowed. */
  static fromMouseEvent(target: InteractiveElement, event: MouseEvent): PointerDownEvent | null {
    // Asked before anything is registered, so a swallowed event leaves no key and no listeners
    // behind.
    if (isIgnoredMouseEvent(event)) {
      UiEvent.PREVENT_AND_STOP(event);
      return null;
    }
    // One key for each button: left and right held together are `mouse-0` and `mouse-2`, with a
    // context each. The prefix keeps them out of getTouchCount; if they counted there,
    // isIgnoredMouseEvent would swallow every mouse event while a button is down.
    const key = `mouse-${event.button}`;
    const down = new PointerDownEvent(target, event, null, registerPointer(key));
    const listeners = new AbortController();
    const options = { signal: listeners.signal };
    // Listening on the document keeps the moves coming when the mouse leaves the element. They are
    // not filtered by button, so with two buttons held both down events report the same move.
    document.addEventListener(
      "mousemove",
      (later) => down.onPointerMove().trigger(new PointerMoveEvent(target, later, down)),
      options,
    );
    document.addEventListener(
      "mouseup",
      (later) => {
        // Lifting button 2 does not end a press of button 0.
        if (later.button === event.button) {
          listeners.abort();
          unregisterPointer(key);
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
    target: InteractiveElement,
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

  /**
   * The answer given at the press holds to the end. At touchend the lifted finger is no longer in
   * `touches`, so its own event would say false even for the first finger.
   */
  override isPrimary(): boolean {
    return this.down?.isPrimary() ?? super.isPrimary();
  }

  /** The way from where the pointer went down. */
  getDelta(): Vector2 {
    // In document pixels: down at (100, 40) and now at (130, 35) gives (30, -5). Without a down
    // event the way is a default vector.
    return this.down
      ? new Vector2(this.getX() - this.down.getX(), this.getY() - this.down.getY())
      : new Vector2();
  }
}

export class PointerMoveEvent extends FollowingPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerMoveEvent");
  }

  /** Moves name no button of their own. */
  override getButton(): number {
    // A native pointermove has button -1 when no button changed. After a press of button 2 the
    // moves answer 2; without a press, -1 is raised to 0.
    return this.getPointerDownEvent()?.getButton() ?? Math.max(0, super.getButton());
  }
}

export class PointerUpEvent extends FollowingPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerUpEvent");
  }
}

export class PointerCancelEvent extends FollowingPointerEvent {
  static {
    register(this, "nuvel.ui.events.PointerCancelEvent");
  }
}
