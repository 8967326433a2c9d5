import { IllegalStateError } from "./errors";
import { isEquatable, isMergeable } from "./protocols";

export type SignalHandler<T, Context = unknown> = (this: Context, value: T) => void;

export type SignalCleanUp<T> = (signal: Signal<T>) => void;

/**
 * Sets up what feeds a signal when its first handler connects. The clean-up that it returns runs
 * when the last handler goes; without one, the set-up runs only once in the signal's life.
 */
export type SignalInit<T, Owner = unknown> =
  | ((this: Owner, signal: Signal<T>) => SignalCleanUp<T>)
  | ((this: Owner, signal: Signal<T>) => void);

export interface Subscription {
  unsubscribe(): void;
}

/** One connected handler. */
class Slot {
  constructor(
    readonly func: (this: never, value: never) => void,
    readonly context: unknown,
  ) {}

  call(value: unknown): void {
    this.func.call(this.context as never, value as never);
  }
}

/**
 * Announces one kind of event of an object: handlers connect to it, and `emit` calls them in the
 * order in which they connected. A handler is known by its function together with its context, so
 * connect a method of the class, never a fresh closure that nobody can disconnect.
 */
export class Signal<T = void> {
  private static verbose = true;

  // Typed loosely inside, so that a signal of a narrower value serves where a wider one is asked for.
  private readonly onInit: ((signal: never) => unknown) | null;
  /** A handler that leaves during an emission leaves null behind, so that no walk skips a handler. */
  private handlers: (Slot | null)[] | null = null;
  private count = 0;
  private onDone: ((signal: never) => void) | null = null;
  private uninitialized = true;
  private logging: string | null = null;
  private pauseLevel = 0;
  /** The most recent value first. */
  private readonly valuesToEmit: T[] = [];
  private lastEmitted = 0;
  /** How many emissions are running, one inside the other. */
  private emissions = 0;

  constructor(onInit: SignalInit<T> | null = null) {
    this.onInit = onInit;
  }

  static setVerbose(verbose: boolean): void {
    Signal.verbose = verbose;
  }

  static isVerbose(): boolean {
    return Signal.verbose;
  }

  /** A signal that emits every value of the given ones. */
  static merge<Values extends readonly unknown[]>(
    ...signals: { readonly [Index in keyof Values]: Signal<Values[Index]> }
  ): Signal<Values[number]> {
    return new Signal<Values[number]>((merged) => {
      const forward = (value: Values[number]) => merged.emit(value);
      for (const signal of signals) signal.connect(forward);
      return () => {
        for (const signal of signals) signal.disconnect(forward);
      };
    });
  }

  /** Connecting the same pair again makes each emission call it once more. */
  connect<Context>(func: SignalHandler<T, Context>, context: Context | null = null): this {
    if (this.count === 0) this.initialize();
    this.handlers!.push(new Slot(func, context));
    this.count++;
    return this;
  }

  connectOnce<Context>(func: SignalHandler<T, Context>, context: Context | null = null): this {
    return this.isConnected(func, context) ? this : this.connect(func, context);
  }

  isConnected<Context>(func: SignalHandler<T, Context>, context: Context | null = null): boolean {
    return this.lastIndexOf(func, context) >= 0;
  }

  /** Removes the latest connection of the pair. */
  disconnect<Context>(func: SignalHandler<T, Context>, context: Context | null = null): this {
    const index = this.lastIndexOf(func, context);
    if (index < 0) return this;

    if (this.emissions > 0) this.handlers![index] = null;
    else this.handlers!.splice(index, 1);
    this.count--;
    if (this.count === 0) this.finish();
    return this;
  }

  lastIndexOf<Context>(func: SignalHandler<T, Context>, context: Context | null = null): number {
    const handlers = this.handlers;
    if (handlers === null) return -1;
    for (let i = handlers.length - 1; i >= 0; i--) {
      const slot = handlers[i];
      if (slot !== null && slot.func === func && slot.context === context) return i;
    }
    return -1;
  }

  /** Disconnects every handler. An emission that is running still reaches those it has before it. */
  clear(): this {
    if (this.count > 0) {
      this.count = 0;
      this.finish();
    }
    return this;
  }

  isEmpty(): boolean {
    return this.count === 0;
  }

  /**
   * Calls the handlers. One that throws does not stop the others: its exception goes to `onError`,
   * or else to the console.
   */
  emit(value: T, onError: ((error: unknown) => void) | null = null): this {
    // Never the same time twice: some receivers look for changes by comparing it.
    this.lastEmitted = Math.max(Date.now(), this.lastEmitted + 1);

    if (this.pauseLevel > 0) this.enqueue(value);
    else if (this.logging !== null) this.deliverLogged(this.logging, value, onError);
    else this.deliver(value, onError);
    return this;
  }

  /** Queues values from now on, until as many calls of `resume`. */
  pause(): this {
    this.pauseLevel++;
    return this;
  }

  resume(): this {
    if (this.pauseLevel < 1) throw new IllegalStateError("Signal is not paused");
    this.pauseLevel--;
    // A handler may pause the signal again: what is left then waits for the next `resume`.
    while (this.pauseLevel === 0 && this.valuesToEmit.length > 0) {
      this.emit(this.valuesToEmit.pop() as T);
    }
    return this;
  }

  isPaused(): boolean {
    return this.pauseLevel > 0;
  }

  /** The time of the latest `emit` in milliseconds since 1970; it grows with each one. */
  getLastEmitted(): number {
    return this.lastEmitted;
  }

  enableLog(label: string): this {
    this.logging = label;
    return this;
  }

