import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { microDefer, queue, queueFor } from "./defer";
import { NuvelObject } from "./object";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe("queued calls", () => {
  it("with equal arguments on one object run once", () => {
    const draw = vi.fn();
    const [view, other] = [{}, {}];
    expect(queue(draw, view, { page: 1 })).toBe(queue(draw, view, { page: 1 }));
    queue(draw, view, { page: 2 });
    queue(draw, other, { page: 1 });
    vi.runAllTimers();
    expect(draw.mock.calls).toEqual([[{ page: 1 }], [{ page: 2 }], [{ page: 1 }]]);
  });

  it.each([
    [500, 100],
    [100, 500],
  ])("for %i and then %i ms run once, after the shorter delay", (first, second) => {
    const draw = vi.fn();
    queueFor(first, draw, {});
    const view = {};
    queueFor(first, draw, view);
    queueFor(second, draw, view);
    draw.mockClear();
    vi.advanceTimersByTime(99);
    expect(draw).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(draw.mock.contexts.filter((context) => context === view)).toHaveLength(1);
    vi.advanceTimersByTime(1000);
    expect(draw.mock.contexts.filter((context) => context === view)).toHaveLength(1);
  });

  it("can be queued again while they run, and end with their object", () => {
    const view = new NuvelObject();
    const draw = vi.fn(() => {
      if (draw.mock.calls.length < 3) {
        queue(draw, view);
      }
    });
    queue(draw, view);
    vi.runAllTimers();
    expect(draw).toHaveBeenCalledTimes(3);
    queue(draw, view);
    view.destroy();
    vi.runAllTimers();
    expect(draw).toHaveBeenCalledTimes(3);
  });
});

it("runs a micro-deferred function after the pending continuations", async () => {
  const order: string[] = [];
  void Promise.resolve().then(() => order.push("continuation"));
  microDefer(() => order.push("deferred"));
  order.push("task");
  await Promise.resolve().then(() => {});
  expect(order).toEqual(["task", "continuation", "deferred"]);
});
