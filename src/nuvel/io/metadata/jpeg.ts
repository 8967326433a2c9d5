import { equals, readInt, writeInt } from "../../core/array";
import { CancelablePromise } from "../../core/async/cancelable-promise";
import { config } from "../../core/config";
import { NuvelTypeError } from "../../core/errors";
import { Dimension } from "../../core/geometry";
import { register } from "../../core/registry";
import { toArrayBuffer, toImage } from "../blob";
import { Exif } from "./exif";
import { ImageMetaData } from "./image-metadata";

const START_OF_IMAGE = 0xd8;
const END_OF_IMAGE = 0xd9;
const START_OF_SCAN = 0xda;
const APP1 = 0xe1;
const APP2 = 0xe2;
/** Any number of them may stand before a marker. */
export const FILL_BYTE = 0xff;
/** Huffman tables, an extension and arithmetic coding share the range of the frame headers. */
const NOT_A_FRAME = [0xc4, 0xc8, 0xcc];
/** Marker and length. */
const HEADER_LENGTH = 4;

const EXIF_IDENTIFIER = Uint8Array.from("Exif\0\0", (letter) => letter.charCodeAt(0));
const ICC_IDENTIFIER = Uint8Array.from("ICC_PROFILE\0", (letter) => letter.charCodeAt(0));

/** A whole segment of a file, its marker included. */
interface Segment {
  readonly start: number;
  readonly length: number;
}

interface Headers {
  readonly dimension: Dimension | null;
  /** Data that says nothing or is damaged counts as none. */
  readonly exif: { readonly segment: Segment; readonly data: Exif | null } | null;
  readonly iccSegments: readonly Segment[];
}

export class JpegMetaDataReader {
  static {
    register(this, "nuvel.io.metadata.JpegMetaDataReader");
  }

  static readonly EXIF_IDENTIFIER = EXIF_IDENTIFIER;
  static readonly ICC_IDENTIFIER = ICC_IDENTIFIER;

  /** The marker, length and identifier before an EXIF payload. */
  static createExifHeader(payloadLength: number): Uint8Array<ArrayBuffer> {
    const header = new Uint8Array(HEADER_LENGTH + EXIF_IDENTIFIER.length);
    header.set([0xff, APP1]);
    writeInt(payloadLength + EXIF_IDENTIFIER.length + 2, header, 2, 2, true);
    header.set(EXIF_IDENTIFIER, HEADER_LENGTH);
    return header;
  }

  /** Embedded thumbnails are only read when asked for. */
  constructor(private readonly options: { readonly loadThumbnails?: boolean } = {}) {}

  supports(mediaType: string): boolean {
    return mediaType === "image/jpeg";
  }

  read(file: Blob): CancelablePromise<ImageMetaData> {
    return CancelablePromise.fromPromise(this.readFile(file));
  }

  private async readFile(file: Blob): Promise<ImageMetaData> {
    const { dimension, exif } = await readHeaders(file, this.options.loadThumbnails);
    const data = exif?.data;
    return new ImageMetaData(
      dimension,
      data?.orientation,
      data?.creationDate,
      data?.thumbnail && (await toImage(new Blob([data.thumbnail], { type: "image/jpeg" }))),
      data?.thumbnailOrientation,
    );
  }
}

/** Walks the segments before the image data. */
async function readHeaders(file: Blob, loadThumbnail = false): Promise<Headers> {
  const source = new Window(file);
  const iccSegments: Segment[] = [];
  let dimension: Dimension | null = null;
  let exif: Headers["exif"] = null;

  for (let start = 0; ; ) {
    const [prefix, marker, ...size] = await source.read(start, HEADER_LENGTH);
    if (prefix !== 0xff || marker === undefined) {
      throw new NuvelTypeError(`Not a JPEG file: no marker at byte ${start}`);
    }
    if (marker === END_OF_IMAGE || marker === START_OF_SCAN) {
      return { dimension, exif, iccSegments };
    }
    if (marker === FILL_BYTE) {
      start++;
      continue;
    }
    const length = marker === START_OF_IMAGE ? 2 : 2 + readInt(size, 0, 2, true);
    const segment = { start, length };
    const readData = async () => (await source.read(start, length)).subarray(HEADER_LENGTH);

    if (marker >= 0xc0 && marker <= 0xcf && !NOT_A_FRAME.includes(marker)) {
      const frame = await readData();
      // The sample precision comes first.
      dimension = new Dimension(readInt(frame, 3, 2, true), readInt(frame, 1, 2, true));
    } else if (marker === APP1 && !exif?.data) {
      const data = await readData();
      if (equals(data, EXIF_IDENTIFIER, 0, EXIF_IDENTIFIER.length)) {
        exif = { segment, data: readExif(data.slice(EXIF_IDENTIFIER.length), loadThumbnail) };
      }
    } else if (marker === APP2) {
      if (equals(await readData(), ICC_IDENTIFIER, 0, ICC_IDENTIFIER.length)) {
        iccSegments.push(segment);
      }
    }
    start += length;
  }
}

/** A photo can be sound without its EXIF data, and resized copies have an empty segment. */
function readExif(payload: Uint8Array<ArrayBuffer>, loadThumbnail: boolean): Exif | null {
  if (payload.length === 0) {
    return null;
  }
  try {
    return new Exif(payload, loadThumbnail);
  } catch (error) {
    console.warn("Ignoring damaged EXIF data: %o", error);
    return null;
  }
}

/** Reads ahead: most files keep all that is wanted in their first few kilobytes. */
class Window {
  private static readonly SIZE = 1 << 16;
  private start = 0;
  private bytes = new Uint8Array();

  constructor(private readonly file: Blob) {}

  /** Shorter than asked for at the end of the file. */
  async read(start: number, length: number): Promise<Uint8Array<ArrayBuffer>> {
    if (start < this.start || start + length > this.start + this.bytes.length) {
      const buffer = await toArrayBuffer(this.file, start, Math.max(length, Window.SIZE));
      this.bytes = new Uint8Array(buffer);
      this.start = start;
    }
    return this.bytes.subarray(start - this.start, start - this.start + length);
  }
}

/**
 * The picture of the target with the metadata of the source, of which the target is a resized copy.
 * The EXIF data gets the target's size.
 */
export async function copyJpegMetadata(source: Blob, target: Blob): Promise<Blob> {
  const [from, to] = await Promise.all([readHeaders(source), readHeaders(target)]);
  const exif = from.exif?.data;
  if (exif && to.dimension) {
    exif.setDimension(to.dimension);
  }
  const payload = exif?.payload ?? new Uint8Array();
  const profile = config.getBoolean("qem.upload.picture.resize.keepColorProfile", false)
    ? from.iccSegments.map(({ start, length }) => source.slice(start, start + length))
    : [];
  const metadata = [JpegMetaDataReader.createExifHeader(payload.length), payload, ...profile];

  const insertion = to.exif?.segment ?? { start: 2, length: 0 };
  // A canvas writes a profile of its own, which does not describe the source's colours.
  const cuts = [...to.iccSegments, insertion].sort((a, b) => a.start - b.start);
  const parts: BlobPart[] = [];
  let position = 0;
  for (const cut of cuts) {
    parts.push(target.slice(position, cut.start));
    if (cut === insertion) {
      parts.push(...metadata);
    }
    position = cut.start + cut.length;
  }
  parts.push(target.slice(position));
  return new Blob(parts, { type: "image/jpeg" });
}
