/*
 * Runs bound, deferred and queued calls on a fake clock, so that a delay of a minute costs no
 * time. A small cache records the names it is given, and the tests move the clock to just before
 * or up to a timeout and then read that record. The fake timers are set up before each test and
 * removed after it, so a test has to advance the clock before it awaits a result.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Cancel, CancelToken } from "./async";
import { BoundFunction, deferFor, queue, queueFor } from "./function";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

class Cache {
  readonly calls: string[] = [];

  expire(...names: readonly string[]): string {
    this.calls.push(names.join("+"));
    return `expired ${names}`;
  }
}

it("binds a receiver and arguments", () => {
  const cache = new Cache();
  const bound = new BoundFunction(cache.expire, cache, "a");
  expect(bound.call("b")).toBe("expired a,b");
  expect(bound.equals(new BoundFunction(cache.expire, cache, "a"))).toBe(true);
  expect(bound.equals(new BoundFunction(cache.expire, cache, "b"))).toBe(false);
  expect(bound.equals(new BoundFunction(cache.expire, new Cache(), "a"))).toBe(false);
  bound.getArguments().push("c");
  expect(bound.getArguments()).toEqual(["a"]);
});

it("calls later, unless cancelled before", async () => {
  const cache = new Cache();
  const { token, cancel } = CancelToken.source();
  const called = deferFor(100, cache.expire, cache, null, "a");
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when cancel() causes it.
  const cancelled = expect(deferFor(100, cache.expire, cache, token, "b")).rejects.toBeInstanceOf(
    Cancel,
  );
  await vi.advanceTimersByTimeAsync(50);
  cancel();
  await cancelled;
  expect(cache.calls).toEqual([]);
  await vi.advanceTimersByTimeAsync(50);
  expect(await called).toBe("expired a");
  expect(cache.calls).toEqual(["a"]);
});

it("merges equal requests into one call after its own timeout", async () => {
  const cache = new Cache();
  const first = queueFor(60_000, cache.expire, cache, null, "a");
  expect(queue(cache.expire, cache, null, "a")).toBe(first);
  void queue(cache.expire, cache, null, "b");
  // The request for "b" has a timeout of 0 and runs within this span. The second request for "a"
  // asked for 0 too, but joined the first and waits for its 60,000 ms.
  await vi.advanceTimersByTimeAsync(59_999);
  expect(cache.calls).toEqual(["b"]);
  await vi.advanceTimersByTimeAsync(1);
  expect(cache.calls).toEqual(["b", "a"]);
});

it("counts a call as pending until its result is there, and no longer", async () => {
  let end!: () => void;
  let calls = 0;
  const save = () => {
    calls++;
    return new Promise<void>((resolve) => {
      end = resolve;
    });
  };
  const first = queue(save);
  await vi.runAllTimersAsync();
  expect(queue(save)).toBe(first);
  // This runs as soon as `first` settles, so the pending entry must be gone by then; otherwise the
  // old promise would come back and `calls` would stay at 1.
  const next = first.then(() => queue(save));
  end();
  await vi.runAllTimersAsync();
  end();
  await next;
  expect(calls).toBe(2);
});

it("forgets a call that failed", async () => {
  const fail = vi.fn().mockRejectedValueOnce(new Error("offline")).mockResolvedValue("saved");
  const bound = new BoundFunction(fail);
  const failed = expect(bound.queue()).rejects.toThrow("offline");
  await vi.runAllTimersAsync();
  await failed;
  const saved = bound.queue();
  await vi.runAllTimersAsync();
  expect(await saved).toBe("saved");
});
