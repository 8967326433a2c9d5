/*
 * Checks signals through their public methods: handlers connect, values are emitted, and what
 * arrives in a plain array is compared with the expected list. Tables of cases drive the groups
 * about changes during an emission, paused signals and derived signals, so a new case there is one
 * more row. Two small value types give the paused signal something to merge or to find equal.
 * Spies on the console reach beyond a single test, so they are put back after it.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { IllegalStateError } from "./errors";
import { isEqual } from "./protocols";
import { Signal, signal } from "./Signal";

/** Connects a collector and returns what it received. */
function valuesOf<T>(source: Signal<T>): T[] {
  const values: T[] = [];
  // The array is handed out still empty and fills as the source emits, so callers connect first
  // and compare later.
  source.connect((value) => void values.push(value));
  return values;
}

/** Stands for a change of one target; changes of the same target merge. */
class Change {
  constructor(
    readonly target: string,
    readonly visibility: number,
  ) {}

  /**
   * Asked of the value being emitted, with the latest queued one as `previous`; true lets the
   * merged change replace that one in the queue.
   */
  canMergeWith(previous: Change): boolean {
    return this.target === previous.target;
  }

  /**
   * The larger visibility wins whichever came first: 1 after 2 for the same target gives 2.
   */
  mergeWith(previous: Change): Change {
    return new Change(this.target, Math.max(this.visibility, previous.visibility));
  }
}

class Size {
  constructor(readonly side: number) {}

  /**
   * Lets a paused signal find two separately built sizes equal, as when `new Size(1)` follows
   * another of side 1.
   */
  equals(other: unknown): boolean {
    return isEqual(this, other, (size) => size.side === this.side);
  }
}

afterEach(() => {
  // Without this a silenced console would stay silenced in the tests that follow.
  vi.restoreAllMocks();
});

describe("handlers", () => {
  it("are known by function and context, and the latest connection goes first", () => {
    const source = new Signal<string>();
    const calls: string[] = [];
    class Receiver {
      constructor(readonly name: string) {}
      receive(value: string) {
        calls.push(this.name + value);
      }
    }
    const a = new Receiver("a");
    const b = new Receiver("b");

    source.connect(a.receive, a).connect(b.receive, b).connect(a.receive, a);
    // From a, b, a: `connectOnce` finds b and adds nothing, and the first `disconnect` takes the
    // later a at index 2. The second passes no context, so it looks for null and matches no slot.
    // That leaves a, b.
    source.connectOnce(b.receive, b).disconnect(a.receive, a).disconnect(a.receive);
    source.emit("1");

    expect(calls).toEqual(["a1", "b1"]);
    expect(source.lastIndexOf(b.receive, b)).toBe(1);
    expect(source.lastIndexOf(b.receive)).toBe(-1);
  });

  it("that throw don't stop the others", () => {
    const error = vi.spyOn(console, "error").mockReturnValue();
    // The failure report also writes the signal and its slot to `console.log`.
    vi.spyOn(console, "log").mockReturnValue();
    const failure = new IllegalStateError("no");
    const source = new Signal<number>().connect(() => {
      throw failure;
    });
    // Connected after the handler that throws, so its values prove that the walk goes on past the
    // exception.
    const values = valuesOf(source);
    const onError = vi.fn();

    source.emit(1);
    expect(error).toHaveBeenCalledWith(
      "Unexpected exception in signal handler: IllegalStateError: no",
      failure,
    );
    source.emit(2, onError);
    expect(onError).toHaveBeenCalledExactlyOnceWith(failure);
    expect(values).toEqual([1, 2]);
  });
});

