/*
 * Checks line breaking, alignment, caret lookups, change tracking and drawing of a document layout
 * against numbers worked out by hand. A test font with equally wide characters turns each
 * expectation into simple arithmetic. The shared style is filled in before the tests run, then
 * each test builds its own layout through one helper and reads it back as line texts, positions,
 * indexes or pixels. The tests of changes first fill the layout's caches and then edit, so that a
 * result kept too long shows up.
 */
import { beforeAll, describe, expect, it } from "vitest";
import { getFont, setDefaultFont } from "@/zirca/font/Font";
import { registerFontFamily } from "@/zirca/font/FontFamily";
import { createImageData } from "@/zirca/graphics";
import { loadFontMetrics } from "../font/FontMetrics";
import { createTestFont } from "../testing/font";
import { DocumentLayout } from "./DocumentLayout";
import type { LineLayout } from "./LineLayout";
import { type Alignment, TextBlock } from "./TextBlock";
import { TextDocument } from "./TextDocument";
import { TextFragment } from "./TextFragment";
import { TextStyle } from "./TextStyle";

// Every character is 10 wide; a line is 10 high with its baseline at 8.
let style: TextStyle;

// The metrics must be there before a layout measures text, so the hook awaits them. The style is
// set here too, which is why text may be laid out inside a test but not while the suites are being
// declared.
beforeAll(async () => {
  registerFontFamily(createTestFont("Layout").getFamily());
  setDefaultFont(getFont("Layout"));
  await loadFontMetrics(getFont("Layout"));
  style = new TextStyle(getFont("Layout"), 10);
});

/**
 * Each argument after the width becomes one block. A string gives it one fragment, an array one
 * fragment per entry, all in the same style.
 */
function layOut(width: number, ...blocks: (string | readonly string[])[]): DocumentLayout {
  const document = new TextDocument(
    blocks.map(
      (texts) => new TextBlock([texts].flat().map((text) => new TextFragment(text, style))),
    ),
  );
  return new DocumentLayout(document, width);
}

const getLines = (layout: DocumentLayout): LineLayout[] =>
  layout.getBlockLayouts().flatMap((block) => block.getLineLayouts());

describe("a line breaks", () => {
  // With "ab cde fg", the first two words advance by 70 and "fg" needs 20 more, so 90 holds them
  // and 89 doesn't. At 60 "cde" still fits, because 30 + 30 leaves its blank out of the
  // comparison.
  it.each([
    ["not before a word that fits exactly", 90, "ab cde fg", ["ab cde fg"]],
    ["before a word that doesn't fit", 89, "ab cde fg", ["ab cde ", "fg"]],
    ["never for the blank after a word", 60, "ab cde fg", ["ab cde ", "fg"]],
    ["around a word that is too wide", 30, "a bcdef g", ["a ", "bcdef ", "g"]],
    ["at a line feed, but not after the last", 100, "a\nb\n", ["a\n", "b\n"]],
    ["nowhere in an empty text", 100, "", []],
  ])("%s", (_, width, text, lines) => {
    expect(getLines(layOut(width, text)).map((line) => line.getText())).toEqual(lines);
  });

  // The second word, "cdef", is spread over three fragments. It is 40 wide and doesn't fit after
  // the 30 of "ab ", so it moves down whole instead of splitting where the fragments meet.
  it("not within a word of several styles", () => {
    const lines = getLines(layOut(50, ["ab c", "de", "f g"]));
    expect(lines.map((line) => line.getText())).toEqual(["ab ", "cdef ", "g"]);
  });
});

describe("a line of words", () => {
  // Looks at the first line alone: a word that wraps, like "fghi" in a width of 100, is missing
  // from the result.
  const getLefts = (alignment: Alignment, text: string, width = 100) => {
    const layout = layOut(width, text);
    layout.getDocument().setAlignment(alignment);
    return getLines(layout)[0]
      .getWordLayouts()
      .map((word) => word.getLeft());
  };

  it.each<[string, Alignment, string, number[]]>([
    ["left", "left", "ab c de", [0, 30, 50]],
    ["right", "right", "ab c de ", [30, 60, 80]],
    ["in the middle", "center", "ab c de ", [15, 45, 65]],
    ["over the whole width", "justify", "ab c de fghi", [0, 45, 80]],
    ["left when it is the last of a justified block", "justify", "ab c de ", [0, 30, 50]],
    ["left when it ends in a line feed", "justify", "ab c de\nf", [0, 30, 50]],
    ["over the whole width before two last blanks", "justify", "ab c  ", [0, 55, 100]],
    ["past the edge when it is too wide", "center", "abcdefghijkl", [-10]],
  ])("stands %s", (_, alignment, text, lefts) => {
    expect(getLefts(alignment, text)).toEqual(lefts);
  });

  // At twice the size "b" reaches 16 above the baseline and 4 below, which makes 20. The factor
  // 1.5 stretches both parts, to 24 and 6, so the baseline moves down as well.
  it("is as high as its largest style and its factor make it", () => {
    const layout = layOut(1000, "a b");
    const [block] = layout.getDocument();
    block.getFirstFragment()!.setText("a ");
    block.appendFragment(new TextFragment("b", style.scaleFontSize(2)));
    expect(layout.getHeight()).toBe(20);
    block.setLineHeight(1.5);
    expect(layout.getHeight()).toBe(30);
    expect(getLines(layout)[0].getBaseline()).toBe(24);
  });
});

