import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { type Equatable, isEqual } from "../protocols";
import {
  type DimensionArgs,
  type DimensionLike,
  parseSimpleDimensionArgs,
  parseTrimArgs,
  type TrimArgs,
} from "./DimensionLike";
import type { Insets } from "./Insets";
import { Rectangle } from "./Rectangle";

export interface DimensionJSON {
  readonly width: number;
  readonly height: number;
}

/** Two numbers with anything between them that can't belong to a number, such as "21 x 29.7". */
const DIMENSION_PATTERN = /^\s*(-?\d+(?:\.\d+)?)[^\d.-]+(-?\d+(?:\.\d+)?)\s*$/;

export function isDimensionJSON(value: unknown): value is DimensionJSON {
  const json = value as Partial<DimensionJSON> | null | undefined;
  return typeof json?.width === "number" && typeof json.height === "number";
}

export function isDimensionString(value: unknown): value is string {
  return typeof value === "string" && DIMENSION_PATTERN.test(value);
}

function getArea(dimension: DimensionLike): number {
  return dimension.getWidth() * dimension.getHeight();
}

/** A size in whatever unit the caller works in; immutable and never negative. */
@expose("zirca.Dimension")
export class Dimension implements DimensionLike, Equatable {
  static readonly EMPTY = new Dimension();

  private readonly width: number;
  private readonly height: number;

  constructor(...args: DimensionArgs) {
    const [width, height] = parseSimpleDimensionArgs(...args);
    this.width = width;
    this.height = height;
  }

  static fromJSON(json: Partial<DimensionJSON>): Dimension {
    return new Dimension(json.width ?? 0, json.height ?? 0);
  }

  static fromString(text: string): Dimension {
    const match = DIMENSION_PATTERN.exec(text);
    if (match === null) throw new IllegalArgumentError(`Invalid dimension string: ${text}`);
    return new Dimension(Number(match[1]), Number(match[2]));
  }

  /** The argument with the largest area, the first of equals. */
  static max<D extends DimensionLike>(...dimensions: D[]): D {
    return pick(dimensions, (area, best) => area > best);
  }

  /** The argument with the smallest area, the first of equals. */
  static min<D extends DimensionLike>(...dimensions: D[]): D {
    return pick(dimensions, (area, best) => area < best);
  }

  toJSON(): DimensionJSON {
    return { width: this.width, height: this.height };
  }

  toString(): string {
    return `${this.width}x${this.height}`;
  }

  equals(other: unknown): boolean {
    return isEqual(this, other, (size) => this.width === size.width && this.height === size.height);
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getArea(): number {
    return getArea(this);
  }

  /** Width by height, or 0 for an empty size. */
  getAspectRatio(): number {
    return this.isEmpty() ? 0 : this.width / this.height;
  }

  isEmpty(): boolean {
    return this.width <= 0 || this.height <= 0;
  }

  max(): number {
    return Math.max(this.width, this.height);
  }

  min(): number {
    return Math.min(this.width, this.height);
  }

  scale(sx: number, sy = sx): Dimension {
    return new Dimension(this.width * sx, this.height * sy);
  }

  swap(): Dimension {
    return new Dimension(this.height, this.width);
  }

  /** The size of the same area with another ratio of width to height. */
  scaleToAspectRatio(ratio: number): Dimension {
    if (ratio === this.getAspectRatio()) return this;
    const height = Math.sqrt(this.getArea() / ratio);
    return new Dimension(ratio * height, height);
  }

  /** This shape scaled to fill a box of the given size, centred: one direction may overflow. */
  cover(...args: DimensionArgs): Rectangle {
    const [width, height] = parseSimpleDimensionArgs(...args);
    return this.center(width, height, this.getAspectRatio() > width / height);
  }

  /** This shape scaled to fit inside a box of the given size, centred. */
  contain(...args: DimensionArgs): Rectangle {
    const [width, height] = parseSimpleDimensionArgs(...args);
    return this.center(width, height, !(this.getAspectRatio() > width / height));
  }

  private center(width: number, height: number, isBoundByHeight: boolean): Rectangle {
    if (this.isEmpty()) return new Rectangle();
    const ratio = this.getAspectRatio();
    const ownWidth = isBoundByHeight ? height * ratio : width;
    const ownHeight = isBoundByHeight ? height : width / ratio;
    return new Rectangle((width - ownWidth) / 2, (height - ownHeight) / 2, ownWidth, ownHeight);
  }

  /** Never below 0. */
  subInsets(insets: Insets): Dimension {
    if (insets.isEmpty()) return this;
    return new Dimension(
      Math.max(0, this.width - insets.getHorizontal()),
      Math.max(0, this.height - insets.getVertical()),
    );
  }

  addInsets(insets: Insets): Dimension {
    if (insets.isEmpty()) return this;
    return new Dimension(this.width + insets.getHorizontal(), this.height + insets.getVertical());
  }

  /** Brought within the bounds, each side by itself; a smallest size above the largest one wins. */
  trim(...args: TrimArgs): Dimension {
    const [maxWidth, maxHeight, minWidth, minHeight] = parseTrimArgs(...args);
    const width = Math.max(Math.min(this.width, maxWidth), minWidth);
    const height = Math.max(Math.min(this.height, maxHeight), minHeight);
    return width === this.width && height === this.height ? this : new Dimension(width, height);
  }

  round(): Dimension {
    return new Dimension(Math.round(this.width), Math.round(this.height));
  }

  ceil(): Dimension {
    return new Dimension(Math.ceil(this.width), Math.ceil(this.height));
  }

  floor(): Dimension {
    return new Dimension(Math.floor(this.width), Math.floor(this.height));
  }
}

function pick<D extends DimensionLike>(
  dimensions: readonly D[],
  isBetter: (area: number, best: number) => boolean,
): D {
  if (dimensions.length === 0) throw new IllegalArgumentError("Argument must not be empty");
  return dimensions.reduce((best, next) => (isBetter(getArea(next), getArea(best)) ? next : best));
}
