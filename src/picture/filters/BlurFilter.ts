/*
 * Mixes pixels with a sliding-window mean, in two passes by default. The blur method moves the
 * window down by updating one sum for each column and channel, and blurRow moves it right over
 * those sums. Each mean then goes to blurProcessor, the hook in which subclasses lighten, darken
 * or sharpen instead. A later pass reads what the one before wrote to the target.
 */
import { sleep } from "@/zirca/async";
import { Filter, filter } from "./Filter";

const RED_GREEN_BLUE = 0b0111;

/** Mixes each pixel with the mean of a window around it, whose size grows with the image. */
@filter("blur")
export class BlurFilter extends Filter {
  private readonly sizeX = this.addOption("sizeX");
  private readonly sizeY = this.addOption("sizeY");
  private channels = RED_GREEN_BLUE;

  constructor(id = "blur") {
    super(id);
  }

  /**
   * A size of 0 gives a window one pixel wide or high, so with both at 0 the mean is the pixel
   * itself.
   */
  override hasEffect(): boolean {
    return this.sizeX.getValue() > 0 || this.sizeY.getValue() > 0;
  }

  getChannels(): number {
    return this.channels;
  }

  /** One bit a channel, red the lowest; the others are copied as they are. */
  setChannels(mask: number): void {
    if (mask === this.channels) return;
    this.channels = mask;
    this.change();
  }

  async execute(source: ImageData, target = source, iterations = 2): Promise<void> {
    for (let image = source, i = 0; i < iterations; i++) {
      await this.blur(image, target);
      image = target;
    }
  }

  /** The new value of a channel, from its mean over the window and its value in the pixel. */
  protected blurProcessor(mean: number, _value: number): number {
    return mean;
  }

  /** Keeps the sums of the window's columns, so that the cost does not depend on its size. */
  private async blur(source: ImageData, target: ImageData): Promise<void> {
    const { width, height, data } = source;
    const windowWidth = getWindowSize(source, this.sizeX.getValue());
    const windowHeight = getWindowSize(source, this.sizeY.getValue());
    const rowSize = 4 * width;
    const columns = new Uint32Array(rowSize);
    // The source's rows above the current one, which the target may have overwritten.
    const keptCount = Math.floor(windowHeight / 2) + 1;
    const kept = new Uint8Array(rowSize * keptCount);
    let top = 0;
    let bottom = 0;

    for (let y = 0; y < height; y++) {
      // An odd window is centred, an even one reaches one row further down: at y = 10, a height of
      // 3 covers rows 9 to 11, a height of 4 rows 9 to 12.
      const firstRow = Math.floor(y - windowHeight / 2) + 1;
      for (; bottom < Math.min(firstRow + windowHeight, height); bottom++) {
        const start = rowSize * bottom;
        for (let i = 0; i < rowSize; i++) columns[i] += data[start + i];
      }
      // This has to come before the kept.set below: with a height of 3, row y takes the slot of
      // row y - 2, the very row that leaves here.
      for (; top < firstRow; top++) {
        const start = rowSize * (top % keptCount);
        for (let i = 0; i < rowSize; i++) columns[i] -= kept[start + i];
      }
      const row = data.subarray(rowSize * y, rowSize * (y + 1));
      const targetRow = target.data.subarray(rowSize * y, rowSize * (y + 1));
      kept.set(row, rowSize * (y % keptCount));
      for (let channel = 0; channel < 4; channel++) {
        if (this.channels & (1 << channel)) {
          this.blurRow(columns, bottom - top, windowWidth, row, targetRow, channel);
        } else {
          for (let i = channel; i < rowSize; i += 4) targetRow[i] = row[i];
        }
      }
      if (y % this.rowsPerStep === this.rowsPerStep - 1) await sleep();
    }
  }

  private blurRow(
    columns: Uint32Array,
    rows: number,
    windowWidth: number,
    row: ImageDataArray,
    target: ImageDataArray,
    channel: number,
  ): void {
    const width = columns.length / 4;
    let left = 0;
    let right = 0;
    let sum = 0;
    for (let x = 0, i = channel; x < width; x++, i += 4) {
      const firstColumn = Math.floor(x - windowWidth / 2) + 1;
      const end = Math.min(firstColumn + windowWidth, width);
      for (; right < end; right++) sum += columns[4 * right + channel];
      for (; left < firstColumn; left++) sum -= columns[4 * left + channel];
      // Near an edge only pixels inside the image count, so borders do not darken. The divisor is
      // at least 1, as the window holds the current pixel.
      target[i] = this.blurProcessor(sum / (rows * (right - left)), row[i]);
    }
  }
}

function getWindowSize({ width, height }: ImageData, size: number): number {
  // Both axes go by the longer side, so equal sizes give a square window: 400 × 200 pixels and a
  // size of 10 give 1 + 10 = 11.
  return 1 + Math.ceil((0.25 * Math.max(width, height) * size) / 100);
}

/** Only lightens. */
@filter("bloom")
export class BloomFilter extends BlurFilter {
  private readonly shine = this.addOption("shine", 75);

  constructor() {
    super("bloom");
  }

  override hasEffect(): boolean {
    return super.hasEffect() && this.shine.getValue() !== 0;
  }

  protected override blurProcessor(mean: number, value: number): number {
    // With a shine of 75, a mean of 200 counts as 150: a pixel of 100 rises to 150, one of 180
    // stays.
    return Math.max((this.shine.getValue() / 100) * mean, value);
  }
}

/** Only darkens. */
@filter("gloom")
export class GloomFilter extends BlurFilter {
  private readonly shine = this.addOption("shine", 100);

  constructor() {
    super("gloom");
  }

  override hasEffect(): boolean {
    return super.hasEffect() && this.shine.getValue() > 0;
  }

  protected override blurProcessor(mean: number, value: number): number {
    // A shine of 100 limits the pixel to the mean, one of 50 to 1.5 times the mean.
    return Math.min((2 - this.shine.getValue() / 100) * mean, value);
  }
}

@filter("sharpen")
export class SharpenFilter extends BlurFilter {
  private readonly sharpness = this.addOption("sharpness");

  constructor() {
    super("sharpen");
  }

  protected override blurProcessor(mean: number, value: number): number {
    // Moves the value away from the mean: at 50, a value of 120 over a mean of 100 becomes 130.
    // The image clamps what leaves 0 to 255.
    return value + (this.sharpness.getValue() / 100) * (value - mean);
  }
}
