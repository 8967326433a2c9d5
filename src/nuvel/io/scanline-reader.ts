/*
 * Pulls the lines of a picture from its decoder, draws them on a canvas and throws an error for
 * the first damage it finds. readScanlines runs the loop: it has a ScanlineReader take line after
 * line until the source is exhausted, then lets it finish, and hands the thread to other tasks in
 * between. Damage to single lines ends the reading at once, while checks of the whole picture wait
 * for the end. The last of them compares the canvas with colours noted while the lines came in.
 */
import { CancelablePromise } from "../core/async/cancelable-promise";
import { nextTask } from "../core/defer";
import { fillWithMarker, holdsMarker, MonochromeCheck, RedPatternCheck } from "./damage-checks";
import {
  FaultyImageError,
  IncompleteImageError,
  MonochromeImageError,
  RedPatternError,
  ScanlineError,
} from "./damage-errors";
import type { Scanlines } from "./jpeg-decoder";

export interface ReadOptions {
  /**
   * Only named in the errors.
   */
  readonly fileName: string;
  /** Looks for every known kind of damage. */
  readonly checks: boolean;
  /** Small pictures go to the canvas at once, large ones line by line, to spare memory. */
  readonly thumbnail: boolean;
  /**
   * How often the clock is looked at, not how often there is a pause. It must be at least 1: a
   * remainder by 0 is never 0, so the loop would not pause and could not be cancelled.
   */
  readonly linesPerTimeSlice: number;
}

/** Milliseconds. A pause costs a turn behind all other waiting work, which a few short lines are not worth. */
const SHORTEST_SLICE = 4;

/** Draws a decoded picture on a new canvas and lets other work in every few lines. */
export function readScanlines(
  lines: Scanlines,
  options: ReadOptions,
): CancelablePromise<HTMLCanvasElement> {
  return new CancelablePromise((resolve, reject) => {
    // Set by a cancel, which can only come in during a pause. The loop then ends before the next
    // line and confirms, without resolving.
    let confirmCancel: (() => void) | null = null;
    const reader = new ScanlineReader(lines, options);
    const run = async () => {
      // Makes the first line end in a pause whatever the clock says, so that even a short picture
      // lets other work in once.
      let sliceStart = Number.NEGATIVE_INFINITY;
      for (let index = 0; !confirmCancel; index++) {
        if (!reader.readLine(index)) {
          // The index of the line that failed to come is also the number of lines read.
          resolve(reader.finish(index));
          return;
        }
        const mayPause = index % options.linesPerTimeSlice === 0;
        if (mayPause && performance.now() - sliceStart >= SHORTEST_SLICE) {
          await nextTask();
          sliceStart = performance.now();
        }
      }
      confirmCancel();
    };
    // Errors thrown by readLine and finish reach the caller through here.
    run().catch(reject);
    return (confirm) => {
      confirmCancel = confirm;
    };
  });
}

/**
 * Gives a canvas that expects to be read back often, as the column check does. The smoothing
 * applies to pictures drawn scaled on it, not to putImageData.
 */
export function createCanvas(width: number, height: number): CanvasRenderingContext2D {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext("2d", { willReadFrequently: true });
  if (!context) {
    throw new Error(`No canvas of ${width} x ${height} pixels`);
  }
  context.imageSmoothingEnabled = true;
  context.imageSmoothingQuality = "high";
  return context;
}

/**
 * Made at the first use and then shared by all readers.
 */
let backgroundTile: HTMLCanvasElement | null = null;

/** Lines that are never drawn must catch the eye. */
function getBackgroundTile(): HTMLCanvasElement {
  if (!backgroundTile) {
    const context = createCanvas(32, 32);
    context.fillStyle = "yellow";
    context.fillRect(0, 0, 32, 32);
    context.strokeStyle = "red";
    context.moveTo(0, 0);
    context.lineTo(32, 32);
    context.moveTo(32, 0);
    context.lineTo(0, 32);
    context.stroke();
    backgroundTile = context.canvas;
  }
  return backgroundTile;
}

/**
 * Serves one picture: readLine must be called with 0, 1, 2 and so on until it returns false, then
 * finish once with the number of lines.
 */
