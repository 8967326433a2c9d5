/*
 * Builds JPEG files for tests: createJpeg has a canvas encode a picture, createExif lays out an
 * EXIF payload, createSegment wraps such data with marker and length, and insertSegments puts the
 * results into the file. The byte layouts are written out by hand, so tests can damage them at
 * known offsets.
 */
import { writeInt } from "../../core/array";

/** Files for tests, put together segment by segment. */

export interface ExifValues {
  readonly bigEndian?: boolean;
  readonly orientation?: number;
  /** 19 characters. */
  readonly date?: string;
  readonly width?: number;
  readonly height?: number;
  readonly thumbnail?: Uint8Array;
}

/**
 * Twelve bytes in a directory. Type 3 is a two-byte number, type 4 a four-byte one and type 2 a
 * text, whose value here is the offset at which it stands.
 */
type Entry = readonly [tag: number, type: number, count: number, value: number];

/**
 * Everything has a fixed place: the first directory at 8, the one with date and size at 40, the
 * date at 90, the thumbnail's directory at 120 and the thumbnail from 200. A further entry must
 * fit into the gap behind its directory.
 */
export function createExif(values: ExifValues): Uint8Array<ArrayBuffer> {
  const { bigEndian = false, orientation = 1, date = "2019:07:01 12:30:00" } = values;
  const { width = 4000, height = 3000, thumbnail = new Uint8Array() } = values;
  const bytes = new Uint8Array(200 + thumbnail.length);
  const write = (value: number, offset: number, size: number) =>
    writeInt(value, bytes, offset, size, bigEndian);
  const writeDirectory = (offset: number, entries: readonly Entry[], next = 0) => {
    write(entries.length, offset, 2);
    entries.forEach(([tag, type, count, value], i) => {
      const start = offset + 2 + i * 12;
      write(tag, start, 2);
      write(type, start + 2, 2);
      write(count, start + 4, 4);
      // A short number fills the first two bytes of its field. Written as four bytes in big-endian
      // order, 6 would land in the last two and be read as 0.
      write(value, start + 8, type === 3 ? 2 : 4);
    });
    write(next, offset + 2 + entries.length * 12, 4);
  };

  bytes.set(Array.from(bigEndian ? "MM" : "II", (letter) => letter.charCodeAt(0)));
  write(42, 2, 2);
  write(8, 4, 4);
  writeDirectory(
    8,
    [
      [0x0112, 3, 1, orientation],
      [0x8769, 4, 1, 40],
    ],
    thumbnail.length > 0 ? 120 : 0,
  );
  // The count of 20 is the 19 characters and a closing zero, which the new array already holds.
  writeDirectory(40, [
    [0x9003, 2, 20, 90],
    [0xa002, 4, 1, width],
    [0xa003, 3, 1, height],
  ]);
  bytes.set(
    Array.from(date, (letter) => letter.charCodeAt(0)),
    90,
  );
  // Always written, but the first directory only points here when there is a thumbnail.
  writeDirectory(120, [
    [0x0112, 3, 1, 8],
    [0x0201, 4, 1, 200],
    [0x0202, 4, 1, thumbnail.length],
  ]);
  bytes.set(thumbnail, 200);
  return bytes;
}

/** A segment with a text in front of its data, as application segments have one. */
export function createSegment(
  marker: number,
  identifier: string,
  data: Uint8Array = new Uint8Array(),
): Uint8Array<ArrayBuffer> {
  // Counts its own two bytes but not the marker: 200 bytes of EXIF data make 208. Two bytes hold
  // no more than 65535.
  const length = 2 + identifier.length + data.length;
  return Uint8Array.from([
    ...[0xff, marker, length >> 8, length & 0xff],
    ...Array.from(identifier, (letter) => letter.charCodeAt(0)),
    ...data,
  ]);
}

export async function createJpeg(
  width: number,
  height: number,
  paint: (context: OffscreenCanvasRenderingContext2D) => void = () => {},
): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d");
  if (!context) {
    throw new Error("No canvas");
  }
  // JPEG has no transparency, and areas left unpainted would come out black.
  context.fillStyle = "#fff";
  context.fillRect(0, 0, width, height);
  paint(context);
  return canvas.convertToBlob({ type: "image/jpeg", quality: 0.95 });
}

/** Puts segments right after the start of the image. */
export function insertSegments(jpeg: Blob, ...segments: Uint8Array<ArrayBuffer>[]): File {
  return new File([jpeg.slice(0, 2), ...segments, jpeg.slice(2)], "picture.jpg", {
    type: "image/jpeg",
  });
}
