const START_OF_SCAN = 0xda;
const FILL_BYTE = 0xff;
const APP1 = 0xe1;
const EXIF_HEADER = [0x45, 0x78, 0x69, 0x66, 0, 0];
const BIG_ENDIAN = 0x4d4d;
const LITTLE_ENDIAN = 0x4949;
const ORIENTATION_TAG = 0x0112;
const SHORT = 3;
const ENTRY_SIZE = 12;

/** The bytes with a normal EXIF orientation, changed in place; null when there was none to change. */
export function withoutExifOrientation(
  bytes: Uint8Array<ArrayBuffer>,
): Uint8Array<ArrayBuffer> | null {
  try {
    return removeExifOrientation(bytes) ? bytes : null;
  } catch (error) {
    // Damaged EXIF data need not keep the picture from being shown.
    console.warn(`Removing Exif orientation failed, continuing with original image: ${error}`);
    return null;
  }
}

/**
 * Sets the EXIF orientation of a JPEG to normal, in place, and says whether that changed anything.
 * Raises a `RangeError` when the EXIF data is cut short.
 */
export function removeExifOrientation(bytes: Uint8Array): boolean {
  if (bytes[0] !== 0xff || bytes[1] !== 0xd8 || bytes[2] !== 0xff) return false;

  let offset = 2;
  while (offset < bytes.length && bytes[offset] === 0xff) {
    const type = bytes[offset + 1];
    // Any number of fill bytes may stand before a marker.
    offset += type === FILL_BYTE ? 1 : 2;
    if (type === FILL_BYTE) continue;
    if (type === START_OF_SCAN) return false;
    // Restart markers and the ends of the image stand alone.
    if (type >= 0xd0 && type <= 0xd9) continue;

    const length = (bytes[offset] << 8) | bytes[offset + 1];
    if (length < 2) return false;
    if (type === APP1 && isExif(bytes, offset + 2, length - 2)) {
      const start = offset + 2 + EXIF_HEADER.length;
      return resetOrientation(
        new DataView(bytes.buffer, bytes.byteOffset + start, length - 2 - EXIF_HEADER.length),
      );
    }
    offset += length;
  }
  return false;
}

function isExif(bytes: Uint8Array, start: number, length: number): boolean {
  return (
    length > EXIF_HEADER.length && EXIF_HEADER.every((byte, index) => bytes[start + index] === byte)
  );
}

function resetOrientation(tiff: DataView): boolean {
  const byteOrder = tiff.getUint16(0);
  if (byteOrder !== BIG_ENDIAN && byteOrder !== LITTLE_ENDIAN) return false;

  const littleEndian = byteOrder === LITTLE_ENDIAN;
  const directory = tiff.getUint32(4, littleEndian);
  const entries = tiff.getUint16(directory, littleEndian);
  for (let i = 0; i < entries; i++) {
    const entry = directory + 2 + i * ENTRY_SIZE;
    if (tiff.getUint16(entry, littleEndian) !== ORIENTATION_TAG) continue;

    const isOneShort =
      tiff.getUint16(entry + 2, littleEndian) === SHORT &&
      tiff.getUint32(entry + 4, littleEndian) === 1;
    if (!isOneShort || tiff.getUint16(entry + 8, littleEndian) <= 1) return false;
    tiff.setUint16(entry + 8, 1, littleEndian);
    return true;
  }
  return false;
}
