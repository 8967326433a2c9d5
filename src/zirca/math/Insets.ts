import { expose } from "../expose";
import { type Cloneable, type Equatable, isEqual } from "../protocols";
import { type InsetsArgs, type InsetsLike, parseSimpleInsetsArgs } from "./InsetsLike";

export interface InsetsJSON {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
}

export function isInsetsJSON(value: unknown): value is InsetsJSON {
  const json = value as Partial<InsetsJSON> | null | undefined;
  return (
    typeof json?.top === "number" &&
    typeof json.right === "number" &&
    typeof json.bottom === "number" &&
    typeof json.left === "number"
  );
}

/** Distances from the four edges of an area, as for margins, borders and bleeds. Immutable. */
@expose("zirca.Insets")
export class Insets implements InsetsLike, Equatable, Cloneable<Insets> {
  static readonly NONE = new Insets();

  private readonly top: number;
  private readonly right: number;
  private readonly bottom: number;
  private readonly left: number;

  constructor(...args: InsetsArgs) {
    const [top, right, bottom, left] = parseSimpleInsetsArgs(...args);
    this.top = top;
    this.right = right;
    this.bottom = bottom;
    this.left = left;
  }

  /** One number stands for all sides. In a record a missing side is 0, unlike in the constructor. */
  static fromJSON(json: number | Partial<InsetsJSON>): Insets {
    return typeof json === "number"
      ? new Insets(json)
      : new Insets(json.top ?? 0, json.right ?? 0, json.bottom ?? 0, json.left ?? 0);
  }

  /** The largest value of each side. */
  static max(...insets: Insets[]): Insets {
    return combine(insets, Math.max);
  }

  /** The smallest value of each side. */
  static min(...insets: Insets[]): Insets {
    return combine(insets, Math.min);
  }

  toJSON(): InsetsJSON {
    return { top: this.top, right: this.right, bottom: this.bottom, left: this.left };
  }

  toCSS(): string {
    return `${this.top}px ${this.right}px ${this.bottom}px ${this.left}px`;
  }

  toString(): string {
    return this.toCSS();
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (insets) =>
        this.top === insets.top &&
        this.right === insets.right &&
        this.bottom === insets.bottom &&
        this.left === insets.left,
    );
  }

  clone(): Insets {
    return new Insets(this.top, this.right, this.bottom, this.left);
  }

  getTop(): number {
    return this.top;
  }

  getRight(): number {
    return this.right;
  }

  getBottom(): number {
    return this.bottom;
  }

  getLeft(): number {
    return this.left;
  }

  getHorizontal(): number {
    return this.left + this.right;
  }

  getVertical(): number {
    return this.top + this.bottom;
  }

  /** How much further the left inset reaches than the right one. */
  getOffsetX(): number {
    return this.left - this.right;
  }

  /** How much further the top inset reaches than the bottom one. */
  getOffsetY(): number {
    return this.top - this.bottom;
  }

  isEmpty(): boolean {
    return this.top === 0 && this.right === 0 && this.bottom === 0 && this.left === 0;
  }

  add(insets: InsetsLike): Insets {
    return new Insets(
      this.top + insets.getTop(),
      this.right + insets.getRight(),
      this.bottom + insets.getBottom(),
      this.left + insets.getLeft(),
    );
  }

  sub(insets: InsetsLike): Insets {
    return new Insets(
      this.top - insets.getTop(),
      this.right - insets.getRight(),
      this.bottom - insets.getBottom(),
      this.left - insets.getLeft(),
    );
  }

  scale(sx: number, sy = sx): Insets {
    return new Insets(this.top * sy, this.right * sx, this.bottom * sy, this.left * sx);
  }

  round(): Insets {
    return this.map(Math.round);
  }

  ceil(): Insets {
    return this.map(Math.ceil);
  }

  floor(): Insets {
    return this.map(Math.floor);
  }

  private map(mapper: (value: number) => number): Insets {
    return new Insets(mapper(this.top), mapper(this.right), mapper(this.bottom), mapper(this.left));
  }
}

function combine(insets: readonly Insets[], choose: (...values: number[]) => number): Insets {
  if (insets.length < 2) return insets[0] ?? Insets.NONE;
  return new Insets(
    choose(...insets.map((one) => one.getTop())),
    choose(...insets.map((one) => one.getRight())),
    choose(...insets.map((one) => one.getBottom())),
    choose(...insets.map((one) => one.getLeft())),
  );
}