describe("handlers that change the signal while it emits", () => {
  /** Emits twice to the handlers a, b and c, where b acts once; returns who was called each time. */
  function emitTwice(act: (source: Signal, on: Record<string, () => void>) => void): string[] {
    const source = new Signal();
    let called: string[] = [];
    let acted = false;
    const handler = (name: string) => () => {
      called.push(name);
      if (name !== "b" || acted) return;
      // Set before acting, because the case that emits again calls b a second time, and b would
      // otherwise act without end.
      acted = true;
      act(source, on);
    };
    const on = { a: handler("a"), b: handler("b"), c: handler("c"), new: handler("new") };
    source.connect(on.a).connect(on.b).connect(on.c);

    return [1, 2].map(() => {
      called = [];
      source.emit();
      return called.join(" ");
    });
  }

  // The two texts are the calls of the emission in which b acts and of the next one. A walk holds
  // on to its array, so `clear` still lets c run, and a new handler lies beyond its end. In the
  // last row the inner emission passes over a's null and calls b and c; then the outer one goes on
  // to c, which gives "a b b c c".
  it.each<[string, (source: Signal, on: Record<string, () => void>) => void, string, string]>([
    ["connect one", (source, on) => source.connect(on.new), "a b c", "a b c new"],
    ["disconnect the next", (source, on) => source.disconnect(on.c), "a b", "a b"],
    ["disconnect an earlier one", (source, on) => source.disconnect(on.a), "a b c", "b c"],
    ["disconnect all", (source) => source.clear(), "a b c", ""],
    [
      "disconnect an earlier one and emit again",
      (source, on) => source.disconnect(on.a).emit(),
      "a b b c c",
      "b c",
    ],
  ])("%s", (_, act, during, after) => {
    expect(emitTwice(act)).toEqual([during, after]);
  });
});

describe("the feed of a signal", () => {
  it("is set up for the first handler and ends with the last", () => {
    const log: string[] = [];
    const handler = () => {};
    const source = new Signal<string>((self) => {
      log.push("start");
      // The first handler is added after the set-up returns, so the list is still empty here.
      self.emit("nobody hears this");
      return () => void log.push("end");
    });

    // Neither call finds a handler, so neither set-up nor clean-up runs.
    source.clear().disconnect(handler);
    // The pair is connected twice and removed once; one connection is left, which keeps the feed
    // alive.
    source.connect(handler).connect(handler).disconnect(handler);
    expect(log).toEqual(["start"]);
    source.disconnect(handler).connect(handler).clear();
    expect(log).toEqual(["start", "end", "start", "end"]);
  });

  it("is set up once when it needs no clean-up, and again after a failure", () => {
    const onInit = vi.fn<() => void>().mockImplementationOnce(() => {
      throw new IllegalStateError("not yet");
    });
    const source = new Signal(onInit);
    const handler = () => {};

    // The exception leaves `connect` before the handler is counted, so the signal stays empty and
    // the next `connect` tries the set-up again.
    expect(() => source.connect(handler)).toThrow("not yet");
    expect(source.isEmpty()).toBe(true);
    // The second call of `onInit` returns nothing, so losing the last handler does not reset the
    // signal and the final `connect` skips the set-up.
    source.connect(handler).disconnect(handler).connect(handler);
    expect(onInit).toHaveBeenCalledTimes(2);
  });
});

describe("a paused signal", () => {
  const a = new Size(1);
  const b = new Size(2);

  it.each<[string, unknown[], unknown[]]>([
    ["drops a repeated value", [a, a, new Size(1)], [a]],
    ["compares with the latest value only", [a, b, a], [a, b, a]],
    ["delivers empty values", [0, null, "", undefined, false], [0, null, "", undefined, false]],
    [
      "merges what can merge",
      [new Change("x", 2), new Change("x", 1), new Change("y", 0)],
      [new Change("x", 2), new Change("y", 0)],
    ],
    [
      "merges into the latest value",
      [new Change("x", 0), new Change("y", 1), new Change("y", 2)],
      [new Change("x", 0), new Change("y", 2)],
    ],
  ])("%s", (_, emitted, delivered) => {
    const source = new Signal<unknown>();
    const values = valuesOf(source);
    // Two pauses need two calls of `resume`: after the first the level is still 1 and nothing is
    // delivered. A third finds level 0 and throws.
    source.pause().pause();
    for (const value of emitted) source.emit(value);
    source.resume();
    expect(values).toEqual([]);
    source.resume();
    expect(values).toEqual(delivered);
    expect(() => source.resume()).toThrow(new IllegalStateError("Signal is not paused"));
  });

  it("keeps what is left when a handler pauses it again", () => {
    const source = new Signal<number>();
    const values = valuesOf(source);
    source.connect((value) => {
      // When 1 arrives, 2 and 3 are still queued, so 4 lines up behind them and the running
      // `resume` stops.
      if (value === 1) source.pause().emit(4);
    });
    source.pause().emit(1).emit(2).emit(3).resume();
    expect(values).toEqual([1]);
    source.resume();
    expect(values).toEqual([1, 2, 3, 4]);
  });
});

