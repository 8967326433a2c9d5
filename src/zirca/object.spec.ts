/*
 * Pins down how values are sorted into lists, records, objects with their own protocol methods and
 * everything else, because equality and copying both depend on that sorting. Small classes with an
 * equals of their own serve as samples. The remaining tests check that record helpers leave their
 * input alone and that object ids are stable.
 */
import { describe, expect, it } from "vitest";
import { clone, equals, filter, getObjectId, isRecord, map, merge } from "./object";
import { isEqual } from "./protocols";

class Size {
  constructor(readonly side: number) {}

  equals(other: unknown): boolean {
    return isEqual(this, other, (size) => size.side === this.side);
  }
}

/**
 * Inherits the very same equals function, which is what isEqual looks for; an override here would
 * make a Size and a Square unequal.
 */
class Square extends Size {}

class Price {
  constructor(readonly side: number) {}

  /**
   * Agrees to everything, so only the check of the equals functions in isEqual can keep a Price
   * from equalling a Size.
   */
  equals(other: unknown): boolean {
    return isEqual(this, other, () => true);
  }
}

const page = { id: Symbol("a page's identity"), toString: () => "" };

describe("equality", () => {
  // The records with other keys both read undefined under either key, so only the own-key test
  // tells them apart. Dates are neither lists nor records and have no equals, which leaves
  // identity.
  it.each<[string, unknown, unknown, boolean]>([
    ["null and absent", null, undefined, false],
    ["values with their own equality", new Size(1), new Size(1), true],
    ["a subclass that keeps the equality", new Size(1), new Square(1), true],
    ["unrelated classes", new Size(1), new Price(1), false],
    ["lists of equal values", [new Size(1), [2]], [new Size(1), [2]], true],
    ["lists of different length", [1], [1, 2], false],
    ["bytes", new Uint8Array([1, 2]), new Uint8Array([1, 2]), true],
    ["records in another order", { a: 1, b: { c: [1] } }, { b: { c: [1] }, a: 1 }, true],
    ["records with other keys", { a: undefined }, { b: undefined }, false],
    ["a record and a list", { 0: 1, length: 1 }, [1], false],
    ["other objects", new Date(0), new Date(0), false],
    ["the same object", [page], [page], true],
  ])("of %s", (_, a, b, expected) => {
    expect(equals(a, b)).toBe(expected);
    // equals picks its branch by the first argument, so each pair is also tried the other way
    // round.
    expect(equals(b, a)).toBe(expected);
  });
});

describe("a copy", () => {
  const source = {
    size: { clone: () => "own copy" },
    path: [[1, 2]],
    date: new Date(0),
    none: null,
  };

  it("holds the same entries", () => {
    const copy = clone(source);
    expect(copy).toEqual(source);
    expect(copy).not.toBe(source);
    // A shallow copy is a spread of the record: nested lists stay shared, and the clone method of
    // size is not called.
    expect(copy.path).toBe(source.path);
    expect(clone(null)).toBeNull();
  });

  it("shares no list or record with its source when deep", () => {
    const copy = clone(source, true);
    // Here size is replaced by whatever its clone returns, while the date falls through every case
    // and stays the same object.
    expect(copy).toEqual({ ...source, size: "own copy" });
    expect(copy.path[0]).not.toBe(source.path[0]);
    expect(copy.date).toBe(source.date);
  });
});

it("maps, filters and merges records into new ones", () => {
  const record = { a: 1, b: 2 };
  expect(map(record, (value, key) => key + value)).toEqual({ a: "a1", b: "b2" });
  expect(filter(record, (key) => key === "b")).toEqual({ b: 2 });
  expect(merge(record, { b: "x" })).toEqual({ a: 1, b: "x" });
  expect(record).toEqual({ a: 1, b: 2 });
});

it("tells records from everything else", () => {
  expect([{}, Object.create(null), JSON.parse("{}")].map(isRecord)).toEqual([true, true, true]);
  // Apart from null, the objects here have a prototype that itself has a prototype, whereas a
  // plain record's chain ends after at most one step.
  const others = [
    null,
    undefined,
    "a",
    [],
    () => {},
    new Size(1),
    new MessageChannel().port1,
    new ArrayBuffer(1),
    new ImageData(1, 1),
    new Blob(),
  ];
  expect(others.filter(isRecord)).toEqual([]);
});

it("identifies an object by one text", () => {
  const a = {};
  expect(getObjectId(a)).toBe(getObjectId(a));
  expect(getObjectId(a)).not.toBe(getObjectId({}));
  expect(getObjectId(null)).toBe("null");
});
