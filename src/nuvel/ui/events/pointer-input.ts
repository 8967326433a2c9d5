/*
 * Connects a component's element to its listener lists, so that native input arrives there as
 * wrapped events. Where the platform has PointerEvent only pointer events are heard; otherwise
 * touch and mouse events are heard side by side, and one release ends both. Presses go through the
 * factories of PointerDownEvent, which also follow the pointer, while the other actions use the
 * createEvent passed in.
 */
import type { ListenerList } from "../../core/listener-list";
import type { InteractiveElement } from "../interactive-element";
import { listen, type Release } from "../listen";
import { PointerDownEvent } from "./pointer-down-event";
import type { NativePointerEvent } from "./pointer-event";

/** Old web views have touch and mouse events only. */
const hasPointerEvents = () => typeof PointerEvent === "function";

/** Calls back once for every finger of a touch event that changed. */
function listenToTouches(
  element: Element,
  type: string,
  listener: (event: TouchEvent, touch: Touch) => void,
): Release {
  // Two fingers landing in one touchstart make two calls, each with its own touch.
  return listen(element, type, (event: TouchEvent) => {
    for (const touch of event.changedTouches) {
      listener(event, touch);
    }
  });
}

function releaseAll(...releases: readonly Release[]): Release {
  return () => {
    for (const release of releases) {
      release();
    }
  };
}

/**
 * Releasing stops new presses only. A pointer already down keeps the listeners its factory added
 * until it ends.
 */
export function installPointerDown(
  component: InteractiveElement,
  list: ListenerList<PointerDownEvent>,
): Release {
  const element = component.element;
  if (hasPointerEvents()) {
    return listen(element, "pointerdown", (event: PointerEvent) => {
      list.trigger(PointerDownEvent.fromPointerEvent(component, event));
    });
  }
  return releaseAll(
    listenToTouches(element, "touchstart", (event, touch) => {
      list.trigger(PointerDownEvent.fromTouchEvent(component, event, touch));
    }),
    listen(element, "mousedown", (event: MouseEvent) => {
      // Null means the mouse event was swallowed, so the list must not be triggered for it.
      const down = PointerDownEvent.fromMouseEvent(component, event);
      if (down) {
        list.trigger(down);
      }
    }),
  );
}

/** Reports every pointer that moves over, enters or leaves the element, whether down or not. */
export function installPointer<E>(
  component: InteractiveElement,
  action: "move" | "enter" | "leave",
  createEvent: (event: NativePointerEvent, touch: Touch | null) => E,
  list: ListenerList<E>,
): Release {
  const element = component.element;
  // The touch stays null for pointer and mouse events; listenToTouches supplies it for fingers.
  const report = (event: NativePointerEvent, touch: Touch | null = null) => {
    list.trigger(createEvent(event, touch));
  };
  return hasPointerEvents()
    ? listen(element, `pointer${action}`, (event: PointerEvent) => report(event))
    : releaseAll(
        listenToTouches(element, `touch${action}`, report),
        listen(element, `mouse${action}`, (event: MouseEvent) => report(event)),
      );
}
