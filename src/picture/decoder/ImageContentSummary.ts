/*
 * Boils an image down to the average colour of each cell of a grid and one centre of weight per
 * channel, so that images of different sizes can be compared by a few numbers. create() goes
 * through the pixels once, or takes numbers worked out before. isSimilarTo() then compares shape,
 * centres and averages in this order and stores the first that differs, which
 * getCauseOfDifference() puts into words. A summary therefore has state: the next call of
 * isSimilarTo() overwrites the stored cause.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import { getCanvasContext2D, isCanvas, isImage, isImageData } from "@/zirca/graphics";
import { getImageData } from "./pixels";

export enum CauseOfDifference {
  NONE = 0,
  ASPECT_RATIO = 1,
  CENTERS_OF_WEIGHT = 2,
  AVERAGES = 3,
}

const CAUSES: Readonly<Record<CauseOfDifference, string>> = {
  [CauseOfDifference.NONE]: "no difference found",
  [CauseOfDifference.ASPECT_RATIO]: "Aspect Ratio",
  [CauseOfDifference.CENTERS_OF_WEIGHT]: "Centers of Weight",
  [CauseOfDifference.AVERAGES]: "RGBA Averages",
};

/**
 * Four columns by four rows, with four channels each, give 64 averages. Changing this makes
 * summaries stored as plain numbers differ from new ones, since lists of unequal length count as
 * different.
 */
const GRID = 4;
const CHANNELS = [0, 1, 2, 3];

/** One number for each channel: red, green, blue and alpha. */
type Averages = readonly number[];
type Center = readonly [x: number, y: number];

/** A few numbers by which to tell whether two images show the same, whatever their sizes. */
export class ImageContentSummary {
  /**
   * A share of the full range. Centres are fractions already and may differ by 0.03; averages run
   * to 255 and may differ by 255 * 0.03 = 7.65.
   */
  static readonly defaultErrorMargin = 0.03;

  private causeOfDifference = CauseOfDifference.NONE;

  private constructor(
    readonly width: number,
    readonly height: number,
    /** Of the cells of a grid, row by row. */
    readonly averageColors: readonly Averages[],
    /** Where each channel is strongest, in fractions of the size. */
    readonly centersOfWeight: readonly Center[],
  ) {}

  static create(image: ImageData | HTMLImageElement | HTMLCanvasElement): ImageContentSummary;
  static create(
    width: number,
    height: number,
    averageColors: readonly Averages[],
    centersOfWeight: readonly Center[],
  ): ImageContentSummary;
  static create(
    source: unknown,
    height?: number,
    averageColors?: readonly Averages[],
    centersOfWeight?: readonly Center[],
  ): ImageContentSummary {
    // The outer lists are copied, so entries added to the caller's arrays later do not reach the
    // summary; the inner arrays are shared. An incomplete set of numbers, such as a width and a
    // height alone, falls through to readPixels(), which throws.
    if (typeof source === "number" && height !== undefined && averageColors && centersOfWeight) {
      return new ImageContentSummary(source, height, [...averageColors], [...centersOfWeight]);
    }
    const pixels = readPixels(source);
    return new ImageContentSummary(
      pixels.width,
      pixels.height,
      getAverageColors(pixels),
      getCentersOfWeight(pixels),
    );
  }

  isSimilarTo(
    other: ImageContentSummary,
    checkAspectRatio = false,
    epsilon = ImageContentSummary.defaultErrorMargin,
  ): boolean {
    const differs = (a: readonly (readonly number[])[], b: typeof a, tolerance: number) =>
      hasDifference(a.flat(), b.flat(), tolerance);

    // The first difference ends the search, so the cause names one reason even if several apply.
    // The shape is compared only on request; without that, a stretched copy can pass as similar.
    if (checkAspectRatio && !hasSameAspectRatio(this, other)) {
      this.causeOfDifference = CauseOfDifference.ASPECT_RATIO;
    } else if (differs(this.centersOfWeight, other.centersOfWeight, epsilon)) {
      this.causeOfDifference = CauseOfDifference.CENTERS_OF_WEIGHT;
    } else if (differs(this.averageColors, other.averageColors, 255 * epsilon)) {
      this.causeOfDifference = CauseOfDifference.AVERAGES;
    } else {
      this.causeOfDifference = CauseOfDifference.NONE;
    }
    return this.causeOfDifference === CauseOfDifference.NONE;
  }

  isEqualTo(other: ImageContentSummary): boolean {
    const hasSameSize = this.width === other.width && this.height === other.height;
    // A margin of 0 lets no number deviate, but equal numbers still pass, because hasDifference()
    // asks for more than the tolerance.
    return hasSameSize && this.isSimilarTo(other, false, 0);
  }

