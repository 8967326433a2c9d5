/*
 * Holds the number helpers to their edges: truncation towards zero, negatives in hex as 32-bit
 * values and angle differences that cross zero.
 */
import { expect, it } from "vitest";
import { getAngleDelta, toHex, toInt } from "./math";

it("keeps whole numbers whole beyond 32 bits", () => {
  expect(toInt("4294967296.7")).toBe(4294967296);
  expect(toInt(-1.9)).toBe(-1);
  expect(toHex(-1)).toBe("ffffffff");
});

it("takes the short way between two angles", () => {
  expect(getAngleDelta(0.1, 2 * Math.PI - 0.1)).toBeCloseTo(-0.2);
  expect(getAngleDelta(2 * Math.PI - 0.1, 0.1)).toBeCloseTo(0.2);
});
