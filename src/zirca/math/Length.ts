import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { type Equatable, isEqual } from "../protocols";
import { Dimension } from "./Dimension";
import { parseDimensionArgs } from "./DimensionLike";

export const AbsoluteLengthUnit = {
  CM: "cm",
  MM: "mm",
  IN: "in",
  /** A quarter of a millimetre. */
  Q: "q",
  PX: "px",
  PT: "pt",
  PC: "pc",
} as const;
export type AbsoluteLengthUnit = (typeof AbsoluteLengthUnit)[keyof typeof AbsoluteLengthUnit];

export const RelativeLengthUnit = {
  VH: "vh",
  VW: "vw",
  VMIN: "vmin",
  VMAX: "vmax",
  PERCENT: "%",
} as const;
export type RelativeLengthUnit = (typeof RelativeLengthUnit)[keyof typeof RelativeLengthUnit];

export const LengthUnit = { ...AbsoluteLengthUnit, ...RelativeLengthUnit } as const;
export type LengthUnit = AbsoluteLengthUnit | RelativeLengthUnit;

/** Millimetres in one of each unit. */
export const LENGTH_UNIT_MM: Readonly<Record<AbsoluteLengthUnit, number>> = {
  cm: 10,
  mm: 1,
  in: 25.4,
  q: 0.25,
  px: 25.4 / 96,
  pt: 25.4 / 72,
  pc: 25.4 / 6,
};

const LENGTH_PATTERN = /^\s*(-?\d+(?:\.\d+)?)\s*(cm|mm|in|px|pt|pc|q|vh|vw|vmin|vmax|%)?\s*$/i;

/** A length with its CSS-style unit. Relative units keep their meaning until a size is given. */
@expose("zirca.Length")
export class Length implements Equatable {
  constructor(
    private readonly length: number,
    private readonly unit: LengthUnit,
  ) {}

  /** Without a unit the text means millimetres. */
  static fromString(text: string): Length {
    const match = LENGTH_PATTERN.exec(text);
    if (match === null) throw new IllegalArgumentError(`Unknown length format: ${text}`);
    const unit = match[2]?.toLowerCase() as LengthUnit | undefined;
    return new Length(Number(match[1]), unit ?? LengthUnit.MM);
  }

  static fromJSON(json: string | number): Length {
    return Length.fromString(String(json));
  }

  toString(): string {
    return `${this.length}${this.unit}`;
  }

  toJSON(): string {
    return this.toString();
  }

  /** Compares as written: 10 mm are not equal to 1 cm. */
  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (length) => this.length === length.length && this.unit === length.unit,
    );
  }

  getLength(): number {
    return this.length;
  }

  getUnit(): LengthUnit {
    return this.unit;
  }

  /**
   * Relative units are measured against the reference, whose sides must be in millimetres; one
   * number stands for both sides. Percent is of the larger side, not of the width.
   */
  toMillimeters(reference?: Dimension | number | null, referenceHeight?: number | null): number {
    const isDimension = reference instanceof Dimension;
    const side = isDimension ? null : reference;
    const [width, height] = parseDimensionArgs(
      isDimension ? reference : null,
      side,
      referenceHeight ?? side,
      isDimension,
    );
    switch (this.unit) {
      case LengthUnit.VW:
        return (this.length * width) / 100;
      case LengthUnit.VH:
        return (this.length * height) / 100;
      case LengthUnit.VMIN:
        return (this.length * Math.min(width, height)) / 100;
      case LengthUnit.VMAX:
      case LengthUnit.PERCENT:
        return (this.length * Math.max(width, height)) / 100;
      default:
        // Lengths may be built with a unit from outside; one that is unknown counts as millimetres.
        return this.length * (LENGTH_UNIT_MM[this.unit] ?? 1);
    }
  }
}
