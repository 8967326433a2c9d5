/*
 * Checks where a sized node's bounds lie and when it reports a change, and how a clip node limits
 * drawing and hit testing. The clip tests share one clip, child and scene. The hit tests therefore
 * need the path that the drawing test leaves behind, and have to run after it.
 */
import { describe, expect, it, vi } from "vitest";
import { Direction } from "@/zirca/math/Direction";
import { Path } from "../geometry/Path";
import { Box, createScene, Picture } from "../testing/scene";
import { ClipNode } from "./ClipNode";
import { SizedNode } from "./SizedNode";

describe("a sized node", () => {
  it.each([
    [Direction.SOUTH_EAST, [-50, -25, 50, 25]],
    [Direction.NORTH_WEST, [-150, -75, -50, -25]],
    [Direction.CENTER, [-100, -50, 0, 0]],
    [Direction.WEST, [-150, -50, -50, 0]],
    [Direction.NORTH_EAST, [-50, -75, 50, -25]],
    [Direction.SOUTH, [-100, -25, 0, 25]],
  ])("aligned to %d lies at %j", (alignment, expected) => {
    // Unshifted bounds run from -50, -25 to 50, 25. South-east leaves them there, the centre moves
    // them by half the size to -100, -50, and north-west by all of it.
    const node = new SizedNode(100, 50);
    node.setAlignment(alignment);
    createScene(node).update(1, 1);
    const { left, top, right, bottom } = node.getSceneBounds();
    expect([left, top, right, bottom]).toEqual(expected);
  });

  it("tells its new size once", () => {
    const node = new SizedNode(10);
    const scene = createScene(node);
    const resized = vi.fn();
    node.onResize.connect(resized);
    new Picture(scene);
    // Neither this nor the alignment below changes anything, so the drawn scene stays valid.
    node.setSize(10);
    node.setAlignment(Direction.SOUTH_EAST);
    expect(scene.isValid()).toBe(true);
    node.setWidth(20);
    expect(resized).toHaveBeenCalledExactlyOnceWith(node);
    expect(scene.isValid()).toBe(false);
    expect(node.getBoundsPolygon().getBounds()).toMatchObject({ left: -10, top: -5 });
  });
});

describe("a clip node", () => {
  const clip = new ClipNode(new Path("M0,0 L10,0 L10,10 Z"));
  const child = new Box("red", 40);
  clip.appendChild(child);
  const scene = createScene(clip);

  it("shows what lies within its path, and on other layers everything", () => {
    const picture = new Picture(scene);
    // The triangle holds points with x above y: 8, 2 is inside, 2, 8 outside.
    expect([picture.at(8, 2), picture.at(2, 8)]).toEqual(["255 0 0 255", "0 0 0 0"]);
    child.setLayers(2);
    expect(new Picture(scene).at(2, 8)).toBe("255 0 0 255");
    child.setLayers(1);
    clip.setPath(null);
    expect(new Picture(scene).at(-15, 8)).toBe("255 0 0 255");
    clip.setPath(new Path(0, 0, 10, 10));
  });

  it.each([
    [1, 5, "hit"],
    [1, 15, "missed"],
    [2, 5, "hit"],
    [2, 15, "hit"],
  ])("with a child on layer %d at %d has it %s", (layers, position, expected) => {
    child.setLayers(layers);
    scene.update(1, 1);
    // The root stands for a node already found behind, which must stay last.
    const behind = [scene.getRootNode()];
    const nodes = clip.getChildrenAt(position, position, behind);
    expect(nodes.includes(child) ? "hit" : "missed").toBe(expected);
    expect(nodes.at(-1)).toBe(scene.getRootNode());
  });
});
