/*
 * Checks both caching decorators by counting how often the decorated methods really run. Each
 * instance records its calls, so a repeated result without a new record means that the stored one
 * was used. Resets go through the decorated method itself together with the instance.
 */
import { describe, expect, it } from "vitest";
import { cache, cacheResult, resetCache, resetResultCache } from "./cache";

class Calculator {
  readonly calls: unknown[][] = [];

  @cache
  describe(...args: unknown[]): number {
    // The result is the number of calls so far, so each real run returns a new number.
    this.calls.push(args);
    return this.calls.length;
  }

  @cache({ maxSize: 2 })
  recent(text: string): number {
    this.calls.push([text]);
    return this.calls.length;
  }

  @cacheResult
  total(): number | undefined {
    this.calls.push([]);
    return undefined;
  }

  @cacheResult
  unlucky(): string {
    this.calls.push([]);
    if (this.calls.length === 1) throw new Error("first call");
    return "done";
  }
}

describe("results by arguments", () => {
  const object = {};

  // Each pair must yield different keys. Texts are quoted in the key, so "a:b" stays one part
  // while "a" and "b" become two.
  it.each([
    ["a text and a number", ["1"], [1]],
    ["texts with the separator", ["a:b"], ["a", "b"]],
    ["two objects", [object], [{}]],
    ["null and nothing", [null], [undefined]],
    ["null and its name", [null], ["null"]],
    ["true and its name", [true], ["true"]],
  ])("tells %s apart", (_, first, second) => {
    const calculator = new Calculator();
    expect(calculator.describe(...first)).toBe(1);
    expect(calculator.describe(...second)).toBe(2);
    expect(calculator.describe(...first)).toBe(1);
  });

  it("forgets one call, or all of one instance", () => {
    const [calculator, other] = [new Calculator(), new Calculator()];
    calculator.describe(1);
    calculator.describe(2);
    other.describe(1);

    resetCache(calculator.describe, calculator, 1);
    // Call 2 is still stored and returns its old number; call 1 was forgotten and runs as the
    // third call.
    expect([calculator.describe(2), calculator.describe(1)]).toEqual([2, 3]);

    resetCache(calculator.describe, calculator);
    expect([calculator.describe(2), other.describe(1)]).toEqual([4, 1]);
  });

  it("keeps only the most recently used ones when limited", () => {
    const calculator = new Calculator();
    // The second "a" is a hit that makes "b" the oldest, so "c" pushes "b" out. The next "a" is a
    // hit again, and the last "b" has to run anew.
    for (const text of ["a", "b", "a", "c", "a", "b"]) {
      calculator.recent(text);
    }
    expect(calculator.calls.flat()).toEqual(["a", "b", "c", "b"]);
  });
});

describe("the result of a method without arguments", () => {
  it("is kept for each instance until it is reset, even when undefined", () => {
    const [calculator, other] = [new Calculator(), new Calculator()];
    // Both methods return undefined, so only the recorded calls can show whether a stored result
    // was used.
    const call = () => [calculator.total(), other.total()];
    call();
    call();
    expect([calculator.calls.length, other.calls.length]).toEqual([1, 1]);

    resetResultCache(calculator.total, calculator);
    call();
    expect([calculator.calls.length, other.calls.length]).toEqual([2, 1]);
  });

  it("is not kept when the call fails", () => {
    const calculator = new Calculator();
    expect(() => calculator.unlucky()).toThrow("first call");
    // The failed call was recorded before it threw, so this second run sees two calls and
    // succeeds.
    expect(calculator.unlucky()).toBe("done");
  });
});
