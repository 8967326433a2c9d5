/*
 * Fills numbered placeholders and checks repeated ones, ones without a value, and values that
 * contain placeholders or replacement patterns.
 */
import { expect, it } from "vitest";
import { TextPlaceholderPipe } from "./TextPlaceholderPipe";

it.each([
  ["{0} of {1}, {0} {2}", [3, 10], "3 of 10, 3 {2}"],
  ["{0}", ["{1}", "x"], "x"],
  ["{0}", ["$&"], "$&"],
])("fills %s with %j", (text, values, expected) => {
  expect(new TextPlaceholderPipe().transform(text, ...values)).toBe(expected);
});
