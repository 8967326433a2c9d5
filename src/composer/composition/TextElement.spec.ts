import { beforeAll, describe, expect, it } from "vitest";
import { createTestFont } from "@/duvane/testing/font";
import { TextDocument } from "@/duvane/text/TextDocument";
import type { Font } from "@/zirca/font/Font";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { toRadians } from "@/zirca/math";
import { URI } from "@/zirca/URI";
import {
  addText,
  type BookOptions,
  type Box,
  createBook,
  createSheet,
  edit,
  getBox,
  listen,
  useTestFont,
} from "../testing/designs";
import { type Alignment, TextElement, type VerticalAlignment } from "./TextElement";

beforeAll(useTestFont);

/** One line of 40 by 10 around (100, 50). */
const createText = () => addText(createSheet(), [100, 50, 40, 10], "Text");

describe("a text that resizes its element", () => {
  it.each<[string, Alignment, VerticalAlignment, number, Box]>([
    ["Longer", "left", "top", 0, [110, 50, 60, 10]],
    ["Longer", "right", "top", 0, [90, 50, 60, 10]],
    ["Longer", "center", "top", 0, [100, 50, 60, 10]],
    ["Two rows", "left", "top", 0, [100, 55, 40, 20]],
    ["Two rows", "left", "bottom", 0, [100, 45, 40, 20]],
    ["Two rows", "left", "middle", 0, [100, 50, 40, 20]],
    // Misspelled, as in a retailer's layout.
    ["Longer", "centre" as Alignment, "top", 0, [100, 50, 60, 10]],
    ["Two rows", "left", "Middle" as VerticalAlignment, 0, [100, 50, 40, 20]],
    ["Longer", "left", "top", 30, [108.66, 55, 60, 10]],
    ["Two rows", "left", "top", 30, [97.5, 54.33, 40, 20]],
  ])(
    "as %j, aligned %s and %s, turned by %i, keeps that edge in place",
    (text, alignment, vertical, degrees, box) => {
      const element = createText().setAutoSizeMode("resize-element").setVerticalAlignment(vertical);
      element.setRotation(toRadians(degrees)).getDocument()!.setAlignment(alignment);
      edit(element, () => element.setText(text));
      expect(getBox(element)).toEqual(box);
    },
  );

  it("overflows instead when resizing is restricted", async () => {
    const element = createText().setAutoSizeMode("resize-element").restrict("resize");
    await element.setText("Longer");
    expect(getBox(element)).toEqual([100, 50, 40, 10]);
    expect(element.getComposition().getOverflowTextElements()).toEqual([element]);
  });
});

describe("a text that scales its font", () => {
  it.each([
    ["never grows", 190, 90, 1],
    ["fits the width", 20, 90, 0.4875],
    ["fits the height", 190, 4, 0.39],
    ["stops at 2 millimetres", 1, 90, 0.2],
  ])("%s", (_, width, height, scaling) => {
    const element = createText().setAutoSizeMode("scale-font");
    edit(element, () => element.setSize(width, height));
    expect(element.getTextScaling()).toBeCloseTo(scaling, 6);
    expect(element.getDocumentLayout()!.getWidth()).toBeCloseTo(width / scaling, 6);
  });

  it("is measured again after a change within its document", () => {
    const element = createText().setAutoSizeMode("scale-font");
    element.getDocument()!.setFontSize(20);
    element.autoSize();
    expect(element.getTextScaling()).toBeCloseTo(0.4875, 6);
  });
});

it.each<[string, number, [number, number], number]>([
  ["grow with their place", 10, [400, 200], 20],
  ["shrink with it also where they were chosen larger than the element", 20, [100, 50], 10],
  ["get smaller where the page gets too narrow for them", 10, [100, 100], 5],
  ["stay as they are where they just fit", 10, [200, 100], 10],
])("the letters of a text without automatic sizing %s", (_, chosen, size, expected) => {
  const text = addText(createSheet(200, 100, { bleed: 10 }), [100, 50, 40, 10], "Text");
  text.setAutoSizeMode("none").setHeight(9).getDocument()!.setFontSize(chosen);
  const composition = createSheet(...size, { bleed: 10 }).getComposition();
  composition.convertTo(text.getComposition());
  const letters = composition.getTextElements()[0].getDocument()!.getSmallestFontSize();
  expect(letters).toBeCloseTo(expected, 0);
});

