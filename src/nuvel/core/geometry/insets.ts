import { register } from "../registry";

export interface InsetsRecord {
  readonly top: number;
  readonly left: number;
  readonly bottom: number;
  readonly right: number;
}

/** Distances from the four sides. Mind the order: top, left, bottom, right, not that of CSS. */
export class Insets {
  static {
    register(this, "nuvel.Insets");
  }

  static readonly NONE = new Insets(0, 0, 0, 0);

  constructor(
    private readonly top: number,
    private readonly left: number,
    private readonly bottom: number,
    private readonly right: number,
  ) {}

  static fromObject(record: InsetsRecord): Insets {
    return new Insets(record.top, record.left, record.bottom, record.right);
  }

  getTop(): number {
    return this.top;
  }

  getLeft(): number {
    return this.left;
  }

  getBottom(): number {
    return this.bottom;
  }

  getRight(): number {
    return this.right;
  }

  getHorizontal(): number {
    return this.left + this.right;
  }

  getVertical(): number {
    return this.top + this.bottom;
  }

  add(other: Insets): Insets {
    return new Insets(
      this.top + other.top,
      this.left + other.left,
      this.bottom + other.bottom,
      this.right + other.right,
    );
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Insets &&
      this.top === other.top &&
      this.left === other.left &&
      this.bottom === other.bottom &&
      this.right === other.right
    );
  }

  clone(): this {
    return this;
  }

  toObject(): InsetsRecord {
    return { top: this.top, left: this.left, bottom: this.bottom, right: this.right };
  }

  toString(): string {
    return `${this.top} ${this.left} ${this.bottom} ${this.right}`;
  }
}
