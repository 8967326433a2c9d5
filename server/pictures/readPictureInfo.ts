import type { SizeRecord } from "../../src/qem/records/values";

export interface PictureInfo {
  readonly mimeType: "image/jpeg" | "image/png" | "image/webp";
  /** Stored pixels. */
  readonly size: SizeRecord;
  readonly exif?: ExifInfo;
  /** A JPEG file that a decoder can make smaller on the way. It has to hold the pixels of all others. */
  readonly isSequential?: boolean;
  /** The parts of the file that tell how its colours are meant, each complete with its frame. */
  readonly profile?: readonly Buffer[];
  /** A PNG file's EXIF data, by which browsers turn a picture that counts as unturned here. */
  readonly exifChunk?: { readonly start: number; readonly end: number };
}

interface ExifInfo {
  /** 1 to 8. */
  readonly orientation?: number;
  /** Where the orientation's lowest byte stands in the file. */
  readonly orientationAt?: number;
  /** Milliseconds since 1970, the camera's clock taken as UTC. */
  readonly date?: number;
}

/** Undefined when the bytes are no JPEG, PNG or WebP picture. */
export function readPictureInfo(bytes: Buffer): PictureInfo | undefined {
  try {
    if (bytes.readUInt16BE(0) === 0xffd8) return readJpeg(bytes);
    if (bytes.readUInt32BE(0) === 0x89504e47) return readPng(bytes);
    if (bytes.toString("latin1", 0, 4) === "RIFF" && bytes.toString("latin1", 8, 12) === "WEBP") {
      return { mimeType: "image/webp", size: readWebpSize(bytes) };
    }
  } catch (error) {
    if (!(error instanceof RangeError)) throw error; // The file ends before its header does.
  }
  return undefined;
}

function readJpeg(bytes: Buffer): PictureInfo | undefined {
  const profile: Buffer[] = [];
  let exif: ExifInfo | undefined;
  let frame: { readonly at: number; readonly marker: number } | undefined;
  let at = 2;
  for (;;) {
    while (bytes.readUInt8(at + 1) === 0xff) at++; // Fill bytes may stand before a marker.
    const marker = bytes.readUInt16BE(at);
    const length = bytes.readUInt16BE(at + 2);
    if (marker === 0xffda && frame) {
      const size = {
        width: bytes.readUInt16BE(frame.at + 7),
        height: bytes.readUInt16BE(frame.at + 5),
      };
      // Its first scan then holds all colours at once.
      const isSequential =
        frame.marker <= 0xffc1 && bytes.readUInt8(at + 4) === bytes.readUInt8(frame.at + 9);
      return { mimeType: "image/jpeg", size, isSequential, profile, ...(exif && { exif }) };
    }
    if (marker < 0xff00 || marker === 0xffda || length < 2) return undefined;
    const isFrame =
      marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker);
    if (isFrame) frame ??= { at, marker };
    if (marker === 0xffe1 && bytes.toString("latin1", at + 4, at + 10) === "Exif\0\0") {
      exif ??= readExif(bytes.subarray(0, at + 2 + length), at + 10);
    }
    if (marker === 0xffe2 && bytes.toString("latin1", at + 4, at + 15) === "ICC_PROFILE") {
      profile.push(bytes.subarray(at, at + 2 + length));
    }
    at += 2 + length;
  }
}

const PNG_COLOURS = ["iCCP", "sRGB", "gAMA", "cHRM", "cICP"];

function readPng(bytes: Buffer): PictureInfo {
  const size = { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) };
  const profile: Buffer[] = [];
  let exifChunk: PictureInfo["exifChunk"];
  for (let at = 8; ; ) {
    const end = at + 12 + bytes.readUInt32BE(at);
    const name = bytes.toString("latin1", at + 4, at + 8);
    if (name === "IDAT")
      return { mimeType: "image/png", size, profile, ...(exifChunk && { exifChunk }) };
    if (name === "eXIf") exifChunk ??= { start: at, end };
    if (PNG_COLOURS.includes(name)) profile.push(bytes.subarray(at, end));
    at = end;
  }
}

const ORIENTATION = 0x0112;
const EXIF_DIRECTORY = 0x8769;
const DATE_TAKEN = 0x9003;

const SHORT = 3;

/**
 * `start` is where the TIFF header stands; its offsets count from there. What lies outside the bytes is left
 * out, and of two entries with one tag the first counts, as in browsers.
 */
function readExif(bytes: Buffer, start: number): ExifInfo {
  const mark = bytes.toString("latin1", start, start + 2);
  if (mark !== "II" && mark !== "MM") return {};
  const littleEndian = mark === "II";
  const read = (at: number, size: number) => {
    if (at + size > bytes.length) return 0;
    return littleEndian ? bytes.readUIntLE(at, size) : bytes.readUIntBE(at, size);
  };
  /** Where the value of an entry stands. */
  const find = (pointer: number, tag: number) => {
    const directory = start + read(pointer, 4);
    for (let i = 0; i < read(directory, 2); i++) {
      if (read(directory + 2 + 12 * i, 2) === tag) return directory + 10 + 12 * i;
    }
    return undefined;
  };

  const value = find(start + 4, ORIENTATION);
  const size = value && read(value - 6, 2) === SHORT ? 2 : 4;
  const orientation = value ? read(value, size) : 0;
  const valid = value !== undefined && orientation >= 1 && orientation <= 8;
  const directory = find(start + 4, EXIF_DIRECTORY);
  const taken = directory && find(directory, DATE_TAKEN);
  const date = taken ? readDate(bytes, start + read(taken, 4)) : undefined;
  return {
    ...(valid && { orientation, orientationAt: littleEndian ? value : value + size - 1 }),
    ...(date !== undefined && { date }),
  };
}

function readDate(bytes: Buffer, at: number): number | undefined {
  const text = bytes.toString("latin1", at, at + 19);
  const date = Date.parse(`${text.slice(0, 10).replaceAll(":", "-")}T${text.slice(11)}Z`);
  return Number.isNaN(date) ? undefined : date;
}

function readWebpSize(bytes: Buffer): SizeRecord {
  const kind = bytes.toString("latin1", 12, 16);
  if (kind === "VP8X") {
    return { width: bytes.readUIntLE(24, 3) + 1, height: bytes.readUIntLE(27, 3) + 1 };
  }
  if (kind === "VP8L") {
    const bits = bytes.readUInt32LE(21);
    return { width: (bits & 0x3fff) + 1, height: ((bits >>> 14) & 0x3fff) + 1 };
  }
  return { width: bytes.readUInt16LE(26) & 0x3fff, height: bytes.readUInt16LE(28) & 0x3fff };
}
