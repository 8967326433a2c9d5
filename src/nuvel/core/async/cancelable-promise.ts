import { register } from "../registry";
import { Canceled, done } from "./promise-done";

export type Resolve<T> = (value: T | PromiseLike<T>) => void;
export type Reject = (reason?: unknown) => void;

/** Stops the work of a promise and calls `confirm` once it has really stopped. */
export type CancelFunction = (confirm: () => void) => unknown;

// biome-ignore lint/suspicious/noConfusingVoidType: most executors return nothing
export type Executor<T> = (resolve: Resolve<T>, reject: Reject) => CancelFunction | void;

/**
 * The promise of the older libraries: whoever holds it can have its work stopped. Cancelling takes
 * time and may come too late, so `cancel()` returns whether it succeeded.
 */
export class CancelablePromise<T = unknown> implements Promise<T> {
  static {
    register(this, "nuvel.CancelablePromise");
  }

  static readonly Canceled = Canceled;
  private static canceled?: Canceled;

  /** The rejection reason of every cancelled promise. */
  static get PROMISE_CANCELED(): Canceled {
    // An error notes where it is made. For one that is made while this script loads, the browser would read all of
    // the script again, which takes longer than running it.
    CancelablePromise.canceled ??= new Canceled("The promise was canceled", null, "");
    return CancelablePromise.canceled;
  }

  readonly [Symbol.toStringTag] = "CancelablePromise";
  private readonly delegate: Promise<T>;
  private isSettled = false;
  private reject: Reject = () => {};
  private cancelFunction: CancelFunction = nothing;
  /** The promise that this one was derived from. */
  private parent: CancelablePromise<unknown> | null = null;

  constructor(executor: Executor<T>) {
    this.delegate = new Promise<T>((resolve, reject) => {
      this.reject = (reason) => {
        this.isSettled = true;
        reject(reason);
        if (reason instanceof Canceled) {
          // Nobody has to handle a cancellation.
          queueMicrotask(() => this.delegate.catch(nothing));
        }
      };
      let isDecided = false;
      const once =
        <V>(decide: (value: V) => void) =>
        (value: V) => {
          if (!isDecided) {
            isDecided = true;
            decide(value);
          }
        };
      try {
        const cancelFunction = executor(
          once<T | PromiseLike<T>>((value) => this.follow(value, resolve)),
          once<unknown>((reason) => this.reject(reason)),
        );
        this.cancelFunction = cancelFunction ?? this.cancelFunction;
      } catch (error) {
        this.reject(error);
      }
    });
  }

  // biome-ignore lint/suspicious/noThenProperty: this is a promise
  then<A = T, B = never>(
    onFulfilled?: ((value: T) => A | PromiseLike<A>) | null,
    onRejected?: ((reason: unknown) => B | PromiseLike<B>) | null,
  ): CancelablePromise<A | B> {
    const derived = new CancelablePromise<A | B>((resolve, reject) => {
      const handle =
        <V>(handler: (value: V) => A | B | PromiseLike<A | B>) =>
        (value: V) => {
          try {
            resolve(handler(value));
          } catch (error) {
            reject(error);
          }
        };
      this.delegate.then(
        onFulfilled ? handle(onFulfilled) : (value) => resolve(value as unknown as A),
        onRejected ? handle(onRejected) : reject,
      );
    });
    derived.parent = this;
    return derived;
  }

  catch<B = never>(
    onRejected?: ((reason: unknown) => B | PromiseLike<B>) | null,
  ): CancelablePromise<T | B> {
    return this.then(null, onRejected);
  }

  finally(onSettled?: (() => void) | null): CancelablePromise<T> {
    return this.then(
      (value) => Promise.resolve(onSettled?.()).then(() => value),
      (reason) =>
        Promise.resolve(onSettled?.()).then(() => {
          throw reason;
        }),
    );
  }

  done(
    onFulfilled?: ((value: T) => unknown) | null,
    onRejected?: ((reason: unknown) => unknown) | null,
  ): void {
    done.call(this.delegate, onFulfilled as (value: unknown) => unknown, onRejected);
  }

  /** Returns whether the promise ended cancelled. */
  async cancel(): Promise<boolean> {
    if (this.isSettled) {
      return false;
    }
    const { parent } = this;
    if (!parent || parent.isSettled) {
      return this.cancelWork();
    }
    const isParentCanceled = await parent.cancel();
    this.parent = null;
    if (isParentCanceled) {
      this.reject(CancelablePromise.PROMISE_CANCELED);
      return true;
    }
    return (await this.cancel()) || this.cancel();
  }

  private cancelWork(): Promise<boolean> {
    const { cancelFunction } = this;
    this.cancelFunction = nothing;
    try {
      const stopping = cancelFunction(() => {
        if (!this.isSettled) {
          this.reject(CancelablePromise.PROMISE_CANCELED);
        }
      });
      Promise.resolve(stopping).catch(this.reject);
    } catch (error) {
      this.reject(error);
      return Promise.resolve(false);
    }
    return this.delegate.then(
      () => false,
      (reason) => reason === CancelablePromise.PROMISE_CANCELED,
    );
  }

  /** The promise is not settled before what it was resolved with is. */
  private follow(value: T | PromiseLike<T>, resolve: (value: T) => void): void {
    if (this.isSettled) {
      return;
    }
    if (!isThenable(value)) {
      this.isSettled = true;
      resolve(value);
      return;
    }
    if (value instanceof CancelablePromise) {
      this.cancelFunction = createCancelFunction(value);
    }
    observe(value, (result: T) => this.follow(result, resolve), this.reject);
  }

