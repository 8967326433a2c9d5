/*
 * Pairs a DOM event with the component it is reported for and passes preventDefault and
 * stopPropagation on to that DOM event. Subclasses for pointers may add the pointer's context;
 * without one, getContext answers null.
 */
import { register } from "../../core/registry";
import type { Component } from "../component";
import type { InteractiveElement } from "../interactive-element";
import type { PointerContext } from "./pointers";

/** What a component's listeners get: the DOM event and the component whose list fired. Published as `Event`. */
export class UiEvent<E extends Event = Event> {
  static {
    register(this, "nuvel.ui.events.Event");
  }

  /** Swallows an event: `menu.onContextMenu().add(UiEvent.PREVENT_AND_STOP)`. */
  static readonly PREVENT_AND_STOP = (event: Pick<Event, "preventDefault" | "stopPropagation">) => {
    // Only these two methods are needed, so a native event and a wrapped one both fit.
    event.preventDefault();
    event.stopPropagation();
  };

  constructor(
    private readonly target: InteractiveElement,
    private readonly originalEvent: E,
    private readonly context: PointerContext | null = null,
  ) {}

  getTarget(): Component {
    return this.target as Component;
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
