import { describe, expect, it } from "vitest";
import { clone, equals, stringify, toObject } from "./values";

interface Ring {
  next?: Ring;
  label?: string;
}

function ring(label: string): Ring {
  const a: Ring = { label };
  a.next = { next: a };
  return a;
}

const shared = { a: 1 };

describe("deep equality", () => {
  it.each<[string, unknown, unknown, boolean]>([
    ["lists with equal records", [1, { a: 2 }], [1, { a: 2 }], true],
    ["a missing and a null member", { a: 1 }, { a: 1, b: null }, false],
    ["a list and an empty record", [], {}, false],
    ["rings of the same shape", ring("x"), ring("x"), true],
    ["rings with another label", ring("x"), ring("y"), false],
    ["one object twice and two copies", [shared, shared], [{ a: 1 }, { a: 1 }], true],
    ["one object twice and two different ones", [shared, shared], [{ a: 2 }, { a: 1 }], false],
    ["equal dates", new Date(5), new Date(5), true],
    ["different dates", new Date(5), new Date(6), false],
    ["different files", new File(["a"], "a"), new File(["b"], "b"), false],
    ["equal bytes", new Uint8Array([1, 2]), new Uint8Array([1, 2]), true],
    ["a value with a say of its own", { equals: () => true }, { a: 1 }, true],
    ["the same, on the right", { a: 1 }, { equals: () => true }, true],
  ])("of %s", (_, a, b, expected) => {
    expect(equals(a, b)).toBe(expected);
  });
});

it("clones flat or deeply, without functions", () => {
  const list = [{ a: 1, run() {} }, { clone: (deep: boolean) => (deep ? "deep" : "flat") }];
  expect(clone(list)[0]).toBe(list[0]);
  expect(clone(list, true)).toEqual([{ a: 1 }, "deep"]);
  expect(clone(() => 1)).toBeNull();
});

it("converts to plain data, keeping null and leaving out what is missing", () => {
  const page = { toObject: () => ({ id: 7, title: undefined }) };
  const value = { pages: [page, undefined, null], run() {}, made: null, gone: undefined };
  expect(toObject(value)).toStrictEqual({ pages: [{ id: 7 }, null], made: null });
});

describe("JSON", () => {
  it("writes an object met again as a reference to its first place", () => {
    const cyclic: Record<string, unknown> = { list: [shared], again: shared };
    cyclic["self"] = cyclic;
    expect(JSON.parse(stringify(cyclic))).toEqual({
      list: [{ a: 1 }],
      again: { $ref: '$["list"]["0"]' },
      self: { $ref: "$" },
    });
  });

  it("takes a list of members or a function as filter", () => {
    const value = { a: [1, { a: 2, b: 3 }], b: 4 };
    expect(stringify(value, ["a"])).toBe('{"a":[1,{"a":2}]}');
    expect(stringify(value, (key, member) => (key === "b" ? undefined : member))).toBe(
      '{"a":[1,{"a":2}]}',
    );
  });
});
