import type { Element } from "./Element";

/** What handlers remember for the duration of one gesture. */
export class EventContext {
  private readonly attributes = new Map<string, unknown>();

  setAttribute(name: string, value: unknown): this {
    this.attributes.set(name, value);
    return this;
  }

  getAttribute(name: string): unknown {
    return this.attributes.get(name);
  }
}

/** The native events that are stopped, for all records that were made from them. */
const stoppedEvents = new WeakSet<Event>();

/** The base of all input events: a native event as seen by one element. */
export class UIEvent<Context extends EventContext | null = EventContext | null> {
  static readonly MODIFIER_SHIFT = 1;
  static readonly MODIFIER_CTRL = 2;
  static readonly MODIFIER_ALT = 4;
  static readonly MODIFIER_META = 8;

  constructor(
    protected readonly target: Element,
    protected readonly originalEvent: Event,
    protected readonly context: Context,
  ) {}

  getTarget(): Element {
    return this.target;
  }

  getOriginalEvent(): Event {
    return this.originalEvent;
  }

  getContext(): Context {
    return this.context;
  }

  // Events of old hosts have properties in place of the operations.

  preventDefault(): void {
    const event = this.originalEvent;
    if (event.preventDefault) event.preventDefault();
    else event.returnValue = false;
  }

  isDefaultPrevented(): boolean {
    return this.originalEvent.defaultPrevented || this.originalEvent.returnValue === false;
  }

  /** Also tells the other elements that see the same native event. */
  stopPropagation(): void {
    const event = this.originalEvent;
    stoppedEvents.add(event);
    if (event.stopPropagation) event.stopPropagation();
    else event.cancelBubble = true;
  }

  stopImmediatePropagation(): void {
    this.originalEvent.stopImmediatePropagation();
  }

  isPropagationStopped(): boolean {
    return stoppedEvents.has(this.originalEvent);
  }

  /** In milliseconds. */
  getTimeStamp(): number {
    return this.originalEvent.timeStamp;
  }

  /** The sum of the pressed `MODIFIER_` keys. */
  getModifiers(): number {
    const { shiftKey, ctrlKey, altKey, metaKey } = this.originalEvent as MouseEvent;
    return (
      (shiftKey ? UIEvent.MODIFIER_SHIFT : 0) |
      (ctrlKey ? UIEvent.MODIFIER_CTRL : 0) |
      (altKey ? UIEvent.MODIFIER_ALT : 0) |
      (metaKey ? UIEvent.MODIFIER_META : 0)
    );
  }

  isShiftPressed(): boolean {
    return (this.getModifiers() & UIEvent.MODIFIER_SHIFT) !== 0;
  }

  isCtrlPressed(): boolean {
    return (this.getModifiers() & UIEvent.MODIFIER_CTRL) !== 0;
  }

  isMetaPressed(): boolean {
    return (this.getModifiers() & UIEvent.MODIFIER_META) !== 0;
  }
}
