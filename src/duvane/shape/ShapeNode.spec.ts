/*
 * Checks that a shape node's bounds include its line and follow a shape that changes, and that its
 * shadow comes from the right part. The shape is also changed while its node is out of the scene,
 * when the node no longer listens.
 */
import { describe, expect, it } from "vitest";
import { Signal } from "@/zirca/Signal";
import { Path } from "../geometry/Path";
import { createScene, Picture } from "../testing/scene";
import { Shape } from "./Shape";
import { ShapeNode } from "./ShapeNode";

/**
 * A function, because the setters change the shape and every case needs one of its own.
 */
const square = () => new Shape(new Path(0, 0, 10, 10));

describe("the bounds of a shape node", () => {
  it.each([
    ["without a line", square().setFillStyle("red").setLineWidth(4), true, 0],
    ["with a line", square().setStrokeStyle("red").setLineWidth(4), true, 2],
    ["with a line of no given width", square().setStrokeStyle("red"), true, 0.5],
    ["with a line that does not grow", square().setStrokeStyle("red").setLineWidth(4), false, 0],
  ])("%s", (_, shape, scaleLineWidth, reach) => {
    const node = new ShapeNode(shape);
    node.setScaleLineWidth(scaleLineWidth);
    const { left, top, right, bottom } = node.getBoundsPolygon().getBounds();
    // The reach is half the line width, and a missing width counts as 1. Writing 0 - reach avoids
    // -0, which toEqual tells apart from 0.
    expect([left, top, right, bottom]).toEqual([0 - reach, 0 - reach, 10 + reach, 10 + reach]);
  });

  it("follow the shape", () => {
    const shape = square();
    const node = new ShapeNode(shape);
    const scene = createScene(node);
    // Taking a picture makes the scene valid, so that the next change is what invalidates it.
    new Picture(scene);
    shape.setPath(new Path(0, 0, 20, 20));
    expect(scene.isValid()).toBe(false);
    expect(node.getBoundsPolygon().getBounds().right).toBe(20);
    node.remove();
    expect(shape.onChanged.isEmpty()).toBe(true);
    // Nobody listens now. The node has to pick up the new path when it enters the scene again.
    shape.setPath(new Path(0, 0, 30, 30));
    scene.getRootNode().appendChild(node);
    expect(node.getBoundsPolygon().getBounds().right).toBe(30);
    node.setShape(null);
    expect(shape.onChanged.isEmpty()).toBe(true);
  });
});

it("a shadow falls under the fill of a shape, not under its line", () => {
  const shape = new Shape(new Path(10, 10)).setFillStyle("blue").setStrokeStyle("red");
  const node = new ShapeNode(shape.setLineWidth(4));
  node.setShadow({
    onChange: new Signal(),
    apply(context) {
      context.shadowColor = "lime";
      context.shadowOffsetX = 10;
    },
  });
  const picture = new Picture(createScene(node));
  // The fill ends at 5 and the line covers 3 to 7. Moved by 10, the shadow of the fill ends at 15,
  // so 14 is lime, and 16 would be too if the line cast one.
  expect([6, 8, 14, 16].map((x) => picture.at(x, 0))).toEqual([
    "255 0 0 255",
    "0 255 0 255",
    "0 255 0 255",
    "0 0 0 0",
  ]);
  shape.setFillStyle(null);
  // Without a fill the line casts the shadow itself, from 13 to 17.
  expect(new Picture(node.getScene()!).at(16, 0)).toBe("0 255 0 255");
});
