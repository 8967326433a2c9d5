/*
 * Checks how layouts are compared, resized and handed to the automatic arrangement, and how
 * packages of used and custom layouts collect them. Most tests build small layouts from plain
 * records through createLayout, on a sheet of 200 by 100. The element classes come from the global
 * qem, which is needed already while tests are collected, since a describe body creates a layout.
 * The custom layouts go through localStorage, which is cleared for each test that uses it.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { Dimension, Point } from "@/nuvel/core/geometry";
import "../../testing/designs";
import { CustomPackage } from "./custom-package";
import { CUSTOM_LAYOUTS, type LayoutPage, PageLayout } from "./page-layout";
import { RecentlyUsedPackage } from "./recently-used-package";
import { Background } from "./resource";
import { CustomPageLayoutInfo, ResourceInfo, type ResourceInfoRecord } from "./resource-info";

interface ElementRecord {
  readonly type: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly rotation?: number;
  readonly group?: string;
  readonly html?: string;
}

function createElement({ type, x, y, width, height, rotation, group, html }: ElementRecord) {
  const { PictureElement, TextElement } = qem.composition;
  const place = { position: new Point(x, y), size: new Dimension(width, height), rotation };
  // Every type other than "text" becomes a picture, so a misspelt type would go unnoticed.
  return type === "text"
    ? new TextElement({ ...place, text: html })
    : new PictureElement({ ...place, decoEffectGroupId: group });
}

const picture = { type: "picture", x: 100, y: 50, width: 40, height: 20 };
const text = { type: "text", x: 20, y: 20, width: 10, height: 5, html: "<p>Hello</p>" };
const size = new Dimension(200, 100);

/**
 * Each call makes new elements in a single layer. Two layouts from the same records therefore
 * share no element, and comparing them really tests the values.
 */
const createLayout = (elements: readonly ElementRecord[], uri = "a", tags: string[] = []) =>
  new PageLayout(uri, tags, size, [
    new qem.composition.Layer(undefined, elements.map(createElement)),
  ]);

describe("similar layouts", () => {
  const layout = createLayout([picture, text]);

  // The tolerance is the third entry. A shift of 0.5 mm fails at 0 and passes at 1. A turn of half
  // a degree passes at 1, while 0.1 radians, about 5.7 degrees, does not. One more picture fails
  // by the count alone.
  it.each([
    ["the same elements", [picture, text], 0, true],
    ["a picture moved too far", [{ ...picture, x: 100.5 }, text], 0, false],
    ["a picture moved a little", [{ ...picture, x: 100.5 }, text], 1, true],
    [
      "a picture turned a little",
      [{ ...picture, rotation: -0.5 * (Math.PI / 180) }, text],
      1,
      true,
    ],
    ["a picture turned too far", [{ ...picture, rotation: 0.1 }, text], 1, false],
    ["another effect", [{ ...picture, group: "wood" }, text], 1, false],
    ["one more picture", [picture, picture, text], 1, false],
    ["another text", [picture, { ...text, html: "" }], 0, true],
  ])("%s", (_, elements, tolerance, expected) => {
    expect(layout.isSimilarTo(createLayout(elements), tolerance)).toBe(expected);
  });

  it("have the same texts where that matters, and always the same sheet", () => {
    const silent = createLayout([picture, { ...text, html: "" }]);
    // The third argument switches on the comparison of texts, which the cases above leave off.
    expect(layout.isSimilarTo(silent, 0, true)).toBe(false);
    // The tag "cover" alone makes the second layout a cover, so the two differ although their
    // elements agree.
    expect(layout.isSimilarTo(createLayout([picture, text], "a", ["cover"]))).toBe(false);
    // The tolerance doesn't apply to the sheet: 100.1 against 100 is a difference even at 1.
    expect(layout.isSimilarTo(layout.resizeTo("b", 200, 100.1), 1)).toBe(false);
  });
});

it("keeps the proportions of elements on a sheet of another size", () => {
  const layout = createLayout([picture]);
  // Without a height the copy is square, 100 by 100. Places scale by 0.5 across and 1 down, so
  // 100, 50 becomes 50, 50. The size takes the smaller factor for both sides, so 40 by 20 becomes
  // 20 by 10.
  const copy = layout.resizeTo("b", 100);
  expect(copy.getElementsByType("picture")[0].getBox()).toMatchObject({
    x: 50,
    y: 50,
    width: 20,
    height: 10,
  });
  expect([copy.getUri(), copy.getSize()]).toEqual(["b", new Dimension(100, 100)]);
  // Resizing must work on copied elements and leave those of the source alone.
  expect(layout.getElementsByType("picture")[0].getWidth()).toBe(picture.width);
});

