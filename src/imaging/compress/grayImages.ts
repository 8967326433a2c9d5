import type { AnyCanvasContext2D } from "@/zirca/graphics";
import {
  closeBitmap,
  createCanvasContext2D,
  createImageBitmapLike,
  freeCanvas,
} from "@/zirca/graphics";
import type { Bytes } from "../Bytes";
import { grayscale } from "./metrics/grayscale";

/** The brightness of an image's pixels, row by row. */
export interface GrayImage {
  readonly data: Uint8Array;
  readonly width: number;
  readonly height: number;
}

/** Pixels that are read at once: memory of this size is used again, and larger pieces cost more than their reading. */
const STRIP = 200_000;

export function readGray(context: AnyCanvasContext2D): GrayImage {
  const { width, height } = context.canvas;
  const data = new Uint8Array(width * height);
  const rows = Math.max(1, Math.floor(STRIP / width));
  for (let y = 0; y < height; y += rows) {
    const strip = context.getImageData(0, y, width, Math.min(rows, height - y));
    grayscale(strip, data.subarray(y * width, y * width + strip.width * strip.height));
  }
  return { data, width, height };
}

/** Firefox hands out colours only. Asked each time, it would decode every try twice. */
let handsOutGray = true;

/** A JPEG file of our own without its colours, which cost most of the decoding. */
export async function decodeGray(encoded: Bytes): Promise<GrayImage> {
  const stored = handsOutGray ? await decodeStoredGray(encoded) : null;
  if (stored) return stored;
  handsOutGray = false;
  const bitmap = await createImageBitmapLike(encoded);
  const context = createCanvasContext2D(bitmap, { offscreen: true });
  closeBitmap(bitmap);
  try {
    return readGray(context);
  } finally {
    freeCanvas(context.canvas);
  }
}

/** JPEG files store brightness apart from colour. Null where the browser doesn't hand it out. */
export async function decodeStoredGray(encoded: Bytes): Promise<GrayImage | null> {
  if (!("ImageDecoder" in globalThis)) return null;
  const decoder = new ImageDecoder({ data: encoded, type: "image/jpeg" });
  try {
    const { image: frame } = await decoder.decode();
    try {
      if (!frame.format?.startsWith("I4")) return null;
      const { codedWidth: width, codedHeight: height } = frame;
      const planes = new Uint8Array(frame.allocationSize());
      const [{ offset, stride }] = await frame.copyTo(planes);
      return stride === width
        ? { data: planes.subarray(offset, offset + width * height), width, height }
        : null;
    } finally {
      frame.close();
    }
  } finally {
    decoder.close();
  }
}
