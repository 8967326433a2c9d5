import { fromUTF8 } from "@/zirca/string";
import { EXIF_ENTRY_SIZE } from "./ExifDataView";
import { isLittleEndian } from "./exifBlock";
import type { ExifTagDef } from "./tags/ExifTagDef";
import { ExifTagType } from "./tags/ExifTagType";
import { imageTagDefs } from "./tags/imageTagDefs";
import { photoTagDefs } from "./tags/photoTagDefs";

/** Room for a date with a fraction of a second and a zone. */
const MAX_DATE_LENGTH = 64;

/**
 * Reads in place the two entries that every picked photo is asked for. Nothing else is decoded, so a
 * flaw elsewhere in the block does no harm. Of two entries with one tag the first counts, as in browsers.
 */
export class ExifEntries {
  private readonly view: DataView;
  private readonly littleEndian: boolean;

  constructor(private readonly block: Uint8Array) {
    this.view = new DataView(block.buffer, block.byteOffset, block.byteLength);
    this.littleEndian = isLittleEndian(this.view.getUint16(0));
  }

  getOrientation(): number | null {
    return this.getNumber(this.getLong(4), imageTagDefs.Orientation);
  }

  getDateTimeOriginal(): string | null {
    const directory = this.getNumber(this.getLong(4), imageTagDefs.ExifTag);
    const entry = directory === null ? null : this.find(directory, photoTagDefs.DateTimeOriginal);
    if (entry === null) return null;
    const length = Math.min(this.getLong(entry + 4), MAX_DATE_LENGTH);
    const start = length > 4 ? this.getLong(entry + 8) : entry + 8;
    return fromUTF8(this.block.subarray(start, start + length)).split("\0", 1)[0];
  }

  private getNumber(directory: number, definition: ExifTagDef): number | null {
    const entry = this.find(directory, definition);
    if (entry === null) return null;
    const type: ExifTagType = this.getShort(entry + 2);
    if (type === ExifTagType.SHORT || type === ExifTagType.SSHORT) return this.getShort(entry + 8);
    return type === ExifTagType.BYTE ? this.view.getUint8(entry + 8) : this.getLong(entry + 8);
  }

  private find(directory: number, { tag }: ExifTagDef): number | null {
    const end = directory + 2 + this.getShort(directory) * EXIF_ENTRY_SIZE;
    for (let entry = directory + 2; entry < end; entry += EXIF_ENTRY_SIZE) {
      if (this.getShort(entry) === tag) return entry;
    }
    return null;
  }

  private getShort(offset: number): number {
    return this.view.getUint16(offset, this.littleEndian);
  }

  private getLong(offset: number): number {
    return this.view.getUint32(offset, this.littleEndian);
  }
}
