import { FatalError, ImageLoadError } from "../core/errors";
import { message } from "../core/text/messages";
import { FileNotFoundException } from "./errors";

/** The bytes from `start` on; without a length, to the end. */
export async function toArrayBuffer(blob: Blob, start = 0, length?: number): Promise<ArrayBuffer> {
  try {
    const end = length === undefined ? blob.size : start + length;
    const part = start > 0 || end < blob.size ? blob.slice(start, end) : blob;
    const bytes = await part.arrayBuffer();
    // Firefox goes on reading a file that was changed since it was chosen.
    if (bytes.byteLength === part.size) return bytes;
    throw new RangeError(`${bytes.byteLength} bytes in place of ${part.size}`);
  } catch (cause) {
    lostFiles.add(blob);
    throw blob instanceof File
      ? new FileNotFoundException(message("nuvel.io.missingFile", blob.name), cause)
      : new FatalError("unable to read data from blob", cause);
  }
}

/** Those that could not be read: moved, changed or deleted, or on a card that was taken out. */
export const lostFiles = new WeakSet<Blob>();

/**
 * Android's browsers may read a photo of an online drive only once, and only as a whole. A copy then stands in for it.
 * Reading all photos as a whole takes seconds, so the last and the first speak for the others while both stay readable.
 */
export async function keepReadable(files: readonly File[]): Promise<readonly File[]> {
  if (!/Android/.test(navigator.userAgent)) return files;
  const kept = [...files];
  for (const index of new Set([files.length - 1, ...files.keys()])) {
    const file = files[index];
    const content = await file.arrayBuffer().catch(() => file);
    try {
      await file.slice(0, 1).arrayBuffer();
    } catch {
      kept[index] = new File([content], file.name, file);
    }
    if (index === 0 && kept.every((file, i) => file === files[i])) break;
  }
  return kept;
}

/** Other elements may show an image by its URL, so that lives as long as the image. */
const addresses = new FinalizationRegistry((url: string) => URL.revokeObjectURL(url));

/** Decodes the blob into an image element. */
export async function toImage(blob: Blob): Promise<HTMLImageElement> {
  const image = new Image();
  const url = URL.createObjectURL(blob);
  try {
    image.src = url;
    await image.decode();
    addresses.register(image, url);
    return image;
  } catch (cause) {
    URL.revokeObjectURL(url);
    throw new ImageLoadError(image, `Unable to decode an image of type "${blob.type}"`, cause);
  }
}
