import { concatArrays } from "@/zirca/array";
import { IllegalArgumentError } from "@/zirca/errors";
import type { Bytes } from "../Bytes";
import { JPEGMarker } from "./JPEGMarker";
import { JPEGSegment, MAX_PAYLOAD_SIZE } from "./JPEGSegment";

// A profile may be longer than a segment, and is then spread over several in numbered chunks.

export const ICC_IDENTIFIER = "ICC_PROFILE";
/** Behind the identifier stand the chunk's number and the count of chunks, then the chunk. */
const CHUNK_NUMBER_OFFSET = 12;
const CHUNK_OFFSET = CHUNK_NUMBER_OFFSET + 2;
const CHUNK_SIZE = MAX_PAYLOAD_SIZE - CHUNK_OFFSET;
/** The numbers of the chunks have one byte. */
const MAX_CHUNKS = 255;

/** Joins the chunks by their numbers, whatever their order in the file; null without any. */
export function readICCSegments(segments: readonly JPEGSegment[]): Bytes | null {
  const chunks: Bytes[] = [];
  for (const segment of segments) {
    const chunkNumber = segment.parse((view) => view.getUint8(0), CHUNK_NUMBER_OFFSET);
    chunks[chunkNumber] = segment.getPayload(CHUNK_OFFSET);
  }
  const present = chunks.filter((chunk) => chunk !== undefined);
  return present.length === 0 ? null : concatArrays(...present);
}

export function createICCSegments(profile: Bytes): JPEGSegment[] {
  const count = Math.ceil(profile.length / CHUNK_SIZE);
  if (count > MAX_CHUNKS) {
    throw new IllegalArgumentError(`ICC profile of ${profile.length} bytes is too large for JPEG`);
  }
  return Array.from({ length: count }, (_, i) => {
    const chunk = profile.subarray(CHUNK_SIZE * i, CHUNK_SIZE * (i + 1));
    const payload = concatArrays(Uint8Array.of(i + 1, count), chunk);
    return JPEGSegment.create(JPEGMarker.APP2, payload, ICC_IDENTIFIER);
  });
}
