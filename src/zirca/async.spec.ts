/*
 * Drives cancellation, delays and the job queue on a fake clock. Work therefore starts only when a
 * test advances the timers, and promise reactions run in between, which makes the order of events
 * repeatable. The queue cases use runners that finish on command, so that running and waiting
 * counts can be read at a chosen moment.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Cancel, CancelToken, Queue, sleep } from "./async";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

describe("a cancel token", () => {
  it("keeps the first reason", async () => {
    const { token, cancel } = CancelToken.source();
    token.throwIfRequested();
    cancel("stop");
    cancel("too late");
    expect(String(await token.promise)).toBe("Cancel: stop");
    // What is thrown is the very `Cancel` that the token holds, not a copy or an `Error`, so the
    // check is by identity.
    expect(() => token.throwIfRequested()).toThrow(expect.toSatisfy((r) => r === token.reason));
    // An empty message prints like a missing one, while 5 is turned into text.
    expect([new Cancel(), new Cancel(""), new Cancel(5)].map(String)).toEqual([
      "Cancel",
      "Cancel",
      "Cancel: 5",
    ]);
  });

  it("follows the first of several", async () => {
    const [a, b, c] = [CancelToken.source(), CancelToken.source(), CancelToken.source()];
    const race = CancelToken.race([a.token, b.token, c.token]);
    b.cancel("b");
    a.cancel("a");
    // The race settles on the cancellation requested first, not on the order in which the tokens
    // were listed.
    expect((await race.promise).message).toBe("b");
    // Here the tokens are already cancelled, so the reason is present without waiting and list
    // order decides: `a` stands before `b`.
    expect(CancelToken.race([c.token, a.token, b.token]).reason?.message).toBe("a");
  });
});

it.each([
  ["before the call", 0],
  ["during the delay", 50],
])("a delay ends when it is cancelled %s", async (_, after) => {
  const { token, cancel } = CancelToken.source();
  if (after === 0) cancel();
  else setTimeout(cancel, after);
  // The rejection handler is attached before time moves, otherwise the rejection would count as
  // unhandled.
  const delay = expect(sleep(after * 2, token)).rejects.toBeInstanceOf(Cancel);
  await vi.advanceTimersByTimeAsync(after);
  await delay;
  // In the second case the delay lasts 100 and the cancellation comes at 50, so an empty timer
  // list proves that the pending timeout was cleared.
  expect(vi.getTimerCount()).toBe(0);
});

describe("a queue", () => {
  /** A runner whose end the test decides. */
  function job(name: string, started: string[]) {
    let end!: (result: string) => void;
    let tokenOfRunner: CancelToken | undefined;
    const result = new Promise<string>((resolve) => {
      end = resolve;
    });
    return {
      run: (token: CancelToken) => {
        tokenOfRunner = token;
        started.push(name);
        return result;
      },
      end: () => end(name),
      isCancelled: () => tokenOfRunner?.reason !== undefined,
    };
  }

  it("runs the highest priority first, and no more jobs than allowed", async () => {
    const started: string[] = [];
    const queue = new Queue(1);
    const jobs = ["low", "high", "high too"].map((name) => job(name, started));
    // All three jobs are added before the queue's first timer fires, so priority decides rather
    // than the order of adding.
    const results = jobs.map(({ run }, index) =>
      queue.add(run, null, { getPriority: () => (index === 0 ? 0 : 5) }),
    );

    await vi.runAllTimersAsync();
    expect([started, queue.getRunning(), queue.getWaiting()]).toEqual([["high"], 1, 2]);
    // Ending a job frees its place, and the next one starts in a promise reaction, hence the wait
    // after each end.
    for (const { end } of [jobs[1], jobs[2], jobs[0]]) {
      end();
      await vi.runAllTimersAsync();
    }
    expect(started).toEqual(["high", "high too", "low"]);
    expect(await Promise.all(results)).toEqual(["low", "high", "high too"]);
  });

  it("drops a waiting job and tells a running one when they are cancelled", async () => {
    const started: string[] = [];
    const queue = new Queue();
    const [running, waiting] = [job("running", started), job("waiting", started)];
    const [a, b] = [CancelToken.source(), CancelToken.source()];
    const result = queue.add(running.run, a.token);
    const dropped = expect(queue.add(waiting.run, b.token)).rejects.toBeInstanceOf(Cancel);
    await vi.runAllTimersAsync();

    a.cancel();
    b.cancel();
    await dropped;
    // The cancelled runner still occupies its place until it ends, while the waiting job has left
    // the list without starting.
    expect([running.isCancelled(), queue.getRunning(), queue.getWaiting()]).toEqual([true, 1, 0]);
    running.end();
    expect(await result).toBe("running");
    expect([started, queue.getRunning()]).toEqual([["running"], 0]);
  });

  it("goes on after a job that throws", async () => {
    const queue = new Queue();
    // The runner is called inside a promise reaction, so its throw becomes a rejection of this one
    // result and still frees the place for the next job.
    const failed = expect(
      queue.add(() => {
        throw new Error("damaged");
      }),
    ).rejects.toThrow("damaged");
    const next = queue.add(() => "next");
    await vi.runAllTimersAsync();
    await failed;
    expect(await next).toBe("next");
  });
});
