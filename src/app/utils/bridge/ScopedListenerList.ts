import type { IScope } from "angular";

/** A listener list whose listeners may end with a scope of the older framework. */
export class ScopedListenerList<T = unknown> extends nuvel.ListenerList<T> {
  override add(callback: (value: T) => void, context?: unknown, scope?: IScope): this {
    super.add(callback, context);
    scope?.$on?.("$destroy", () => this.remove(callback, context));
    return this;
  }

  override trigger(value: T): this {
    super.trigger(value);
    return this;
  }
}
