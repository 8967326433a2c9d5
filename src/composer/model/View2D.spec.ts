import { describe, expect, it } from "vitest";
import { Path } from "@/duvane/geometry/Path";
import { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import { addPicture, createSheet, getBox } from "../testing/designs";
import { BleedArea } from "./areas/BleedArea";
import { PageGroupArea } from "./areas/PageGroupArea";
import { ViewArea } from "./areas/ViewArea";
import { EMPTY_NAME } from "./View";
import { View2D } from "./View2D";

describe("an area", () => {
  it.each([
    [false, 40],
    [true, 60],
  ])("is mirrored (%s) before it is turned", (mirrorX, y) => {
    const area = new ViewArea(new Rectangle(50, 50, 20, 10), Math.PI / 2, mirrorX);
    expect(new Point(0, 0).transform(area.getViewTransform()).round()).toEqual(new Point(55, y));
  });

  it.each([
    ["rgba(255, 0, 0, 0.4)", "rgb(255,255,255)"],
    ["rgba(255, 0, 0, 0.1)", "rgb(0,0,0)"],
  ])("of bleed in %s gets an icon in %s", (fill, icon) => {
    const area = new BleedArea(Rectangle.EMPTY, new Path(1, 1), fill, "rgba(255, 0, 0, 0.5)", 5);
    expect(area.getBleedOverlayIconColor()).toBe(icon);
  });
});

describe("a view of one page on two panels", () => {
  function setUp() {
    const page = createSheet(200, 100);
    const panel = (x: number, sourceX: number, preview = false) =>
      new PageGroupArea(
        new Rectangle(x, 50, 100, 100),
        page.getPageGroup(),
        new Rectangle(sourceX, 0, 100, 100),
        preview,
      );
    const areas = [panel(160, 100, true), panel(50, 0), panel(160, 100)];
    return { page, areas, view: new View2D(EMPTY_NAME, new Dimension(210, 100), areas) };
  }

  it("edits an element on the panel that shows it, never in a preview", () => {
    const { page, areas, view } = setUp();
    expect(view.getMainPageGroupArea(addPicture(page, [40, 50, 20, 20]))).toBe(areas[1]);
    expect(view.getMainPageGroupArea(addPicture(page, [150, 50, 20, 20]))).toBe(areas[2]);
  });

  it("lists the page once, around both places", () => {
    expect(setUp().view.getPageBounds().map(getBox)).toEqual([[0, 0, 210, 100]]);
  });

  it("follows the design only while somebody watches", () => {
    const { page, view } = setUp();
    let count = 0;
    const subscription = view.observe().subscribe(() => count++);
    page.change();
    expect(count).toBe(2);
    subscription.unsubscribe();
    expect(page.getPageGroup().onChange.isConnected(view.change, view)).toBe(false);
  });
});
