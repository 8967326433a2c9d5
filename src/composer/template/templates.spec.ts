/*
 * Tests the templates through whole projects: each case builds a `Project` from a small definition
 * and compares the pages, views and areas that come out. The helpers reduce these to arrays of
 * rounded numbers or short names, so that one comparison covers a layout. Many expected numbers
 * can be worked out from the sizes in the definition plus bleed or edges. The order of views and
 * areas is part of many expectations. The last tests convert one project back and forth between
 * one panel and several.
 */
import { describe, expect, it } from "vitest";
import { round } from "@/zirca/math";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { ProjectSettings } from "../definition/ProjectSettings";
import type { ProductDefinition } from "../definition/productDefinition";
import { BarcodeArea } from "../model/areas/BarcodeArea";
import { BleedArea } from "../model/areas/BleedArea";
import { ImageArea } from "../model/areas/ImageArea";
import type { ViewArea } from "../model/areas/ViewArea";
import type { View2D } from "../model/View2D";
import { Project } from "../project/Project";
import { createSlicedFrame, createSticker, createUniformFrame, getBox } from "../testing/designs";
import { addPhotos } from "../testing/projects";

const create = (definition: ProductDefinition, variables = {}) =>
  Project.create(definition, new ProjectSettings({}, "fr", variables));
/**
 * The cast is not checked at run time, so the id has to belong to a flat view model.
 */
const views = (project: Project, id: string) =>
  project.getViewModels().get(id).getViews() as readonly View2D[];
/**
 * Gives the position first and then the size, relying on the order of the keys in the JSON.
 */
const numbers = (rectangle: Rectangle) =>
  Object.values(rectangle.toJSON()).map((value) => round(value, 2));
const size = (view: View2D) => [round(view.getWidth(), 2), round(view.getHeight(), 2)];
/**
 * Relies on the names of the classes at run time: a `PageGroupArea` is listed as "PageGroup".
 */
const kinds = (view: View2D) =>
  view.getAreas().map((area) => area.constructor.name.replace("Area", ""));
const pageBounds = (project: Project) =>
  project
    .getComposition()
    .getPageGroups()
    .map((group) => group.getPages().map((page) => numbers(page.getBounds())));

/**
 * The type hides that the result is undefined if the view has no such area; the test of the canvas
 * frame makes use of that.
 */
function find<Area extends ViewArea>(view: View2D, kind: new (...args: never[]) => Area): Area {
  return view.getAreas().find((area) => area instanceof kind) as Area;
}

// Both counts lie far above `MAX_COUNT`: a grid of 9999 by 9999 would be nearly 100 million
// panels. The bleed is refused because a record needs all four sides.
it.each([
  [{ template: "poster" }, "Product template not found: poster"],
  [{ template: "simple", printSize: "large" }, "Invalid dimension string: large"],
  [{ template: "simple", bleedSize: { top: 1 } }, "Invalid bleed size"],
  [{ template: "book", pages: 1e9 }, "Invalid number of pages"],
  [{ template: "canvas", multiPanel: { grid: "9999x9999" } }, "Invalid number of panels"],
  [
    { template: "canvas", pageLayoutProviders: [{ type: "grid" }] },
    "Unknown page layout provider type: grid",
  ],
])("the definition %j is refused", (definition, message) => {
  // A string is searched for within the message, so a case may leave out the value that follows.
  expect(() => create(definition)).toThrow(message);
});

it.each([
  { template: "simple", printSize: "100x150" },
  { template: "canvas", size: "100x150" },
])("a turned page of the template $template keeps what trimming leaves of it", (definition) => {
  const bleedSize = { top: 5, right: 2, bottom: 5, left: 2 };
  const page = create({ ...definition, bleedSize, rotated: true })
    .getComposition()
    .getPage(0);
  // The bleed turns with the page: clockwise, the 5 of the bottom comes to the left and the 2 of
  // the left to the top, while 100 by 150 becomes 150 by 100.
  expect(numbers(page.getNetBounds())).toEqual([5, 2, 150, 100]);
});

