/*
 * Gives callers plain functions for loading, encoding and converting images, and passes on those
 * that manage the worker and the queue. Loading ends in createEncodedImage, which depends on the
 * file kinds registered by the imports below. The work itself is done by the image objects.
 */
import { fetch } from "@/zirca/fetch";
import { readFileAsArrayBuffer } from "@/zirca/file";
import { isBlob } from "@/zirca/graphics";
import type { Bytes } from "./Bytes";
import type { DecodedImage, EncoderOptions } from "./DecodedImage";
import { type ConvertOptions, EncodedImage } from "./EncodedImage";
import { remote } from "./remote";
// Each registers its kind of file, the more frequent one first.
import "./jpeg/JPEGImage";
import "./png/PNGImage";

export {
  connectImagingWorker,
  disconnectImagingWorker,
  getImagingQueueSize,
  type ImagingWorkerOptions,
  queueImageOperation,
  setImagingQueueSize,
} from "./connection";

/**
 * Throws if no registered kind fits the data.
 */
export function createEncodedImage(data: Bytes): EncodedImage {
  return EncodedImage.create(data);
}

export async function loadEncodedImage(source: Blob | URL | string): Promise<EncodedImage> {
  // Strings and URL objects take the same way, data URLs included. A blob has no address and is
  // read directly.
  const data = isBlob(source)
    ? await readFileAsArrayBuffer(source)
    : await fetch(String(source), "buffer");
  return createEncodedImage(new Uint8Array(data));
}

export function encodeImage(image: DecodedImage, options?: EncoderOptions): Promise<EncodedImage> {
  return image.encode(options);
}

export function convertImage(image: EncodedImage, options?: ConvertOptions): Promise<EncodedImage> {
  return image.convert(options);
}

/** Comes back from the worker, if one is connected. */
export function pingImaging<Message>(message: Message): Promise<Message> {
  return remote.ping(message) as Promise<Message>;
}
