import { createImageData } from "@/zirca/graphics";
import type { Bytes } from "../Bytes";
import type { Decoder } from "./compareImage";
import type { Encoder } from "./compressJPEG";
import { grayscale } from "./metrics/grayscale";
import { getDecimationFactor, iqa_ssim } from "./metrics/ssim";

/** The side of a tile once it is shrunk for the comparison. Whatever the factor, tiles end where a JPEG's blocks do. */
const TILE_SIDE = 16;
/** Smaller photos, below about 1200 pixels, are compared whole. */
const SMALLEST_FACTOR = 5;
/** Decoders blend the colours of neighbouring rows, and so those of neighbouring tiles. */
const SEAM = 1;
/** The values that `iqa_ssim` takes by itself when it gets none. */
const SSIM = { K1: 0.01, K2: 0.03, L: 255, alpha: 1, beta: 1, gamma: 1 };

/**
 * One tile in so many, and how many times more or less the whole photo may lose by compression than such a sample.
 * The smallest sample comes first.
 */
const SAMPLES = [
  { interval: 16, tolerance: 1.5 },
  { interval: 4, tolerance: 1.25 },
] as const;
/** The tolerance once the whole photo's loss is known for another quality. */
const KNOWN_TOLERANCE = 1.1;

/**
 * Parts of a photo that are compressed in its place. They tell in a fraction of the time how close its copy would come
 * to it: the mean structural similarity, whose distance from 1 is called the loss here.
 */
export class PhotoSamples {
  private constructor(
    private readonly samples: readonly Sample[],
    private readonly encode: Encoder,
    private readonly decode: Decoder<Bytes>,
  ) {}

  /** Null for an image that is small itself: the edges of its tiles would count for too much. */
  static take(photo: ImageData, encode: Encoder, decode: Decoder<Bytes>): PhotoSamples | null {
    if (getDecimationFactor(photo.width, photo.height) < SMALLEST_FACTOR) return null;
    const samples = SAMPLES.map(
      ({ interval, tolerance }) => new Sample(photo, interval, tolerance),
    );
    return new PhotoSamples(samples, encode, decode);
  }

  /** The similarity, or null when the photo's own may as well lie on the other side of the target. */
  async estimate(quality: number, target: number): Promise<number | null> {
    const allowed = 1 - target;
    for (const [index, sample] of this.samples.entries()) {
      const encoded = await this.encode(sample.image, quality, false);
      const loss = sample.estimateLoss(await this.decode(encoded));
      for (const smaller of this.samples.slice(0, index)) smaller.correct(loss, sample.tolerance);
      const { tolerance } = sample;
      if (loss >= allowed * tolerance || loss * tolerance <= allowed) return 1 - loss;
    }
    return null;
  }

  /** Learns from the photo's own copy in the quality that was last asked for. */
  correct(similarity: number): void {
    for (const sample of this.samples) sample.correct(1 - similarity, KNOWN_TOLERANCE);
  }
}

/** Tiles from all over a photo, one below the other. */
class Sample {
  readonly image: ImageData;
  private readonly factor: number;
  private readonly reference: Uint8Array;
  private lastLoss = 0;
  /** What the photo loses for each loss of the sample. */
  private ratio = 1;

  constructor(
    photo: ImageData,
    interval: number,
    public tolerance: number,
  ) {
    this.factor = getDecimationFactor(photo.width, photo.height);
    this.image = copyTiles(photo, TILE_SIDE * this.factor, interval);
    this.reference = grayscale(this.image);
  }

  estimateLoss(copy: ImageData): number {
    const compared = grayscale(copy);
    const { width: side, height } = this.image;
    const parameters = { ...SSIM, f: this.factor };
    let loss = 0;
    for (let y = 0; y < height; y += side) {
      const [start, end] = [(y + SEAM) * side, (y + side - SEAM) * side];
      const [tile, tileCopy] = [this.reference, compared].map((gray) => gray.subarray(start, end));
      loss += 1 - iqa_ssim(tile, tileCopy, side, side - 2 * SEAM, side, false, parameters);
    }
    this.lastLoss = (loss * side) / height;
    return this.ratio * this.lastLoss;
  }

  correct(loss: number, tolerance: number): void {
    if (this.lastLoss > 0) this.ratio = loss / this.lastLoss;
    this.tolerance = tolerance;
  }
}

function copyTiles({ data, width, height }: ImageData, side: number, interval: number): ImageData {
  const rows: Uint8ClampedArray[] = [];
  for (let tileY = 0; (tileY + 1) * side <= height; tileY++) {
    for (let tileX = 0; (tileX + 1) * side <= width; tileX++) {
      // A lattice that meets every row and column of tiles.
      if ((tileX + 3 * tileY) % interval !== 0) continue;
      for (let y = tileY * side; y < (tileY + 1) * side; y++) {
        const start = 4 * (y * width + tileX * side);
        rows.push(data.subarray(start, start + 4 * side));
      }
    }
  }
  const tiles = createImageData(side, rows.length);
  for (const [y, row] of rows.entries()) tiles.data.set(row, 4 * y * side);
  return tiles;
}