class ScanlineReader {
  private readonly context: CanvasRenderingContext2D;
  /** The whole picture, or one line of it. */
  private readonly image: ImageData;
  /**
   * The decoder's buffer, one or three bytes per pixel, used again for each line.
   */
  private readonly line: Uint8Array;
  private readonly monochrome: MonochromeCheck;
  private readonly redPattern = new RedPatternCheck();
  /** What three columns must look like when they are read back from the canvas. */
  private readonly columns: readonly { readonly x: number; readonly colors: Uint8ClampedArray }[];

  constructor(
    private readonly lines: Scanlines,
    private readonly options: ReadOptions,
  ) {
    const { width, height, components } = lines;
    this.context = createCanvas(width, height);
    // The whole canvas gets the background first, so lines that fail to come leave it visible.
    this.context.fillStyle = this.context.createPattern(getBackgroundTile(), "repeat") ?? "yellow";
    this.context.fillRect(0, 0, width, height);
    this.image = new ImageData(width, options.thumbnail ? height : 1);
    this.line = new Uint8Array(width * components);
    this.monochrome = new MonochromeCheck(components);
    // The left, middle and right columns: 0, 50 and 99 for a width of 100. Without checks the list
    // is empty and nothing is noted or compared.
    const checked = options.checks ? [0, Math.floor(width / 2), width - 1] : [];
    this.columns = checked.map((x) => ({ x, colors: new Uint8ClampedArray(height * 4) }));
  }

  /** False when there are no more lines. */
  readLine(index: number): boolean {
    const { lines, line, options } = this;
    // Needed before each line, as the buffer still holds the previous one: a line that the decoder
    // skips would otherwise pass for a repetition of it.
    fillWithMarker(line);
    if (!lines.next(line)) {
      return false;
    }
    if (holdsMarker(line)) {
      throw new ScanlineError(options.fileName, index);
    }
    const start = options.thumbnail ? index * lines.width * 4 : 0;
    this.copyLine(start);
    if (options.checks) {
      this.monochrome.add(line);
      if (lines.components === 3) {
        this.redPattern.add(line, index);
      }
      for (const { x, colors } of this.columns) {
        // Taken from the image data rather than the line, so it already has the four-byte form in
        // which the canvas returns it.
        colors.set(this.image.data.subarray(start + x * 4, start + x * 4 + 4), index * 4);
      }
    }
    if (!options.thumbnail) {
      this.context.putImageData(this.image, 0, index);
    }
    return true;
  }

  finish(lineCount: number): HTMLCanvasElement {
    const { lines, options, context } = this;
    if (options.thumbnail && lineCount > 0) {
      // Only the rows that were read: the others are still transparent in the image data and would
      // wipe out the background.
      context.putImageData(this.image, 0, 0, 0, 0, lines.width, lineCount);
    }
    // Has to follow the drawing, since it reads the canvas.
    if (options.checks) {
      this.check(lineCount);
    }
    return context.canvas;
  }

  private check(lineCount: number): void {
    const { height } = this.lines;
    const { fileName } = this.options;
    // Comes first because the column check counts on every row: for missing lines the noted
    // colours are still zeros.
    if (lineCount < height) {
      throw new IncompleteImageError(fileName);
    }
    if (this.monochrome.isPossible) {
      throw new MonochromeImageError(fileName);
    }
    if (this.redPattern.isFound()) {
      throw new RedPatternError(fileName, this.redPattern.pattern);
    }
    for (const { x, colors } of this.columns) {
      const { data } = this.context.getImageData(x, 0, 1, height);
      const index = data.findIndex((value, i) => value !== colors[i]);
      if (index >= 0) {
        throw new FaultyImageError(fileName, Math.floor(index / 4));
      }
    }
  }

  /** Into the image data as red, green, blue and full alpha. */
  private copyLine(start: number): void {
    const { line, lines, image } = this;
    const { components } = lines;
    // Grey has one byte per pixel, so both offsets are 0 and it goes into all three colours: 47
    // becomes 47, 47, 47.
    const [green, blue] = components === 3 ? [1, 2] : [0, 0];
    const { data } = image;
    for (let i = 0, target = start; i < line.length; i += components, target += 4) {
      data[target] = line[i];
      data[target + 1] = line[i + green];
      data[target + 2] = line[i + blue];
      // Full alpha lets the canvas return exactly the colours it was given, on which the column
      // check relies.
      data[target + 3] = 255;
    }
  }
}
