/*
 * Compares the path class with the browser's own handling of the same text, so it has to run where
 * a canvas and a document exist. Each sample is filled on two fresh canvases, once through the
 * class and once through `Path2D`, and its bounds are checked against those of an SVG element. Two
 * further tests cover normalised drawing and refused text.
 */
import { describe, expect, it } from "vitest";
import { Matrix3 } from "./matrix3";
import { Path } from "./path";

const SIZE = 120;

function paint(draw: (context: CanvasRenderingContext2D) => void): Uint8ClampedArray {
  const canvas = new OffscreenCanvas(SIZE, SIZE);
  const context = canvas.getContext("2d") as unknown as CanvasRenderingContext2D;
  draw(context);
  return context.getImageData(0, 0, SIZE, SIZE).data;
}

/** In whole pixels. Curves differ a little all along their edges, a wrong one by hundreds. */
function getDifference(a: Uint8ClampedArray, b: Uint8ClampedArray): number {
  // The fills are black by default, so just the alpha values differ: a pixel filled in one picture
  // and empty in the other adds 1, an alpha of 204 against 255 adds 0.2.
  return a.reduce((sum, value, i) => sum + Math.abs(value - b[i]) / 255, 0);
}

function getBox(text: string): DOMRect {
  const svg = document.createElementNS("http://www.w3.org/2000/svg", "svg");
  const path = document.createElementNS("http://www.w3.org/2000/svg", "path");
  path.setAttribute("d", text);
  document.body.append(svg);
  // The element has to be in the document while it is measured; it is removed again afterwards.
  svg.append(path);
  const box = path.getBBox();
  svg.remove();
  return box;
}

describe("a path", () => {
  // All four pairs of flags in three notations, twelve samples. The first notation runs the flags
  // into the next number, as in "0120 25".
  const arcs = [0, 1].flatMap((large) =>
    [0, 1].flatMap((sweep) => [
      `M50 30a30 15 35 ${large}${sweep}20 25z`,
      `M40 40A25,25 0 ${large} ${sweep} 60,70L80 20Z`,
      `M80 80 A 30 20 -70 ${large} ${sweep} 50 60`,
    ]),
  );

  it.each([
    "M10 10H90v30L20,100z",
    "m10 10 30 5 5 30-20 10zl-5 60 30 0",
    "M10 60C20-20 60 10 70 60S100 110 110 50",
    "M10 60q20-60 40 0t40 0 20 0V110H10",
    "M60 60A10 5 20 0 1 110 60",
    "M20 20A0 5 0 0 1 60 60L20 60",
    ...arcs,
  ])("%s is drawn and measured as the browser does", (text) => {
    const path = new Path(text);
    const own = paint((context) => {
      path.apply(context);
      context.fill();
    });
    // Two blank pictures would also be equal, so something must have been painted.
    expect(own.some((value) => value > 0)).toBe(true);
    expect(
      getDifference(
        own,
        paint((context) => context.fill(new Path2D(text))),
      ),
    ).toBeLessThan(15);

    const bounds = path.getBounds();
    const box = getBox(text);
    expect(bounds.getLeft()).toBeCloseTo(box.x, 2);
    expect(bounds.getTop()).toBeCloseTo(box.y, 2);
    expect(bounds.getRight()).toBeCloseTo(box.x + box.width, 2);
    expect(bounds.getBottom()).toBeCloseTo(box.y + box.height, 2);
  });

  it("fits a unit square around the origin when normalised, on top of the context's own transform", () => {
    // The 200 x 100 rectangle shrinks to 1 x 0.5 around the origin and grows to 80 x 40. Moved by
    // (20, 10) it spans -20 to 60 and -10 to 30, of which the canvas shows 60 x 30.
    const actual = paint((context) => {
      context.translate(20, 10);
      new Path("M100 100h200v100h-200z").apply(context, new Matrix3().setScale(80), true);
      context.fill();
    });
    const expected = paint((context) => context.fillRect(0, 0, 60, 30));
    expect(getDifference(actual, expected)).toBeLessThan(1);
  });

  // In turn: no move at the start, a missing y, an unknown letter, and numbers after a close.
  it.each(["L10 10", "M10", "M10 10 X", "M0 0 L1 1 z 5 5"])("refuses %o", (text) => {
    expect(() => new Path(text)).toThrow(`Unable to parse path: ${text}`);
  });
});
