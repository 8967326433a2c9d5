/*
 * Checks how shapes and composite styles are drawn, by reading pixels back from a canvas. Images
 * are made from data URLs and drawn at once, then again after they have loaded or failed, because
 * a shape must report the first case as unfinished and the other two as finished.
 */
import { describe, expect, it, vi } from "vitest";
import { createCanvas, createCanvasContext2D, loadImage } from "@/zirca/graphics";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { Path } from "../geometry/Path";
import { CompositeShapeStyle, type ShapeStyle } from "./CompositeShapeStyle";
import { Shape } from "./Shape";

const { identity } = ImmutableAffineTransform;

function fill(color: string, width: number, height = width): HTMLCanvasElement {
  const context = createCanvasContext2D(width, height);
  context.fillStyle = color;
  context.fillRect(0, 0, width, height);
  return context.canvas;
}

/** An image that has only begun to load. */
function startImage(color: string, width: number, height = width): HTMLImageElement {
  const image = new Image();
  image.src = fill(color, width, height).toDataURL();
  // Guards the premise of the tests: with an image that is already complete, they would say
  // nothing about loading.
  expect(image.complete).toBe(false);
  return image;
}

const colorAt = (context: CanvasRenderingContext2D, x: number, y: number) =>
  context.getImageData(x, y, 1, 1).data.join(" ");

describe("a shape", () => {
  it.each([
    ["of the context", false, 1, 1],
    ["of the transform", true, 1, 10],
    ["of the context, which has a width of its own", false, 0, 4],
  ])("has lines in the units %s", (_, scale, lineWidth, expected) => {
    // The path is a vertical line at x = 2 from 0 to 4. Scaled by 10, it runs down the canvas at x
    // = 20.
    const context = createCanvasContext2D(40, 40);
    context.lineWidth = 4;
    const shape = new Shape(new Path("M2,0 V4")).setStrokeStyle("red").setLineWidth(lineWidth);
    shape.draw(context, ImmutableAffineTransform.createScale(10), scale);
    const row = context.getImageData(0, 20, 40, 1).data;
    // Every fourth byte is an alpha value, and their sum divided by 255 is the width of the line
    // in pixels. A width of 1 gives 1 in the context's units and 10 in those of the transform,
    // while 0 keeps the 4 set on the context.
    const coverage = row.reduce((sum, value, i) => (i % 4 === 3 ? sum + value / 255 : sum), 0);
    expect(coverage).toBeCloseTo(expected, 1);
  });

  it("can be measured and drawn with a size of 1", () => {
    const shape = new Shape(new Path(100, 50, 200, 100)).setNormalize(true).setFillStyle("red");
    // The path is twice as wide as high, so its larger side becomes 1 and the other 0.5, both
    // centred on the origin.
    expect(shape.getBounds()).toMatchObject({ left: -0.5, top: -0.25, right: 0.5, bottom: 0.25 });
    const context = createCanvasContext2D(40, 40);
    // The top edge comes out at -0.25 * 40 + 20 = 10, which puts y = 11 inside and y = 9 outside.
    shape.draw(context, new ImmutableAffineTransform(40, 0, 0, 40, 20, 20));
    expect([colorAt(context, 1, 11), colorAt(context, 1, 9)]).toEqual(["255 0 0 255", "0 0 0 0"]);
  });

  it("is drawn without what is still loading", async () => {
    const image = startImage("rgb(1, 2, 3)", 2);
    const shape = new Shape(new Path(0, 0, 10, 10))
      .setFillStyle(image)
      .setStrokeStyle("red")
      .setLineWidth(4);
    const context = createCanvasContext2D(10, 10);
    expect(shape.draw(context, identity)).toBe(false);
    // The line reaches 2 pixels inwards and is drawn although the fill has to wait, so the corner
    // is red and the middle still empty.
    expect([colorAt(context, 0, 0), colorAt(context, 5, 5)]).toEqual(["255 0 0 255", "0 0 0 0"]);
    const promises: Promise<unknown>[] = [];
    shape.preload(promises);
    await Promise.all(promises);
    // The image adds a wait, the colour adds none.
    expect(promises).toHaveLength(1);
    expect(shape.draw(context, identity)).toBe(true);
    expect(colorAt(context, 5, 5)).toBe("1 2 3 255");
  });

  it("tells of each change once", () => {
    const changed = vi.fn();
    const dash = [1, 2];
    const shape = new Shape();
    shape.onChanged.connect(changed);
    // Values are compared by identity. The first call replaces null, the second passes the same
    // array and stays silent, and the third passes an equal but different array, which counts as a
    // change.
    for (const value of [dash, dash, [1, 2]]) shape.setLineDash(value);
    expect(changed).toHaveBeenCalledTimes(2);
  });
});

describe("a composite style", () => {
  it.each<[string, ShapeStyle, ShapeStyle, string]>([
    ["two colours", "red", "blue", "1x1"],
    ["an image and a colour", createCanvas(10, 7), "#fff", "10x7"],
    ["two images", createCanvas(100, 50), createCanvas(60, 100), "60x100"],
    ["another one", "red", new CompositeShapeStyle("source-in", "red", createCanvas(3, 4)), "3x4"],
  ])("of %s has the size of the larger", (_, source, destination, expected) => {
    // A colour counts as 1 by 1. Of two images one gives both sides: 100 by 50 with 60 by 100
    // makes 60 by 100, not 100 by 100.
    const style = new CompositeShapeStyle("overlay", source, destination);
    const canvas = style.createCanvas()!;
    expect(`${canvas.width}x${canvas.height}`).toBe(expected);
    // Asking again must give the same canvas, not a new one.
    expect(style.createCanvas()).toBe(canvas);
  });

  it("tints a texture once that has loaded", async () => {
    const image = startImage("rgb(100, 100, 100)", 4);
    const style = new CompositeShapeStyle("overlay", image, "#ff0000");
    const shape = new Shape(new Path(0, 0, 10, 10)).setFillStyle(style);
    const context = createCanvasContext2D(10, 10);
    expect(shape.draw(context, identity)).toBe(false);
    await image.decode();
    expect(shape.draw(context, identity)).toBe(true);
    // Overlay doubles the product where the lower layer is dark: 2 * 100 * 255 / 255 = 200 for
    // red, and 0 for green and blue. The image is therefore the lower layer, with the colour laid
    // over it.
    expect(colorAt(context, 9, 9)).toBe("200 0 0 255");
  });
});

it("an image that failed to load does not stop the drawing", async () => {
  const image = new Image();
  image.src = "data:image/png;base64,broken";
  // Waits until the failure is known, as until then the image would count as loading and the draw
  // would return false.
  await expect(image.decode()).rejects.toBeDefined();
  const context = createCanvasContext2D(10, 10);
  const shape = new Shape(new Path(0, 0, 10, 10))
    .setFillStyle(image)
    .setStrokeStyle("red")
    .setLineWidth(4);
  expect(shape.draw(context, identity)).toBe(true);
  shape.setFillStyle(new CompositeShapeStyle("overlay", image, "blue"));
  expect(shape.draw(context, identity)).toBe(true);
  // The composite falls back on its blue when its image is broken, so the middle is filled.
  expect([colorAt(context, 0, 0), colorAt(context, 5, 5)]).toEqual(["255 0 0 255", "0 0 255 255"]);
  await expect(loadImage(image.src)).rejects.toThrow("Unable to load image");
});