describe("for the arrangement", () => {
  const page = (width: number, isMerged: boolean, spine = 0): LayoutPage => ({
    isMerged: () => isMerged,
    isCover: () => spine > 0,
    getSize: () => new Dimension(width, 100),
    getComposition: () => ({ getSpineSize: () => spine }),
  });

  // The layout has the ratio 2. It counts as single when that is below 0.75 times the page's
  // ratio: the limit is 1.5 for the page of 200, 3 for the one of 400 and 1.575 for the cover of
  // 210. Only 3 lies above 2.
  it.each([
    ["any page", null, "left,right"],
    ["a single page", page(200, false), "left,right"],
    ["a merged page", page(200, true), "double"],
    ["half of a merged page", page(400, true), "left,right"],
    ["a cover with a spine", page(210, false, 10), "double"],
  ])("serves %s", (_, target, expected) => {
    const smart = createLayout([text, picture], "a").getSmartPageLayout(target);
    expect([smart.getId(), String(smart.getPageTypes())]).toEqual(["a", expected]);
    // The text comes first in the layout, yet the picture has index 0, because only pictures are
    // counted.
    expect(smart.placeholders).toEqual([{ index: 0, size: new Dimension(40, 20) }]);
  });
});

describe("what was used", () => {
  it("is listed once", () => {
    const used = new RecentlyUsedPackage();
    const dots = new Background("dots");
    const pageBackground = new qem.composition.PageBackground("dots");
    // The page background is of another class but leads to the same URI, "dots", and so adds no
    // entry.
    expect([dots, dots, pageBackground].map((entry) => used.addResource(entry))).toEqual([
      true,
      false,
      false,
    ]);
    const custom = (name: string) => createLayout([picture], CUSTOM_LAYOUTS + name);
    // The URIs differ here, so the second layout is refused for its content.
    expect([custom("a"), custom("b")].map((entry) => used.addResource(entry))).toEqual([
      true,
      false,
    ]);
  });

  it("tells layouts of covers from others", () => {
    const used = new RecentlyUsedPackage();
    // Made a cover by the last argument while its tags are empty, so the tag expected below has to
    // come from the package.
    const cover = new PageLayout("a", [], size, [], null, true);
    const tagged = createLayout([], "b", ["inner"]);
    for (const layout of [cover, tagged]) used.addResource(layout);
    expect(used.getResources().map((info) => info.getTags())).toEqual([["cover"], ["inner"]]);
    // The added tag shows on the layout itself and not only on its info.
    expect(cover.getTags()).toEqual(["cover"]);
  });
});

describe("the customer's own layouts", () => {
  // Storage outlasts a single test, so without this the layouts of one would turn up in the next.
  beforeEach(() => localStorage.removeItem("qem.resources.customLayouts"));

  it("are there again next time, without duplicates, until they are deleted", async () => {
    const own = new CustomPackage();
    const layout = createLayout([picture], `${CUSTOM_LAYOUTS}a`);
    const double = createLayout([picture], `${CUSTOM_LAYOUTS}b`);
    expect([layout, double].map((entry) => own.addPageLayout(entry))).toEqual([true, false]);

    const later = new CustomPackage();
    // Polled because the answer may come only some time after the constructor has returned.
    await expect.poll(() => later.isLayoutInUse(layout)).toBe(true);
    expect(later.getSimilarLayout(double)?.getUri()).toBe(layout.getUri());
    later.deletePageLayout(layout);
    expect(later.getResources()).toEqual([]);
    // A further package reads the storage afresh, which shows that the deletion was saved and not
    // just made in memory.
    expect(new CustomPackage().getResources()).toEqual([]);
  });

  it("survive one among them that can't be read", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const good = createLayout([picture], `${CUSTOM_LAYOUTS}a`).toObject();
    // The broken record stands first, so the good one is found only if reading goes on after the
    // failure.
    localStorage.setItem("qem.resources.customLayouts", JSON.stringify([{ uri: "bad" }, good]));
    expect(new CustomPackage().getResources()).toHaveLength(1);
    warn.mockRestore();
  });
});

describe("an entry of a package", () => {
  // The cast lets a test pass records that the types would refuse, such as one of an unknown type.
  const read = (record: object) => ResourceInfo.fromObject(record as ResourceInfoRecord);

  it("may carry its layout", async () => {
    const layout = createLayout([picture], `${CUSTOM_LAYOUTS}a`);
    // Goes through the plain record and back; the layout inside it is what makes the result a
    // custom info, which loads without a loader.
    const info = read(new CustomPageLayoutInfo(layout).toObject());
    expect((await info.loadResource()) as PageLayout).toSatisfy((copy: PageLayout) =>
      copy.isSimilarTo(layout),
    );
  });

  it("has a known type", () => {
    expect(() => read({ type: "SOUND" })).toThrow("Unknown resource type: SOUND");
  });
});
