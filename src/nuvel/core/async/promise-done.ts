import { defer } from "../defer";
import { Exception } from "../errors";
import { register } from "../registry";

type OnFulfilled<T> = ((value: T) => unknown) | null;
type OnRejected = ((reason: unknown) => unknown) | null;

declare global {
  interface Promise<T> {
    /** Ends a chain: a failure that no handler takes reaches the global error handler. */
    done(onFulfilled?: OnFulfilled<T>, onRejected?: OnRejected): void;
  }
}

/** The reason with which cancelled promises reject. It is no error: nobody shows or reports it. */
export class Canceled extends Exception {
  static {
    register(this, "nuvel.CancelablePromise.Canceled");
  }
}

export function done<T>(
  this: PromiseLike<T>,
  onFulfilled?: OnFulfilled<T>,
  onRejected?: OnRejected,
): void {
  this.then(onFulfilled, onRejected).then(undefined, (error: unknown) => {
    if (error instanceof Canceled) {
      return;
    }
    console.error("Unhandled promise reject:", error);
    defer(() => {
      throw error;
    });
  });
}

// A framework may have replaced the global promise; async functions still return the native one.
const nativePrototype = Object.getPrototypeOf((async () => {})()) as object;
for (const prototype of new Set([nativePrototype, Promise.prototype])) {
  Object.defineProperty(prototype, "done", { value: done, writable: true, configurable: true });
}
