import { IOError } from "@/zirca/errors";

export enum PNGColorType {
  GRAY = 0,
  RGB = 2,
  PALETTE = 3,
  GRAY_ALPHA = 4,
  RGBA = 6,
}

const SAMPLES_PER_PIXEL: Readonly<Record<PNGColorType, number>> = {
  [PNGColorType.GRAY]: 1,
  [PNGColorType.RGB]: 3,
  [PNGColorType.PALETTE]: 1,
  [PNGColorType.GRAY_ALPHA]: 2,
  [PNGColorType.RGBA]: 4,
};

const VALID_DEPTHS: Readonly<Record<PNGColorType, readonly number[]>> = {
  [PNGColorType.GRAY]: [1, 2, 4, 8, 16],
  [PNGColorType.RGB]: [8, 16],
  [PNGColorType.PALETTE]: [1, 2, 4, 8],
  [PNGColorType.GRAY_ALPHA]: [8, 16],
  [PNGColorType.RGBA]: [8, 16],
};

export function getBitsPerPixel(type: PNGColorType, depth: number): number {
  const samples = SAMPLES_PER_PIXEL[type];
  if (samples === undefined) throw new IOError(`Unsupported color type: ${type}`);
  return samples * depth;
}

/** "Other" for a depth that the type doesn't allow. */
export function getPNGColorSpace(type: PNGColorType, depth: number): "GRAY" | "RGB" | "Other" {
  if (!VALID_DEPTHS[type]?.includes(depth)) return "Other";
  return type === PNGColorType.GRAY || type === PNGColorType.GRAY_ALPHA ? "GRAY" : "RGB";
}

/** A palette with transparent colours doesn't count. */
export function hasAlphaChannel(type: PNGColorType): boolean {
  return type === PNGColorType.RGBA || type === PNGColorType.GRAY_ALPHA;
}

/** Whether a gamma is near enough to 1 / 2.2, which browsers take grey levels for. */
export function isDefaultGrayGamma(gamma: number): boolean {
  return gamma > 0.430294751460931 && gamma < 0.4805857759049462;
}
