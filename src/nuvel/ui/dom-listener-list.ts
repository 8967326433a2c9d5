import { type ListenerList, listOf } from "../core/listener-list";
import { UiEvent } from "./events/ui-event";
import type { InteractiveElement } from "./interactive-element";
import { listen, type Release, release } from "./listen";

type EventClass<E> = new (target: InteractiveElement, event: never) => E;

/** The list of a component that tells of the document events of one name. */
export function domList<E>(
  component: InteractiveElement,
  listName: string,
  eventName: string,
  eventClass: EventClass<E>,
  onContainer = false,
): ListenerList<E> {
  return listOf<E, InteractiveElement, Release>(
    component,
    listName,
    function (list) {
      const target = onContainer ? this.container : this.element;
      return listen(target, eventName, (event) => {
        list.trigger(new eventClass(this, event as never));
      });
    },
    release,
  );
}

/** An accessor for the events of one name on the element, or on its container. */
export function createDOMListenerList<E = UiEvent>(
  listName: string,
  eventName: string,
  eventClass: EventClass<E> = UiEvent as unknown as EventClass<E>,
  onContainer = false,
): (this: InteractiveElement) => ListenerList<E> {
  return function accessor() {
    return domList(this, listName, eventName, eventClass, onContainer);
  };
}

/** Keys that are pressed while the component or something inside it has the focus. */
export function keysOf(component: InteractiveElement): ListenerList<UiEvent<KeyboardEvent>> {
  return domList(component, "onKeyDown", "keydown", UiEvent<KeyboardEvent>);
}

/** Presses by mouse, finger or, on what the browser takes for a button, by key. */
export function clicksOf(component: InteractiveElement): ListenerList<UiEvent<MouseEvent>> {
  return domList(component, "onClick", "click", UiEvent<MouseEvent>);
}