describe("a simple product", () => {
  it("has a page and two views for each piece, turned after the bleed is added", () => {
    const project = create({
      template: "simple",
      printSize: "100x150",
      bleedSize: 3,
      rotated: true,
      pages: 2,
      separateFiles: true,
    });
    // 100 + 2 × 3 = 106 and 150 + 2 × 3 = 156, swapped by the turn. Each piece has a page group of
    // its own.
    expect(pageBounds(project)).toEqual([[[0, 0, 156, 106]], [[0, 0, 156, 106]]]);
    // The second print view, named by its number; `separateFiles` makes it the end of a file.
    const [, print] = views(project, "print");
    expect([print.getName()[""].message, print.isEndOfFile(), print.getPages()]).toEqual([
      "2",
      true,
      [project.getComposition().getPage(1)],
    ]);
    const [edit] = views(project, "edit");
    expect(kinds(edit)).toEqual(["Shape", "PageGroup", "Shape", "Bleed"]);
    // The outer path runs clockwise and the inner one against it, which leaves a band 3 wide
    // between them.
    expect(find(edit, BleedArea).getPath().toString()).toBe("M0 0h156v106h-156ZM3 3v100h150v-100Z");
  });

  it("marks its bleed in the default colour where its style has none", () => {
    const bleedStyle = { fillColor: "#eee", strokeColor: null };
    const [edit] = views(create({ template: "simple", bleedSize: 3, bleedStyle }), "edit");
    const bleed = find(edit, BleedArea);
    expect([bleed.getFillColor(), bleed.getStrokeColor()]).toEqual([
      "#eee",
      "rgba(255, 0, 0, 0.5)",
    ]);
  });

  it("lies in artwork whose borders keep their scale", () => {
    const [view] = views(
      create({
        template: "simple",
        baseURI: "https://shop.example/puzzle/definition.json",
        printSize: "200x150",
        viewAreaWidth: 500,
        viewAreaHeight: 300,
        pageAreaLeft: 60,
        pageAreaTop: 20,
        pageAreaWidth: 400,
        pageAreaHeight: 200,
        pageAreaClipping: "M60 20h400v100Z",
        splitLeft: 70,
        backgroundImage: "table.png",
        cutmaskImage: "mask.png",
      }),
      "edit",
    );
    const [mask, background, page] = view.getAreas() as ImageArea[];
    // The artwork has 400 units for 200 mm of page width, so 2 to the millimetre, and its 500
    // units give 250 mm. In height the borders keep that scale, 100 / 2 = 50 mm, and the page adds
    // its 150.
    expect([size(view), kinds(view)]).toEqual([
      [250, 200],
      ["Cutmask", "Image", "PageGroup"],
    ]);
    // Centre and size: the left border of 60 / 2 = 30 plus half of 200 is 130, and the top border
    // of 20 / 2 = 10 plus half of 150 is 85.
    expect(numbers(page.getTargetArea())).toEqual([130, 85, 200, 150]);
    // The clipping is counted from the corner of the page and stretched with it: 100 of 200 units
    // become 75 of 150 mm.
    expect(page.getClipping()?.getBounds()).toMatchObject({
      left: 0,
      top: 0,
      right: 200,
      bottom: 75,
    });
    // Only the page is cut by the mask; the background stays whole.
    expect([background.getCutmask(), page.getCutmask()]).toEqual([null, mask]);
    expect(background.getResolution()).toBe(2);
    expect(background.getImage().toJSON()).toEqual({
      url: "https://shop.example/puzzle/table.png",
      width: 500,
      height: 300,
      left: 70,
    });
  });
});

