import { type CancelToken, sleep } from "./async";
import { equals } from "./object";
import { isEqual } from "./protocols";

/** A function with its receiver and first arguments, which can be called later or once for many. */
export class BoundFunction<
  Context,
  Bound extends readonly unknown[],
  More extends readonly unknown[],
  Result,
> {
  private readonly args: Bound;
  private queued: Promise<Awaited<Result>> | null = null;

  constructor(
    private readonly func: (this: Context, ...args: [...Bound, ...More]) => Result,
    private readonly context: Context | null = null,
    ...args: Bound
  ) {
    this.args = args;
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (bound) =>
        bound.func === this.func && bound.context === this.context && equals(bound.args, this.args),
    );
  }

  getFunction(): (this: Context, ...args: [...Bound, ...More]) => Result {
    return this.func;
  }

  getContext(): Context | null {
    return this.context;
  }

  getArguments(): unknown[] {
    return [...this.args];
  }

  call(...more: More): Result {
    return this.func.call(this.context as Context, ...this.args, ...more);
  }

  defer(cancelToken: CancelToken | null = null, ...more: More): Promise<Awaited<Result>> {
    return this.deferFor(0, cancelToken, ...more);
  }

  /** Calls after `timeout` milliseconds, unless cancelled before. */
  async deferFor(
    timeout: number,
    cancelToken: CancelToken | null = null,
    ...more: More
  ): Promise<Awaited<Result>> {
    await sleep(timeout, cancelToken);
    return await this.call(...more);
  }

  queue(cancelToken: CancelToken | null = null, ...more: More): Promise<Awaited<Result>> {
    return this.queueFor(0, cancelToken, ...more);
  }

  /** Joins the call that is pending, with its timeout, token and arguments, or makes a new one. */
  queueFor(
    timeout: number,
    cancelToken: CancelToken | null = null,
    ...more: More
  ): Promise<Awaited<Result>> {
    this.queued ??= this.deferFor(timeout, cancelToken, ...more).finally(() => {
      this.queued = null;
    });
    return this.queued;
  }
}

/** Calls the function once the running work has finished. */
export function defer<Context, Args extends readonly unknown[], Result>(
  func: (this: Context, ...args: Args) => Result,
  context: Context | null = null,
  cancelToken: CancelToken | null = null,
  ...args: Args
): Promise<Awaited<Result>> {
  return deferFor(0, func, context, cancelToken, ...args);
}

export function deferFor<Context, Args extends readonly unknown[], Result>(
  timeout: number,
  func: (this: Context, ...args: Args) => Result,
  context: Context | null = null,
  cancelToken: CancelToken | null = null,
  ...args: Args
): Promise<Awaited<Result>> {
  return new BoundFunction<Context, Args, [], Result>(func, context, ...args).deferFor(
    timeout,
    cancelToken,
  );
}

/** As {@link queueFor}, once the running work has finished. */
export function queue<Context, Args extends readonly unknown[], Result>(
  func: (this: Context, ...args: Args) => Result,
  context: Context | null = null,
  cancelToken: CancelToken | null = null,
  ...args: Args
): Promise<Awaited<Result>> {
  return queueFor(0, func, context, cancelToken, ...args);
}

interface PendingCall {
  readonly bound: { equals(other: unknown): boolean };
  readonly completion: Promise<unknown>;
}

const pendingCalls = new WeakMap<object, PendingCall[]>();

/**
 * Merges a burst of equal requests into one call: the same function, context and equal arguments. A
 * call is pending until its result is there, so a function must not wait for its own queued call.
 */
export function queueFor<Context, Args extends readonly unknown[], Result>(
  timeout: number,
  func: (this: Context, ...args: Args) => Result,
  context: Context | null = null,
  cancelToken: CancelToken | null = null,
  ...args: Args
): Promise<Awaited<Result>> {
  const bound = new BoundFunction<Context, Args, [], Result>(func, context, ...args);
  const calls = pendingCalls.get(func) ?? [];
  const pending = calls.find((call) => call.bound.equals(bound));
  if (pending) return pending.completion as Promise<Awaited<Result>>;

  const completion = bound.deferFor(timeout, cancelToken).finally(() => {
    calls.splice(calls.indexOf(call), 1);
  });
  const call: PendingCall = { bound, completion };
  calls.push(call);
  pendingCalls.set(func, calls);
  return completion;
}
