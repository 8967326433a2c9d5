/*
 * Runs the same drawing steps on a real 2D context and on a reduced one that can't be asked for
 * its transform, and expects the same six entries from both. The reduced one passes its calls on
 * to a real context, but lacks getTransform, so its transform has to be followed call by call.
 * Both prototypes are prepared once, before any context is made.
 */
import { describe, expect, it } from "vitest";
import { type CanvasEntries, installCanvasTransform } from "./canvasTransform";

function createContext(): CanvasRenderingContext2D {
  return document.createElement("canvas").getContext("2d")!;
}

/** A drawing context with no more than an old web view offers. */
class OldContext {
  /**
   * `declare` creates no field. A real one would be an own property of each object and hide what
   * is installed on the prototype.
   */
  declare readonly currentTransform: CanvasEntries;
  declare readonly resetTransform: () => void;
  readonly real = createContext();

  save(): void {
    this.real.save();
  }
  restore(): void {
    this.real.restore();
  }
  translate(x: number, y: number): void {
    this.real.translate(x, y);
  }
  scale(x: number, y: number): void {
    this.real.scale(x, y);
  }
  rotate(angle: number): void {
    this.real.rotate(angle);
  }
  transform(...entries: CanvasEntries): void {
    this.real.transform(...entries);
  }
  setTransform(...entries: CanvasEntries): void {
    this.real.setTransform(...entries);
  }
}

installCanvasTransform();
installCanvasTransform(OldContext.prototype as object);

describe.each([
  ["a drawing context", createContext],
  ["a drawing context of an old web view", () => new OldContext()],
])("%s reports its transform", (_, create) => {
  it.each<[string, (context: OldContext) => void, CanvasEntries]>([
    ["at first", () => {}, [1, 0, 0, 1, 0, 0]],
    ["translated", (c) => c.translate(3, 4), [1, 0, 0, 1, 3, 4]],
    ["turned", (c) => c.rotate(Math.PI / 2), [0, 1, -1, 0, 0, 0]],
    [
      "composed",
      (c) => {
        c.scale(2, 3);
        // The new transform applies inside the scale, so a, c and e are doubled and b, d and f
        // tripled: 5 and 6 become 10 and 18.
        c.transform(1, 2, 3, 4, 5, 6);
      },
      [2, 6, 6, 12, 10, 18],
    ],
    [
      "restored",
      (c) => {
        c.scale(2, 2);
        c.save();
        c.setTransform(1, 2, 3, 4, 5, 6);
        c.restore();
        // Nothing is saved any more, so this second restore must leave the scale of 2 alone.
        c.restore();
      },
      [2, 0, 0, 2, 0, 0],
    ],
    [
      "reset",
      (c) => {
        c.scale(2, 2);
        c.resetTransform();
      },
      [1, 0, 0, 1, 0, 0],
    ],
  ])("%s", (_, draw, expected) => {
    const context = create() as OldContext;
    const before = context.currentTransform;
    draw(context);
    // Compared loosely, because the cosine of a quarter turn comes out as a tiny number instead of
    // 0.
    context.currentTransform.forEach((entry, i) => {
      expect(entry).toBeCloseTo(expected[i]);
    });
    expect(before).toEqual([1, 0, 0, 1, 0, 0]);
  });
});

it("is the identity again after a canvas was resized", () => {
  const context = createContext();
  context.scale(2, 2);
  context.canvas.width = 10;
  expect(context.currentTransform).toEqual([1, 0, 0, 1, 0, 0]);
});
