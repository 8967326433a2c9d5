/*
 * Tests text nodes by drawing them in a scene and reading single pixels, both as images and letter
 * by letter. The helpers build a layout of one fragment, a font that can't be loaded, and a
 * picture taken after loading has ended. The cases cover late and failed fonts, alignment,
 * switching the way of drawing, and the choice of image size.
 */
import { describe, expect, it, vi } from "vitest";
import { type Font, setDefaultFont } from "@/zirca/font/Font";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { Direction } from "@/zirca/math/Direction";
import { URI } from "@/zirca/URI";
import { loadFontMetrics } from "../font/FontMetrics";
import type { Scene } from "../scene/Scene";
import { ImageNode } from "../shape/ImageNode";
import { createTestFont } from "../testing/font";
import { createScene, Picture } from "../testing/scene";
import { DocumentLayout } from "./DocumentLayout";
import { TextBlock } from "./TextBlock";
import { TextDocument } from "./TextDocument";
import { TextFragment } from "./TextFragment";
import { TextImageLoader } from "./TextImageLoader";
import { TextNode } from "./TextNode";
import { TextStyle } from "./TextStyle";

// Every letter is a black box from the baseline, 8 below the top, and 10 wide.
const INK = "0 0 0 255";
const EMPTY = "0 0 0 0";

function layOut(text: string, font: Font = createTestFont(), width = 100): DocumentLayout {
  // The default font is global and stays set after the test, until the next layout replaces it.
  setDefaultFont(font);
  const fragment = new TextFragment(text, new TextStyle(font, 10));
  return new DocumentLayout(new TextDocument([new TextBlock([fragment])]), width);
}

function createBrokenFont(): Font {
  // The address can be read, but its content is no font, so loading fails without any network.
  const uri = URI.fromString(URL.createObjectURL(new Blob(["no font"])));
  return new FontFamily("Broken", [new FontFile(uri, FontStyle.REGULAR)]).getFonts()[0];
}

/** The picture once nothing is loading any more. */
async function finish(scene: Scene, size = 40): Promise<Picture> {
  // Each poll takes a new picture, as one picture can't tell when later loading ends.
  await expect.poll(() => new Picture(scene, size).finished).toBe(true);
  return new Picture(scene, size);
}

