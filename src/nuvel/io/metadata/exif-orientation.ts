import { equals, readInt, writeInt } from "../../core/array";
import { TAG_ORIENTATION } from "./exif";
import { PictureOrientation } from "./image-metadata";
import { FILL_BYTE, JpegMetaDataReader } from "./jpeg";

const START_OF_SCAN = 0xda;
const APP1 = 0xe1;
const TYPE_SHORT = 3;

/**
 * Makes browsers show a JPEG as it is stored, because the application turns pictures itself. Changes
 * the bytes in place and returns whether it had to.
 */
export function removeExifOrientation(bytes: Uint8Array): boolean {
  try {
    const tiff = findTiff(bytes);
    return tiff !== null && resetOrientation(tiff);
  } catch (error) {
    console.warn(
      `Unable to remove Exif orientation: ${error}. Continuing without removing Exif orientation. Picture orientation may be wrong.`,
    );
    return false;
  }
}

function findTiff(bytes: Uint8Array): Uint8Array | null {
  if (!equals(bytes, [0xff, 0xd8, 0xff], 0, 3)) {
    return null;
  }
  const identifier = JpegMetaDataReader.EXIF_IDENTIFIER;
  let position = 2;
  while (bytes[position] === 0xff && bytes[position + 1] !== START_OF_SCAN) {
    const marker = bytes[position + 1];
    if (marker === FILL_BYTE) {
      position++;
      continue;
    }
    const hasLength = marker < 0xd0 || marker > 0xd9;
    const length = hasLength ? readInt(bytes, position + 2, 2, true) : 0;
    const data = bytes.subarray(position + 4, position + 2 + length);
    if (marker === APP1 && equals(data, identifier, 0, identifier.length)) {
      return data.subarray(identifier.length);
    }
    position += 2 + length;
  }
  return null;
}

function resetOrientation(tiff: Uint8Array): boolean {
  const byteOrder = readInt(tiff, 0, 2, true);
  const bigEndian = byteOrder === 0x4d4d;
  if (!bigEndian && byteOrder !== 0x4949) {
    return false;
  }
  const directory = readInt(tiff, 4, 4, bigEndian);
  const count = readInt(tiff, directory, 2, bigEndian);
  for (let i = 0; i < count; i++) {
    const entry = directory + 2 + i * 12;
    if (readInt(tiff, entry, 2, bigEndian) === TAG_ORIENTATION) {
      const isShort = readInt(tiff, entry + 2, 2, bigEndian) === TYPE_SHORT;
      const isSingle = readInt(tiff, entry + 4, 4, bigEndian) === 1;
      const orientation = readInt(tiff, entry + 8, 2, bigEndian);
      if (!isShort || !isSingle || orientation <= PictureOrientation.NORMAL) {
        return false;
      }
      writeInt(PictureOrientation.NORMAL, tiff, entry + 8, 2, bigEndian);
      return true;
    }
  }
  return false;
}
