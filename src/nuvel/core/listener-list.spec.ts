/*
 * Pins down what a listener list promises while it is being changed or triggered again from inside
 * a listener, how it matches listeners with contexts, when it opens and closes its source, and
 * what becomes of an error. Most tests collect calls in an array that isn't reset between passes,
 * so later expectations include the earlier calls.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ListenerList } from "./listener-list";
import { NuvelObject } from "./object";

describe("a listener list", () => {
  it("calls in one pass who was there at its start and is still there", () => {
    const list = new ListenerList<string>();
    const calls: string[] = [];
    const late = () => calls.push("late");
    const removed = () => calls.push("removed");
    const last = () => calls.push("last");
    list.add(function first() {
      calls.push("first");
      // Changes the list in the middle of a pass: the removed listener is skipped although its
      // turn hasn't come, and the added one waits for the next pass.
      list.remove(first).remove(removed).add(late);
    });
    list.add(removed).add(last);
    list.trigger("");
    expect(calls).toEqual(["first", "last"]);
    list.trigger("");
    expect(calls).toEqual(["first", "last", "last", "late"]);
  });

  it("neither skips nor repeats a listener when a pass runs inside a pass", () => {
    const list = new ListenerList<number>();
    const calls: string[] = [];
    list.addOnce((depth) => {
      calls.push(`once ${depth}`);
      // The listener must be off the list before it is called, or this inner pass would call it
      // again without end.
      list.trigger(2);
    });
    list.add((depth) => calls.push(`a ${depth}`));
    list.add((depth) => calls.push(`b ${depth}`));
    list.trigger(1);
    expect(calls).toEqual(["once 1", "a 2", "b 2", "a 1", "b 1"]);
  });

  it("matches listener and context together, and forgets destroyed contexts", () => {
    const list = new ListenerList<null>();
    const listener = vi.fn();
    const [kept, removed, destroyed] = [new NuvelObject(), new NuvelObject(), new NuvelObject()];
    list.add(listener, kept).add(listener, removed).add(listener, destroyed);
    list.remove(listener, removed);
    destroyed.destroy();
    list.trigger(null);
    // One function is added under three contexts, so the contexts it was called with tell which
    // entries are left.
    expect(listener.mock.contexts).toEqual([kept]);
  });

  it("opens its source for the first listener and closes it after the last", () => {
    const owner = { calls: [] as string[] };
    const accessor = ListenerList.create<null, typeof owner, string>(
      "onScroll",
      function () {
        this.calls.push("open");
        return "handle";
      },
      function (handle) {
        this.calls.push(`close ${handle}`);
      },
    );
    const list = accessor.call(owner);
    expect(accessor.call(owner)).toBe(list);
    const [a, b] = [() => {}, () => {}];
    list.add(a).add(b).remove(a);
    expect(owner.calls).toEqual(["open"]);
    // Removing the last listener closes the source, and the next one opens it anew. The second
    // clear finds nothing to close.
    list.remove(b).add(a).clear().clear();
    expect(owner.calls).toEqual(["open", "close handle", "open", "close handle"]);
  });

  describe("with a failing listener", () => {
    beforeEach(() => void vi.useFakeTimers());
    afterEach(() => {
      vi.useRealTimers();
      vi.restoreAllMocks();
    });

    it("calls the others, then logs and raises the error in a task of its own", () => {
      const log = vi.spyOn(console, "error").mockImplementation(() => {});
      const list = new ListenerList<null>();
      const fail = () => {
        throw new RangeError("broken");
      };
      const other = vi.fn();
      const context = {};
      list.add(fail, context).add(other).trigger(null);
      expect(other).toHaveBeenCalled();
      expect(log).not.toHaveBeenCalled();
      // The error waits in a timer, so it surfaces here and not in trigger.
      expect(() => vi.runAllTimers()).toThrow("broken");
      expect(log.mock.calls[0]?.slice(1)).toEqual([list, fail, context]);
    });
  });
});
