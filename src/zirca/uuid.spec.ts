import { beforeEach, expect, it, vi } from "vitest";
import { getTimestamp } from "./date";

vi.mock("./date", () => ({ getTimestamp: vi.fn() }));

const MAC = [0x00, 0x1a, 0x2b, 0x3c, 0x4d, 0x5e];

let uuid: typeof import("./uuid");

beforeEach(async () => {
  vi.resetModules();
  vi.mocked(getTimestamp).mockReturnValue(Date.UTC(2023, 10, 14, 22, 13, 20));
  uuid = await import("./uuid");
});

it("counts up the clock sequence within one instant, and wraps it", () => {
  const create = () => uuid.createTimeUUID(MAC);
  expect(create()).toBe("04afc000-833b-11ee-8000-001a2b3c4d5e");
  expect(create()).toBe("04afc000-833b-11ee-8001-001a2b3c4d5e");
  const later = Array.from({ length: 0x3fff }, create);
  expect(later.at(-2)).toContain("-bfff-");
  expect(later.at(-1)).toContain("-8000-");
});

it("makes up a node that is no device's address", () => {
  for (let i = 0; i < 50; i++) {
    expect(uuid.createTimeUUID()).toMatch(
      /^[\da-f]{8}-[\da-f]{4}-1[\da-f]{3}-[89ab][\da-f]{3}-[\da-f][13579bdf][\da-f]{10}$/,
    );
  }
  expect(() => uuid.createTimeUUID([])).toThrow("Mac address must contain six bytes");
});

it("makes random identifiers", () => {
  const made = Array.from({ length: 100 }, uuid.createRandomUUID);
  expect(new Set(made).size).toBe(100);
  for (const id of made) {
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  }
});
