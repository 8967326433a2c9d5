import { isDestroyed } from "./defer";

/** What a handler of a named event gets first. Components pass the event of the DOM library. */
export interface NamedEvent {
  readonly type: string;
  readonly target: unknown;
  preventDefault(): void;
  isDefaultPrevented(): boolean;
  stopPropagation(): void;
  stopImmediatePropagation(): void;
}

/** Written as a method so that handlers may declare narrower arguments. */
export type NamedEventHandler = { call(event: NamedEvent, ...args: unknown[]): unknown }["call"];

/** The named events of one object. */
export interface EventChannel {
  on(type: string, handler: NamedEventHandler, context: unknown, once: boolean): void;
  off(type: string, handler?: NamedEventHandler, context?: unknown): void;
  /** With `bubbles` the event also rises through the document, where the channel has a place in it. */
  trigger(type: string, args: readonly unknown[], bubbles: boolean): void;
  release(): void;
}

interface Registration {
  readonly type: string;
  readonly handler: NamedEventHandler;
  readonly context: unknown;
  readonly once: boolean;
}

/** The channel of objects that are not part of the document. */
export class ObjectEventChannel implements EventChannel {
  private list: readonly Registration[] = [];

  /** `onUse` hears whether a type of event has listeners, each time it gets its first or loses its last. */
  constructor(
    private readonly target: object,
    private readonly onUse?: (type: string, isUsed: boolean) => void,
  ) {}

  private get registrations(): readonly Registration[] {
    return this.list;
  }

  private set registrations(list: readonly Registration[]) {
    const old = this.list;
    this.list = list;
    if (!this.onUse) {
      return;
    }
    const [before, after] = [old, list].map((entries) => new Set(entries.map(({ type }) => type)));
    for (const type of new Set([...before, ...after])) {
      if (before.has(type) !== after.has(type)) {
        this.onUse(type, after.has(type));
      }
    }
  }

  on(type: string, handler: NamedEventHandler, context: unknown, once: boolean): void {
    this.registrations = [...this.registrations, { type, handler, context, once }];
  }

  off(type: string, handler?: NamedEventHandler, context?: unknown): void {
    this.registrations = this.registrations.filter(
      (entry) =>
        (type !== "" && entry.type !== type) ||
        (handler !== undefined && entry.handler !== handler) ||
        (context !== undefined && entry.context !== context),
    );
  }

  trigger(type: string, args: readonly unknown[]): void {
    const event = new ObjectEvent(type, this.target);
    for (const entry of this.registrations) {
      const isLive = entry.type === type && this.registrations.includes(entry);
      if (!isLive || isDestroyed(entry.context)) {
        continue;
      }
      if (entry.once) {
        this.registrations = this.registrations.filter((other) => other !== entry);
      }
      entry.handler.call(entry.context, event, ...args);
      if (event.isStopped()) {
        return;
      }
    }
  }

  release(): void {
    this.registrations = [];
  }
}

class ObjectEvent implements NamedEvent {
  private prevented = false;
  private stopped = false;

  constructor(
    readonly type: string,
    readonly target: object,
  ) {}

  preventDefault(): void {
    this.prevented = true;
  }

  isDefaultPrevented(): boolean {
    return this.prevented;
  }

  /** A plain object's event rises nowhere. */
  stopPropagation(): void {}

  stopImmediatePropagation(): void {
    this.stopped = true;
  }

  isStopped(): boolean {
    return this.stopped;
  }
}
