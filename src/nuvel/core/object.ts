import { AlreadyDestroyedError, IllegalStateError, UnsupportedOperationError } from "./errors";
import { type EventChannel, type NamedEventHandler, ObjectEventChannel } from "./event-channel";
import { type ListenerList, listOf } from "./listener-list";
import { type Constructor, getDisplayName, register } from "./registry";

const destroyedObjects = new WeakSet<object>();
const channels = new WeakMap<object, EventChannel>();

/**
 * The base of the older classes. It has named events, for which components use their element, and
 * an end: after `destroy()` every use of the object fails loudly instead of working on a corpse.
 */
export class NuvelObject {
  static {
    register(this, "nuvel.Object");
  }

  /** Triggered by `change()`. Classes with a more telling value trigger the list themselves. */
  onChanged(): ListenerList<unknown> {
    return listOf(this, "onChanged");
  }

  /** Triggered once, with null. */
  onDestroyed(): ListenerList<null> {
    return listOf(this, "onDestroyed");
  }

  on(type: string, handler: NamedEventHandler, context?: unknown): this {
    this.channel.on(type, handler, context ?? this, false);
    return this;
  }

  /** The handler is removed when it is called. */
  one(type: string, handler: NamedEventHandler, context?: unknown): this {
    this.channel.on(type, handler, context ?? this, true);
    return this;
  }

  /** What is left out matches everything; the type "" stands for all types. */
  off(type: string, handler?: NamedEventHandler, context?: unknown): this {
    this.channel.off(type, handler, context);
    return this;
  }

  trigger(type: string, ...args: unknown[]): this {
    this.channel.trigger(type, args, true);
    return this;
  }

  /** As `trigger`, but for this object alone: no bubbling, no default action. */
  triggerHandler(type: string, ...args: unknown[]): this {
    this.channel.trigger(type, args, false);
    return this;
  }

  change(): this {
    this.onChanged().trigger(this);
    return this;
  }

  isDestroyed(): boolean {
    return destroyedObjects.has(this);
  }

  destroy(): void {
    this.channel.off("");
    this.channel.release();
    this.onDestroyed().trigger(null).clear();
    bury(this);
  }

  private get channel(): EventChannel {
    let channel = channels.get(this);
    if (!channel) {
      channel = this.createEventChannel();
      channels.set(this, channel);
    }
    return channel;
  }

  protected createEventChannel(): EventChannel {
    return new ObjectEventChannel(this);
  }

  /** Copies the own fields of the source onto the target. */
  static extend<T extends object, S extends object>(target: T, source: S): T & S {
    return Object.assign(target, source);
  }
}

/** What destroyed objects still answer. */
const surviving = new Set<PropertyKey>(["constructor", "isDestroyed", "onDestroyed"]);

/** One prototype a class whose every member raises; it lies before the class's own prototype. */
const tombs = new WeakMap<object, object>();

function bury(object: NuvelObject): void {
  const proto = Object.getPrototypeOf(object) as object;
  const className = getDisplayName(object.constructor);
  for (const key of Reflect.ownKeys(object)) {
    const isFixed = !Object.getOwnPropertyDescriptor(object, key)?.configurable;
    if (!surviving.has(key) && !isFixed) {
      poison(object, key, className);
    }
  }
  let tomb = tombs.get(proto);
  if (!tomb) {
    tomb = Object.create(proto) as object;
    for (let p = proto; p !== Object.prototype; p = Object.getPrototypeOf(p)) {
      for (const key of Reflect.ownKeys(p)) {
        if (!surviving.has(key) && !Object.hasOwn(tomb, key)) {
          poison(tomb, key, className);
        }
      }
    }
    tombs.set(proto, tomb);
  }
  Object.setPrototypeOf(object, tomb);
  destroyedObjects.add(object);
  Object.freeze(object);
}

function poison(holder: object, key: PropertyKey, className: string): void {
  const fail = (): never => {
    throw new AlreadyDestroyedError(`${className} has been destroyed: ${String(key)} was used`);
  };
  let described: PropertyDescriptor | undefined;
  for (let p = holder; p && !described; p = Object.getPrototypeOf(p)) {
    described = Object.getOwnPropertyDescriptor(p, key);
  }
  const isMethod = typeof described?.value === "function";
  Object.defineProperty(
    holder,
    key,
    isMethod ? { value: fail, configurable: true } : { get: fail, set: fail, configurable: true },
  );
}

/** Links two constructor functions so that the first inherits all methods of the second. */
export function inherit(subclass: Constructor, baseClass: Constructor): void {
  Object.setPrototypeOf(subclass, baseClass);
  Object.setPrototypeOf(subclass.prototype, baseClass.prototype);
}

/** Stands in a slot that subclasses must fill. */
export function abstractMethod(): never {
  throw new IllegalStateError("An abstract method was called: the subclass must define it");
}

/** Stands in the slot of an operation that the class does not offer. */
export function unsupportedOperation(): never {
  throw new UnsupportedOperationError("The operation is not supported");
}

/** Does nothing. The default of optional callbacks. */
export function nopMethod(): undefined {
  return undefined;
}
