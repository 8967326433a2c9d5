import { describe, expect, it, vi } from "vitest";
import {
  CancelablePromise,
  CancelablePromiseWrapper,
  type Reject,
  type Resolve,
} from "./cancelable-promise";

const { PROMISE_CANCELED } = CancelablePromise;

/** A promise whose work is in the test's hands; its work stops when the test says so. */
function work<T = string>() {
  let resolve!: Resolve<T>;
  let reject!: Reject;
  const stop = vi.fn((confirm: () => void) => confirm());
  const promise = new CancelablePromise<T>((onResolve, onReject) => {
    resolve = onResolve;
    reject = onReject;
    return stop;
  });
  return { promise, resolve, reject, stop };
}

const outcome = (promise: PromiseLike<unknown>) =>
  promise.then(
    (value) => value,
    (reason) => reason,
  );

describe("cancelling", () => {
  it("stops the work once and rejects with the one reason", async () => {
    const { promise, stop } = work();
    stop.mockImplementation((confirm) => void setTimeout(confirm));
    expect(await Promise.all([promise.cancel(), promise.cancel()])).toEqual([true, true]);
    expect(await outcome(promise)).toBe(PROMISE_CANCELED);
    expect(stop).toHaveBeenCalledOnce();
    expect(await promise.cancel()).toBe(false);
  });

  it("comes too late for a settled promise", async () => {
    const { promise, resolve, stop } = work();
    resolve("done");
    expect(await promise.cancel()).toBe(false);
    expect(stop).not.toHaveBeenCalled();
    expect(await promise).toBe("done");
  });

  it("answers false when the work ends before it is stopped", async () => {
    const { promise, resolve, stop } = work();
    stop.mockImplementation(() => resolve("done"));
    expect(await promise.cancel()).toBe(false);
  });

  it("turns a failing cancel function into the promise's failure", async () => {
    const error = new Error("stuck");
    const { promise, stop } = work();
    stop.mockImplementation(() => {
      throw error;
    });
    expect(await promise.cancel()).toBe(false);
    expect(await outcome(promise)).toBe(error);
  });

  it("of a derived promise cancels its source first", async () => {
    const { promise, stop } = work();
    const next = vi.fn();
    const derived = promise.then(next).then(next);
    expect(await derived.cancel()).toBe(true);
    expect(stop).toHaveBeenCalledOnce();
    expect(next).not.toHaveBeenCalled();
    expect(await outcome(derived)).toBe(PROMISE_CANCELED);
  });

  it("reaches the work that a handler has started", async () => {
    const second = work();
    const derived = CancelablePromise.resolve(1).then(() => second.promise);
    await Promise.resolve().then(() => {});
    expect(await derived.cancel()).toBe(true);
    expect(second.stop).toHaveBeenCalledOnce();
  });
});

describe("a plain promise made cancelable", () => {
  it("rejects when the plain one has ended", async () => {
    let finish!: (value: string) => void;
    const promise = CancelablePromise.fromPromise(
      new Promise<string>((resolve) => (finish = resolve)),
    );
    const settled = vi.fn();
    void outcome(promise).then(settled);
    const answer = promise.cancel();
    await new Promise((resolve) => setTimeout(resolve));
    expect(settled).not.toHaveBeenCalled();
    finish("late");
    expect(await answer).toBe(true);
    expect(await outcome(promise)).toBe(PROMISE_CANCELED);
  });

  it("hands over to the cancelable promise in a wrapper", async () => {
    const inner = work();
    const promise = CancelablePromise.fromPromise(
      Promise.resolve(new CancelablePromiseWrapper(inner.promise)),
    );
    await Promise.resolve();
    expect(await promise.cancel()).toBe(true);
    expect(inner.stop).toHaveBeenCalledOnce();
  });
});

describe("all", () => {
  it("gives the results in the order of the list", async () => {
    const [a, b] = [work<string>(), work<number>()];
    const all = CancelablePromise.all([a.promise, b.promise, 3]);
    b.resolve(2);
    a.resolve("1");
    expect(await all).toEqual(["1", 2, 3]);
    expect(await CancelablePromise.all([])).toEqual([]);
  });

  it("cancels the others when one fails", async () => {
    const [a, b] = [work(), work()];
    const all = CancelablePromise.all([a.promise, b.promise]);
    a.reject("broken");
    expect(await outcome(all)).toBe("broken");
    expect(b.stop).toHaveBeenCalledOnce();
  });

  it("is cancelled when every member has answered", async () => {
    const [a, b] = [work(), work()];
    let confirmLast!: () => void;
    b.stop.mockImplementation((confirm) => {
      confirmLast = confirm;
    });
    const all = CancelablePromise.all([a.promise, b.promise]);
    const settled = vi.fn();
    void outcome(all).then(settled);
    const answer = all.cancel();
    await outcome(a.promise);
    await new Promise((resolve) => setTimeout(resolve));
    expect(settled).not.toHaveBeenCalled();
    confirmLast();
    expect(await answer).toBe(true);
  });
});

describe("a sequence", () => {
  it("runs one step after another until there is none", async () => {
    const steps: [number, number[]][] = [];
    const sequence = CancelablePromise.sequence<number>((index, results) => {
      steps.push([index, results]);
      return index < 2 ? Promise.resolve(index * 10) : null;
    });
    expect(steps).toEqual([]);
    expect(await sequence).toEqual([0, 10]);
    expect(steps).toEqual([
      [0, []],
      [1, [0]],
      [2, [0, 10]],
    ]);
  });

  it("starts no further step once cancelled", async () => {
    let finish!: () => void;
    const factory = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
    const sequence = CancelablePromise.sequence(factory);
    await expect.poll(() => factory).toHaveBeenCalled();
    const answer = sequence.cancel();
    finish();
    expect(await answer).toBe(true);
    expect(factory).toHaveBeenCalledOnce();
  });
});

it("ends a chain loudly, but not for a cancellation", async () => {
  vi.useFakeTimers();
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  try {
    Promise.reject(PROMISE_CANCELED).done();
    Promise.reject(new Error("handled")).done(null, () => {});
    await vi.advanceTimersByTimeAsync(0);
    expect(log).not.toHaveBeenCalled();
    const error = new Error("nobody took it");
    CancelablePromise.reject(error).done();
    await Promise.resolve()
      .then(() => {})
      .then(() => {})
      .then(() => {});
    expect(log).toHaveBeenCalledWith("Unhandled promise reject:", error);
    expect(() => vi.runAllTimers()).toThrow(error);
  } finally {
    vi.useRealTimers();
    log.mockRestore();
  }
});