  /** How far the averages lie apart; an infinite one stands for cells with other channels. */
  getDifferenceTo(other: ImageContentSummary): number[] {
    // Cells that only one of the two summaries has are left out.
    const count = Math.min(this.averageColors.length, other.averageColors.length);
    return this.averageColors.slice(0, count).flatMap((averages, cell) => {
      const others = other.averageColors[cell];
      const differences = averages
        .slice(0, others.length)
        .map((average, channel) => Math.abs(average - others[channel]));
      // [10, 20, 30, 255] against [12, 20, 25] gives [Infinity, 2, 0, 5]: the channels that both
      // have are still compared, after the mark.
      return averages.length === others.length ? differences : [Infinity, ...differences];
    });
  }

  /** Why the latest comparison failed. */
  getCauseOfDifference(): string {
    return CAUSES[this.causeOfDifference];
  }

  toString(fullString = false): string {
    const centers = this.centersOfWeight.map(([x, y]) => `(${x.toFixed(2)},${y.toFixed(2)})`);
    // Each cell counts the same here, even where rounding made some cells larger than others.
    const means = CHANNELS.map((channel) => {
      const sum = this.averageColors.reduce((total, averages) => total + averages[channel], 0);
      return (sum / this.averageColors.length).toFixed(1);
    });
    const cells = this.averageColors.map((averages) => `[${averages.join(",")}]`);
    return [
      `Size: ${this.width}x${this.height}`,
      `RGBA Centers of weight: ${centers.join(" ")}`,
      `Average RGBA: ${means.join(",")}`,
      ...(fullString ? [`Averages: [ ${cells.join(", ")}]`] : []),
    ].join("; ");
  }
}

function readPixels(source: unknown): ImageData {
  if (isImageData(source)) return source;
  if (isImage(source)) return getImageData(source);
  if (isCanvas(source)) {
    return getCanvasContext2D(source).getImageData(0, 0, source.width, source.height);
  }
  throw new IllegalArgumentError(
    "ImageContentSummary factory called with illegal set of arguments",
  );
}

/** Not a number for the cells without pixels of a tiny image. */
function getAverageColors({ width, height, data }: ImageData): Averages[] {
  // Rounding down lets each cell end where the next begins, without gap or overlap: a width of 10
  // has the edges 0, 2, 5, 7 and 10. For a width of 3 the first two edges are both 0, which leaves
  // the first column empty.
  const getEdge = (index: number, size: number) => Math.floor((index * size) / GRID);
  return Array.from({ length: GRID * GRID }, (_, cell) => {
    const column = cell % GRID;
    const row = Math.floor(cell / GRID);
    const [left, right] = [getEdge(column, width), getEdge(column + 1, width)];
    const [top, bottom] = [getEdge(row, height), getEdge(row + 1, height)];
    const sums = [0, 0, 0, 0];
    for (let y = top; y < bottom; y++) {
      // Each pixel takes four bytes and the row starts at a multiple of four, so the two lowest
      // bits of `i` are the channel.
      for (let i = 4 * (width * y + left); i < 4 * (width * y + right); i++) sums[i & 3] += data[i];
    }
    return sums.map((sum) => sum / ((right - left) * (bottom - top)));
  });
}

/**
 * The weights start at 1 and not at 0, so a channel that is zero throughout gets its centre at 0
 * instead of dividing 0 by 0. In any other channel this draws the centre very slightly towards the
 * origin.
 */
function getCentersOfWeight({ width, height, data }: ImageData): Center[] {
  const weights = [1, 1, 1, 1];
  const sumsX = [0, 0, 0, 0];
  const sumsY = [0, 0, 0, 0];
  for (let y = 0, i = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      for (let channel = 0; channel < 4; channel++, i++) {
        weights[channel] += data[i];
        sumsX[channel] += x * data[i];
        sumsY[channel] += y * data[i];
      }
    }
  }
  return CHANNELS.map((channel) => [
    sumsX[channel] / weights[channel] / width,
    sumsY[channel] / weights[channel] / height,
  ]);
}

/**
 * Scales the smaller image's longer side to predict its shorter one. For 400x300 and 100x77 that
 * is 100 * 300 / 400 = 75, two pixels off, so they differ; 100x76 would still match.
 */
function hasSameAspectRatio(a: ImageContentSummary, b: ImageContentSummary): boolean {
  const [bigger, smaller] = a.width < b.width ? [b, a] : [a, b];
  // A pixel of tolerance, since the shorter side was rounded.
  return bigger.width > bigger.height
    ? Math.abs((smaller.width * bigger.height) / bigger.width - smaller.height) <= 1
    : Math.abs((smaller.height * bigger.width) / bigger.height - smaller.width) <= 1;
}

function hasDifference(a: readonly number[], b: readonly number[], tolerance: number): boolean {
  return a.length !== b.length || a.some((value, i) => Math.abs(value - b[i]) > tolerance);
}