describe("a book", () => {
  const book = { template: "book", size: "200x150", pages: 24, bleedSize: 3 };

  it.each([
    ["all designable", {}, 13, 25, 2.6],
    [
      "blank insides of the cover",
      { designableInnerFrontCover: false, designableInnerBackCover: false },
      14,
      25,
      2.8,
    ],
    ["a blank inside of the front", { designableInnerFrontCover: false }, 13, 24, 2.6],
    [
      "a linen cover and a given spine",
      { cover: { type: "linen" }, spine: { size: 9 } },
      12,
      24,
      9,
    ],
  ])("with %s", (_, differences, groups, pages, spine) => {
    const composition = create({ ...book, ...differences }).getComposition();
    // In the first case 12 spreads and the cover make 13 groups, and 24 pages and the cover make
    // 25. With both insides blank the first and last page stand alone, so 2 singles, 11 spreads
    // and the cover make 14 groups.
    expect([composition.getPageGroups().length, composition.getNumPages()]).toEqual([
      groups,
      pages,
    ]);
    expect(composition.getSpineSize()).toBeCloseTo(spine);
  });

  it("has no bleed at the gutter, and prints each page by itself", () => {
    const project = create({
      ...book,
      pages: 4,
      designableInnerFrontCover: false,
      designableInnerBackCover: false,
      spine: { size: 10 },
    });
    // The cover is 2 × 200 + 10 for the spine + 2 × 3 of bleed = 416 wide. An inner page has bleed
    // at its outer side only, hence 203. The first one keeps its place on the right, at 203,
    // although nothing lies to its left.
    expect(pageBounds(project)).toEqual([
      [[0, 0, 416, 156]],
      [[203, 0, 203, 156]],
      [
        [0, 0, 203, 156],
        [203, 0, 203, 156],
      ],
      [[0, 0, 203, 156]],
    ]);
    // Page 0 is the cover, so this is the first inner page, whose left side is the gutter.
    expect(project.getComposition().getPage(1).getBleedSize().toJSON()).toEqual({
      top: 3,
      right: 3,
      bottom: 3,
      left: 0,
    });
    const groups = project.getComposition().getPageGroups();
    const shown = views(project, "print").map((view) => {
      const [area] = view.getPageGroupAreas();
      return [groups.indexOf(area.getPageGroup()), area.getSourceArea().getX()];
    });
    // Each pair is a group and the left edge of its source. The spread, group 2, is printed twice,
    // from 0 and from 203.
    expect(shown).toEqual([
      [0, 0],
      [1, 203],
      [2, 0],
      [2, 203],
      [3, 0],
    ]);
    // Four edit views stand against five print views, because the spread is edited as a whole.
    expect(views(project, "edit").map((view) => view.getName()[""].message)).toEqual([
      "Cover",
      "1",
      "2",
      "3",
    ]);
  });

  it("carries logo and barcode on its back, also without a designable cover", () => {
    const logo = { url: "logo.png", width: 40, height: 10, anchor: "north-east", margin: 5 };
    const barcode = { type: "ean8", width: 30, height: 20 };
    const [cover] = views(
      create({ ...book, cover: { type: "custom" }, logo, barcode }, { barcode: "7654321" }),
      "print",
    );
    // Both are placed on the back with its outer bleed, 203 by 156. The logo ends at 203 - 5 = 198
    // and starts 5 below the top, so its centre is 178, 10. The barcode is centred at 203 / 2 =
    // 101.5 and ends 10 above the lower edge.
    expect(cover.getAreas().map((area) => numbers(area.getTargetArea()))).toEqual([
      [178, 10, 40, 10],
      [101.5, 136, 30, 20],
    ]);
    // The barcode record has no value of its own; this one comes from the variables of the project
    // settings.
    expect(find(cover, BarcodeArea).getValue()).toBe("7654321");
  });

  it.each([
    [1, "M3 3v150h198v-150ZM215 3v150h198v-150ZM204 3v150h8v-150Z"],
    [5, "M3 3v150h198v-150ZM215 3v150h198v-150Z"],
  ])("marks bands beside the folds as bleed, %i mm inside the spine", (innerBleedSize, holes) => {
    const spine = { size: 10, innerBleedSize, outerBleedSize: 2 };
    const [cover] = views(create({ ...book, spine, bleedStyle: { strokeColor: null } }), "edit");
    const bleed = find(cover, BleedArea);
    // The spine runs from 203 to 213. The outer 2 mm let the back end at 201 and the front start
    // at 215. An inner 1 mm on both sides leaves a hole from 204 to 212, while 5 mm use up the
    // whole spine, so the third hole is missing.
    expect(bleed.getPath().toString()).toBe(`M0 0h416v156h-416Z${holes}`);
    expect([bleed.getStrokeColor(), bleed.getHachures()]).toEqual([null, 5]);
  });
});

