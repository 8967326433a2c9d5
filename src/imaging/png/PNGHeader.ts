import type { ExtendedDataView } from "@/zirca/ExtendedDataView";
import type { PNGColorType } from "./PNGColorType";

const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10];

/** Where the first chunk begins. */
export const PNG_SIGNATURE_SIZE = SIGNATURE.length;

export function hasPNGSignature(data: Uint8Array): boolean {
  return SIGNATURE.every((byte, i) => data[i] === byte);
}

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
