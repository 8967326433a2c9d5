import { register } from "../core/registry";

/** What a line holds before it is decoded. Cameras take no such picture. */
const MARKER = Uint8Array.from({ length: 251 }, (_, i) => (i * 89 + 17) % 251);

export function fillWithMarker(line: Uint8Array): void {
  for (let start = 0; start < line.length; start += MARKER.length) {
    line.set(MARKER.subarray(0, line.length - start), start);
  }
}

/** Whether the decoder left the line alone. A few pixels may look so by chance. */
export function holdsMarker(line: Uint8Array): boolean {
  return line.length > 8 && line.every((value, i) => value === MARKER[i % MARKER.length]);
}

/** Finds pictures of which the decoder made a single colour. Feed it every line. */
export class MonochromeCheck {
  private color: Uint8Array | null = null;
  /** Whether every line so far had the one colour; also without any line. */
  isPossible = true;

  constructor(private readonly components: number) {}

  add(line: Uint8Array): void {
    if (!this.isPossible) {
      return;
    }
    this.color ??= line.slice(0, this.components);
    const { color, components } = this;
    this.isPossible = line.every((value, i) => value === color[i % components]);
  }
}

const LAST_TESTED_LINE = 196;
const LAST_TESTED_PIXEL = 200;
/** Lines and pixels are tested in steps of 8, from the fourth on. */
const STEP = 8;
const FIRST = 4;

/**
 * Finds the red diagonals that some devices leave all over a picture. They repeat every 32 pixels, so
 * the first four tested lines tell the pattern and the others must have it, too. Feed it every line.
 */
export class RedPatternCheck {
  readonly pattern: boolean[][] = [];
  private isPossible = true;

  /** A picture of a few lines shows no pattern. */
  isFound(): boolean {
    return this.isPossible && this.pattern.length > 0;
  }

  add(line: Uint8Array, index: number): void {
    if (this.isPossible) {
      this.isPossible = line.length >= 32 && this.fits(line, index);
    }
  }

  private fits(line: Uint8Array, index: number): boolean {
    if (index % STEP !== FIRST || index > LAST_TESTED_LINE) {
      return true;
    }
    const row = Math.floor(index / STEP);
    if (row < 4) {
      const found = [0, 1, 2, 3].map((column) => isRed(line, FIRST + column * STEP));
      this.pattern[row] = found;
      const count = found.filter(Boolean).length;
      if (count !== 1 && count !== 2) {
        return false;
      }
    }
    const expected = this.pattern[row % 4];
    for (let pixel = FIRST, column = 0; pixel <= LAST_TESTED_PIXEL; pixel += STEP, column++) {
      if (expected[column % 4] && !isRed(line, pixel)) {
        return false;
      }
    }
    return true;
  }
}

/** Pixels past the end of a line go with any pattern. */
function isRed(line: Uint8Array, pixel: number): boolean {
  const start = pixel * 3;
  return (
    start + 1 >= line.length || (line[start] > 250 && line[start + 1] < 5 && line[start + 2] < 5)
  );
}

/** Cells a side. */
const GRID = 8;
/** A canvas that scales well keeps the mean colours within a step or two of 255. */
const TOLERANCE = 12;

/** The mean colours of a picture in a coarse grid: they are the same at every size. */
export class ImageSignature {
  static {
    register(this, "nuvel.io.ImageSignature");
  }

  /** Red, green and blue of each cell. */
  private readonly means: number[] = [];
  /** A pixel on the border of two cells blends both; the thinner the cells, the more that weighs. */
  private readonly blur: number;

  constructor({ width, height, data }: ImageData) {
    const [cellWidth, cellHeight] = [width / GRID, height / GRID];
    this.blur = 64 / Math.min(cellWidth, cellHeight);
    for (let cell = 0; cell < GRID * GRID; cell++) {
      const left = (cell % GRID) * cellWidth;
      const top = Math.floor(cell / GRID) * cellHeight;
      const [right, bottom] = [left + cellWidth, top + cellHeight];
      let red = 0;
      let green = 0;
      let blue = 0;
      for (let y = Math.floor(top); y < bottom; y++) {
        const rowShare = Math.min(y + 1, bottom) - Math.max(y, top);
        for (let x = Math.floor(left); x < right; x++) {
          const share = rowShare * (Math.min(x + 1, right) - Math.max(x, left));
          const i = (y * width + x) * 4;
          red += share * data[i];
          green += share * data[i + 1];
          blue += share * data[i + 2];
        }
      }
      const area = cellWidth * cellHeight;
      this.means.push(red / area, green / area, blue / area);
    }
  }

  isDifferentFrom(other: ImageSignature): boolean {
    const tolerance = TOLERANCE + Math.max(this.blur, other.blur);
    return this.means.some((mean, i) => Math.abs(mean - other.means[i]) > tolerance);
  }

  isBlack(): boolean {
    return !this.means.some((mean) => mean > 0);
  }
}