describe("a canvas", () => {
  const canvas = { template: "canvas", size: "300x200", edgeSize: 20 };
  const shown = (view: View2D) =>
    view
      .getPageGroupAreas()
      .map((area) => [...numbers(area.getTargetArea()), ...numbers(area.getSourceArea())]);

  it("with wrapped edges prints its panels column by column, each with the picture around it", () => {
    const project = create({ ...canvas, multiPanel: { grid: "3x2" } });
    expect(pageBounds(project)).toEqual([[[0, 0, 940, 440]]]);
    // A panel prints 300 + 2 × 20 by 200 + 2 × 20, but the sources advance by only 300 and 200, so
    // neighbours share a strip of 40. View 1 is the lower panel of the first column, view 2 the
    // upper one of the second.
    expect(views(project, "print").slice(1, 3).flatMap(shown)).toEqual([
      [170, 120, 340, 240, 0, 200, 340, 240],
      [170, 120, 340, 240, 300, 0, 340, 240],
    ]);
    // Only the front is shown here: the source of the lower panel starts at 20, after the edge,
    // and at 20 + 200 = 220.
    expect(shown(views(project, "collapsed")[0])[1]).toEqual([
      149.5, 308.45, 300, 200, 20, 220, 300, 200,
    ]);
  });

  it.each([
    ["mirror", 20.25],
    ["stretch", 1],
  ])("with the edge type %s turns its border over just inside the front", (edgeType, band) => {
    const [print] = views(create({ ...canvas, edgeType }), "print");
    const [front, , topRight, , , left, , , bottom] = shown(print);
    // The page has no edges of its own here, so the front shows all 300 by 200. A border is 20.25
    // wide and overlaps the front by 0.25: on the right it starts at 319.75 and has its centre at
    // 329.875. Its source stops 0.25 short of the picture's edge and is 20.25 wide when mirrored,
    // but only 1 when stretched.
    expect([front, topRight, left, bottom]).toEqual([
      [170, 120, 300, 200, 0, 0, 300, 200],
      [329.88, 10.13, 20.25, 20.25, 299.75 - band, 0.25, band, band],
      [10.13, 120, 20.25, 200, 0.25, 0, band, 200],
      [170, 229.88, 300, 20.25, 0, 199.75 - band, 300, band],
    ]);
    const mirrors = print
      .getPageGroupAreas()
      .map((area) => (area.isMirrorX() ? "x" : "") + (area.isMirrorY() ? "y" : ""));
    // The front comes first, then four corners flipped both ways, left and right flipped sideways,
    // and top and bottom flipped upside down.
    expect(mirrors).toEqual(["", "xy", "xy", "xy", "xy", "x", "x", "y", "y"]);
  });

  it.each([
    [{}, ["expanded", "collapsed"]],
    [{ edgeSize: 0 }, ["collapsed"]],
    [{ frameWidth: 30 }, ["collapsed", "expanded"]],
  ])("with %j is edited in %j", (differences, ids) => {
    const models = create({ ...canvas, ...differences })
      .getViewModels()
      .getAll("edit");
    // The order is compared too: a frame puts the collapsed view first, and without an edge there
    // is no expanded one.
    expect(models.map((model) => model.getId())).toEqual(ids);
  });

  it("shows its frame from the front only", () => {
    const project = create({ ...canvas, frameWidth: 30, frameImage: "frame.png" });
    const frame = find(views(project, "collapsed")[0], ImageArea);
    expect([...numbers(frame.getTargetArea()), round(frame.getResolution(), 2)]).toEqual([
      179.5, 129.5, 374, 274, 8.53,
    ]);
    expect(find(views(project, "expanded")[0], ImageArea)).toBeUndefined();
  });

  it("of several panels holds one picture fast over all of them, until only one is left", () => {
    const project = create({ ...canvas, multiPanel: { columns: 3 } });
    // A function, so that the picture is looked up again after the conversion.
    const picture = () => project.getComposition().getPictureElements()[0];
    // Three panels and the two outer edges: 3 × 300 + 2 × 20 = 940.
    expect([picture().getWidth(), picture().isLocked()]).toEqual([940, true]);
    project.convert(canvas, project.getSettings());
    expect(picture().getRestrictions()).toEqual([]);
  });

  it.each([
    ["a frame of another shape", createUniformFrame(), false],
    ["a frame of any shape", createSlicedFrame(), true],
  ])("of several panels lets its picture keep %s until one is left: %s", (_, frame, isKept) => {
    const project = create(canvas);
    const page = project.getComposition().getPage(0);
    const [arranged] = addPhotos(page, null);
    page.addStickerElement(createSticker()).sendToBack();
    arranged.setFrame(frame).setRectangle(100, 90, 150, 100);
    // The state to which the conversion back to one panel has to return, including the frame, the
    // rectangle and the sticker behind the picture.
    const before = project.toJSON().composition.pageGroups;
    project.convert({ ...canvas, multiPanel: { columns: 3 } }, project.getSettings());
    // The copy read from JSON has to agree, so the spread picture must survive saving.
    for (const each of [project, Project.fromJSON(project.toJSON())]) {
      const [picture] = each.getComposition().getPictureElements();
      // The box is centre and size: the picture fills all 940 by 240, whatever rectangle it had
      // before.
      expect(getBox(picture)).toEqual([470, 120, 940, 240]);
      expect(picture.getFrame() !== null).toBe(isKept);
    }
    project.convert(canvas, project.getSettings());
    expect(project.toJSON().composition.pageGroups).toEqual(before);
  });
});
