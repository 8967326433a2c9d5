/*
 * Checks bit counts around powers of two, where rounded logarithms and the sign matter: -128 needs
 * 7 bits, -129 needs 8.
 */
import { expect, it } from "vitest";
import { bitLength } from "./number";

it.each([
  [0, 0],
  [1, 1],
  [255, 8],
  [256, 9],
  [2 ** 50, 51],
  [2 ** 50 - 1, 50],
  [-1, 0],
  [-128, 7],
  [-129, 8],
  [-(2 ** 50) - 1, 51],
])("%d needs %d bits", (integer, bits) => expect(bitLength(integer)).toBe(bits));

it("takes whole numbers only", () => {
  expect(() => bitLength(1.5)).toThrow(new TypeError("Expected integer but got 1.5"));
});
