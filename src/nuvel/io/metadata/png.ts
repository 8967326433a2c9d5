import { equals, readInt } from "../../core/array";
import { CancelablePromise } from "../../core/async/cancelable-promise";
import { IOError, NuvelTypeError } from "../../core/errors";
import { Dimension } from "../../core/geometry";
import { register } from "../../core/registry";
import { toArrayBuffer } from "../blob";
import { ImageMetaData } from "./image-metadata";

/** The signature, the length and name of the header chunk, then width and height. */
const HEADER_LENGTH = 24;

export class PngMetaDataReader {
  static {
    register(this, "nuvel.io.metadata.PngMetaDataReader");
  }

  static readonly PNG_SIGNATURE = Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a);

  supports(mediaType: string): boolean {
    return mediaType === "image/png";
  }

  read(file: Blob): CancelablePromise<ImageMetaData> {
    return CancelablePromise.fromPromise(readHeader(file));
  }
}

async function readHeader(file: Blob): Promise<ImageMetaData> {
  const bytes = await toArrayBuffer(file, 0, HEADER_LENGTH).then(
    (buffer) => new Uint8Array(buffer),
    (cause) => {
      throw new IOError("Unable to read PNG meta data", cause);
    },
  );
  const signature = PngMetaDataReader.PNG_SIGNATURE;
  if (bytes.length < HEADER_LENGTH || !equals(bytes, signature, 0, signature.length)) {
    throw new NuvelTypeError("Not a PNG file");
  }
  return new ImageMetaData(new Dimension(readInt(bytes, 16, 4, true), readInt(bytes, 20, 4, true)));
}

/** Length, name and checksum. */
const CHUNK_FRAME = 12;
const EXIF_CHUNK = Uint8Array.from("eXIf", (letter) => letter.charCodeAt(0));

/**
 * The parts of a PNG file around its EXIF chunk; null without one. Browsers turn a picture by that chunk,
 * while its size here and its copies on the server are those of the stored pixels.
 */
export function withoutPngExif(bytes: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer>[] | null {
  const signature = PngMetaDataReader.PNG_SIGNATURE;
  if (!equals(bytes, signature, 0, signature.length)) {
    return null;
  }
  for (let start = signature.length; start + CHUNK_FRAME <= bytes.length; ) {
    const end = start + CHUNK_FRAME + (readInt(bytes, start, 4, true) >>> 0);
    if (equals(bytes.subarray(start + 4), EXIF_CHUNK, 0, EXIF_CHUNK.length)) {
      return [bytes.subarray(0, start), bytes.subarray(end)];
    }
    start = end;
  }
  return null;
}
