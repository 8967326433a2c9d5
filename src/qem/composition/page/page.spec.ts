import { describe, expect, it } from "vitest";
import {
  type Box,
  createFrame,
  createPage,
  createPicture,
  createSticker,
  createText,
} from "../../testing/designs";

const {
  Composition,
  Page,
  SvgImageElement,
  TextElement,
  View,
  ViewPage,
  ViewResource,
  ViewResourceTile,
  layouter,
} = qem.composition;
const { Dimension, Direction, Point, Rectangle } = nuvel;

const boxOf = (element: qem.composition.Element) => {
  const { x, y, width, height } = element.getBox();
  return [x, y, width, height].map((value) => Math.round(value * 100) / 100);
};

describe("a page", () => {
  it("keeps the pictures that suit a layout, with their edits, and leaves the layout alone", () => {
    const upright = createFrame(
      [50, 50, 40, 40],
      createPicture("upright", 3000, 2000, { orientation: 6 }),
    );
    upright.setCropping(new qem.io.Cropping(0.4, 0.5, 1 / 3, 0.5));
    upright.setImageEnhancement(true);
    const others = [createPicture("wide", 9000, 1000), createPicture("lying")];
    const page = createPage(
      200,
      100,
      upright,
      ...others.map((each) => createFrame([9, 9, 9, 9], each)),
    );
    const frames = [createFrame([50, 50, 90, 60]), createFrame([150, 50, 60, 90])];
    const layout = createPage(200, 100, ...frames).convertToLayout("two");
    page.applyLayout(layout);
    const [first, second] = page.getPictureElements();
    expect([first, second].map((each) => each.getPicture()?.getName())).toEqual([
      "lying",
      "upright",
    ]);
    expect([
      second.getEffectiveCropping().toString(),
      second.getContentRotation(),
      second.isImageEnhancement(),
    ]).toEqual(["(450, 500) 1500x1000", Math.PI / 2, true]);
    expect(layout.getElementsByType("picture").every((each) => each.isEmpty())).toBe(true);
    // In frames of the former shape, it is cut as before.
    const squares = [50, 150].map((x) => createFrame([x, 50, 40, 40]));
    page.applyLayout(createPage(200, 100, ...squares).convertToLayout("squares"));
    const crops = page.getPictureElements().map((each) => each.getEffectiveCropping().toString());
    expect(crops).toContain("(700, 500) 1000x1000");
  });

  it("keeps stickers inside their photos, or across the edges, in smaller frames", () => {
    const page = createPage(
      400,
      200,
      createFrame([100, 100, 200, 200], createPicture("left")),
      createFrame([300, 100, 200, 200], createPicture("right")),
      createSticker([15, 185, 30, 30], "heart"),
      createSticker([390, 50, 30, 30], "star"),
    );
    const frames = [createFrame([50, 50, 80, 80]), createFrame([150, 50, 80, 80])];
    page.applyLayout(createPage(400, 200, ...frames).convertToLayout("small"));
    expect(page.getElementsByType("clipart").map(boxOf)).toEqual([
      [27, 73, 30, 30],
      [186, 30, 30, 30],
    ]);
  });

  it("takes 200 pictures for five frames", () => {
    const page = createPage(
      200,
      100,
      ...Array.from({ length: 5 }, () => createFrame([9, 9, 9, 9])),
    );
    page.getPermissions().forbid("ADD_PICTURES");
    const pictures = Array.from({ length: 200 }, (_, i) => createPicture(String(i)));
    expect(page.applyPictures(pictures)).toHaveLength(5);
  });

  it("shows each of 30 pictures that come together", () => {
    const page = createPage(420, 210, createFrame([315, 90, 160, 126]));
    const pictures = Array.from({ length: 30 }, (_, i) =>
      i % 2 ? createPicture(String(i)) : createPicture(String(i), 3000, 4000),
    );
    const boxes = page.applyPictures(pictures).map((element) => {
      const { x, y, width, height } = element.getBox();
      return new Rectangle(x - width / 2, y - height / 2, width, height);
    });
    for (const [i, box] of boxes.entries()) {
      const covers = boxes.slice(i + 1).map((other) => box.getIntersection(other).getSize());
      const covered = covers.reduce((sum, size) => sum + size.getArea(), 0);
      expect(covered).toBeLessThan(box.getSize().getArea() / 2);
    }
  });

  it("of another shape gets the content centred, in place of its own frames", () => {
    const page = createPage(100, 100, createFrame([9, 9, 9, 9]));
    const text = createText([150, 60, 80, 30], "Été");
    const { fontSize } = text.getFormatting();
    page.fill(createPage(200, 100, createFrame([50, 30, 40, 20], createPicture("a")), text));
    expect(page.getElements().map(boxOf)).toEqual([
      [25, 40, 20, 10],
      [75, 55, 40, 15],
    ]);
    expect(page.getTextElements()[0].getFormatting().fontSize).toBe(fontSize / 2);
  });

  it.each([
    ["once, where it may take them", true, ["own", "shared", "other"]],
    ["not where it may not", false, ["own", "shared"]],
  ])("gets another page's drawings %s", (_, isAllowed, expected) => {
    const place = { position: new nuvel.Point(50, 50), size: new Dimension(20, 20) };
    const draw = (...locations: string[]) =>
      createPage(
        100,
        100,
        ...locations.map((location) => new SvgImageElement({ ...place, location })),
      );
    const page = draw("own", "shared");
    page.getPermissions().setAllowed("ADD_STATIC_SVG", isAllowed);
    page.fill(draw("shared", "other"));
    expect(page.getElements().map((each) => each.toObject())).toMatchObject(
      expected.map((location) => ({ location })),
    );
  });

  it.each<[string, number, Box, Box]>([
    ["leaves what lies on the back", 0, [50, 50, 10, 20], [50, 50, 10, 20]],
    ["widens what lies on the spine", 0, [105, 50, 10, 20], [107, 50, 14, 20]],
    ["moves what lies on the front", 0, [160, 50, 10, 20], [164, 50, 10, 20]],
    ["still covers all that a photo covers", 0, [115, 50, 250, 110], [117.19, 50, 254.76, 110]],
    ["stretches no turned title that lies across it", 1, [105, 50, 30, 84], [107, 50, 30, 85.6]],
  ])("%s when a cover's spine grows", (_, turns, box, expected) => {
    const element = createFrame(box);
    element.setRotation((turns * Math.PI) / 2);
    Page.createFitElement(new Dimension(214, 100), 14, new Dimension(210, 100), 10)(element);
    expect(boxOf(element)).toEqual(expected);
  });

  it.each<[string, number, number, Box]>([
    ["and fewer rows on a tie", 5, 200, [100, 149, 61.33, 94]],
    ["but no empty row", 12, 300, [165.33, 261, 61.33, 70]],
  ])("in a grid has its cells as square as can be, %s", (_, count, height, expected) => {
    const frames = Array.from({ length: count }, () => createFrame([9, 9, 9, 9]));
    new layouter.GridPageLayouter().layout(createPage(200, height, ...frames));
    expect(boxOf(frames[count - 1])).toEqual(expected);
    expect(frames[count - 1].isMoveAllowed()).toBe(false);
  });

  it("in a grid has its title as it was written, but no larger than its band", () => {
    const title = createText([9, 9, 9, 9], "Été");
    const page = createPage(200, 200, title);
    const layOut = () => {
      new layouter.GridPageLayouter().layout(page);
      return title.getFormatting();
    };
    title.setHtmlAttribute("bold", true);
    title.setHtmlAttribute("fontSize", 40);
    title.setHtmlAttribute("lineHeight", 50);
    expect(layOut()).toMatchObject({ fontSize: 8, lineHeight: null, bold: true });
    title.scaleText(0.5);
    expect(layOut()).toMatchObject({ fontSize: 4, bold: true });
    expect(title.getText()).toBe("Été");
  });

  it("keeps a calendar's days free of new elements, which rather cover a photo", () => {
    const page = createPage(210, 297, createFrame([105, 89, 182, 150]));
    const days = new ViewResourceTile(new Rectangle(10, 177, 190, 112), "days");
    const places = [new ViewPage(page.getId(), new Point(0, 0))];
    const overlay = new ViewResource([days]);
    const month = new View("month", page.getSize(), "March", places, "", null, overlay);
    new Composition("calendar", [month], [page]);
    for (const shape of [3, 1, 0.7]) {
      const { location, size } = page.findPlace(shape);
      expect(location.getY() + size.getHeight() / 2).toBeLessThan(177);
    }
  });

  it("puts a new photo directly above the others", () => {
    const [sky, sun] = ["sky", "sun"].map((uri) => createSticker([50, 52, 9, 9], uri));
    const [photo, text] = [createFrame([20, 50, 40, 90]), createText([50, 50, 20, 5], "Été")];
    const page = createPage(100, 100, sky, photo, sun, text);
    const [added] = page.applyPictures([createPicture("a"), createPicture("b")]).slice(-1);
    expect(page.getElements()).toEqual([sky, photo, added, sun, text]);
  });

  it("puts an element directly below the one it is inserted before", () => {
    const [a, b, c] = [1, 2, 3].map((x) => createFrame([x, 9, 9, 9]));
    const [layer] = createPage(100, 100, a, b, c).getLayers();
    layer.insertElement(a, c);
    expect(layer.getElements().map((each) => each.getX())).toEqual([2, 1, 3]);
    expect(() => layer.insertElement(a, 4)).toThrow("Index is out of range");
  });
});

