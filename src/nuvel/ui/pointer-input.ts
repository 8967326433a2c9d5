import type { ListenerList } from "../core/listener-list";
import type { Component } from "./component";
import { PointerDownEvent } from "./events";
import type { Release } from "./gestures";

type AnyPointerEvent = PointerEvent | MouseEvent | TouchEvent;
/** Old web views have touch and mouse events only. */
const hasPointerEvents = () => typeof PointerEvent === "function";

export function listen<E extends Event>(
  target: EventTarget,
  type: string,
  listener: (event: E) => void,
): Release {
  target.addEventListener(type, listener as (event: Event) => void);
  return () => target.removeEventListener(type, listener as (event: Event) => void);
}

/** Calls back once for every finger of a touch event that changed. */
function listenToTouches(
  element: Element,
  type: string,
  listener: (event: TouchEvent, touch: Touch) => void,
): Release {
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

export function installPointerDown(
  component: Component,
  list: ListenerList<PointerDownEvent>,
): Release {
  const element = component.getElement();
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
      const down = PointerDownEvent.fromMouseEvent(component, event);
      if (down) {
        list.trigger(down);
      }
    }),
  );
}

/** Reports every pointer that moves over, enters or leaves the element, whether down or not. */
export function installPointer<E>(
  component: Component,
  action: "move" | "enter" | "leave",
  createEvent: (event: AnyPointerEvent, touch: Touch | null) => E,
  list: ListenerList<E>,
): Release {
  const element = component.getElement();
  const report = (event: AnyPointerEvent, touch: Touch | null = null) => {
    list.trigger(createEvent(event, touch));
  };
  return hasPointerEvents()
    ? listen(element, `pointer${action}`, (event: PointerEvent) => report(event))
    : releaseAll(
        listenToTouches(element, `touch${action}`, report),
        listen(element, `mouse${action}`, (event: MouseEvent) => report(event)),
      );
}
