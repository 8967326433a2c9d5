import type { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IOError } from "@/zirca/errors";
import { PNGColorType } from "./PNGColorType";

export interface PNGHeader {
  readonly width: number;
  readonly height: number;
  /** Bits per sample. */
  readonly depth: number;
  readonly colorType: PNGColorType;
  readonly compressionMethod: number;
  readonly filterMethod: number;
  readonly interlaceMethod: number;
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

export function parsePNGHeader(view: ExtendedDataView): PNGHeader {
  return {
    width: view.getUint32(0),
    height: view.getUint32(4),
    depth: view.getUint8(8),
    colorType: view.getUint8(9),
    compressionMethod: view.getUint8(10),
    filterMethod: view.getUint8(11),
    interlaceMethod: view.getUint8(12),
  };
}

export function getBitsPerPixel({ colorType, depth }: PNGHeader): number {
  const samples = SAMPLES_PER_PIXEL[colorType];
  if (samples === undefined) throw new IOError(`Unsupported color type: ${colorType}`);
  return samples * depth;
}

export function getColorSpaceType({ colorType, depth }: PNGHeader): "GRAY" | "RGB" | "Other" {
  if (!VALID_DEPTHS[colorType]?.includes(depth)) return "Other";
  return colorType === PNGColorType.GRAY || colorType === PNGColorType.GRAY_ALPHA ? "GRAY" : "RGB";
}
