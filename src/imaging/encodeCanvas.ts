/*
 * Turns a canvas into the bytes of an encoded image, through a blob for an offscreen canvas and
 * through a data URL for any other.
 */
import { decodeBase64 } from "@/zirca/base64";
import { type AnyCanvas, type ImageOptions, isOffscreenCanvas } from "@/zirca/graphics";
import type { Bytes } from "./Bytes";

export type EncodeOptions = Pick<ImageOptions, "encoderType" | "encoderOptions">;

export async function encodeCanvas(canvas: AnyCanvas, options: EncodeOptions): Promise<Bytes> {
  const { encoderType: type, encoderOptions: quality } = options;
  if (isOffscreenCanvas(canvas)) {
    const blob = await canvas.convertToBlob({ type, quality });
    return new Uint8Array(await blob.arrayBuffer());
  }
  const url = canvas.toDataURL(type, quality);
  // The Base64 text begins behind the URL's first comma.
  return decodeBase64(url, url.indexOf(",") + 1);
}