  disableLog(): this {
    this.logging = null;
    return this;
  }

  // A derived signal is connected to its source only while it has handlers of its own.

  map<Result>(mapper: (value: T) => Result): Signal<Result> {
    return this.derive((derived, value) => derived.emit(mapper(value)));
  }

  filter<Result extends T>(test: (value: T) => value is Result): Signal<Result>;
  filter(test: (value: T) => boolean): Signal<T>;
  filter(test: (value: T) => boolean): Signal<T> {
    return this.derive((derived, value) => {
      if (test(value)) derived.emit(value);
    });
  }

  merge<Other>(other: Signal<Other>): Signal<T | Other> {
    return Signal.merge<[T, Other]>(this, other);
  }

  first(): Signal<T> {
    return this.take(1);
  }

  take(count: number): Signal<T> {
    let remaining = count;
    return this.derive((derived, value) => {
      derived.emit(value);
      remaining--;
      if (remaining === 0) derived.clear();
    });
  }

  /** The shape by which reactive streams wrap a signal. */
  subscribe(observer: ((value: T) => void) | { next(value: T): void }): Subscription {
    const func = typeof observer === "function" ? observer : observer.next;
    const context = typeof observer === "function" ? null : observer;
    this.connect(func, context);
    return { unsubscribe: () => void this.disconnect(func, context) };
  }

  private derive<Result>(handle: (derived: Signal<Result>, value: T) => unknown): Signal<Result> {
    return new Signal<Result>((derived) => {
      const handler = (value: T) => void handle(derived, value);
      this.connect(handler);
      return () => void this.disconnect(handler);
    });
  }

  private initialize(): void {
    this.handlers = [];
    if (!this.uninitialized) return;
    const onDone = this.onInit?.(this as never);
    this.onDone = typeof onDone === "function" ? (onDone as SignalCleanUp<never>) : null;
    this.uninitialized = false;
  }

  private finish(): void {
    this.handlers = null;
    const onDone = this.onDone;
    if (onDone === null) return;
    this.onDone = null;
    this.uninitialized = true;
    onDone(this as never);
  }

  /** Compares with the latest queued value only, so that the order of changes is kept. */
  private enqueue(value: T): void {
    const queue = this.valuesToEmit;
    if (queue.length > 0) {
      const previous = queue[0];
      if (isMergeable(value) && value.canMergeWith(previous)) {
        queue[0] = value.mergeWith(previous) as T;
        return;
      }
      if (value === previous || (isEquatable(value) && value.equals(previous))) return;
    }
    queue.unshift(value);
  }

  /** Returns how many handlers were called. */
  private deliver(value: T, onError: ((error: unknown) => void) | null): number {
    const handlers = this.handlers;
    if (handlers === null) return 0;

    let called = 0;
    // Handlers that connect during the emission lie beyond this end and wait for the next one.
    let end = handlers.length;
    this.emissions++;
    try {
      for (let i = 0; i < end; i++) {
        const slot = handlers[i];
        if (slot !== null) {
          called++;
          try {
            slot.call(value);
          } catch (error) {
            this.report(error, slot, onError);
          }
        } else if (this.emissions === 1) {
          // Only the outermost emission may move handlers, or an outer walk would lose its place.
          handlers.splice(i, 1);
          i--;
          end--;
        }
      }
    } finally {
      this.emissions--;
    }
    return called;
  }

  private deliverLogged(label: string, value: T, onError: ((error: unknown) => void) | null): void {
    console.log(`Signal '${label}':`, value);
    const start = Date.now();
    const called = this.deliver(value, onError);
    console.log(`Signal '${label}' emitted to ${called} handlers (${Date.now() - start} ms)`);
  }

  private report(error: unknown, slot: Slot, onError: ((error: unknown) => void) | null): void {
    if (onError !== null) {
      onError(error);
      return;
    }
    console.error(`Unexpected exception in signal handler: ${error}`, error);
    console.log("Failed signal and signal handler:", this, slot);
  }
}

export interface Pausable {
  pause(): unknown;
  resume(): unknown;
}

/** Holds the signals back until the operation has ended, in whatever way. */
export function whilePaused<Result>(signals: readonly Pausable[], operation: () => Result): Result {
  for (const signal of signals) signal.pause();
  try {
    return operation();
  } finally {
    for (const signal of signals) signal.resume();
  }
}

const signalGetters = new WeakSet<() => unknown>();

/** Whether a member was declared with {@link signal} and not yet read through its object. */
export function isUnreadSignal(member: PropertyDescriptor): boolean {
  return member.get !== undefined && signalGetters.has(member.get);
}

/** Declares a signal member, created when it is first read and read-only from then on. */
export function signal(target: object, key: string | symbol): void;
/** As above, with a method of the class that sets up what feeds the signal. */
export function signal<Owner extends object, T>(
  init: SignalInit<T, Owner>,
): (target: object, key: string | symbol) => void;
export function signal(
  target: object | SignalInit<unknown, object>,
  key?: string | symbol,
): unknown {
  if (key !== undefined) return declareSignal(target, key, null);
  return (owner: object, name: string | symbol) =>
    declareSignal(owner, name, target as SignalInit<unknown, object>);
}

function declareSignal(
  target: object,
  key: string | symbol,
  init: SignalInit<unknown, object> | null,
): void {
  function get(this: object): Signal<unknown> {
    const value = new Signal<unknown>(init && (init.bind(this) as SignalInit<unknown>));
    Object.defineProperty(this, key, { value });
    return value;
  }
  signalGetters.add(get);
  Object.defineProperty(target, key, { configurable: true, get });
}
