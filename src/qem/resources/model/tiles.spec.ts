/*
 * Checks the geometry of effects: which patches a tile set has, where each lies on an element, and
 * how shadow records are read. The last tests cover the choice of one effect from a group and the
 * area that paddings leave for the picture.
 */
import { describe, expect, it } from "vitest";
import { Dimension, Insets, Rectangle } from "@/nuvel/core/geometry";
import { DecoEffect, DecoEffectGroup } from "./deco-effect";
import { Shadow, Tiles } from "./tiles";

const { USAGE_CORNERS, USAGE_SIDES, USAGE_CENTER } = Tiles;

/**
 * At 300 pixels an inch the bitmap measures 25.4 by 50.8 mm. Insets take top, left, bottom, right,
 * so the right border is 0.5 * 25.4 = 12.7 mm and the top one 0.25 * 50.8 = 12.7 mm.
 */
const createTiles = (usage: number) =>
  new Tiles(
    new Dimension(300, 600),
    new Insets(0.25, 0.25, 0.25, 0.5),
    usage,
    0,
    false,
    "overlay",
    "",
  );

const suffixes = (usage: number) =>
  createTiles(usage)
    .getTiles()
    .map((tile) => tile.getSuffix())
    .join(" ");

it("has the tiles that are used", () => {
  // The order comes from the constructor: corners, sides, center.
  expect(suffixes(USAGE_CORNERS | USAGE_CENTER)).toBe("NW SW NE SE C");
  expect(suffixes(USAGE_SIDES)).toBe("W E N S");
});

describe("on 100 by 50 mm, the borders keep their size", () => {
  // 6.35 mm on the left, 12.7 mm on all other sides.
  it.each([
    ["N", [6.35, 0, 80.95, 12.7]],
    ["S", [6.35, 37.3, 80.95, 12.7]],
    ["W", [0, 12.7, 6.35, 24.6]],
    ["E", [87.3, 12.7, 12.7, 24.6]],
    ["NW", [0, 0, 6.35, 12.7]],
    ["NE", [87.3, 0, 12.7, 12.7]],
    ["SW", [0, 37.3, 6.35, 12.7]],
    ["SE", [87.3, 37.3, 12.7, 12.7]],
    ["C", [6.35, 12.7, 80.95, 24.6]],
  ])("%s", (suffix, expected) => {
    const tiles = createTiles(USAGE_CORNERS | USAGE_SIDES | USAGE_CENTER).getTiles();
    const tile = tiles.find((candidate) => candidate.getSuffix() === suffix)!;
    const { x, y, width, height } = tile.getArea(100, 50).toObject();
    [x, y, width, height].forEach((value, i) => {
      expect(value).toBeCloseTo(expected[i]!);
    });
  });

  it("and what lies between them vanishes before they do", () => {
    // The borders take 19.05 mm across and 25.4 mm down, so the lengths left of 10 by 10 would be
    // negative and are raised to 0.
    const center = createTiles(USAGE_CENTER).getTiles()[0]!;
    expect(center.getArea(10, 10).getSize()).toEqual(new Dimension(0, 0));
  });
});

const tiles = {
  originalBitmapDimension: { width: 300, height: 300 },
  topHeight: 0.1,
  leftWidth: 0.2,
  bottomHeight: 0.3,
  rightWidth: 0.4,
  tileUsage: 7,
};

// An opacity of 0 reads as 1, just like a missing one.
it.each([
  [undefined, undefined, 0, 1],
  ["RIGHT", 0, 1, 1],
  ["DOWN", 0.4, 2, 0.4],
  ["LEFT", 1, 3, 1],
])("reads a shadow of orientation %s and opacity %s", (orientation, opacity, turns, expected) => {
  const transformationSpace = { orientation };
  const record = { ...tiles, transformationSpace, shiftX: 1, shiftY: 2, opacity };
  const shadow = Shadow.fromObject(record, "qem:/a");
  expect(shadow.getRotation()).toBe(turns);
  expect(shadow.getOpacity()).toBe(expected);
  expect([shadow.getOffsetX(), shadow.getOffsetY(), shadow.getUri()]).toEqual([1, 2, "qem:/a"]);
  expect(shadow.getSplitting()).toEqual(new Insets(0.1, 0.2, 0.3, 0.4));
});

it("chooses the effect of a group by the element's size and shape", () => {
  const effect = (uri: string, more: object) => ({ uri, groupId: "wood", ...more });
  const group = DecoEffectGroup.fromObject({
    id: "wood",
    effects: [
      effect("wide", { aspectRatio: { min: 1 }, dimensionConstraints: { minWidth: 50 } }),
      effect("tall", { aspectRatio: { max: 1 } }),
    ],
  });
  const choose = (width: number, height: number) => group.getActiveEffect(width, height)?.getUri();
  // 40 by 30 is below the minimum width of "wide", but its ratio of 1.33 rules out "tall", so
  // "wide" is still expected.
  expect([choose(60, 40), choose(40, 60), choose(40, 30)]).toEqual(["wide", "tall", "wide"]);
});

it("leaves the picture what the paddings don't take", () => {
  const effect = DecoEffect.fromObject({
    uri: "",
    groupId: "",
    relativePadding: { top: 0.1, left: 0, bottom: 0, right: 0.5 },
    absolutePadding: { top: 1, left: 2, bottom: 3, right: 4 },
  });
  // Both paddings add up on each side: the right takes 0.5 * 100 + 4 = 54, which leaves 100 - 2 -
  // 54 = 44 across; the top takes 0.1 * 50 + 1 = 6.
  expect(effect.getPictureArea(new Dimension(100, 50))).toEqual(new Rectangle(2, 6, 44, 41));
});