describe("an element", () => {
  it.each([
    ["by one edge", 60, 20, Direction.EAST, [40, 50, 60, 20]],
    ["beyond its limit", 4000, 900, Direction.NORTH_WEST, [330, 190, 600, 300]],
  ])("is resized %s", (_, width, height, anchor, expected) => {
    const [element] = createPage(200, 300, createFrame([50, 50, 40, 20])).getElements();
    element.resizeTo(width, height, anchor);
    expect(boxOf(element)).toEqual(expected);
  });

  it("stays within reach on its page, also turned at a corner", () => {
    const [plain, turned] = [createFrame([-80, 50, 40, 20]), createFrame([-50, -50, 100, 2])];
    turned.setRotation(-Math.PI / 4);
    for (const element of createPage(200, 300, plain, turned).getElements())
      element.correctPlacing();
    expect(plain.getBounds().getRight()).toBe(15);
    expect(turned.contains(14.9, 14.9)).toBe(true);
  });

  it("zooms its picture about the centre of what it shows", () => {
    const frame = createFrame([50, 50, 40, 20], createPicture("a", 3000, 2000, { orientation: 6 }));
    expect(frame.getEffectiveCropping().toObject()).toEqual({
      x: 1000,
      y: 0,
      width: 1000,
      height: 2000,
    });
    frame.setCropZoom(100);
    expect(frame.getEffectiveCropping().toObject()).toEqual({
      x: 1475,
      y: 950,
      width: 50,
      height: 100,
    });
    expect(frame.getCropZoom()).toBeCloseTo(100);
  });
});