describe("a text node", () => {
  it.each([
    ["letter by letter", true],
    ["as an image", false],
  ])("draws a text whose fonts arrive later, %s", async (_, directDraw) => {
    const layout = layOut("a b");
    const node = new TextNode(layout, directDraw);
    const scene = createScene(node);
    // Taken before the fonts can have arrived: nothing is drawn yet and the width is still 0.
    const first = new Picture(scene);
    expect([first.finished, first.at(5, 4), node.getWidth()]).toEqual([false, EMPTY, 0]);

    const picture = await finish(scene);
    // The "a" covers 0 to 10 and the space 10 to 20, so 12 and 17 are empty and "b" begins at 20.
    expect([5, 12, 17].map((x) => picture.at(x, 4))).toEqual([INK, EMPTY, EMPTY]);
    // At 9 the pixel is below the baseline at 8, yet inside the line, which is 10 high. The width
    // is the 100 of the layout, not the 30 of the letters.
    expect([picture.at(5, 9), node.getWidth(), node.getHeight()]).toEqual([EMPTY, 100, 10]);
    expect(scene.getNodesAt(25, 4)).toContain(node);

    layout.getDocument().getFirstBlock()!.getFirstFragment()!.setText("ab");
    // Waits for the edit to reach the scene, so that the next picture is not taken too early.
    await expect.poll(() => scene.isValid()).toBe(false);
    const changed = await finish(scene);
    expect([5, 12, 17].map((x) => changed.at(x, 4))).toEqual([INK, INK, INK]);
    // "ab" ends at 20, so 25 no longer hits the node, although its width of 100 reaches further.
    expect(scene.getNodesAt(25, 4)).not.toContain(node);
  });

  it("lies on the side of its origin that it is aligned to", async () => {
    const layout = layOut("a", createTestFont(), 10);
    // With the metrics loaded beforehand the first picture is complete, and no polling is needed.
    await layout.getDocument().loadFontMetrics();
    const node = new TextNode(layout, true);
    node.setAlignment(Direction.NORTH_WEST);
    const picture = new Picture(createScene(node));
    // The box of 10 by 10 lies between -10 and 0 on both axes, so the letter is found at -5 and
    // not at 5.
    expect([picture.at(-5, -5), picture.at(5, 5)]).toEqual([INK, EMPTY]);
  });

  it("changes between its ways of drawing", () => {
    const node = new TextNode();
    const image = node.getFirstChildByType(ImageNode)!;
    expect([image.getWidth(), image.getHeight(), image.getSource()]).toEqual([512, 512, null]);
    node.setDirectDraw(false);
    // Asking for the current way of drawing keeps the same image node.
    expect(node.getFirstChild()).toBe(image);
    node.setDirectDraw(true);
    expect(node.hasChildNodes()).toBe(false);
    const layout = layOut("a");
    node.setDocumentLayout(layout);
    // The layout was set while there was no image node, so the one made here must pick it up as
    // its source.
    node.setDirectDraw(false);
    expect(node.getFirstChildByType(ImageNode)!.getSource()).toBe(layout);
  });

  it("without its fonts reports that once, and is finished", async () => {
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const layout = layOut("a b", createBrokenFont());
    const scene = createScene(new TextNode(layout, true));
    await finish(scene);
    // Draws the unchanged text once more: its cache ID is the same, so the fonts are not asked for
    // again and the error is logged once.
    new Picture(scene);
    expect(log).toHaveBeenCalledExactlyOnceWith(
      expect.stringContaining("Unable to load the fonts of a text: IOError"),
    );
    log.mockRestore();

    const font = createTestFont();
    await loadFontMetrics(font);
    // The new style changes the text, which ends the failed state. Its font is already loaded, so
    // the letter appears.
    layout.getDocument().getFirstBlock()!.getFirstFragment()!.setStyle(new TextStyle(font, 10));
    expect((await finish(scene)).at(5, 4)).toBe(INK);
  });

  it("appears once its fonts can be loaded after all", async () => {
    // As wide as its box, so that the image is asked for in the same size as the one that failed.
    const layout = layOut("a b", createTestFont(), 30);
    // Only the first request fails; later ones go through to the real fetch.
    const fetch = vi.spyOn(globalThis, "fetch").mockRejectedValueOnce(new Error("offline"));
    const scene = createScene(new TextNode(layout));
    // This color stands where the image could not be made.
    expect((await finish(scene)).at(5, 4)).toBe("255 204 204 255");
    fetch.mockRestore();

    // Once the metrics are there, the node's next update clears the errors from the image cache,
    // so the same image is asked for again.
    await layout.getDocument().loadFontMetrics();
    expect((await finish(scene)).at(5, 4)).toBe(INK);
  });

  it("without its fonts shows that within its width", async () => {
    const scene = createScene(new TextNode(layOut("a b", createBrokenFont(), 50)));
    const picture = await finish(scene, 200);
    expect(picture.at(20, 2)).toBe("255 204 204 255");
    // The area is 50 wide and one line of 10 high, so the three points lie to its right, below it
    // and to its left.
    expect([picture.at(55, 2), picture.at(20, 15), picture.at(-5, 2)]).toEqual(
      Array(3).fill(EMPTY),
    );
  });
});

it.each([
  [65, 128],
  [700, 1024],
  [9000, 2048],
])("a text asked for in the size %d is drawn in %d", (size, expected) => {
  expect(TextImageLoader.getInstance().normalizeSize(size, layOut("a"))).toBe(expected);
});
