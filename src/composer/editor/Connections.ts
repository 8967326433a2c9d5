/*
 * Gathers subscriptions so that one `clear` ends them all, after which the object can be used
 * again.
 */
import type { Signal } from "@/zirca/Signal";

/** Connections to signals that end together. */
export class Connections {
  private subscriptions: { unsubscribe(): void }[] = [];

  add<Value>(source: Signal<Value>, handler: (value: Value) => void): this {
    this.subscriptions.push(source.subscribe(handler));
    return this;
  }

  clear(): this {
    // `splice(0)` empties the list first, so a second `clear` does not unsubscribe anything twice.
    for (const subscription of this.subscriptions.splice(0)) subscription.unsubscribe();
    return this;
  }
}
