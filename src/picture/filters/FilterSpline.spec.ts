/*
 * Pins the tone curves that filters build from their options to expected bytes at chosen input
 * levels. The curves are fetched through the shader options, the same tables that a shader filter
 * hands on. A second group builds curves directly and covers their ends and the case without a
 * segment.
 */
import { describe, expect, it } from "vitest";
import { AdjustmentFilter } from "./AdjustmentFilter";
import type { Filter } from "./Filter";
import { FilterSpline, FilterSplinePoint } from "./FilterSpline";
import { CinematicFilter, IsolateColorFilter, TemperatureFilter } from "./kinds";
import type { ShaderFilter } from "./ShaderFilter";

/**
 * Relies on the naming of the shader options: the name red reads the entry redSpline. The casts
 * are unchecked, so a wrong name only fails once the curve is used.
 */
const spline = (filter: Filter, name: string) =>
  (filter as ShaderFilter).getShaderOptions()[`${name}Spline`] as FilterSpline;

describe("the tone curve", () => {
  // Works because each of these options shares its name with its curve, as brightness does with
  // brightnessSpline.
  const adjustment = (option: string, value: number) =>
    spline(new AdjustmentFilter().setOption(option, value), option);
  const warmer = (channel: string) =>
    spline(new TemperatureFilter().setOption("temperature", 30), channel);
  const cinematic = (channel: string) => spline(new CinematicFilter(), channel);
  const identity = { 0: 0, 1: 1, 100: 100, 255: 255 };

  // Each row holds a title, a curve and the expected output byte for each input level, so 32: 44
  // means that level 32 becomes 44.
  it.each([
    ["of no brightness", adjustment("brightness", 0), identity],
    ["of no saturation", adjustment("saturation", 0), identity],
    ["of no contrast", adjustment("contrast", 0), identity],
    [
      "of more brightness",
      adjustment("brightness", 20),
      { 0: 0, 32: 44, 64: 84, 128: 152, 192: 208, 255: 255 },
    ],
    ["of less brightness", adjustment("brightness", -20), { 32: 23, 64: 47, 128: 104, 192: 172 }],
    ["of more contrast", adjustment("contrast", 25), { 32: 24, 64: 56, 128: 128, 192: 200 }],
    ["of the least contrast", adjustment("contrast", -100), { 0: 52, 128: 128, 255: 203 }],
    ["of more saturation", adjustment("saturation", 40), { 64: 104, 128: 156, 192: 200 }],
    ["of less saturation", adjustment("saturation", -30), { 128: 42, 255: 179 }],
    ["of no colour at all", adjustment("saturation", -100), { 1: 0, 128: 0, 255: 0 }],
    ["of red in warm light", warmer("red"), { 64: 89, 128: 158 }],
    ["of green in warm light", warmer("green"), { 64: 70, 128: 136 }],
    ["of blue in warm light", warmer("blue"), { 64: 44, 128: 98 }],
    ["of red in a film", cinematic("red"), { 64: 26, 128: 102, 192: 186 }],
    ["of green in a film", cinematic("green"), { 64: 48, 128: 117, 192: 190 }],
    ["of blue in a film", cinematic("blue"), { 64: 71, 128: 108, 192: 164, 255: 250 }],
    [
      "of isolated colours",
      spline(new IsolateColorFilter().setOption("intensity", 80), "saturation"),
      { 64: 6, 128: 38, 192: 187 },
    ],
  ])("%s", (_, curve, expected) => {
    // Object keys are strings, hence the conversion. Collecting all levels before comparing lets a
    // failure show the whole curve instead of its first wrong level.
    const actual = Object.keys(expected).map((level) => [level, curve.getByte(Number(level))]);
    expect(Object.fromEntries(actual)).toEqual(expected);
  });
});

describe("a curve", () => {
  it("leaves levels before its first point at 0, and reaches its last point exactly", () => {
    const curve = new FilterSpline([
      new FilterSplinePoint(0.5, 0.2),
      new FilterSplinePoint(1, 0.7),
    ]);
    // The curve starts at level 127.5, so the entries for 100 and 0 keep the zero of a new table.
    // At the end, 0.7 × 255 = 178.5 rounds to 179.
    expect([curve.getByte(100), curve.getReal(0), curve.getByte(255)]).toEqual([0, 0, 179]);
    // The table stores 32-bit floats, so 0.7 comes back rounded to that precision, whereas
    // evaluate below computes without the table.
    expect(curve.getReal(1)).toBe(Math.fround(0.7));
    expect(curve.evaluate(1).toJSON()).toEqual([1, 0.7]);
  });

  it("of a single point is empty", () => {
    // The constructor samples between neighbouring points, so a lone point fills nothing, not even
    // its own level.
    expect(new FilterSpline([new FilterSplinePoint(0, 1)]).getBytes()).toEqual(new Uint8Array(256));
  });
});
