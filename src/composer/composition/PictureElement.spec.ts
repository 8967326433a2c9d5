import { describe, expect, it } from "vitest";
import { Cropping } from "@/picture/Cropping";
import { SepiaFilter } from "@/picture/filters/kinds";
import { toRadians } from "@/zirca/math";
import { Insets } from "@/zirca/math/Insets";
import { SinglePageLayoutProvider } from "../layoutProviders/SinglePageLayoutProvider";
import {
  addPicture,
  type Box,
  createBook,
  createPicture,
  createSheet,
  createSlicedFrame,
  createUniformFrame,
  edit,
  getBox,
  listen,
} from "../testing/designs";
import { ResizeRestriction } from "./PageElement";
import { PictureElement } from "./PictureElement";
import { PrintQuality } from "./PrintQuality";

const createSquare = (picture = createPicture()) =>
  addPicture(createSheet(), [100, 50, 100, 100], picture);

describe("4000 by 3000 pixels in a square", () => {
  it.each([
    [0, 3000],
    [50, 1525],
    [100, 50],
    [130, 50],
  ])("zoomed to %i show a square of %i", (zoom, side) => {
    const element = createSquare().setCropZoom(zoom);
    expect(getBox(element.getEffectiveCroppingInPixels())).toEqual([2000, 1500, side, side]);
    expect(element.getCropZoom()).toBe(Math.min(zoom, 100));
  });

  it("shrink their crop while it is turned, and get it back within one gesture", () => {
    const element = createSquare();
    const start = element.getEffectiveCropping();
    edit(element, () => element.setCropRotation(toRadians(30), start));
    expect(element.getCroppingInPixels().getWidth()).toBeCloseTo(3000 / (0.5 + Math.sqrt(3) / 2));
    element.setCropRotation(0, start);
    expect(element.getCroppingInPixels().getWidth()).toBeCloseTo(3000);
  });

  it.each([
    [20, 100, [20, 100]],
    [20, 10, [50, 25]],
  ])("store a crop of %i by %i as %o", (width, height, expected) => {
    const element = createSquare();
    element.setCropping(Cropping.fromPixels(4000, 3000, 900, 800, width, height));
    expect(getBox(element.getCroppingInPixels())).toEqual([900, 800, ...expected]);
  });
});

it("a picture smaller than the smallest crop is not zoomed", () => {
  expect(createSquare(createPicture(40, 30)).setCropZoom(60).getCropZoom()).toBe(0);
});

it("the print quality follows the crop, up to the composition", () => {
  const element = createSquare(createPicture(1500, 1000));
  const composition = element.getComposition();
  expect(composition.getPrintQuality(10.001)).toBe(PrintQuality.GOOD);
  expect(composition.getPrintQuality(11)).toBe(PrintQuality.BAD);

  element.setCropping(Cropping.fromPixels(1500, 1000, 750, 500, 800, 800));
  expect(element.getBestPictureSize(10).round().toString()).toBe("1250x1250");
  expect(composition.getPrintQuality(10)).toBe(PrintQuality.BAD);
  expect(composition.getBadQualityPageElements(10)).toEqual([element]);
});

describe("the picture of an element", () => {
  it("can still be edited and undone after the page was copied", () => {
    const element = createSquare();
    const copy = element.getPage().clone().getPictureElements()[0];
    edit(element, () => element.setCropZoom(30));
    edit(element, () => element.getEditablePicture()!.getFilters().add(new SepiaFilter()));
    expect(copy.getPicture()).toBe(element.getPicture());
    expect([copy.getCropZoom(), copy.isEnhanceEffective()]).toEqual([0, true]);
    expect(element.isEnhanceEffective()).toBe(false);
  });

  it("is shared with another element that takes it over with its crop", () => {
    const first = createSquare().setCropZoom(30);
    const second = addPicture(first.getPage(), [20, 20, 30, 30], null);
    edit(first, () => second.setPicture(first.getEditablePicture()));
    first.resetCropping();
    expect(second.getPicture()).toBe(first.getPicture());
    expect(second.getCropZoom()).toBe(30);
  });

  it("leaves an unmirrored placeholder when its file is deleted", () => {
    const picture = createPicture();
    const element = createSquare(picture).setMirrored(true);
    picture.onDelete.emit(picture);
    expect([element.isEmpty(), element.isMirrored()]).toEqual([true, false]);
    expect(() => element.getCropping()).toThrow("No picture set");
  });

  it("is announced when the design's list of pictures has it, or has it no more", () => {
    const page = createSheet();
    const counts = listen(
      page.onPicturesChange.map(() => page.getComposition().getPictures().length),
    );
    addPicture(page, [20, 20, 30, 30]).remove();
    expect(counts).toEqual([1, 0]);
  });

  it("is enhanced when new, but not when its record doesn't say so", () => {
    const { enhance, ...json } = createSquare().toJSON();
    expect([enhance, PictureElement.fromJSON(json).isEnhance()]).toEqual([true, false]);
  });
});

