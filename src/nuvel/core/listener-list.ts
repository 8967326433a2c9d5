import { defer, isDestroyed } from "./defer";
import { register } from "./registry";

/** Written as a method so that lists of a wider value accept listeners of a narrower one. */
export type Listener<T> = { call(value: T): void }["call"];

interface Entry<T> {
  readonly listener: Listener<T>;
  readonly context: unknown;
  readonly once: boolean;
}

/**
 * Called on the owner when the list gets its first listener; `done` gets what it returns. A method for the
 * same reason as the listener: a list of a narrower value then passes for one of a wider.
 */
export type InitHook<T, O = unknown, H = unknown> = {
  call(this: O, list: ListenerList<T>): H;
}["call"];
export type DoneHook<O = unknown, H = unknown> = (this: O, handle: H) => void;

/**
 * The observer of the older libraries. Objects publish each of their events as an accessor that
 * returns such a list: `cart.onChanged().add(this.update, this)`.
 */
export class ListenerList<T = unknown> {
  static {
    register(this, "nuvel.ListenerList");
  }

  /** While a pass runs, removed listeners leave an empty slot so that no other is skipped. */
  private slots: (Entry<T> | null)[] = [];
  private listenerCount = 0;
  private runningPasses = 0;
  private handle: unknown;

  constructor(
    private readonly owner?: unknown,
    private readonly name = "",
    private readonly init?: InitHook<T>,
    private readonly done?: DoneHook,
  ) {}

  getName(): string {
    return this.name;
  }

  add(listener: Listener<T>, context?: unknown): this {
    return this.insert({ listener, context, once: false });
  }

  /** The listener is removed when it is called. */
  addOnce(listener: Listener<T>, context?: unknown): this {
    return this.insert({ listener, context, once: true });
  }

  remove(listener: Listener<T>, context?: unknown): this {
    const index = this.slots.findIndex(
      (entry) => entry?.listener === listener && entry.context === context,
    );
    if (index >= 0) {
      this.empty(index);
      this.compact();
    }
    return this;
  }

  trigger(value: T): this {
    const count = this.slots.length;
    this.runningPasses++;
    try {
      for (let i = 0; i < count; i++) {
        this.call(i, value);
      }
    } finally {
      this.runningPasses--;
      this.compact();
    }
    return this;
  }

  clear(): this {
    for (let i = 0; i < this.slots.length; i++) {
      this.empty(i);
    }
    this.compact();
    return this;
  }

  isEmpty(): boolean {
    return this.listenerCount === 0;
  }

  private insert(entry: Entry<T>): this {
    this.slots.push(entry);
    if (this.listenerCount++ === 0) {
      this.handle = this.init?.call(this.owner, this);
    }
    return this;
  }

  private call(index: number, value: T): void {
    const entry = this.slots[index];
    if (!entry) {
      return;
    }
    const { listener, context, once } = entry;
    const isOrphaned = isDestroyed(context);
    if (isOrphaned || once) {
      this.empty(index);
    }
    if (isOrphaned) {
      return;
    }
    try {
      listener.call(context, value);
    } catch (error) {
      defer(this.report, this, entry, error);
    }
  }

  /** Raised in a task of its own, the error reaches the global handler and no innocent caller. */
  private report({ listener, context }: Entry<T>, error: unknown): never {
    console.error(
      "Unexpected exception while %o tried to call %o bound to %o",
      this,
      listener,
      context,
    );
    throw error;
  }

  private empty(index: number): void {
    if (!this.slots[index]) {
      return;
    }
    this.slots[index] = null;
    if (--this.listenerCount === 0) {
      const { handle } = this;
      this.handle = undefined;
      this.done?.call(this.owner, handle);
    }
  }

  private compact(): void {
    if (this.runningPasses === 0 && this.slots.length > this.listenerCount) {
      this.slots = this.slots.filter((entry) => entry !== null);
    }
  }

  /** Makes an accessor that is installed on a class under the list's name. */
  static create<T, O extends object = object, H = unknown>(
    name: string,
    init?: InitHook<T, O, H>,
    done?: DoneHook<O, H>,
  ): (this: O) => ListenerList<T> {
    return function accessor() {
      return listOf<T, O, H>(this, name, init, done);
    };
  }
}

/** Outside the objects, so that a destroyed one, which is frozen, still answers `onDestroyed()`. */
const listsOfObjects = new WeakMap<object, Map<string, ListenerList<never>>>();

/** The list of that name of an object, made on the first call. */
export function listOf<T, O extends object = object, H = unknown>(
  owner: O,
  name: string,
  init?: InitHook<T, O, H>,
  done?: DoneHook<O, H>,
): ListenerList<T> {
  let lists = listsOfObjects.get(owner);
  if (!lists) {
    lists = new Map();
    listsOfObjects.set(owner, lists);
  }
  const existing = lists.get(name);
  if (existing) {
    return existing as unknown as ListenerList<T>;
  }
  const list = new ListenerList<T>(owner, name, init as InitHook<T>, done as DoneHook);
  lists.set(name, list as unknown as ListenerList<never>);
  return list;
}

/** Empties all lists of an object but the named one, so that their sources close. */
export function clearLists(owner: object, exceptName: string): void {
  for (const [name, list] of listsOfObjects.get(owner) ?? []) {
    if (name !== exceptName) {
      list.clear();
    }
  }
}
