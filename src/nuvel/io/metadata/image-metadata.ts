import type { Dimension } from "../../core/geometry";
import { register } from "../../core/registry";

/** How the stored picture is turned or mirrored against the scene: the values of EXIF, and 0 for unknown. */
export const PictureOrientation = {
  UNDEFINED: 0,
  NORMAL: 1,
  FLIP_HORIZONTAL: 2,
  ROTATE_180: 3,
  FLIP_VERTICAL: 4,
  TRANSPOSE: 5,
  ROTATE_90: 6,
  TRANSVERSE: 7,
  ROTATE_270: 8,
} as const;

/** The clockwise quarter turns that show the picture upright. */
export function orientationToRotation(orientation: number): number {
  switch (orientation) {
    case PictureOrientation.TRANSPOSE:
    case PictureOrientation.ROTATE_90:
      return 1;
    case PictureOrientation.FLIP_VERTICAL:
    case PictureOrientation.ROTATE_180:
      return 2;
    case PictureOrientation.TRANSVERSE:
    case PictureOrientation.ROTATE_270:
      return 3;
    default:
      return 0;
  }
}

/** What a picture file tells about itself without being decoded. */
export class ImageMetaData {
  static {
    register(this, "nuvel.io.metadata.ImageMetaData");
  }

  constructor(
    private dimension: Dimension | null = null,
    private orientation: number = PictureOrientation.UNDEFINED,
    private creationDate: number | null = null,
    private thumbnail: HTMLImageElement | null = null,
    private thumbnailOrientation: number = PictureOrientation.UNDEFINED,
  ) {}

  /** The size of the stored pixels, before the orientation turns them. */
  getDimension(): Dimension | null {
    return this.dimension;
  }

  setDimension(dimension: Dimension | null): void {
    this.dimension = dimension;
  }

  getOrientation(): number {
    return this.orientation;
  }

  setOrientation(orientation: number): void {
    this.orientation = orientation;
  }

  /** Milliseconds. The camera's local time counts as UTC: files rarely tell the zone. */
  getCreationDate(): number | null {
    return this.creationDate;
  }

  setCreationDate(creationDate: number | null): void {
    this.creationDate = creationDate;
  }

  getThumbnail(): HTMLImageElement | null {
    return this.thumbnail;
  }

  setThumbnail(thumbnail: HTMLImageElement | null): void {
    this.thumbnail = thumbnail;
  }

  getThumbnailOrientation(): number {
    return this.thumbnailOrientation;
  }

  setThumbnailOrientation(orientation: number): void {
    this.thumbnailOrientation = orientation;
  }

  equals(other: unknown): boolean {
    return (
      other instanceof ImageMetaData &&
      (this.dimension?.equals(other.dimension) ?? other.dimension === null) &&
      this.orientation === other.orientation &&
      this.creationDate === other.creationDate &&
      this.thumbnail === other.thumbnail &&
      this.thumbnailOrientation === other.thumbnailOrientation
    );
  }
}