describe("a stored text", () => {
  const read = (json: object) =>
    TextElement.fromJSON({ type: "text", width: 5, height: 5, ...json });

  it.each([
    [{}, "none"],
    [{ autoSizeMode: "scale-font" }, "scale-font"],
    [{ autoSizeMode: "scale-font", autoHeight: true }, "resize-element"],
  ])("with %o sizes itself by %s, but not while it is read", (json, mode) => {
    const element = read({ ...json, textScaling: 0.5, document: createText().toJSON().document });
    expect(element.getAutoSizeMode()).toBe(mode);
    expect([element.getWidth(), element.getTextScaling()]).toEqual([5, 0.5]);
  });

  it("announces and records changes within its document", () => {
    const element = read(createText().toJSON());
    const changes = listen(createSheet().addElement(element).onChange);
    edit(element, () => element.getDocument()!.setFontSize(7));
    expect(changes).not.toEqual([]);
  });
});

describe("a text whose font is not loaded", () => {
  function write(text: string, font: Font): TextDocument {
    const document = TextDocument.fromPlainText(text);
    document.setFont(font);
    document.setFontSize(10);
    return document;
  }

  it("is there at once, can be resized, and is sized when the font arrives", async () => {
    const element = createText().setAutoSizeMode("resize-element");
    const done = element.setDocument(write("Longer", createTestFont("Late")));
    element.setWidth(30);
    expect([element.getText(), element.getWidth()]).toEqual(["Longer", 30]);
    await done;
    expect(element.getWidth()).toBe(60);
  });

  it("gives way to a later text, also on redo", async () => {
    const element = createText();
    const history = element.getTransactionManager()!;
    history.commit();
    await Promise.all([
      element.setDocument(write("Slow", createTestFont("Slow"))),
      element.setDocument(write("Fast", await useTestFont())),
    ]);
    history.commit();
    history.undo();
    expect(element.getText()).toBe("Text");
    history.redo();
    expect(element.getText()).toBe("Fast");
  });

  it("is announced and can be undone when the font fails", async () => {
    const file = new FontFile(URI.fromString(URL.createObjectURL(new Blob())), FontStyle.REGULAR);
    const [font] = new FontFamily("Broken", [file]).getFonts();
    const element = createText();
    const history = element.getTransactionManager()!;
    history.commit();
    const changes = listen(element.onChange);

    await expect(element.setDocument(write("New", font))).rejects.toThrow(
      "Unable to load the font",
    );
    expect(changes).toHaveLength(1);
    history.commit();
    history.undo();
    expect(element.getText()).toBe("Text");
  });
});

it("an earlier change of style is undone after the text was changed and changed back", () => {
  const element = createText();
  const history = element.getTransactionManager()!;
  edit(element, () => element.getDocument()!.setFontSize(7));
  void element.setText("Other");
  void element.setText("Text");
  history.commit();
  history.undo();
  history.undo();
  expect(element.getDocument()!.getSmallestFontSize()).toBe(10);
});

describe("in a book of pages 200 wide with a bleed of 3, a text 20 wide", () => {
  it.each<[string, BookOptions, number, number, boolean, string?]>([
    ["that touches the trim line", {}, 1, 13, false],
    ["in the left page's bleed", {}, 1, 12, true],
    ["in the right page's bleed", {}, 2, 188, true],
    ["at the gutter", {}, 2, 10, false],
    ["across the gutter", {}, 1, 195, true],
    ["across the gutter of a merged spread", { merged: true }, 1, 195, false],
    ["in the far bleed of a merged spread", { merged: true }, 1, 388, true],
    ["on the back cover", {}, 0, 50, false],
    ["with room for another letter across the gutter", {}, 1, 195, false, "T"],
    ["whose last line is below the page", {}, 1, 100, true, "A B C D E F"],
  ])("%s is outside or not", (_, options, page, x, isOutside, text) => {
    const element = addText(createBook(options).getPage(page), [x, 50, 20, 10], text);
    expect(element.isOutsideOfPage()).toBe(isOutside);
  });

  it.each<[string, number, Box, Box]>([
    ["moved out of the bleed", 2, [195, 2, 20, 10], [187, 8, 20, 10]],
    ["moved onto the front cover", 0, [50, 50, 20, 10], [220, 50, 20, 10]],
    ["made smaller", 1, [100, 50, 20, 188], [100, 50, 9.9, 93.9]],
  ])("is %s when it is pulled in", (_, page, box, expected) => {
    const element = addText(createBook().getPage(page), box);
    expect(edit(element, () => element.correctForBleed())).toBe(true);
    expect(getBox(element)).toEqual(expected);
  });
});

it("a spine text is inside of a cover whose sides are no whole millimetres", () => {
  const book = createBook({ width: 209.55, height: 209.55, bleed: 3.175 });
  expect(book.addSpineText().isOutsideOfPage()).toBe(false);
});

it.each([
  [100, 50, 10],
  [100, 8, 8],
  [25, 30, 4],
])("a text of %i by %i prefers the font size %i", (width, height, size) => {
  expect(new TextElement({ width, height }).getPreferredFontSize()).toBe(size);
});
