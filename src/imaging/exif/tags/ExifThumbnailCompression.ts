/**
 * Names the thumbnail compressions; the block code reads and writes JPEG.
 */
export enum ExifThumbnailCompression {
  TIFF = 1,
  JPEG = 6,
}
