/*
 * Builds small JPEG files byte by byte and checks how they split into segments and how segments
 * are created, moved and taken out. The shared byte arrays are spread into an image, whose
 * segments are then compared as short text outlines or as raw bytes. Each test makes its own
 * images, because moving and removing segments changes the image they belong to.
 */
import { describe, expect, it } from "vitest";
import { JPEGImage } from "./JPEGImage";
import { JPEGMarker } from "./JPEGMarker";
import { JPEGSegment } from "./JPEGSegment";

const SOI = [0xff, 0xd8];
const EOI = [0xff, 0xd9];
/**
 * The length field counts its own two bytes, so 4 means a payload of two, here "AB".
 */
const COM = [0xff, 0xfe, 0, 4, 65, 66];
const SOS = [0xff, 0xda, 0, 3, 0];

const imageOf = (...bytes: number[]) => new JPEGImage(Uint8Array.from(bytes));

/** Marker, size and payload size of each segment. */
const outline = (image: JPEGImage) =>
  image
    .getSegments()
    .map(
      (segment) =>
        `${JPEGMarker[segment.getMarker()]} ${segment.getSize()}/${segment.getPayloadSize()}`,
    );

describe("the segments of a file", () => {
  it.each<[string, number[], string[]]>([
    [
      "stuffed bytes and restart markers in a scan, and zeros behind the end",
      [...SOI, ...SOS, 1, 0xff, 0, 2, 0xff, 0xd3, 3, ...EOI, 0, 0, 7, 7],
      ["SOI 2/0", "SOS 12/1", "EOI 4/0"],
    ],
    [
      "more than one 0xff before a marker",
      [...SOI, 0xff, ...COM, 0xff, 0xff, ...SOS, 1, 0xff, 0xff, 0xd0, 2, 0xff, ...EOI],
      ["SOI 3/0", "COM 8/2", "SOS 11/1", "EOI 2/0"],
    ],
    ["a marker cut off by the end", [...SOI, ...COM, 0xff], ["SOI 2/0", "COM 6/2"]],
    ["a length cut off by the end", [...SOI, ...COM, 0xff, 0xfe, 0], ["SOI 2/0", "COM 6/2"]],
    ["a payload cut off by the end", [...SOI, 0xff, 0xfe, 0, 9, 65], ["SOI 2/0", "COM 5/7"]],
  ])("are found with %s", (_, bytes, expected) => {
    // The payload size comes from the length field, the size from the bytes present: a length of 9
    // declares 7 payload bytes, but with one left the segment is 5 bytes long, hence "COM 5/7".
    // Surplus 0xff bytes count towards the segment before them.
    expect(outline(imageOf(...bytes))).toEqual(expected);
  });

  it("cannot be read past a cut-off payload", () => {
    // The bytes go on behind the image's own part of the memory.
    const memory = Uint8Array.from([...SOI, 0xff, 0xfe, 0, 9, 65, 66, 67, 68, 69, 70, 71]);
    // The image ends after 65, yet its buffer holds 66 at the next position, so a view made
    // without a length limit would read on instead of throwing.
    const image = new JPEGImage(memory.subarray(0, 7));
    const segment = image.getSegment(JPEGMarker.COM)!;
    expect([...segment.getPayload()]).toEqual([65]);
    expect(segment.isComplete()).toBe(false);
    expect(() => segment.parse((view) => view.getUint8(1))).toThrow(RangeError);
  });

  it("must begin with 0xff", () => {
    expect(() => outline(imageOf(...SOI, 0, 1))).toThrow(
      "Expected segment start (0xff) at offset 2 but got 0x0",
    );
    expect(() => JPEGSegment.read(imageOf(...SOI), -1)).toThrow("Invalid offset: -1");
  });
});

describe("a new segment", () => {
  it("has its length, identifier and payload", () => {
    const segment = JPEGSegment.create(JPEGMarker.APP1, Uint8Array.of(1, 2), "Exif\0");
    // The length 10 is 2 for the field itself, 6 for "Exif" with two zeros, and 2 for the payload.
    expect([...segment.getData()]).toEqual([0xff, 0xe1, 0, 10, 69, 120, 105, 102, 0, 0, 1, 2]);
    expect(segment.getIdentifier()).toBe("Exif");
    expect(segment.isExif()).toBe(true);
    expect(segment.toString()).toBe("APP1 @0 +12/8 (Exif)");
    expect([...JPEGSegment.create(JPEGMarker.SOI, Uint8Array.of(1)).getData()]).toEqual(SOI);
  });

  it("refuses a payload that its length field cannot tell", () => {
    const create = (size: number) => JPEGSegment.create(JPEGMarker.COM, new Uint8Array(size));
    // 65533 plus the field's own 2 bytes is 65535, the most that 16 bits hold.
    expect([...create(65533).getData().subarray(2, 4)]).toEqual([255, 255]);
    expect(() => create(65534)).toThrow("must not exceed 65533 bytes");
  });
});

describe("a segment", () => {
  it("can be moved within its image and to another one", () => {
    const image = imageOf(...SOI, ...COM, 0xff, 0xfe, 0, 3, 67, ...EOI);
    const [start, first, second, end] = image.getSegments();
    // The argument is what moves: the 5-byte second segment goes to offset 2 and pushes the 6-byte
    // first one to 7, while the end stays at 13.
    first.insertBefore(second);
    expect([...image.getData()]).toEqual([...SOI, 0xff, 0xfe, 0, 3, 67, ...COM, ...EOI]);
    expect(image.getSegments()).toEqual([start, second, first, end]);
    expect([start, second, first, end].map((segment) => segment.getOffset())).toEqual([
      0, 2, 7, 13,
    ]);

    const other = imageOf(...SOI, ...EOI);
    // Inserting a segment that still belongs to another image takes it out of that one.
    other.getFirstSegment().insertAfter(first);
    expect([...other.getData()]).toEqual([...SOI, ...COM, ...EOI]);
    expect([...image.getData()]).toEqual([...SOI, 0xff, 0xfe, 0, 3, 67, ...EOI]);
    expect(other.getLastSegment().getOffset()).toBe(8);
    expect(() => image.removeSegment(first)).toThrow("Segment doesn't belong to this image");
    expect(() => image.insertSegmentAfter(second, first)).toThrow(
      "Reference segment doesn't belong to this image",
    );
  });

  it("keeps its bytes when it is removed, and loses them when it is deleted", () => {
    const image = imageOf(...SOI, ...COM, ...COM, ...EOI);
    const [removed, deleted] = image.getSegments(JPEGMarker.COM);
    removed.remove();
    // The first removal has moved this segment from offset 8 to 2, so its handle must have
    // followed.
    deleted.delete();
    expect([...image.getData()]).toEqual([...SOI, ...EOI]);
    expect([...removed.getData()]).toEqual(COM);
    expect(removed.isConnected()).toBe(false);
    expect(() => removed.getImage()).toThrow("JPEG segment is not connected to a JPEG image");
    expect(() => deleted.getData()).toThrow("Segment has been destroyed");
  });
});
