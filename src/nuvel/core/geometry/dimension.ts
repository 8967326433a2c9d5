import { register } from "../registry";
import type { Insets } from "./insets";
import { Rectangle } from "./rectangle";

export interface DimensionRecord {
  readonly width: number;
  readonly height: number;
}

export class Dimension {
  static {
    register(this, "nuvel.Dimension");
  }

  static readonly EMPTY = new Dimension(0, 0);

  constructor(
    private readonly width: number,
    private readonly height: number,
  ) {}

  static fromObject(record: DimensionRecord): Dimension {
    return new Dimension(record.width, record.height);
  }

  static max(...sizes: readonly Dimension[]): Dimension {
    return new Dimension(
      Math.max(...sizes.map((size) => size.width)),
      Math.max(...sizes.map((size) => size.height)),
    );
  }

  static min(...sizes: readonly Dimension[]): Dimension {
    return new Dimension(
      Math.min(...sizes.map((size) => size.width)),
      Math.min(...sizes.map((size) => size.height)),
    );
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getArea(): number {
    return this.width * this.height;
  }

  /** Width / height. */
  getAspectRatio(): number {
    return this.width / this.height;
  }

  /** The longer side. */
  getMaximum(): number {
    return Math.max(this.width, this.height);
  }

  /** The shorter side. */
  getMinimum(): number {
    return Math.min(this.width, this.height);
  }

  isEmpty(): boolean {
    return !(this.width > 0 && this.height > 0);
  }

  swap(): Dimension {
    return new Dimension(this.height, this.width);
  }

  scale(factor: number): Dimension {
    return new Dimension(this.width * factor, this.height * factor);
  }

  round(): Dimension {
    return new Dimension(Math.round(this.width), Math.round(this.height));
  }

  floor(): Dimension {
    return new Dimension(Math.floor(this.width), Math.floor(this.height));
  }

  ceil(): Dimension {
    return new Dimension(Math.ceil(this.width), Math.ceil(this.height));
  }

  add(other: Dimension): Dimension {
    return new Dimension(this.width + other.width, this.height + other.height);
  }

  sub(other: Dimension): Dimension {
    return new Dimension(this.width - other.width, this.height - other.height);
  }

  subInsets(insets: Insets): Dimension {
    return new Dimension(this.width - insets.getHorizontal(), this.height - insets.getVertical());
  }

  /** The largest rectangle of this aspect ratio inside the area, centred in it. */
  contain(area: Dimension): Rectangle;
  contain(width: number, height: number): Rectangle;
  contain(area: Dimension | number, height = 0): Rectangle {
    const target = typeof area === "number" ? new Dimension(area, height) : area;
    return this.fit(target, this.width * target.height < this.height * target.width);
  }

  /** The smallest rectangle of this aspect ratio that covers the area, centred on it. */
  cover(area: Dimension): Rectangle;
  cover(width: number, height: number): Rectangle;
  cover(area: Dimension | number, height = 0): Rectangle {
    const target = typeof area === "number" ? new Dimension(area, height) : area;
    return this.fit(target, this.width * target.height > this.height * target.width);
  }

  /** One side is taken over from the area as it is, so that rounding never moves the fitted edge. */
  private fit(area: Dimension, byHeight: boolean): Rectangle {
    if (this.width === 0 && this.height === 0) {
      return new Rectangle(area.width / 2, area.height / 2, 0, 0);
    }
    const width = byHeight ? (area.height * this.width) / this.height : area.width;
    const height = byHeight ? area.height : (area.width * this.height) / this.width;
    return new Rectangle((area.width - width) / 2, (area.height - height) / 2, width, height);
  }

  equals(other: unknown): boolean {
    return other instanceof Dimension && this.width === other.width && this.height === other.height;
  }

  clone(): this {
    return this;
  }

  toObject(): DimensionRecord {
    return { width: this.width, height: this.height };
  }

  toString(): string {
    return `${this.width}x${this.height}`;
  }
}