describe("a text", () => {
  it("comes back from its HTML with its blanks, signs and inks", () => {
    const properties = {
      alignment: "END",
      fontFamily: "Playfair Display",
      bold: true,
      italic: true,
      fontSize: 4.5,
      lineHeight: 5.5,
      color: new nuvel.CMYKColor(0, 100, 100, 0),
      text: '    a  <b> & "c"\n\n   d  ',
    } as const;
    const html = TextElement.createHTML(properties);
    expect(html).toContain(">&nbsp; &nbsp; a &nbsp;&lt;b&gt;");
    expect(TextElement.parseHTML(html)).toEqual(properties);
  });

  it("loses a font that isn't offered, and says so", () => {
    const element = createText([9, 9, 9, 9], "a");
    element.setHtml(TextElement.createHTML({ fontFamily: "Gone & Lost", fontSize: 3, text: "a" }));
    expect(element.getFormatting()).toMatchObject({ fontFamily: "Roboto", fontSize: 3 });
    expect(element.getError()).toBe("MISSING_FONT");
  });

  it.each([
    `<p><span style='font-family: "Playfair Display"; font-size: 8mm'>a</span></p>`,
    "<p><span style='font-size: 8mm; font-family: Playfair Display'>a</span></p>",
  ])("keeps its font when its style stands in single quotes: %s", (text) => {
    const element = createText([9, 9, 9, 9], "");
    element.setHtml(text);
    expect(element.getText()).toBe("a");
    expect(element.getFormatting()).toMatchObject({ fontFamily: "Playfair Display", fontSize: 8 });
    expect(element.getError()).toBeNull();
  });

  it("keeps its look when it is stored without words, and when its page is emptied", () => {
    const look = { fontFamily: "Playfair Display", fontSize: 8, lineHeight: 9, bold: true };
    const element = createText([9, 9, 9, 9], "");
    element.setLineHeight("5mm");
    element.setHtml(TextElement.createHTML({ ...look, text: "" }));
    expect(TextElement.fromObject(element.toObject()).getFormatting()).toMatchObject(look);
    const page = createPage(20, 20, element);
    page.getPermissions().forbid("ADD_TEXTS");
    page.clear();
    expect(element.getFormatting()).toMatchObject(look);
  });

  it("forgets its uploaded image when it changes, not when it moves", () => {
    const element = createText([9, 9, 9, 9], "a");
    element.replaceImage(qem.composition.createTextImage(element, false, "server_1"), "server_1");
    element.setPosition(20, 20);
    expect(element.getTextImageId()).toBe("server_1");
    element.setText("b");
    expect(element.getTextImageId()).toBeNull();
  });

  it("is drawn on the device in whole words, with the size on its longer side", async () => {
    const image = new qem.composition.ClientRenderedCanvasTextImage(
      createText([9, 9, 30, 300], "a"),
    );
    const context = document.createElement("canvas").getContext("2d")!;
    context.font = "10px monospace";
    expect(image.wordWrap(context, "Grüßegrüße a b\n\nabc def")).toEqual([
      "Grüßegrüße",
      "a b",
      "",
      "abc",
      "def",
    ]);
    const { element } = await image.loadImage(500);
    expect([element.naturalWidth, element.naturalHeight]).toEqual([50, 500]);
  });
});
