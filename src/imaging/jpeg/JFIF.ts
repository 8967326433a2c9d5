/*
 * Holds the resolution and the thumbnail of a JFIF record in memory, and converts them from and to
 * the bytes of the segment. The static read and write are counterparts with the same fixed
 * offsets, so a change to one needs the same in the other. Thumbnail pixels are kept as three
 * bytes each, and the two ImageData methods add or drop the alpha byte. Thumbnails set later pass
 * the same size check as those given to the constructor.
 */
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IllegalArgumentError } from "@/zirca/errors";
import { createImageData } from "@/zirca/graphics";
import type { Bytes } from "../Bytes";
import { ResolutionUnit } from "../exif/tags/ResolutionUnit";

/**
 * Major version 1, minor version 2. It is written whatever version the record was read from.
 */
const VERSION = 0x0102;
/**
 * Version 2 bytes, unit 1, two densities of 2, width and height 1 each.
 */
const HEADER_SIZE = 9;
/** The thumbnail's width and height have one byte each. */
const MAX_THUMBNAIL_SIZE = 255;

/** The record by which a JPEG file tells its resolution, with an uncompressed thumbnail. */
export class JFIF {
  constructor(
    private densityUnit = ResolutionUnit.IN,
    private densityX = 96,
    private densityY = 96,
    private thumbnailWidth = 0,
    private thumbnailHeight = 0,
    /** Red, green and blue of each pixel, row by row. */
    private thumbnailData: Uint8Array = new Uint8Array(3 * thumbnailWidth * thumbnailHeight),
  ) {
    // Sizes that come from read are single bytes and so pass.
    checkThumbnailSize(thumbnailWidth, thumbnailHeight);
  }

  /** Reads the payload behind its identifier. */
  static read(data: Uint8Array): JFIF {
    const view = new ExtendedDataView(data);
    const width = view.getUint8(7);
    const height = view.getUint8(8);
    return new JFIF(
      // The file counts its units from 0, for none.
      view.getUint8(2) + 1,
      view.getUint16(3),
      view.getUint16(5),
      width,
      height,
      view.getUint8Array(HEADER_SIZE, 3 * width * height),
    );
  }

  write(): Bytes {
    const data = new Uint8Array(HEADER_SIZE + 3 * this.thumbnailWidth * this.thumbnailHeight);
    const view = new ExtendedDataView(data);
    view.setUint16(0, VERSION);
    // Undoes the shift in read: inches are 2 here and 1 in the file.
    view.setUint8(2, this.densityUnit - 1);
    view.setUint16(3, this.densityX);
    view.setUint16(5, this.densityY);
    view.setUint8(7, this.thumbnailWidth);
    view.setUint8(8, this.thumbnailHeight);
    // Throws a RangeError if the data are longer than width and height allow.
    data.set(this.thumbnailData, HEADER_SIZE);
    return data;
  }

  getDensityUnit(): ResolutionUnit {
    return this.densityUnit;
  }

  getDensityX(): number {
    return this.densityX;
  }

  getDensityY(): number {
    return this.densityY;
  }

  /**
   * A single density counts for both directions.
   */
  setDensity(unit: ResolutionUnit, densityX: number, densityY = densityX): this {
    this.densityUnit = unit;
    this.densityX = densityX;
    this.densityY = densityY;
    return this;
  }

  getThumbnailData(): Uint8Array {
    return this.thumbnailData;
  }

  getThumbnailWidth(): number {
    return this.thumbnailWidth;
  }

  getThumbnailHeight(): number {
    return this.thumbnailHeight;
  }

  hasThumbnail(): boolean {
    return this.thumbnailWidth > 0 && this.thumbnailHeight > 0;
  }

  /** The older name of {@link hasThumbnail}. */
  gasThumbnail(): boolean {
    return this.hasThumbnail();
  }

  /**
   * Without a height, it follows from the data: 6 bytes at width 2 make 1 row, and an incomplete
   * row is not counted. The array is kept, not copied, so later changes to it show in the record.
   */
  setThumbnail(
    data: Uint8Array,
    width: number,
    height = Math.trunc(data.length / 3 / width),
  ): this {
    // Comes before the assignments, so that a refused thumbnail leaves the old one in place.
    checkThumbnailSize(width, height);
    this.thumbnailData = data;
    this.thumbnailWidth = width;
    this.thumbnailHeight = height;
    return this;
  }

  removeThumbnail(): this {
    // The height must be given, as the default would compute 0 / 0 and store NaN.
    return this.setThumbnail(new Uint8Array(), 0, 0);
  }

  getThumbnailImageData(): ImageData {
    const imageData = createImageData(this.thumbnailWidth, this.thumbnailHeight);
    const { data } = imageData;
    for (let from = 0, to = 0; to < data.length; from += 3, to += 4) {
      data.set(this.thumbnailData.subarray(from, from + 3), to);
      // New image data are transparent, so the alpha has to be set.
      data[to + 3] = 255;
    }
    return imageData;
  }

  setThumbnailImageData({ data, width, height }: ImageData): this {
    const pixels = new Uint8Array(3 * width * height);
    // Bounded by the output, so the last pixel is included: for two pixels, to is 0 and then 3.
    for (let from = 0, to = 0; to < pixels.length; from += 4, to += 3) {
      pixels.set(data.subarray(from, from + 3), to);
    }
    return this.setThumbnail(pixels, width, height);
  }
}

function checkThumbnailSize(width: number, height: number): void {
  if (width > MAX_THUMBNAIL_SIZE || height > MAX_THUMBNAIL_SIZE) {
    throw new IllegalArgumentError(
      `JFIF thumbnail must not exceed ${MAX_THUMBNAIL_SIZE} pixels a side but is ${width} x ${height}`,
    );
  }
}
