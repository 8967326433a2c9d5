/*
 * Checks identifiers by exact text where the clock is held still, and by pattern where random
 * bytes are involved.
 */
import { afterEach, expect, it, vi } from "vitest";
import { getTimestamp } from "./date";
import { createRandomUUID, createTimeUUID } from "./uuid";

const MAC = [0x00, 0x1a, 0x2b, 0x3c, 0x4d, 0x5e];

afterEach(() => void vi.restoreAllMocks());

it("counts up the clock sequence within one instant, and wraps it", async () => {
  // The query makes it a copy of our own, which has given no identifiers yet.
  const fresh: typeof import("./uuid") = await import("./uuid?new" as string);
  const clock = vi.spyOn(performance, "now").mockReturnValue(0);
  // With `now()` at 0, `getTimestamp()` gives its bare start, so the difference moves the clock to
  // the chosen instant. Months count from 0, so 10 is November.
  clock.mockReturnValue(Date.UTC(2023, 10, 14, 22, 13, 20) - getTimestamp());
  const create = () => fresh.createTimeUUID(MAC);
  expect(create()).toBe("04afc000-833b-11ee-8000-001a2b3c4d5e");
  expect(create()).toBe("04afc000-833b-11ee-8001-001a2b3c4d5e");
  // The sequence stands at 1. The last of these calls reaches 0x4000, which the mask turns into 0;
  // the one before gives 0x3fff, written as bfff.
  const later = Array.from({ length: 0x3fff }, create);
  expect(later.at(-2)).toContain("-bfff-");
  expect(later.at(-1)).toContain("-8000-");
});

it("makes up a node that is no device's address", () => {
  // A node without the bit set would pass by chance half the time, hence the repetition.
  for (let i = 0; i < 50; i++) {
    expect(createTimeUUID()).toMatch(
      /^[\da-f]{8}-[\da-f]{4}-1[\da-f]{3}-[89ab][\da-f]{3}-[\da-f][13579bdf][\da-f]{10}$/,
    );
  }
  expect(() => createTimeUUID([])).toThrow("Mac address must contain six bytes");
});

it("makes random identifiers", () => {
  const made = Array.from({ length: 100 }, createRandomUUID);
  expect(new Set(made).size).toBe(100);
  for (const id of made) {
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  }
});
