import { IllegalArgumentError } from "./errors";
import { equals } from "./values";

/** Any function that can be called later with the arguments given now. */
export type Callback<A extends unknown[] = never[]> = (...args: A) => unknown;

interface PendingCall {
  readonly timer: number;
  readonly delay: number;
  readonly func: Callback;
  readonly args: readonly unknown[];
}

/** Whether an object, of this toolkit or any other with the same convention, has been destroyed. */
export function isDestroyed(value: unknown): boolean {
  const { isDestroyed: test } = (value ?? {}) as { isDestroyed?: unknown };
  return typeof test === "function" && test.call(value) === true;
}

/** Calls the function in a later task. */
export function defer<A extends unknown[]>(
  func: Callback<A>,
  context?: unknown,
  ...args: A
): number {
  return window.setTimeout(() => func.apply(context, args), 0);
}

/** Calls the function after the promise continuations that are pending now, before the next task. */
export function microDefer(func: () => void): void {
  queueMicrotask(func);
}

/** Calls without a context share one list. */
const noContext = {};
const pendingCalls = new WeakMap<object, PendingCall[]>();

/** Calls the function in a later task, once for all equal calls until then. */
export function queue<A extends unknown[]>(
  func: Callback<A>,
  context?: object | null,
  ...args: A
): number {
  return queueFor(0, func, context, ...args);
}

/** As `queue`, after a delay in milliseconds. The shortest delay of equal calls holds. */
export function queueFor<A extends unknown[]>(
  delay: number,
  func: Callback<A>,
  context?: object | null,
  ...args: A
): number {
  if (!func) {
    throw new IllegalArgumentError("func must be set");
  }
  const owner = context ?? noContext;
  const calls = pendingCalls.get(owner) ?? [];
  pendingCalls.set(owner, calls);
  const isSame = (call: PendingCall) => call.func === func && equals(call.args, args);

  const index = calls.findIndex(isSame);
  const pending = calls[index];
  if (pending && pending.delay <= delay) {
    return pending.timer;
  }
  if (pending) {
    window.clearTimeout(pending.timer);
    calls.splice(index, 1);
  }
  const timer = window.setTimeout(() => {
    for (let i = calls.length - 1; i >= 0; i--) {
      if (isSame(calls[i]!)) {
        calls.splice(i, 1);
      }
    }
    if (!isDestroyed(context)) {
      func.apply(context, args);
    }
  }, delay);
  calls.push({ timer, delay, func: func as Callback, args });
  return timer;
}

/** What the function starts (listeners, timers) does not make the application check all its views for changes. */
export function runUnobserved(func: () => void): void {
  const { Zone } = globalThis as { Zone?: { root: { run(func: () => void): void } } };
  if (Zone) {
    Zone.root.run(func);
  } else {
    func();
  }
}

/** Waits for the work, but no longer than the milliseconds: it then goes on. Returns whether it has ended. */
export async function waitAtMost(work: PromiseLike<unknown>, longest: number): Promise<boolean> {
  let timer = 0;
  const late = new Promise<false>((resolve) => {
    timer = window.setTimeout(resolve, longest, false);
  });
  try {
    return await Promise.race([work.then(() => true), late]);
  } finally {
    window.clearTimeout(timer);
  }
}

/** The result of the function, or the fallback when it raises. */
export function tryCall<T, F = undefined>(func: () => T, fallback?: F): T | F {
  try {
    return func();
  } catch {
    return fallback as F;
  }
}

let globalCount = 0;

/** Gives the function a global name by which markup can call it. */
export function makeGlobal(func: Callback): string {
  const name = `nuvel_global_${++globalCount}`;
  (globalThis as Record<string, unknown>)[name] = func;
  return name;
}

/**
 * Lets the page answer and draw in between: what follows is a task of its own. Promises alone would let neither in, and
 * timers wait for at least 4 ms.
 */
export function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}
