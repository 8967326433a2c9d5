/*
 * Implements an event channel over jQuery for a single event target. `on` wraps the handler in a
 * listener of its own and records the two together, so that `off` and one-time handlers can find
 * exactly that wrapper again and hand it back to jQuery. `trigger` goes through jQuery too, which
 * passes the arguments on after the event.
 */
import jQuery from "jquery";
import { isDestroyed } from "../core/defer";
import type { EventChannel, NamedEvent, NamedEventHandler } from "../core/event-channel";

interface Registration {
  readonly type: string;
  readonly handler: NamedEventHandler;
  readonly context: unknown;
  readonly listener: (event: JQuery.TriggeredEvent, ...args: unknown[]) => void;
}

/** Named events that are events of the document: those of an element, the document or the window. */
export class ElementEventChannel implements EventChannel {
  private registrations: readonly Registration[] = [];
  private readonly target: JQuery<EventTarget>;

  constructor(target: EventTarget) {
    this.target = jQuery(target as HTMLElement) as unknown as JQuery<EventTarget>;
  }

  on(type: string, handler: NamedEventHandler, context: unknown, once: boolean): void {
    const listener = (event: JQuery.TriggeredEvent, ...args: unknown[]) => {
      if (once) {
        // Dropped before the handler runs, so a one-time handler that triggers the same type again
        // is not called twice.
        this.drop((other) => other === registration);
      }
      // A destroyed context is only skipped here; its registration stays until it is dropped.
      if (!isDestroyed(context)) {
        handler.call(context, event as NamedEvent, ...args);
      }
    };
    const registration = { type, handler, context, listener };
    this.registrations = [...this.registrations, registration];
    this.target.on(type, listener as never);
  }

  off(type: string, handler?: NamedEventHandler, context?: unknown): void {
    // An empty type and left-out arguments match everything, so `off("")` drops all registrations.
    this.drop(
      (entry) =>
        (type === "" || entry.type === type) &&
        (handler === undefined || entry.handler === handler) &&
        (context === undefined || entry.context === context),
    );
  }

  trigger(type: string, args: readonly unknown[], bubbles: boolean): void {
    if (bubbles) {
      this.target.trigger(type, [...args]);
    } else {
      // `triggerHandler` neither bubbles nor runs the browser's default action.
      this.target.triggerHandler(type, [...args]);
    }
  }

  /** Takes an element out of the document, with all that the DOM library keeps about it. */
  release(): void {
    this.target.remove();
  }

  private drop(isDropped: (entry: Registration) => boolean): void {
    for (const entry of this.registrations.filter(isDropped)) {
      this.target.off(entry.type, entry.listener as never);
    }
    this.registrations = this.registrations.filter((entry) => !isDropped(entry));
  }
}
