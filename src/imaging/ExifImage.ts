import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { Rational } from "@/zirca/math/Rational";
import type { Bytes } from "./Bytes";
import { EncodedImage } from "./EncodedImage";
import type { Endianness } from "./Endianness";
import { Exif } from "./exif/Exif";
import { ExifEntries } from "./exif/ExifEntries";
import type { ExifTagDef } from "./exif/tags/ExifTagDef";
import { ResolutionUnit } from "./exif/tags/ResolutionUnit";

/** An image file that can carry an EXIF block. */
export abstract class ExifImage extends EncodedImage {
  /** The block's bytes from its byte-order mark on. */
  protected abstract getExifBlock(): Bytes | null;
  /** Fails when the block is damaged. Changes to it count once they are written with `setExif`. */
  abstract getExif(): Exif | null;
  /** Replaces the block, or removes it. */
  abstract setExif(exif: Exif | null, endianness?: Endianness): this;

  override getExifOrientation(): ExifOrientation {
    const orientation = this.readEntry((entries) => entries.getOrientation());
    return orientation ?? ExifOrientation.UNDEFINED;
  }

  setExifOrientation(orientation: ExifOrientation): this {
    const exif = this.getExif();
    const isTurned =
      orientation !== ExifOrientation.UNDEFINED && orientation !== ExifOrientation.NORMAL;
    if (exif === null && !isTurned) return this;

    const changed = exif?.clone() ?? new Exif();
    if (orientation === ExifOrientation.UNDEFINED) changed.removeTags(Exif.Image.Orientation);
    else changed.setTagValue(Exif.Image.Orientation, orientation);
    return this.setExif(changed);
  }

  override getCreationDate(): Date | null {
    const text = this.readEntry((entries) => entries.getDateTimeOriginal());
    return text === null ? null : parseDate(text);
  }

  /** In dots per metre; null when the block lacks the value or its unit. */
  protected getExifResolution(
    definition: ExifTagDef<readonly Rational[], Rational | null>,
  ): number | null {
    return this.readExif((exif) => {
      const unit = exif.getTagValue(Exif.Image.ResolutionUnit);
      const resolution = exif.getTagValue(definition);
      if (unit === null || resolution === null) return null;
      return ResolutionUnit.toDPM(resolution.valueOf(), unit, EncodedImage.DEFAULT_RESOLUTION);
    });
  }

  protected readExif<Value>(read: (exif: Exif) => Value | null): Value | null {
    return ignoreDamage(() => {
      const exif = this.getExif();
      return exif && read(exif);
    });
  }

  private readEntry<Value>(read: (entries: ExifEntries) => Value | null): Value | null {
    return ignoreDamage(() => {
      const block = this.getExifBlock();
      return block && read(new ExifEntries(block));
    });
  }
}

/** A picture is as good without its metadata: damage there must not keep anyone from using it. */
function ignoreDamage<Value>(read: () => Value | null): Value | null {
  try {
    return read();
  } catch (error) {
    console.warn(`Ignoring unreadable Exif data: ${error}`);
    return null;
  }
}

/** EXIF separates the parts of a date by colons, and means the local time of the camera. */
function parseDate(text: string): Date | null {
  const parts = /^(\d{4})[:-](\d{2})[:-](\d{2})(?:[ T](.+))?$/.exec(text.trim());
  if (parts === null) return null;
  const [, year, month, day, time = "00:00:00"] = parts;
  const date = new Date(`${year}-${month}-${day}T${time}`);
  return Number.isNaN(date.getTime()) ? null : date;
}
