/** An EXIF segment that says nothing but the orientation. It belongs behind a JPEG file's first two bytes. */
export function createOrientationSegment(orientation: number): Uint8Array<ArrayBuffer> {
  const header = [0xff, 0xe1, 0, 34, ...new TextEncoder().encode("Exif\0\0MM"), 0, 42, 0, 0, 0, 8];
  const entry = [0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0];
  return Uint8Array.of(...header, 0, 1, ...entry, 0, 0, 0, 0);
}
