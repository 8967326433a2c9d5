/*
 * Checks the order, the limit and the cancelling of Queue, then the stepping of Thread, and last
 * how a Range is cut out of another. The queue tests run on real timers and let pending work go on
 * with `tick`, while the thread tests replace the clock to count steps by the millisecond.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Range } from "../range";
import { CancelablePromise } from "./cancelable-promise";
import { Queue } from "./queue";
import { Thread } from "./thread";

/**
 * By the time this timer fires, the promise callbacks that were already due have run.
 */
const tick = () => new Promise((resolve) => setTimeout(resolve));

describe("a queue", () => {
  it("starts the urgent jobs first and never more than the limit", async () => {
    const queue = new Queue(2);
    const started: string[] = [];
    const finish = new Map<string, () => void>();
    const job = (name: string) => () => {
      started.push(name);
      return new Promise<string>((resolve) => finish.set(name, () => resolve(name)));
    };
    const low = queue.add(job("low"));
    void queue.add(job("high"), 5);
    void queue.add(job("middle"), 1);
    void queue.add(job("low too"));
    await tick();
    // Adding a job does not start it at once, so the first one added still falls behind the two
    // more urgent ones.
    expect(started).toEqual(["high", "middle"]);
    finish.get("middle")!();
    await tick();
    // Jobs of equal priority keep the order in which they were added.
    expect(started).toEqual(["high", "middle", "low"]);
    finish.get("low")!();
    expect(await low).toBe("low");
  });

  it("goes on after a job that fails or raises", async () => {
    const queue = new Queue();
    const first = queue.add(() => Promise.reject(new Error("failed")));
    const second = queue.add(() => {
      throw new Error("raised");
    });
    await expect(first).rejects.toThrow("failed");
    await expect(second).rejects.toThrow("raised");
    // This job gets its turn only if both failures gave their place back, since the limit is 1.
    expect(await queue.add(async () => "third")).toBe("third");
  });

  it("drops a waiting job, and keeps the place of a running one until its work ends", async () => {
    const queue = new Queue();
    let finish!: () => void;
    const running = queue.add(() => new Promise<void>((resolve) => (finish = resolve)));
    const dropped = vi.fn(async () => {});
    const next = vi.fn(async () => {});
    const waiting = queue.add(dropped);
    void queue.add(next);
    await tick();
    expect(await waiting.cancel()).toBe(true);
    // A plain promise cannot be stopped, so the cancellation is confirmed at once while the work
    // itself goes on and still counts as running.
    expect(await running.cancel()).toBe(true);
    await tick();
    expect(next).not.toHaveBeenCalled();
    finish();
    await tick();
    expect(next).toHaveBeenCalled();
    expect(dropped).not.toHaveBeenCalled();
  });

  it("cancels the work of a running job", async () => {
    const stop = vi.fn((confirm: () => void) => confirm());
    // The executor returns `stop`, which makes it the cancel function of the inner promise.
    // Cancelling the job reaches it through the work that the job returned.
    const job = new Queue().add(() => new CancelablePromise(() => stop));
    await tick();
    expect(await job.cancel()).toBe(true);
    expect(stop).toHaveBeenCalledOnce();
  });
});

describe("a thread", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it("steps at once and then every period until it is finished", () => {
    let steps = 0;
    const thread = new Thread(() => ++steps === 3, 40);
    const stopped = vi.fn();
    thread.start();
    Thread.wait(thread, stopped);
    expect(steps).toBe(1);
    // Steps come at 0, 40 and 80 milliseconds, so at 79 the third is still due.
    vi.advanceTimersByTime(79);
    expect([steps, stopped.mock.calls.length]).toEqual([2, 0]);
    vi.advanceTimersByTime(1000);
    expect([steps, stopped.mock.calls.length]).toEqual([3, 1]);
    // Without a thread, or with one that has ended, the callback runs immediately.
    Thread.wait(null, stopped);
    Thread.wait(thread, stopped);
    expect(stopped).toHaveBeenCalledTimes(3);
  });

  it("can be stopped, also by its own step", () => {
    // The step returns undefined, so it is the call of `stop` that keeps the next timer from being
    // set.
    const step = vi.fn(() => void thread.stop());
    const thread: Thread = new Thread(step, 40);
    thread.start();
    vi.advanceTimersByTime(1000);
    expect(step).toHaveBeenCalledOnce();
  });
});

// Both ends belong to a range: 0..9 without 3..5 leaves 0..2 and 6..9. A range that lies outside
// takes nothing away, and one that covers everything leaves no parts.
it.each([
  [
    [3, 5],
    [
      [0, 2],
      [6, 9],
    ],
  ],
  [[0, 9], []],
  [[12, 14], [[0, 9]]],
  [[-5, 3], [[4, 9]]],
  [[9, 20], [[0, 8]]],
])("leaves of 0..9 without %j the parts %j", ([start, end], parts) => {
  const rest = new Range(0, 9).sub(new Range(start!, end!));
  expect(rest.map((part) => [part.start, part.end])).toEqual(parts);
});