describe("the caret", () => {
  // A function, since the style doesn't exist yet while the suite is declared. The lines are "ab "
  // from index 0, "cde" with its line feed from 3, and "fgh" from 7, each 10 high.
  const layout = () => layOut(50, "ab cde\n", ["f", "gh"]);

  it.each([
    ["before the middle of a character", 14, 5, 1],
    ["from the middle of a character on", 15, 5, 2],
    ["left of the text", -9, 15, 3],
    ["right of the text, before the line feed", 99, 15, 6],
    ["below the text", 0, 99, 7],
    ["on the edge between two lines", 0, 10, 0],
  ])("goes to the index %s", (_, x, y, index) => {
    expect(layout().getIndexAtPos(x, y)).toBe(index);
  });

  // The emoji takes two UTF-16 units but one advance of 10, so "a" starts at index 2. Index 1
  // would split the pair.
  it("never goes into the middle of a character", () => {
    expect(layOut(100, "😀a").getIndexAtPos(19, 0)).toBe(3);
    expect(layOut(100, "😀a").getIndexAtPos(11, 0)).toBe(2);
  });

  // Index 10 is the end of the text and still has a place, after the last character at 30. One
  // further fails, and so does index 0 of an empty block, which has no line to search.
  it("is found at the left of a character", () => {
    expect([0, 2, 3, 5, 7, 8, 10].map((index) => layout().getCharacterLeft(index))).toEqual([
      0, 20, 0, 20, 0, 10, 30,
    ]);
    expect(() => layout().getCharacterLeft(11)).toThrow("Index out of bounds:11");
    expect(() => layOut(50, "").getLineLayoutAtIndex(0)).toThrow("Index out of bounds:0");
  });

  // Without a line there is no fragment to ask, so the answer falls back to the start of the block
  // at that height, or to 0 without any block. The empty second block starts at 2.
  it("has a place in an empty text", () => {
    expect(new DocumentLayout().getIndexAtPos(5, 5)).toBe(0);
    expect(layOut(50, "ab", "").getIndexAtPos(5, 50)).toBe(2);
  });
});

it("finds the lines and words before and after, across blocks", () => {
  const layout = layOut(30, "ab cd", "ef");
  const texts: string[] = [];
  let line: LineLayout | null = getLines(layout)[0];
  expect(line.getPreviousLayout()).toBeNull();
  for (; line !== null; line = line.getNextLayout()) texts.push(line.getText());
  expect(texts).toEqual(["ab ", "cd", "ef"]);

  // Index 5 is both the end of "ab cd" and the start of "ef". The lookup takes the later block, so
  // the word before it is found across the block boundary.
  const word = layout.getWordLayoutAtIndex(5);
  expect(word.getNextLayout()).toBeNull();
  expect(word.getPreviousLayout()?.getWord().getText()).toBe("cd");
});

