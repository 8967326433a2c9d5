/*
 * Reads the size, precision and components of a JPEG image from the payload of its frame segment.
 */
import type { JPEGSegment } from "./JPEGSegment";

export interface FrameComponent {
  readonly id: number;
  readonly horizontalSamplingFactor: number;
  readonly verticalSamplingFactor: number;
  /** The number of the component's quantization table. */
  readonly quantizationTable: number;
}

export interface FrameHeader {
  /** The coding process: 0 baseline, 1 extended sequential, 2 progressive, 3 lossless and so on. */
  readonly type: number;
  /** Bits per sample. */
  readonly dataPrecision: number;
  readonly height: number;
  readonly width: number;
  readonly numComponents: number;
  readonly components: readonly FrameComponent[];
}

export function parseFrameHeader(segment: JPEGSegment): FrameHeader {
  return segment.parse((view) => {
    // Six bytes come before the components, and each of these takes three, so the third begins at
    // 6 + 3 * 2 = 12.
    const numComponents = view.getUint8(5);
    const components = Array.from({ length: numComponents }, (_, i) => {
      const offset = 6 + 3 * i;
      // One byte holds both factors: 0x21 means 2 horizontally and 1 vertically.
      const sampling = view.getUint8(offset + 1);
      return {
        id: view.getUint8(offset),
        horizontalSamplingFactor: sampling >> 4,
        verticalSamplingFactor: sampling & 15,
        quantizationTable: view.getUint8(offset + 2),
      };
    });
    // The process is not in the payload but in the marker: 0xC2 & 15 is 2, for progressive. The
    // height comes before the width.
    return {
      type: segment.getMarker() & 15,
      dataPrecision: view.getUint8(0),
      height: view.getUint16(1),
      width: view.getUint16(3),
      numComponents,
      components,
    };
  });
}
