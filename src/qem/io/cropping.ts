import { IllegalArgumentError } from "@/nuvel/core/errors";
import { type Dimension, Rectangle, type RectangleRecord } from "@/nuvel/core/geometry";
import { clamp } from "@/nuvel/core/math";
import { register } from "@/nuvel/core/registry";
import type { Box2 } from "@/nuvel/graphics/box2";

/** Without a version the members are pixels, and x and y the top left corner. */
export interface CroppingRecord extends RectangleRecord {
  readonly version?: number;
}

/** Parts of a picture's length that no pixel stands for. */
const UNNOTICED = 1e-4;

/** The part of a picture that is shown. All members are fractions of the picture's width or height. */
export class Cropping {
  static {
    register(this, "qem.io.Cropping");
  }

  /** The centre. */
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;

  constructor(x: number, y: number, width: number, height: number) {
    for (const [name, value] of Object.entries({ x, y, width, height })) {
      if (typeof value !== "number" || !Number.isFinite(value)) {
        throw new IllegalArgumentError(`Invalid ${name}: ${value}`);
      }
    }
    // Rounded pixels of older records may reach a little beyond the picture.
    this.width = clamp(width, 0, 1);
    this.height = clamp(height, 0, 1);
    this.x = clamp(x, this.width / 2, 1 - this.width / 2);
    this.y = clamp(y, this.height / 2, 1 - this.height / 2);
  }

  /** Whether the whole picture is shown. */
  isUnneeded(): boolean {
    return Math.min(this.width, this.height) > 1 - UNNOTICED;
  }

  toRectangle(pictureSize: Dimension): Rectangle {
    const [pictureWidth, pictureHeight] = [pictureSize.getWidth(), pictureSize.getHeight()];
    return new Rectangle(
      (this.x - this.width / 2) * pictureWidth,
      (this.y - this.height / 2) * pictureHeight,
      this.width * pictureWidth,
      this.height * pictureHeight,
    );
  }

  static fromRectangle(rectangle: Rectangle, pictureSize: Dimension): Cropping {
    const width = rectangle.getWidth() / pictureSize.getWidth();
    const height = rectangle.getHeight() / pictureSize.getHeight();
    return new Cropping(
      rectangle.getX() / pictureSize.getWidth() + width / 2,
      rectangle.getY() / pictureSize.getHeight() + height / 2,
      width,
      height,
    );
  }

  /** The box must not be turned. */
  static fromBox({ x, y, width, height }: Box2, pictureSize: Dimension): Cropping {
    return Cropping.fromRectangle(
      new Rectangle(x - width / 2, y - height / 2, width, height),
      pictureSize,
    );
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Cropping &&
      this.x === other.x &&
      this.y === other.y &&
      this.width === other.width &&
      this.height === other.height
    );
  }

  clone(): this {
    return this;
  }

  /** Version 0 gives pixels. */
  toObject(version = 1, pictureSize?: Dimension | null): CroppingRecord {
    if (version !== 0) {
      const { x, y, width, height } = this;
      return { version: 1, x, y, width, height };
    }
    if (!pictureSize) {
      throw new IllegalArgumentError(
        "Picture size is needed to convert old factor-based cropping to pixel-based cropping",
      );
    }
    return this.toRectangle(pictureSize).toObject();
  }

  static fromObject(record: CroppingRecord, pictureSize?: Dimension | null): Cropping {
    const [x, y, width, height] = [record.x, record.y, record.width, record.height].map(Number) as [
      number,
      number,
      number,
      number,
    ];
    if (record.version) return new Cropping(x, y, width, height);
    if (!pictureSize) {
      throw new IllegalArgumentError(
        "Picture size is needed to convert old pixel-based cropping to factor-based cropping",
      );
    }
    return Cropping.fromRectangle(new Rectangle(x, y, width, height), pictureSize);
  }
}