  static resolve<T>(value: T | PromiseLike<T>): CancelablePromise<Awaited<T>>;
  static resolve(): CancelablePromise<void>;
  static resolve(value?: unknown): CancelablePromise<unknown> {
    return new CancelablePromise((resolve) => resolve(value));
  }

  static reject<T = never>(reason?: unknown): CancelablePromise<T> {
    return new CancelablePromise((_, reject) => reject(reason));
  }

  /**
   * A plain promise cannot be stopped: once cancelled, the result waits for its end and then rejects.
   * A wrapper that the promise resolves with hands over to the cancelable promise inside.
   */
  static fromPromise<T>(
    promise: PromiseLike<T | CancelablePromiseWrapper<T>>,
  ): CancelablePromise<T> {
    if (promise instanceof CancelablePromise) {
      return promise as CancelablePromise<T>;
    }
    return new CancelablePromise<T>((resolve, reject) => {
      let confirmCancel: (() => void) | null = null;
      let inner: CancelablePromise<T> | null = null;
      promise.then(
        (value) => {
          inner = value instanceof CancelablePromiseWrapper ? value.unwrap() : null;
          if (confirmCancel) {
            void inner?.cancel();
            confirmCancel();
          } else {
            resolve(inner ?? (value as T));
          }
        },
        (reason) => (confirmCancel ? confirmCancel() : reject(reason)),
      );
      return (confirm) => {
        confirmCancel = confirm;
      };
    });
  }

  /** The results in the order of the list. The first failure cancels the others. */
  static all<L extends readonly unknown[] | []>(
    list: L,
  ): CancelablePromise<{ -readonly [K in keyof L]: Awaited<L[K]> }> {
    type Results = { -readonly [K in keyof L]: Awaited<L[K]> };
    const members = [...list] as unknown[];
    const cancelMembers = () => Promise.all(members.map(cancelIfPossible));

    return new CancelablePromise<Results>((resolve, reject) => {
      const results = new Array<unknown>(members.length);
      let openCount = members.length;
      let answers: Promise<boolean[]> | null = null;
      if (openCount === 0) {
        resolve(results as Results);
      }
      members.forEach((member, index) => {
        observe(
          member,
          (result) => {
            results[index] = result;
            if (--openCount === 0) {
              resolve(results as Results);
            }
          },
          (reason) => {
            if (answers && reason instanceof Canceled) {
              // The promise ends when all members have answered, not with the first one cancelled.
              void answers.then(() => reject(reason));
              return;
            }
            reject(reason);
            void cancelMembers();
          },
        );
      });
      return async (confirm) => {
        answers = cancelMembers();
        if ((await answers).includes(true)) {
          confirm();
        }
      };
    });
  }

  /**
   * Runs the promises of the factory one after another until it returns none. The factory gets the
   * index and the results so far.
   */
  static sequence<T>(
    factory: (index: number, results: T[]) => PromiseLike<T> | null | undefined,
  ): CancelablePromise<T[]> {
    return new CancelablePromise<T[]>((resolve, reject) => {
      const results: T[] = [];
      let running: PromiseLike<T> | null | undefined = null;
      let confirmCancel: (() => void) | null = null;

      const next = (): void => {
        if (confirmCancel) {
          confirmCancel();
          return;
        }
        try {
          running = factory(results.length, [...results]);
        } catch (error) {
          reject(error);
          return;
        }
        if (!running) {
          resolve(results);
          return;
        }
        observe(
          running,
          (result: T) => {
            results.push(result);
            next();
          },
          reject,
        );
      };
      window.setTimeout(next, 0);

      return async (confirm) => {
        confirmCancel = confirm;
        if (await cancelIfPossible(running)) {
          confirm();
        }
      };
    });
  }

  /** Passes the outcome on. An executor that returns the result can be cancelled through the promise. */
  static delegate<T>(
    promise: PromiseLike<T>,
    resolve: (value: T) => void,
    reject: Reject,
  ): CancelFunction {
    observe(promise, resolve, reject);
    return createCancelFunction(promise);
  }
}

/** Carries a cancelable promise through a plain one, which would otherwise wait for it. */
export class CancelablePromiseWrapper<T = unknown> {
  static {
    register(this, "nuvel.CancelablePromiseWrapper");
  }

  constructor(private readonly promise: CancelablePromise<T>) {}

  unwrap(): CancelablePromise<T> {
    return this.promise;
  }
}

/** For callers that still pass callbacks beside using the promise. */
export function promiseCallbacks<P extends Promise<unknown>>(
  promise: P,
  onSuccess?: ((value: Awaited<P>) => unknown) | null,
  onError?: ((reason: unknown) => unknown) | null,
): P {
  if (onSuccess || onError) {
    promise.done(onSuccess as (value: unknown) => unknown, onError);
  }
  return promise;
}

function nothing(): void {}

function isThenable<T>(value: T | PromiseLike<T>): value is PromiseLike<T> {
  return typeof (value as PromiseLike<T> | null)?.then === "function";
}

/** Listens without deriving a promise that somebody would have to handle. */
function observe<T>(value: unknown, onFulfilled: (value: T) => void, onRejected: Reject): void {
  Promise.resolve(value as T).then(onFulfilled, onRejected);
}

async function cancelIfPossible(value: unknown): Promise<boolean> {
  return value instanceof CancelablePromise ? value.cancel() : false;
}

function createCancelFunction(promise: unknown): CancelFunction {
  return async (confirm) => {
    if (await cancelIfPossible(promise)) {
      confirm();
    }
  };
}