describe("a change", () => {
  /** All that a layout returns, to compare it with a fresh one. */
  const describeLayout = (layout: DocumentLayout) => ({
    height: layout.getHeight(),
    bounds: layout.getBounds().toJSON(),
    lines: getLines(layout).map((line) => [
      line.getText(),
      line.getTop(),
      line.getIndex(),
      line.getWordLayouts().map((word) => [word.getLeft(), word.getWidth(), word.getTop()]),
    ]),
  });

  // Each change gets the document and its blocks as they were before it.
  it.each<[string, (document: TextDocument, blocks: TextBlock[]) => void]>([
    ["typing that adds a line", (_, [first]) => first.getFirstFragment()!.insertText("more ", 3)],
    ["removing text", (_, [, second]) => second.getFirstFragment()!.removeText(0, 6)],
    ["another size", (_, [first]) => first.setFontSize(15)],
    ["another alignment", (document) => document.setAlignment("justify")],
    ["a block put first", (_, [first, , third]) => third.insertBefore(first)],
    ["a block removed", (_, [first]) => first.remove()],
    [
      "a block that comes back",
      (document, [first]) => {
        first.remove();
        first.appendTo(document);
      },
    ],
    ["new text", (document) => document.setText("all new text")],
  ])("leaves the layout as a fresh one would be: %s", (_, change) => {
    const layout = layOut(70, "one two three", "four five", "six seven");
    // Fills the caches. Without this the layout would be computed for the first time after the
    // change, and a missing reset would go unnoticed.
    describeLayout(layout);
    const document = layout.getDocument();
    change(document, document.getBlocks());
    expect(describeLayout(layout)).toEqual(describeLayout(new DocumentLayout(document, 70)));
  });

  it("breaks only its own block again", () => {
    const layout = layOut(70, "one two three", "four five");
    const [first, second] = layout.getDocument().getBlocks();
    const lines = layout.getBlockLayout(second).getLineLayouts();
    first.getFirstFragment()!.insertText("more words ", 0);
    // The same array, not just an equal one, proves that the second block wasn't broken again. Its
    // lines still report the new top, because they ask their block for it.
    expect(layout.getBlockLayout(second).getLineLayouts()).toBe(lines);
    expect(lines[0].getTop()).toBe(layout.getBlockLayout(first).getHeight());
  });

  // The three ids are those before the changes, in the first announcement and in the second.
  it("is announced once after the running work, also when a handler makes it", async () => {
    const layout = layOut(100, "a");
    const ids = [layout.getCacheId()];
    const secondChange = new Promise<void>((resolve) => {
      layout.onChange.connect(() => {
        ids.push(layout.getCacheId());
        // A change made inside the handler has to queue another announcement. If it didn't, the
        // promise would stay open and the test would time out.
        if (ids.length === 2) layout.setWidth(50);
        else resolve();
      });
    });
    layout.getDocument().setText("b");
    // The width is already 100, so this call changes nothing.
    layout.setWidth(100);
    layout.setWidth(99);
    // The id changes at once, although the handler hasn't run yet.
    expect(layout.getCacheId()).not.toBe(ids[0]);
    await secondChange;
    expect(new Set(ids).size).toBe(3);
  });
});

describe("drawing", () => {
  it("puts the glyphs where the layout says", () => {
    const layout = layOut(40, "ab c", "d");
    layout.getDocument().setAlignment("right");
    const context = new OffscreenCanvas(40, 20).getContext("2d")!;
    layout.draw(context);
    const isInk = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3] > 0;
    // The first line fills the width exactly: "a" and "b" up to 20, a blank up to 30, then "c".
    // Its glyphs end at the baseline, so row 9 is bare. In the second line "d" alone is pushed
    // right, to 30.
    expect([isInk(5, 5), isInk(25, 5), isInk(35, 5), isInk(5, 9)]).toEqual([
      true,
      false,
      true,
      false,
    ]);
    expect([isInk(25, 15), isInk(35, 15)]).toEqual([false, true]);
    expect(layout.getBounds().toJSON()).toEqual({ x: 0, y: 0, width: 40, height: 18 });
  });

  // The pixel at 30 lies on the right edge of the block's box, beyond the text, which ends at 20.
  // The stroke covers it just in part, so alpha is left out of the comparison.
  it("outlines boxes in red", () => {
    const context = new OffscreenCanvas(40, 20).getContext("2d")!;
    layOut(30, "ab").drawBounds(context, { showBounds: "block" });
    expect([...context.getImageData(30, 5, 1, 1).data.slice(0, 3)]).toEqual([255, 0, 0]);
  });

  // The ink is 50 by 8 and doubles to 100 by 16. A blank has no ink and gives a single pixel.
  it("renders the ink as large as it fits", async () => {
    const image = await layOut(200, "ab cd").toImage(100);
    expect([image.width, image.height]).toEqual([100, 16]);
    const empty = await layOut(200, " ").toImage(100);
    expect([empty.width, empty.height]).toEqual([1, 1]);
  });

  // The ink is 10 by 608 and shrinks to about 4.9 by 300, rounded up to 5 by 300. Scaling both
  // sides by 5 / 10 would put the last letter at 300 to 304, below the image. The last byte is the
  // alpha of the bottom right pixel.
  it("keeps the last line of a tall text in its image", async () => {
    const image = await layOut(100, `a${"\n".repeat(60)}a`).toImage(64, 300);
    const { data } = createImageData(image);
    expect([image.width, image.height, data.at(-1)]).toEqual([5, 300, 255]);
  });
});

it("breaks a block anew that was away while the width changed", () => {
  const layout = layOut(100, "x", "ab cde");
  const document = layout.getDocument();
  const block = getLines(layout)[1].getBlockLayout().getBlock();
  document.removeBlock(block);
  // Reaches just the blocks in the document, so the removed one keeps its lines for 100 until its
  // return resets them. Otherwise "ab cde" would come back as one line.
  layout.setWidth(40);
  document.appendBlock(block);
  expect(getLines(layout).map((line) => line.getText())).toEqual(["x", "ab ", "cde"]);
});
