/*
 * Checks that errors survive the way through JSON and that the stack texts of different engines
 * end in one form. The first group stores a nested error, revives it and compares it with the
 * first one, then offers broken records and values that are no errors. The second group looks at
 * the stack of a fresh error and at fixed texts given to normalizeStack.
 */
import { describe, expect, it } from "vitest";
import {
  Exception,
  error,
  IllegalArgumentError,
  IllegalStateError,
  ImageLoadError,
} from "./errors";

describe("errors as plain data", () => {
  it("come back as what they were, through JSON", () => {
    // The RangeError inside is stored under its plain name without a dot, so it takes another way
    // back than the registered classes around it. The image is not stored.
    const cause = new ImageLoadError(new Image(), "no picture", new RangeError("too large"));
    const stored = JSON.stringify(new IllegalStateError("not open", cause).toObject());
    const revived = error.fromObject(JSON.parse(stored)) as IllegalStateError;
    expect(revived).toBeInstanceOf(IllegalStateError);
    expect(revived.getClassName()).toBe("nuvel.IllegalStateError");
    expect(revived.getMessage()).toBe("not open");
    const revivedCause = revived.getCause() as ImageLoadError;
    expect(revivedCause).toBeInstanceOf(ImageLoadError);
    expect(revivedCause.stack).toBe(cause.stack);
    expect(revivedCause.getCause()).toBeInstanceOf(RangeError);
  });

  it.each([
    ["an unknown class", { name: "other.UnknownError", message: "", stack: "", cause: null }],
    ["a class that is no error", { name: "nuvel.ErrorError", message: "", stack: "", cause: null }],
    ["a missing cause", { name: "nuvel.IllegalStateError", message: "", stack: "" }],
    ["an unknown platform error", { name: "FantasyError", message: "", stack: "" }],
  ])("are refused with %s", (_, record) => {
    // Some records fail the first check of members, others only when the class is looked up. Both
    // messages begin alike, and toThrow looks for a part of the message.
    expect(() => error.fromObject(record)).toThrow(IllegalArgumentError);
    expect(() => error.fromObject(record)).toThrow(
      "The serialized error object isn't a valid error",
    );
  });

  it("leave everything else alone", () => {
    const person = { name: "Anna" };
    expect(error.fromObject(person)).toBe(person);
    expect(error.fromObject("text")).toBe("text");
  });
});

describe("a stack", () => {
  it("begins with the error and the place that made it", () => {
    function open(): Exception {
      return new IllegalArgumentError("bad page");
    }
    const [header, place] = open().stack!.split("\n");
    expect(header).toBe("nuvel.IllegalArgumentError: bad page");
    expect(place).toMatch(/^ {4}at open \(/);
  });

  it.each([
    ["with at signs", "new Mishap@a.js:1\nopen@a.js:2\n@a.js:3"],
    [
      "with other indentation",
      "Error: gone\n  at new Mishap (a.js:1)\n  at open (a.js:2)\n\tat a.js:3",
    ],
  ])("%s takes the common form without the frames of the construction", (_, stack) => {
    // The frame "new Mishap" matches the last part of "test.Mishap" and is dropped; the callers
    // stay.
    expect(Exception.normalizeStack(stack, "test.Mishap", "gone")).toBe(
      "test.Mishap: gone\n    at open (a.js:2)\n    at a.js:3",
    );
  });
});
