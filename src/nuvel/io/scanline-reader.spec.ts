/*
 * Feeds readScanlines with lines computed by a paint function instead of a decoder and looks at
 * the canvas or the error that comes out. All readings run with the damage checks on, so the sound
 * pictures also show that no check gives a false alarm. Each kind of damage is produced where it
 * would arise: in the lines handed out, in their number, or in what the canvas returns.
 */
import { describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "../core/async/cancelable-promise";
import {
  FaultyImageError,
  IncompleteImageError,
  MonochromeImageError,
  RedPatternError,
  ScanlineError,
} from "./damage-errors";
import type { Scanlines } from "./jpeg-decoder";
import { readScanlines } from "./scanline-reader";

/**
 * One number makes a grey picture and three a coloured one, judged by the pixel at 0, 0; null
 * leaves the pixel unwritten.
 */
type Paint = (x: number, y: number) => readonly number[] | null;

/** Lines as a decoder would hand them out; a line without colours is left alone. */
function createLines(width: number, height: number, paint: Paint, count = height): Scanlines {
  const components = paint(0, 0)?.length === 1 ? 1 : 3;
  // The position lives in the closure, so such a source can be read through only once.
  let y = 0;
  return {
    width,
    height,
    components,
    next(line) {
      if (y >= count) {
        return false;
      }
      for (let x = 0; x < width; x++) {
        // Without a colour the bytes already in the buffer are written back, so the marker that
        // the reader put there survives.
        line.set(paint(x, y) ?? line.slice(x * components, (x + 1) * components), x * components);
      }
      y++;
      return true;
    },
  };
}

const read = (lines: Scanlines, thumbnail = false) =>
  readScanlines(lines, { fileName: "a.jpg", checks: true, thumbnail, linesPerTimeSlice: 10 });

const colorful: Paint = (x, y) => [x, y, 200];
const red = [254, 0, 1];
/**
 * Two diagonals in every tile of 32 pixels: in row 5 the red columns are 5 and 27, then 37 and 59.
 */
const diagonals: Paint = (x, y) =>
  x % 32 === y % 32 || x % 32 === 31 - (y % 32) + 1 ? red : [250, 250, 0];

describe("a decoded picture", () => {
  it.each([
    ["in colour", colorful, [40, 7, 200, 255]],
    ["in grey", (x: number, y: number) => [x + y], [47, 47, 47, 255]],
  ])("%s comes onto the canvas line by line or at once", async (_, paint, expected) => {
    // The lines are created anew in each round because the first one uses them up.
    for (const thumbnail of [false, true]) {
      const canvas = await read(createLines(100, 50, paint), thumbnail);
      expect([canvas.width, canvas.height]).toEqual([100, 50]);
      const { data } = canvas.getContext("2d")!.getImageData(40, 7, 1, 1);
      expect([...data]).toEqual(expected);
    }
  });

  it("may have only a few lines", async () => {
    await expect(read(createLines(40, 3, colorful))).resolves.toBeInstanceOf(HTMLCanvasElement);
  });

  it.each([
    [
      "a line was left out",
      createLines(40, 30, (x, y) => (y === 12 ? null : [x, y, 0])),
      ScanlineError,
    ],
    ["lines are missing", createLines(40, 30, colorful, 29), IncompleteImageError],
    ["all is one colour", createLines(40, 30, () => [9, 8, 7]), MonochromeImageError],
    ["red diagonals cover it", createLines(200, 150, diagonals), RedPatternError],
  ])("is damaged when %s", async (_, lines, error) => {
    await expect(read(lines)).rejects.toBeInstanceOf(error);
  });

  it("is damaged when the canvas gives back another colour", async () => {
    const { prototype } = CanvasRenderingContext2D;
    const getImageData = prototype.getImageData;
    const canvas = vi.spyOn(prototype, "getImageData");
    canvas.mockImplementation(function (this: CanvasRenderingContext2D, ...area) {
      const image = getImageData.apply(this, area);
      // The check reads columns one pixel wide, so four bytes make a row: byte 29 is the green of
      // row 7.
      image.data[7 * 4 + 1]! ^= 1;
      return image;
    });
    const error = await read(createLines(40, 30, colorful)).catch((reason) => reason);
    canvas.mockRestore();
    expect(error).toBeInstanceOf(FaultyImageError);
    expect((error as FaultyImageError).getRow()).toBe(7);
  });

  it("can be given up between two lines", async () => {
    const reading = read(createLines(40, 3000, colorful));
    // Keeps the rejection from being reported as unhandled before the last line looks at it.
    reading.catch(() => {});
    expect(await reading.cancel()).toBe(true);
    await expect(reading).rejects.toBe(CancelablePromise.PROMISE_CANCELED);
  });
});
