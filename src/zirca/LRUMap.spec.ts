/*
 * Checks which entry is forgotten, in what order entries are listed and which sizes are accepted.
 * Beside single cases, a long run of mixed operations is compared with a plain array that keeps
 * the least recent entry in front.
 */
import { describe, expect, it } from "vitest";
import { LRUMap } from "./LRUMap";

function mapOf(maxSize: number, ...keys: string[]): LRUMap<string, number> {
  const map = new LRUMap<string, number>(maxSize);
  keys.forEach((key, i) => {
    map.set(key, i);
  });
  return map;
}

describe("a map of limited size", () => {
  it.each([
    ["reading", (map: LRUMap<string, number>) => map.get("a")],
    ["testing", (map: LRUMap<string, number>) => map.has("a")],
    ["writing", (map: LRUMap<string, number>) => map.set("a", 5)],
  ])("forgets the least recently used entry; %s is a use", (_, use) => {
    // "a" is the older entry and would be the next to go; using it puts "b" in that place.
    const map = mapOf(2, "a", "b");
    use(map);
    map.set("c", 2);
    expect([...map.keys()]).toEqual(["a", "c"]);
    expect(map.size).toBe(2);
  });

  it("behaves like a list of recent uses under any sequence of operations", () => {
    const map = new LRUMap<number, number>(4);
    let model: [number, number][] = [];
    let seed = 1;
    for (let step = 0; step < 2000; step++) {
      // The product stays below 2 ** 53 and is therefore exact, so each run goes through the same
      // steps.
      seed = (seed * 48271) % 2147483647;
      // Seven possible keys for four places make both hits and evictions frequent.
      const key = seed % 7;
      const found = model.find((entry) => entry[0] === key);
      const others = model.filter((entry) => entry !== found);
      if (seed % 5 === 0) {
        expect(map.delete(key)).toBe(found !== undefined);
        model = others;
      } else if (seed % 3 === 0) {
        expect(map.get(key)).toBe(found?.[1]);
        model = found ? [...others, found] : model;
      } else {
        map.set(key, step);
        // A known key moves to the end. A new one keeps at most the last three others, which makes
        // four with itself.
        model = [...(found ? others : model.slice(-3)), [key, step]];
      }
      expect([...map]).toEqual(model);
    }
  });

  it("lets the entry at hand be deleted while iterating", () => {
    const map = mapOf(5, "a", "b", "c");
    const seen: string[] = [];
    map.forEach((_, key) => {
      seen.push(key);
      map.delete(key);
    });
    expect(seen).toEqual(["a", "b", "c"]);
    expect([...map.values()]).toEqual([]);
  });

  it("holds one more entry for a fraction and refuses a size that is not above 0", () => {
    // With two entries 2 >= 2.5 is false, so a third is let in; the fourth then pushes out the
    // first.
    expect(mapOf(2.5, "a", "b", "c", "d").size).toBe(3);
    expect(() => mapOf(0)).toThrow("maxSize must be larger than 0 but is 0");
    // NaN compares false with everything, so a test for `maxSize <= 0` would let it through.
    expect(() => mapOf(Number.NaN)).toThrow("maxSize must be larger than 0 but is NaN");
  });
});
