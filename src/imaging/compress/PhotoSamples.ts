import { createImageData } from "@/zirca/graphics";
import { clamp } from "@/zirca/math";
import type { Bytes } from "../Bytes";
import type { Encoder } from "./compressJPEG";
import type { GrayImage } from "./grayImages";
import { getDecimationFactor, iqa_ssim } from "./metrics/ssim";
import { predictQuality } from "./predictQuality";

/** The side of a tile once it is shrunk for the comparison. Whatever the factor, tiles end where a JPEG's blocks do. */
const TILE_SIDE = 16;
/** One tile in so many. A photo's loss differs from theirs by a tenth. */
const INTERVAL = 16;
/** Smaller photos, below about 1200 pixels, are compared whole. */
const SMALLEST_FACTOR = 5;
/** Decoders blend the colours of neighbouring rows, and so those of neighbouring tiles. */
const SEAM = 1;
const FIRST_GUESS = 90;
/** The values that `iqa_ssim` takes by itself when it gets none. */
const SSIM = { K1: 0.01, K2: 0.03, L: 255, alpha: 1, beta: 1, gamma: 1 };

/**
 * Tiles from all over a photo, one below the other, that are compressed in its place. They tell in a fraction of the time
 * how close its copy would come to it: the mean structural similarity, whose distance from 1 is called the loss here.
 */
export class PhotoSamples {
  private readonly losses = new Map<number, number>();
  private readonly image: ImageData;
  /** The quality that seems to lose as much as is allowed. */
  private guess = FIRST_GUESS;

  private constructor(
    private readonly tiles: GrayImage,
    private readonly factor: number,
    private readonly encode: Encoder,
    private readonly decode: (encoded: Bytes) => Promise<GrayImage>,
  ) {
    this.image = toImageData(tiles);
  }

  /** Null for an image that is small itself: the edges of its tiles would count for too much. */
  static take(
    photo: GrayImage,
    encode: Encoder,
    decode: (encoded: Bytes) => Promise<GrayImage>,
  ): PhotoSamples | null {
    const factor = getDecimationFactor(photo.width, photo.height);
    if (factor < SMALLEST_FACTOR) return null;
    return new PhotoSamples(copyTiles(photo, TILE_SIDE * factor), factor, encode, decode);
  }

  /** The lowest quality from `min` to `max` that loses no more than is allowed; `max` also when none does. */
  async findQuality(min: number, max: number, allowed: number): Promise<number> {
    let [low, high] = [min, max];
    while (low < high) {
      const quality = clamp(this.guess, low, high - 1);
      const loss = await this.getLoss(quality);
      if (loss > allowed) low = quality + 1;
      else high = quality;
      this.guess = predictQuality(quality, loss, allowed);
    }
    return low;
  }

  async getLoss(quality: number): Promise<number> {
    const loss = this.losses.get(quality) ?? (await this.measureLoss(quality));
    this.losses.set(quality, loss);
    return loss;
  }

  private async measureLoss(quality: number): Promise<number> {
    const { tiles, factor } = this;
    const { width: side, height } = tiles;
    const copy = await this.decode(await this.encode(this.image, quality / 100, false));
    const parameters = { ...SSIM, f: factor };
    let loss = 0;
    for (let y = 0; y < height; y += side) {
      const [start, end] = [(y + SEAM) * side, (y + side - SEAM) * side];
      const [tile, tileCopy] = [tiles, copy].map(({ data }) => data.subarray(start, end));
      loss += 1 - iqa_ssim(tile, tileCopy, side, side - 2 * SEAM, side, false, parameters);
    }
    return (loss * side) / height;
  }
}

function copyTiles({ data, width, height }: GrayImage, side: number): GrayImage {
  const rows: Uint8Array[] = [];
  for (let tileY = 0; (tileY + 1) * side <= height; tileY++) {
    for (let tileX = 0; (tileX + 1) * side <= width; tileX++) {
      // A lattice that meets every row and column of tiles.
      if ((tileX + 3 * tileY) % INTERVAL !== 0) continue;
      for (let y = tileY * side; y < (tileY + 1) * side; y++) {
        const start = y * width + tileX * side;
        rows.push(data.subarray(start, start + side));
      }
    }
  }
  const tiles = new Uint8Array(side * rows.length);
  for (const [y, row] of rows.entries()) tiles.set(row, y * side);
  return { data: tiles, width: side, height: rows.length };
}

function toImageData({ data, width, height }: GrayImage): ImageData {
  const image = createImageData(width, height);
  const words = new Uint32Array(image.data.buffer);
  for (let i = 0; i < data.length; i++) words[i] = 0xff000000 | (0x010101 * data[i]);
  return image;
}
