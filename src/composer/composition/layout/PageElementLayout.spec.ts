import { beforeAll, describe, expect, it } from "vitest";
import { Color } from "@/zirca/Color";
import { Direction } from "@/zirca/math/Direction";
import { DesignedLayouts } from "../../content/DesignedLayouts";
import {
  addPicture,
  addText,
  createBook,
  createSheet,
  createSlicedFrame,
  createUniformFrame,
  edit,
  getBox,
  useTestFont,
} from "../../testing/designs";
import { DesignElements } from "../design/DesignElements";
import { PageElementLayout } from "./PageElementLayout";
import { PictureElementLayout } from "./PictureElementLayout";
import { TextElementLayout } from "./TextElementLayout";

beforeAll(useTestFont);

const MIDDLE = { x: 0.5, y: 0.5, width: 0.5, height: 0.25 };
const createElement = () => addPicture(createSheet(210, 297, { bleed: 3 }), [9, 9, 30, 20]);

describe("a picture slot", () => {
  it.each([
    ["by its centre", MIDDLE, [105, 148.5, 102, 72.75]],
    [
      "by a corner",
      { ...MIDDLE, width: 0.25, anchor: Direction.NORTH_WEST },
      [130.5, 184.875, 51, 72.75],
    ],
    [
      "by an edge, into the bleed",
      { ...MIDDLE, x: 1, anchor: Direction.EAST },
      [157.5, 148.5, 105, 72.75],
    ],
  ])("places an element on the net area %s", (_, args, expected) => {
    const element = createElement();
    edit(element, () => new PictureElementLayout(args).apply(element));
    expect(getBox(element)).toEqual(expected);
  });

  it("over a spread hands the element to the page under it", () => {
    const [, left, right] = createBook().getPages();
    const element = addPicture(right, [9, 9, 30, 20]);
    edit(left, () => new PictureElementLayout({ ...MIDDLE, x: 0.3 }).apply(element, true));
    expect(element.getPage()).toBe(left);
    expect(getBox(element)).toEqual([121.2, 50, 197, 23.5]);
  });

  it("leaves alone what it doesn't set, except for the restrictions", () => {
    const element = createElement().setRotation(1).setOpacity(0.5).restrict("move");
    new PictureElementLayout({ ...MIDDLE, rotation: 0 }).apply(element);
    expect([element.getRotation(), element.getOpacity()]).toEqual([0, 0.5]);
    expect(element.getRestrictions()).toEqual([]);
  });

  it.each([
    ["sliced", "sliced", [102, 72.75]],
    ["unknown", "uniform", [102, 68]],
  ])(
    "that names the frame %j leaves a framed picture with the %s one",
    (frameId, expected, size) => {
      const element = createElement().setFrame(createUniformFrame());
      const content = new DesignElements([], [createSlicedFrame()], []);
      new PictureElementLayout({ ...MIDDLE, frameId }).apply(element, false, content);
      expect([element.getFrame()!.getId(), getBox(element).slice(2)]).toEqual([expected, size]);
    },
  );
});

describe("a text slot", () => {
  const color = Color.fromString("red");

  it("styles a new text before anything is typed", () => {
    const text = createSheet().addTextElement();
    const slot = new TextElementLayout({ ...MIDDLE, fontSize: 7, color, autoSizeMode: "none" });
    edit(text, () => slot.apply(text));
    expect([text.getText(), getBox(text)]).toEqual(["\n", [100, 50, 100, 25]]);
    expect([text.createLayout().getFontSize(), text.createLayout().getColor()]).toEqual([7, color]);
  });

  it.each([
    ["larger", 40, 10, "scale-font"],
    ["smaller", 10, 40, "scale-font"],
    ["larger, and that has sized itself so far", 40, 10, "resize-element"],
  ] as const)("fits a text that it makes %s", (_, fontSize, before, mode) => {
    const text = addText(createSheet(), [9, 9, 30, 20]).setAutoSizeMode(mode);
    text.getDocument()!.setFontSize(before);
    const slot = new TextElementLayout({ ...MIDDLE, fontSize, autoSizeMode: "scale-font" });
    edit(text, () => slot.apply(text));
    // Four letters, each as wide as it is high, in a slot 100 wide and 25 high.
    expect(fontSize * text.getTextScaling()).toBeCloseTo(Math.min(fontSize, 0.975 * 25));
  });

  it("lets a text grow from its upper edge, also one whose size was fixed", () => {
    const text = addText(createSheet(), [9, 9, 30, 20]).setAutoSizeMode("resize-element");
    text.restrict("resize");
    edit(text, () => new TextElementLayout({ ...MIDDLE, fontSize: 40 }).apply(text));
    expect(text.getY() - text.getHeight() / 2).toBeCloseTo(50 - 25 / 2);
  });

  it("with a colour alone changes no text", () => {
    const text = addText(createSheet(), [9, 9, 30, 20]);
    new TextElementLayout({ ...MIDDLE, color }).apply(text);
    expect(text.createLayout().getColor()).not.toEqual(color);
  });
});

describe("a stored slot", () => {
  it.each([
    { type: "picture", anchor: "north-west", rotation: 90, frameId: "gold", mirrored: false },
    { type: "sticker", stickerId: "star", opacity: 0.5, order: 0, restrictions: ["move"] },
    {
      type: "text",
      alignment: "right",
      verticalAlignment: "bottom",
      fontSize: 5,
      autoSizeMode: "scale-font",
      color: "rgb(100%,0%,0%)",
      font: { family: "Design" },
    },
  ])("for a $type is written as it was read", (values) => {
    const json = { ...MIDDLE, ...values };
    expect(PageElementLayout.fromJSON(json).toJSON()).toEqual(json);
  });

  it.each([
    [{}, "Unknown page element layout type: undefined"],
    [{ type: "picture", anchor: "up" }, "Invalid direction name: up"],
  ])("with %o is refused", (values, message) => {
    expect(() => PageElementLayout.fromJSON({ ...MIDDLE, ...values })).toThrow(message);
  });
});

describe("designed layouts", () => {
  const layouts = DesignedLayouts.fromJSON(
    [
      { id: "exact" },
      { id: "stretchy", allowDistortion: true, distortionLimit: 0.1 },
      { id: "listed", productIds: [7] },
      { id: "cover", cover: true },
    ].map((values) => ({
      locales: [],
      productIds: [],
      aspectRatio: 1,
      allowDistortion: false,
      distortionLimit: 0,
      cover: false,
      layoutDefinition: { id: values.id, elements: [] },
      ...values,
    })),
    new DesignElements([], [], []),
  );

  it.each([
    [99.5, 1, undefined, "exact,stretchy,listed"],
    [99.5, 1, 7, "exact,stretchy"],
    [98, 1, 8, "stretchy"],
    [110, 1, 8, "stretchy"],
    [85, 1, 8, ""],
    [115, 1, 8, ""],
    [100, 0, 8, "cover"],
  ])("for a book of %d by 100, page %i, product %s are: %s", (width, page, productId, expected) => {
    const matching = layouts.getMatching(createBook({ width }).getPage(page), productId);
    expect(matching.map((layout) => layout.getId()).join()).toBe(expected);
  });

  it("are found by id", () => {
    expect(layouts.getLayout("cover").isCover()).toBe(true);
    expect(() => layouts.getLayout("other")).toThrow("No layout with id 'other' found");
  });
});
