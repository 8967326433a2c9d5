/*
 * Checks what filters share, by way of concrete kinds: how options round and announce their
 * values, and how a filter is stored, restored, copied and configured by name. The cache id serves
 * as a compact view of all option values.
 */
import { describe, expect, it, vi } from "vitest";
import { AdjustmentFilter } from "./AdjustmentFilter";
import { BlurFilter } from "./BlurFilter";
import { defaultFilters } from "./defaultFilters";
import { Filter } from "./Filter";

describe("the value of an option", () => {
  // Halves round up on a grid that starts at the minimum: -12.5 in -100..100 is 87.5 steps, which
  // become 88 and thus -12.
  it.each([
    [0, 100, 12.5, 13],
    [0, 100, 150, 100],
    [-100, 100, -12.5, -12],
    [-100, 100, -150, -100],
  ])("in %i..%i set to %d is %i", (min, max, value, expected) => {
    const option = new BlurFilter().addOption("extra", 0, min, max);
    expect(option.setValue(value)).toBe(expected);
    expect(option.getValue()).toBe(expected);
  });

  it("is announced after it has changed, by the option and then by the filter", () => {
    const filter = new AdjustmentFilter();
    const option = filter.getOption("brightness");
    const before = filter.getBrightnessSpline();
    const seen: unknown[] = [];
    option.onChange.connect(() => seen.push("option", option.getValue()));
    // Compares by identity: when the filter's listeners run, a new spline must already have
    // replaced the old one.
    filter.onChange.connect(() => seen.push("filter", filter.getBrightnessSpline() !== before));

    option.setValue(20);
    // The repeated value changes nothing, so it must add no entries to the list.
    option.setValue(20);
    expect(seen).toEqual(["option", 20, "filter", true]);
  });
});

describe("a stored filter", () => {
  it("comes back with its values in range and without what it does not know", () => {
    // The brightness of 250 is clamped to 100, and glow is dropped because only the filter's own
    // options are looked up.
    const filter = Filter.fromJSON({ id: "adjustment", values: { brightness: 250, glow: 1 } });
    expect(filter).toBeInstanceOf(AdjustmentFilter);
    expect(filter.getCacheId()).toBe("adjustment:brightness=100:saturation=0:contrast=0");
    expect(filter.toJSON()).toEqual({ id: "adjustment", tag: "", values: { brightness: 100 } });
  });

  it("is refused when its kind is unknown", () => {
    expect(() => Filter.fromJSON({ id: "glow" })).toThrow("Unknown filter id: glow");
  });

  it.each(Object.entries(defaultFilters))("%s comes back the same", (_, filter) => {
    // Goes through real JSON text, so a value that does not survive serialization would show up in
    // the cache id.
    const json = JSON.parse(JSON.stringify(filter));
    expect(Filter.fromJSON(json).getCacheId()).toBe(filter.getCacheId());
    expect(filter.hasEffect()).toBe(true);
  });
});

it("changes a copy without the original", () => {
  const filter = new BlurFilter().setOption("sizeX", 3).setOption("sizeY", 4);
  filter.setTag("soft");
  const copy = filter.clone();
  expect(copy.toJSON()).toEqual(filter.toJSON());

  copy.setOption("sizeX", 9);
  expect(filter.getOption("sizeX").getValue()).toBe(3);
});

it("warns of options that a filter lacks, and sets the others", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const filter = new BlurFilter().setOptionValues({ sizeZ: 1, sizeY: 2 }).setOption("depth", 1);
  expect(filter.getCacheId()).toBe("blur:sizeX=0:sizeY=2");
  // Each call of warn has one argument, so flattening yields the messages in order. The two
  // setters word theirs differently.
  expect(warn.mock.calls.flat()).toEqual([
    "Tried to set non-existent filter parameter 'sizeZ'",
    "Tried to set option 'depth' of blur filter, which does not exist",
  ]);
  warn.mockRestore();
});