describe("a frame", () => {
  it("of the page's shape can fill it, also with sides that are no whole millimetres", () => {
    const element = addPicture(createSheet(152.4, 101.6), [50, 50, 30, 20]);
    expect(element.setFrame(createUniformFrame()).isMaximizable()).toBe(true);
  });

  it("of one shape gives that to the element, also in another product format", () => {
    const element = createSquare();
    edit(element, () => element.setFrame(createUniformFrame()));
    expect(getBox(element)).toEqual([100, 50, 122.474, 81.65]);
    expect(element.getResizeRestriction()).toBe(ResizeRestriction.KEEP_ASPECT_RATIO);
    expect(element.isMaximizable()).toBe(false);
    // With the same share of the page's area, it would be 115 high.
    expect(getBox(createSheet(400, 100).convertElement(element))).toEqual([200, 50, 150, 100]);
    const narrow = createSheet(100, 100).convertElement(element);
    expect(narrow.getSize().getAspectRatio()).toBeCloseTo(1.5);
  });

  it("sets no infinite limit when none of its shapes fits", () => {
    const element = createSquare().setFrame(createUniformFrame());
    expect([element.getMinWidth(0.1), element.getMaxWidth(5000)]).toEqual([2.5, 400]);
  });

  it("takes its border from the picture's area", () => {
    const element = createSquare().setFrame(createSlicedFrame());
    expect(element.getPictureArea().toString()).toBe("95x95");
    expect(element.getValidWidth(3, 50)).toBe(20);
  });

  it("stays within the slot on an automatic page, and gives it back when it goes", () => {
    const page = createSheet(200, 100, {
      bleed: 3,
      pageLayoutProviders: [new SinglePageLayoutProvider()],
    });
    const [, element] = page.autoLayout().addPictures([createPicture(), createPicture(300, 400)]);
    const slot = getBox(element);
    edit(page, () => element.setFrame(createUniformFrame()));
    expect(element.getWidth()).toBeLessThanOrEqual(slot[2] + 0.001);
    expect(element.getHeight()).toBeLessThanOrEqual(slot[3] + 0.001);
    expect(getBox(element.setFrame(null))).toEqual(slot);
  });
});

describe("on a page of 200 by 100 with a bleed of 3, and of 5 on the right", () => {
  function place(box: Box, degrees: number) {
    const page = createSheet(200, 100, { bleed: new Insets(3, 5, 3, 3) });
    return addPicture(page, box).setRotation(toRadians(degrees));
  }

  it.each<[string, Box, number, Box | null]>([
    ["0.4 inside the trim line", [23.4, 50, 40, 20], 0, [21.9, 50, 43, 20]],
    ["0.6 inside the trim line", [23.6, 50, 40, 20], 0, null],
    ["on the whole net area", [99, 50, 192, 94], 0, [100, 50, 200, 100]],
    ["on its side, from left to right", [99, 50, 20, 192], 270, [100, 50, 20, 200]],
    ["turned by 10 degrees", [23, 50, 40, 2], 10, null],
  ])("a picture %s is stretched over the bleed or not", (_, box, degrees, expected) => {
    const element = place(box, degrees);
    expect(element.correctForBleed()).toBe(expected !== null);
    expect(getBox(element)).toEqual(expected ?? box);
  });

  it.each<[string, Box, Box | null]>([
    ["at the edge", [20, 50, 40, 20], [21.5, 50, 37, 20]],
    ["0.4 beyond the edge", [19.6, 50, 40, 20], [21.3, 50, 36.6, 20]],
    ["0.6 beyond the edge", [19.4, 50, 40, 20], null],
    ["on the whole page", [100, 50, 200, 100], [99, 50, 192, 94]],
    ["wholly in the bleed", [1.5, 50, 2, 20], null],
  ])("a picture %s is pulled out of the bleed or not", (_, box, expected) => {
    const element = place(box, 0);
    expect(element.pullOutFromBleed()).toBe(expected !== null);
    expect(getBox(element)).toEqual(expected ?? box);
  });
});

it("a picture on the front cover is stretched up to the spine", () => {
  const cover = createBook({ outerSpineBleedSize: 4 }).getPage(0);
  expect(getBox(cover.getNetBounds())).toEqual([214, 3, 193, 94]);
  const element = addPicture(cover, [310.5, 50, 193, 94]);
  element.correctForBleed();
  expect(getBox(element)).toEqual([310, 50, 200, 100]);
});
