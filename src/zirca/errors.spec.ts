/*
 * Checks that error classes print under their given names, keep their inheritance and hand on the
 * cause as the same object.
 */
import { expect, it } from "vitest";
import {
  DestroyedError,
  Exception,
  IllegalArgumentError,
  NotFoundError,
  RuntimeException,
} from "./errors";

it("names an error after its class and keeps its cause out of the text", () => {
  const cause = { status: 404 };
  const error = new IllegalArgumentError("x", cause);
  expect(error).toBeInstanceOf(RuntimeException);
  expect(error).toBeInstanceOf(Exception);
  expect(error.cause).toBe(cause);
  expect(error.stack).toContain("errors.spec");
  // An empty message leaves the bare name without a colon. RuntimeException sets no name, so it
  // prints the inherited "Error".
  expect(
    [error, new NotFoundError(), new DestroyedError(), new RuntimeException("y")].map(String),
  ).toEqual([
    "IllegalArgumentError: x",
    "NotFoundError",
    "DestroyedError: Object is already destroyed",
    "Error: y",
  ]);
  expect(new NotFoundError().cause).toBeNull();
});
