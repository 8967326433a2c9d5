/*
 * Checks the number helpers at their edges: wrapped angles, halves, crossed bounds, steps and NaN.
 */
import { describe, expect, it } from "vitest";
import { clamp, equals, gcd, getAngleDelta, normalizeDegrees, round, signum } from "./math";

describe("math", () => {
  it.each([
    ["half a turn counts as negative", 0, Math.PI, -Math.PI],
    ["the short way past zero", 1.5 * Math.PI, 0, 0.5 * Math.PI],
    ["a full turn is none", 0, 2 * Math.PI, 0],
    ["several turns apart", 0.5, 0.25 + 6 * Math.PI, -0.25],
  ])("getAngleDelta: %s", (_, source, dest, expected) => {
    expect(getAngleDelta(source, dest)).toBeCloseTo(expected, 12);
  });

  // 1.005 * 100 is slightly below 100.5 in floating point, so it rounds to 100 and gives 1.
  it.each([
    [2.5, 0, 3],
    [-2.5, 0, -2],
    [1234.5678, -2, 1200],
    [1.005, 2, 1],
  ])("round(%d, %d) is %d", (number, decimals, expected) => {
    expect(round(number, decimals)).toBe(expected);
  });

  // From 0 to 10 in steps of 3 the last reachable value is 9, so 11 snaps to 12 and is then cut to
  // 9.
  it.each([
    ["limited", [11, 0, 10], 10],
    ["crossed bounds give the minimum", [5, 10, 0], 10],
    ["snapped to a step", [7, 0, 10, 3], 6],
    ["not beyond the last step", [11, 0, 10, 3], 9],
    ["steps start at the minimum", [6, 1, 10, 4], 5],
    ["a null step is none", [7, 0, 10, null], 7],
    ["half a step goes up", [0.25, 0, 1, 0.1], 0.30000000000000004],
  ] as const)("clamp: %s", (_, [value, min, max, step], expected) => {
    expect(clamp(value, min, max, step)).toBe(expected);
  });

  // NaN as the second number ends the loop before its first pass, leaving 3; as the first number
  // it is returned itself.
  it.each([
    [12, -18, 6],
    [1.5, 1, 0.5],
    [0, 0, 0],
    [3, Number.NaN, 3],
    [Number.NaN, 3, Number.NaN],
  ])("gcd(%d, %d) is %d", (a, b, expected) => {
    expect(gcd(a, b)).toBe(expected);
  });

  it("normalises, compares and signs", () => {
    expect([-90, 720, -360].map(normalizeDegrees)).toEqual([270, 0, 0]);
    expect(equals(0.5, 1, 1.5)).toBe(true);
    expect(equals(0.5, Number.NaN, 1)).toBe(false);
    expect([3, -3, -0, Number.NaN].map(signum)).toEqual([1, -1, 0, 0]);
  });
});
