import { IOError } from "@/zirca/errors";
import type { BlockKey } from "../Block";
import { BlockImage, type BlockImageMessages, type BlockSelector } from "../BlockImage";
import { hasJPEGSignature, JPEGMarker } from "./JPEGMarker";
import { JPEGSegment } from "./JPEGSegment";

const MESSAGES: BlockImageMessages = {
  empty: "JPEG data is empty",
  foreign: "Segment doesn't belong to this image",
  foreignReference: "Reference segment doesn't belong to this image",
};

/** A JPEG file as the list of its segments. */
export abstract class JPEGSegmentImage extends BlockImage<JPEGSegment> {
  static accepts(data: Uint8Array): boolean {
    return hasJPEGSignature(data);
  }

  readBlock(offset: number): JPEGSegment | null {
    return JPEGSegment.read(this, offset);
  }

  protected readFirst(): JPEGSegment {
    const segment = this.readBlock(0);
    if (segment === null) throw new IOError(MESSAGES.empty);
    if (!segment.is(JPEGMarker.SOI)) {
      throw new IOError("JPEG data does not start with SOI marker");
    }
    return segment;
  }

  protected getMessages(): BlockImageMessages {
    return MESSAGES;
  }

  getFirstSegment(): JPEGSegment {
    return this.getFirst();
  }

  getLastSegment(): JPEGSegment {
    return this.getLast();
  }

  /** The callback may remove the segment that it is given. */
  forEachSegment(callback: (segment: JPEGSegment) => void): this {
    return this.forEach(callback);
  }

  getSegments(marker?: JPEGMarker, identifier?: BlockKey): JPEGSegment[] {
    return this.select(marker, identifier);
  }

  getSegment(marker: JPEGMarker, identifier?: BlockKey): JPEGSegment | null {
    return this.find((segment) => segment.is(marker, identifier));
  }

  findSegment(predicate: (segment: JPEGSegment) => boolean): JPEGSegment | null {
    return this.find(predicate);
  }

  /** Walks backwards from the last segment. */
  findLastSegment(predicate: (segment: JPEGSegment) => boolean): JPEGSegment | null {
    return this.findLast(predicate);
  }

  /** Takes a segment out, so that it can be put elsewhere. */
  removeSegment(segment: JPEGSegment): this {
    return this.unlink(segment, false);
  }

  removeSegments(selector: BlockSelector<JPEGSegment>, identifier?: BlockKey): this {
    return this.unlinkAll(false, selector, identifier);
  }

  /** Takes a segment out for good. */
  deleteSegment(segment: JPEGSegment): this {
    return this.unlink(segment, true);
  }

  deleteSegments(selector: BlockSelector<JPEGSegment>, identifier?: BlockKey): this {
    return this.unlinkAll(true, selector, identifier);
  }

  unlinkSegment(segment: JPEGSegment, destroy: boolean): this {
    return this.unlink(segment, destroy);
  }

  insertSegmentAfter(segment: JPEGSegment, reference: JPEGSegment): this {
    return this.insertAfter(segment, reference);
  }

  insertSegmentBefore(segment: JPEGSegment, reference: JPEGSegment): this {
    return this.insertBefore(segment, reference);
  }

  /**
   * Puts a segment where readers expect it: behind the start come JFIF and its extension, EXIF, the
   * other APP segments by their number, then the rest.
   */
  addSegment(segment: JPEGSegment): this {
    return this.insertAfter(segment, this.findPlace(segment) ?? this.getFirst());
  }

  addSegments(segments: Iterable<JPEGSegment>): this {
    for (const segment of segments) this.addSegment(segment);
    return this;
  }

  /** The segment behind which the given one belongs. */
  private findPlace(segment: JPEGSegment): JPEGSegment | null {
    const marker = segment.getMarker();
    if (segment.isJFIF()) return null;
    if (segment.isJFXX()) return this.find((other) => other.isJFIF());
    // Of several EXIF segments the first counts, so they keep their order.
    if (segment.isExif()) {
      return this.findLast((other) => other.isJFIF() || other.isJFXX() || other.isExif());
    }
    if (segment.isAPP()) {
      return this.findLast(
        (other) =>
          other.isJFIF() ||
          other.isJFXX() ||
          other.isExif() ||
          (other.isAPP() && other.getMarker() <= marker),
      );
    }
    return this.findLast((other) => other.isAPP() || other.getMarker() === marker);
  }
}
