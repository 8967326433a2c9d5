/*
 * Holds a picture's data as given to the constructor and answers from it, while loading, updating,
 * cloning and the final record are left to subclasses. Width and height are kept as stored in the
 * file, and the transform decides how the getters report them. The fields are read-only; news
 * about the picture goes out through the signals.
 */
import type { AffineTransform, AffineTransformJSON } from "@/zirca/math/AffineTransform";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import type { Picture, PictureImageOptions, PictureJSON } from "./Picture";

/** What the records of pictures with fields of their own share. */
export interface StoredPictureJSON extends PictureJSON {
  readonly id: string;
  readonly localId?: string;
  readonly name: string;
  /** As stored, in pixels. */
  readonly width: number;
  readonly height: number;
  /** In bytes. */
  readonly size: number;
  readonly date: string;
  readonly mimeType?: string;
  /** Left out when it changes nothing. */
  readonly transform?: AffineTransformJSON;
}

export const DEFAULT_MIME_TYPE = "image/jpeg";

/** The base of pictures that hold what they tell. */
export abstract class AbstractPicture implements Picture {
  @signal readonly onChange!: Signal<Picture>;
  @signal readonly onDelete!: Signal<Picture>;
  @signal readonly onReplace!: Signal<Picture>;

  private readonly transform: ImmutableAffineTransform;
  private readonly hasSwappedSides: boolean;

  constructor(
    private readonly id: string,
    private readonly name: string,
    /** As stored. */
    private readonly width: number,
    private readonly height: number,
    private readonly size: number,
    private readonly date: Date,
    private readonly mimeType: string,
    transform: AffineTransform = ImmutableAffineTransform.identity,
  ) {
    this.transform = new ImmutableAffineTransform(transform);
    // Worked out once, as the transform can't change afterwards. It is true for transforms that
    // turn the picture on its side.
    this.hasSwappedSides = ExifOrientation.isSwap(ExifOrientation.fromTransform(transform));
  }

  abstract getThumbnailSizes(): readonly number[];
  abstract loadImage(size: number, options?: PictureImageOptions): Promise<HTMLImageElement>;
  abstract update(): Promise<boolean>;
  abstract toJSON(): PictureJSON;
  abstract clone(deep?: boolean): Picture;

  getId(): string {
    return this.id;
  }

  getLocalId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getWidth(untransformed = false): number {
    // A file stored as 400 by 300 with a quarter turn is displayed as 300 by 400: `getWidth()`
    // gives 300, `getWidth(true)` gives 400.
    return this.hasSwappedSides && !untransformed ? this.height : this.width;
  }

  getHeight(untransformed = false): number {
    return this.hasSwappedSides && !untransformed ? this.width : this.height;
  }

  getFileSize(): number {
    return this.size;
  }

  getCreationDate(): Date {
    return this.date;
  }

  getMimeType(): string {
    return this.mimeType;
  }

  getTransform(): ImmutableAffineTransform {
    return this.transform;
  }

  getCacheId(untransformed = false): string {
    // Only a transform that changes something makes two different images, so only then does the
    // untransformed one need a key of its own, such as "c1:untransformed" beside "c1".
    return untransformed && !this.transform.isIdentity() ? `${this.id}:untransformed` : this.id;
  }

  async loadPreviewImage(
    _size: number,
    _options?: PictureImageOptions,
  ): Promise<HTMLImageElement | null> {
    return null;
  }

  replace(picture: Picture): void {
    // The signal is this picture's own and its argument is the replacement; nothing in this object
    // changes.
    this.onReplace.emit(picture);
  }

  /** The part of the record that all these pictures have. */
  protected toStoredJSON(): Omit<StoredPictureJSON, "type"> {
    // Reads the fields and not the getters, so the sides go out as stored. Displayed sides would
    // be swapped a second time when the record is read back with its transform. The subclass adds
    // the type.
    return {
      id: this.id,
      localId: this.getLocalId(),
      name: this.name,
      width: this.width,
      height: this.height,
      size: this.size,
      date: this.date.toISOString(),
      mimeType: this.mimeType,
      ...(!this.transform.isIdentity() && { transform: this.transform.toJSON() }),
    };
  }
}
