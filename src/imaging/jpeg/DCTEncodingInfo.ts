import type { JPEGSegment } from "./JPEGSegment";

/** How the components of a file are meant, as its Adobe segment tells it. */
export interface DCTEncodingInfo {
  readonly dctEncodeVersion: number;
  readonly flags0: number;
  readonly flags1: number;
  /** 0: stored as they are, 1: YCbCr, 2: YCCK. */
  readonly colorTransform: number;
}

/** The version's high byte is always zero, and ends the segment's identifier. */
const VERSION_OFFSET = 6;

export function parseDCTEncodingInfo(segment: JPEGSegment): DCTEncodingInfo {
  return segment.parse(
    (view) => ({
      dctEncodeVersion: view.getUint8(0),
      flags0: view.getUint16(1),
      flags1: view.getUint16(3),
      colorTransform: view.getUint8(5),
    }),
    VERSION_OFFSET,
  );
}
