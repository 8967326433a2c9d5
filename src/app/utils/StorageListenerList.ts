import type { IScope } from "angular";
import { ScopedListenerList } from "./bridge/ScopedListenerList";

/** A listener list that hands its last value to every new listener; null is a value, undefined is none. */
export class StorageListenerList<T = unknown> extends ScopedListenerList<T> {
  constructor(
    private value?: T,
    ...base: ConstructorParameters<typeof nuvel.ListenerList<T>>
  ) {
    super(...base);
  }

  override add(callback: (value: T) => void, context?: unknown, scope?: IScope): this {
    super.add(callback, context, scope);
    if (this.value !== undefined) callback.call(context, this.value);
    return this;
  }

  /** Listeners that are added meanwhile get the value from before. */
  override trigger(value: T): this {
    super.trigger(value);
    this.value = value;
    return this;
  }
}
