/*
 * Draws nine-patch nodes on a canvas and compares the colours of single pixels, counted from the
 * centre of the picture. The test image gives corners, edges and middle a colour each, so a pixel
 * tells which piece was stretched over it. Pictures are taken after a preload, as a node whose
 * image is still loading would leave them empty.
 */
import { describe, expect, it } from "vitest";
import { createCanvasContext2D } from "@/zirca/graphics";
import { Insets } from "@/zirca/math/Insets";
import { createScene, Picture } from "../testing/scene";
import { NinePatchNode } from "./NinePatchNode";

/** Red corners of 20 pixels, blue edges and a lime middle. */
function createNinePatch(insets = 10, corner = 20) {
  const context = createCanvasContext2D(200, 200);
  const cuts = [0, corner, 200 - corner, 200];
  for (let x = 0; x < 3; x++) {
    for (let y = 0; y < 3; y++) {
      // The index counts the outer coordinates: 2 in a corner gives red, 1 on an edge blue, 0 in
      // the middle lime.
      context.fillStyle = ["lime", "blue", "red"][Number(x !== 1) + Number(y !== 1)];
      context.fillRect(cuts[x], cuts[y], cuts[x + 1] - cuts[x], cuts[y + 1] - cuts[y]);
    }
  }
  const url = context.canvas.toDataURL();
  return {
    getUrl: () => url,
    getThumbUrls: () => ({}),
    // Half the 200 pixels of the image, so that insets of 10 units match corners of 20 pixels.
    getWidth: () => 100,
    getHeight: () => 100,
    getSplitting: () => new Insets(insets),
  };
}

const [CORNER, EDGE, MIDDLE, EMPTY] = ["255 0 0 255", "0 0 255 255", "0 255 0 255", "0 0 0 0"];

async function draw(node: NinePatchNode, size = 400): Promise<Picture> {
  const scene = createScene(node);
  await scene.preload(size, size);
  const picture = new Picture(scene, size);
  expect(picture.finished).toBe(true);
  return picture;
}

describe("a nine-patch", () => {
  it("keeps its corners and stretches the rest", async () => {
    const picture = await draw(new NinePatchNode(300, 150, createNinePatch()));
    // The node reaches from -150 to 150 with borders of 10, so the corners end at -140 and begin
    // again at 140.
    const row = (y: number) =>
      [-151, -150, -143, -137, 0, 136, 142, 149].map((x) => picture.at(x, y));
    expect(row(-75)).toEqual([EMPTY, CORNER, CORNER, EDGE, EDGE, EDGE, CORNER, CORNER]);
    expect(row(-62)).toEqual([EMPTY, EDGE, EDGE, MIDDLE, MIDDLE, MIDDLE, EDGE, EDGE]);
    expect(row(68)).toEqual(row(-75));
    expect(picture.at(0, 76)).toBe(EMPTY);
  });

  it("keeps its borders sharp, however far the middle is stretched", async () => {
    // The middle is just 4 pixels of the image, stretched over 282 units. The left border ends at
    // -190 + 49 = -141, between the first two points.
    const picture = await draw(new NinePatchNode(380, 380, createNinePatch(49, 98)));
    const row = [-144, -138, 0, 137, 143].map((x) => picture.at(x, 0));
    expect(row).toEqual([EDGE, MIDDLE, MIDDLE, MIDDLE, EDGE]);
  });

  it("without borders is one stretched image", async () => {
    const picture = await draw(new NinePatchNode(300, 150, createNinePatch(0)));
    // With no insets the corners stretch as well: 20 of 200 pixels become 30 of 300 units and end
    // at -120.
    expect([picture.at(-123, -70), picture.at(-117, -70)]).toEqual([CORNER, EDGE]);
  });

  it("shows its visible part where the whole would be, turned and mirrored too", async () => {
    const node = new NinePatchNode(100, 100, createNinePatch());
    node.translate(-60, 30);
    node.rotate(Math.PI / 2);
    node.scale(-10, 10);
    const picture = await draw(node, 100);
    const row = (y: number) => [-50, 0, 49].map((x) => picture.at(x, y));
    expect(row(0)).toEqual([MIDDLE, MIDDLE, MIDDLE]);
    // The move counts in the node's own units: -50 times -10 is 500, which the quarter turn points
    // downwards. The centre goes from 30 to 530, and half the height of 1000 lies above it.
    node.translate(-50, 0);
    // The node's edge is now 30 units below the centre.
    const moved = new Picture(node.getScene()!, 100);
    expect([-50, 29, 31, 49].map((y) => moved.at(0, y))).toEqual([EMPTY, EMPTY, EDGE, EDGE]);
  });

  it.each([
    ["outside the canvas", (node: NinePatchNode) => node.translate(1000, 0)],
    ["scaled to nothing", (node: NinePatchNode) => node.scale(0)],
  ])("%s draws nothing", async (_, place) => {
    const node = new NinePatchNode(100, 100, createNinePatch());
    place(node);
    expect((await draw(node)).at(0, 0)).toBe(EMPTY);
  });
});