describe("derived signals", () => {
  // In the merge row the number comes before its text because `merge` connects to the source
  // itself before it connects to the mapped signal. `take` and `first` let go of the source on
  // their own once their count is reached.
  it.each<[string, (source: Signal<number>) => Signal<unknown>, unknown[]]>([
    ["map", (source) => source.map((value) => value * 2), [2, 4, 6]],
    ["filter", (source) => source.filter((value) => value > 1), [2, 3]],
    ["take", (source) => source.take(2), [1, 2]],
    ["first", (source) => source.first(), [1]],
    ["merge", (source) => source.merge(source.map(String)), [1, "1", 2, "2", 3, "3"]],
  ])("%s is connected to its source only while it has handlers", (_, derive, expected) => {
    const source = new Signal<number>();
    const derived = derive(source);
    expect(source.isEmpty()).toBe(true);
    const values = valuesOf(derived);
    source.emit(1).emit(2).emit(3);
    expect(values).toEqual(expected);
    derived.clear();
    expect(source.isEmpty()).toBe(true);
  });

  it("can be observed as a stream", () => {
    const source = new Signal<number>();
    const observer = {
      values: [] as number[],
      // Reads `this`, so it works only because `subscribe` passes the observer as the context.
      next(value: number) {
        this.values.push(value);
      },
    };
    const subscription = source.subscribe(observer);
    source.emit(1);
    subscription.unsubscribe();
    source.emit(2);
    expect(observer.values).toEqual([1]);
  });
});

it("never gives two emissions the same time", () => {
  const source = new Signal();
  const before = Date.now();
  const first = source.emit().getLastEmitted();
  expect(first).toBeGreaterThanOrEqual(before);
  // A paused emission is stamped too, and within the same millisecond it gets the previous time
  // plus one.
  expect(source.pause().emit().getLastEmitted()).toBeGreaterThan(first);
});

it("logs an emission with the number of handlers called", () => {
  const log = vi.spyOn(console, "log").mockReturnValue();
  // Nothing is connected, hence 0 handlers; the 8 must leave no entry.
  new Signal<number>().enableLog("onChange").emit(7).disableLog().emit(8);
  expect(log.mock.calls).toEqual([
    ["Signal 'onChange':", 7],
    [expect.stringMatching(/^Signal 'onChange' emitted to 0 handlers \(\d+ ms\)$/)],
  ]);
});

it("declares members that are created on first read, with the owner's set-up", () => {
  class Owner {
    readonly feeds: unknown[] = [];
    @signal readonly onChange!: Signal<number>;
    @signal(Owner.prototype.initTap) readonly onTap!: Signal<string>;

    private initTap(tap: Signal<string>) {
      this.feeds.push(tap);
    }
  }
  const owner = new Owner();
  // Until the first read there is only a getter on the prototype; that read then defines the
  // signal on the instance.
  expect(Object.hasOwn(owner, "onChange")).toBe(false);
  expect(owner.onChange).toBe(owner.onChange);
  expect(owner.onChange).not.toBe(new Owner().onChange);
  // Reading `onTap` creates the signal, but `initTap` waits for this first connection and runs
  // with `owner` as its `this`.
  owner.onTap.connect(() => {});
  expect(owner.feeds).toEqual([owner.onTap]);
  expect(() => Object.assign(owner, { onTap: null })).toThrow(TypeError);
});
