import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IllegalArgumentError, IOError } from "@/zirca/errors";
import { stripEnd, toHex } from "@/zirca/string";
import {
  Block,
  type BlockKey,
  type BlockMessages,
  type BlockOwner,
  findBackwards,
  findForwards,
  matchesKey,
} from "../Block";
import type { Bytes } from "../Bytes";
import type { JPEGImage } from "./JPEGImage";
import {
  isFrameHeaderMarker,
  isParameterlessMarker,
  isRestartMarker,
  JPEGMarker,
} from "./JPEGMarker";

const MARKER_START = 0xff;
/** Marker and length field. */
const HEADER_SIZE = 4;
/** The length field has 16 bits and counts itself. */
export const MAX_PAYLOAD_SIZE = 0xffff - 2;

const MESSAGES: BlockMessages = {
  disconnected: "JPEG segment is not connected to a JPEG image",
  destroyed: "Segment has been destroyed",
};

/** A marker segment of a JPEG file. The scan data that follow a scan's header belong to it. */
export class JPEGSegment extends Block {
  constructor(
    source: BlockOwner | Bytes,
    private readonly marker: JPEGMarker,
    offset: number,
    size: number,
    payloadSize: number,
  ) {
    super(source, offset, size, payloadSize);
  }

  /** A new segment, not yet part of an image. The identifier opens the payload of APP segments. */
  static create(
    marker: JPEGMarker,
    payload: ArrayLike<number> = [],
    identifier?: string,
  ): JPEGSegment {
    if (isParameterlessMarker(marker)) {
      return new JPEGSegment(Uint8Array.of(MARKER_START, marker), marker, 0, 2, 0);
    }
    const identifierSize = identifier === undefined ? 0 : identifier.length + 1;
    const payloadSize = identifierSize + payload.length;
    if (payloadSize > MAX_PAYLOAD_SIZE) {
      throw new IllegalArgumentError(
        `Payload of JPEG segment must not exceed ${MAX_PAYLOAD_SIZE} bytes but has ${payloadSize}`,
      );
    }
    const size = HEADER_SIZE + payloadSize;
    const data = new Uint8Array(size);
    const view = new ExtendedDataView(data);
    view.setUint8(0, MARKER_START);
    view.setUint8(1, marker);
    view.setUint16(2, payloadSize + 2);
    if (identifier !== undefined) view.setNullTerminatedString(HEADER_SIZE, identifier);
    data.set(payload, HEADER_SIZE + identifierSize);
    return new JPEGSegment(data, marker, 0, size, payloadSize);
  }

  /** The segment at an offset, or null at the end of the data, where a cut-off marker ends it too. */
  static read(image: BlockOwner, offset: number): JPEGSegment | null {
    if (offset < 0) throw new IllegalArgumentError(`Invalid offset: ${offset}`);
    const data = image.getData();
    if (offset >= data.length) return null;
    if (data[offset] !== MARKER_START) {
      throw new IOError(
        `Expected segment start (0xff) at offset ${offset} but got 0x${toHex(data[offset])}`,
      );
    }
    if (offset + 1 >= data.length) return null;

    const marker: JPEGMarker = data[offset + 1];
    let end = offset + 2;
    let payloadSize = 0;
    if (!isParameterlessMarker(marker)) {
      if (end + 2 > data.length) return null;
      payloadSize = ((data[end] << 8) | data[end + 1]) - 2;
      end += 2 + payloadSize;
    }
    if (marker === JPEGMarker.EOI) {
      while (data[end] === 0) end++;
    } else {
      if (marker === JPEGMarker.SOS) end = findScanEnd(data, end);
      // A marker may begin with more than one 0xff; what is too much goes with this segment.
      while (data[end] === MARKER_START && data[end + 1] === MARKER_START) end++;
    }
    const size = Math.min(end, data.length) - offset;
    return new JPEGSegment(image, marker, offset, size, payloadSize);
  }

  clone(): JPEGSegment {
    const data = this.getData().slice();
    return new JPEGSegment(data, this.marker, 0, this.getSize(), this.getPayloadSize());
  }

  override toString(): string {
    const name = JPEGMarker[this.marker] ?? `0x${toHex(this.marker).toUpperCase()}`;
    const identifier = this.getIdentifier();
    const position = `@${this.getOffset()} +${this.getSize()}/${this.getPayloadSize()}`;
    return `${name} ${position}${identifier && ` (${identifier})`}`;
  }

  protected override getPayloadStart(): number {
    return HEADER_SIZE;
  }

  protected override getMessages(): BlockMessages {
    return MESSAGES;
  }

  protected override isEnd(): boolean {
    return this.marker === JPEGMarker.EOI;
  }

  override getImage(): JPEGImage {
    return super.getImage() as JPEGImage;
  }

  getMarker(): JPEGMarker {
    return this.marker;
  }

  hasIdentifier(): boolean {
    return this.isAPP();
  }

  /** The text that tells what an APP segment holds; empty for other segments. */
  getIdentifier(maxLength = this.getPayloadSize()): string {
    if (!this.hasIdentifier()) return "";
    const payload = this.getPayload();
    const length = Math.min(maxLength, payload.length);
    return new ExtendedDataView(payload).getNullTerminatedString(0, length);
  }

  /** Zero characters at the end of the identifier don't count. */
  is(marker: JPEGMarker, identifier?: BlockKey): boolean {
    if (this.marker !== marker) return false;
    const key = typeof identifier === "string" ? stripEnd(identifier, "\0") : identifier;
    return matchesKey(this.getIdentifier(), key);
  }

  isAPP(): boolean {
    return this.marker >= JPEGMarker.APP0 && this.marker <= JPEGMarker.APP15;
  }

  /** Whether the segment is a frame header. */
  isSOF(): boolean {
    return isFrameHeaderMarker(this.marker);
  }

  isJFIF(): boolean {
    return this.is(JPEGMarker.APP0, "JFIF");
  }

  isJFXX(): boolean {
    return this.is(JPEGMarker.APP0, "JFXX");
  }

  isExif(): boolean {
    return this.is(JPEGMarker.APP1, "Exif");
  }

  /** Whether the data hold the whole payload. */
  isComplete(): boolean {
    return this.getPayload().length === this.getPayloadSize();
  }

  getNextSegment(): JPEGSegment | null {
    return this.getNext();
  }

  getPreviousSegment(): JPEGSegment | null {
    return this.getPrevious();
  }

  findNextSegment(predicate: (segment: JPEGSegment) => boolean): JPEGSegment | null {
    return findForwards(this.getNextSegment(), predicate);
  }

  findPreviousSegment(predicate: (segment: JPEGSegment) => boolean): JPEGSegment | null {
    return findBackwards(this.getPreviousSegment(), predicate);
  }
}

/** Scan data go on over stuffed bytes, restart markers and what fills up before those. */
function findScanEnd(data: Uint8Array, start: number): number {
  let end = data.indexOf(MARKER_START, start);
  while (end >= 0) {
    const next = data[end + 1];
    if (next !== 0 && next !== MARKER_START && !isRestartMarker(next)) return end;
    end = data.indexOf(MARKER_START, end + 1);
  }
  return data.length;
}
