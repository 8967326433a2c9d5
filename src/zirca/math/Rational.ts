/*
 * Calculates exactly with fractions of whole numbers. Texts, doubles and newly calculated results
 * pass through the constructor, which rounds, reduces and moves the sign, so the other methods can
 * compare fields directly and rely on a denominator that is not negative. A double given as an
 * operand is first turned into its exact binary fraction. Fractions don't change once made, so
 * operations may return their own object or a shared constant. Comparison and decimal output work
 * with BigInt, because their products can outgrow the whole numbers a double holds exactly.
 */
import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { gcd, signum } from "../math";
import { type Equatable, isEqual } from "../protocols";

/** Decimal places of texts that ask for no fixed number. */
const MOST_DECIMAL_PLACES = 12;

/**
 * A fraction of two whole numbers in lowest terms, with the sign on the numerator. Image files hold
 * fractions over 0, which are kept as 1/0 and -1/0. Both numbers are exact up to 2^53.
 */
@expose("zirca.Rational")
export class Rational implements Equatable {
  static readonly ZERO = new Rational(0);
  static readonly ONE = new Rational(1);

  private readonly numerator: number;
  private readonly denominator: number;

  constructor(numerator: number, denominator = 1) {
    if (!Number.isFinite(numerator)) throw new IllegalArgumentError("Numerator must be finite");
    if (!Number.isFinite(denominator)) {
      throw new IllegalArgumentError(`Denominator must be finite: ${denominator}`);
    }
    const n = Math.round(numerator);
    const d = Math.round(denominator);
    // Gives zero a single form, whatever the denominator, so that `equals` can compare fields.
    // This also catches -0, which `negate` passes in for a zero, and 0/0.
    if (n === 0) {
      this.numerator = 0;
      this.denominator = 1;
      return;
    }
    // A denominator of 0 counts as positive, so the numerator alone decides between 1/0 and -1/0.
    const sign = signum(n) * (d < 0 ? -1 : 1);
    // With a denominator of 0 the divisor is the size of the numerator: -5/0 becomes -1/0.
    const divisor = gcd(n, d);
    this.numerator = sign * Math.floor(Math.abs(n) / divisor);
    this.denominator = Math.floor(Math.abs(d) / divisor);
  }

  /** Exactly the value of the double, so that 0.1 does not give 1/10. */
  static fromNumber(number: number): Rational {
    if (!Number.isFinite(number)) {
      throw new IllegalArgumentError("Number must not be NaN or infinite");
    }
    if (number === 0) return Rational.ZERO;
    const [significand, exponent] = split(number);
    // 0.75 splits into 1.5 · 2^52 and the exponent -53, which makes 1.5 · 2^52 over 2^53 and
    // reduces to 3/4. For numbers closer to 0 than 2^-971 the power is Infinity, and the
    // constructor throws.
    return exponent < 0
      ? new Rational(significand, 2 ** -exponent)
      : new Rational(significand * 2 ** exponent);
  }

  /** Reads "-3/2" and "-1.5". */
  static fromString(text: string): Rational {
    const trimmed = text.trim();
    // Both groups of digits may be empty, so "" is read as 0 and "5." as 5. Signs other than a
    // leading minus and exponents don't match.
    const decimal = /^(-?\d*)(?:\.(\d*))?$/.exec(trimmed);
    if (decimal) {
      const [, whole, places = ""] = decimal;
      // Whole part and places are joined before they are parsed, which keeps the sign of "-0.5":
      // "-05" over 10 gives -1/2, whereas a whole part of "-0" on its own would lose it. "1.25"
      // becomes 125/100 and then 5/4.
      return new Rational(Number(whole + places), 10 ** places.length);
    }
    const fraction = /^(-?\d+)\s*\/\s*(-?\d+)$/.exec(trimmed);
    if (fraction) return new Rational(Number(fraction[1]), Number(fraction[2]));
    throw new IllegalArgumentError(`Unable to parse rational number: ${text}`);
  }

  static fromJSON(json: string): Rational {
    return Rational.fromString(json);
  }

  /** The largest argument, the first of equals. */
  static max(...rationals: Rational[]): Rational {
    return pick(rationals, 1);
  }

  /** The smallest argument, the first of equals. */
  static min(...rationals: Rational[]): Rational {
    return pick(rationals, -1);
  }

  toJSON(): string {
    return this.toString();
  }

  toString(): string {
    return `${this.numerator}/${this.denominator}`;
  }

  /**
   * Also lets `<` and `>` work on fractions. 1/0 and -1/0 turn into Infinity and -Infinity.
   */
  valueOf(): number {
    return this.numerator / this.denominator;
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (rational) =>
        this.numerator === rational.numerator && this.denominator === rational.denominator,
    );
  }

  getNumerator(): number {
    return this.numerator;
  }

  getDenominator(): number {
    return this.denominator;
  }

  add(value: Rational | number): Rational {
    return this.addMultiple(toRational(value), 1);
  }

  sub(value: Rational | number): Rational {
    return this.addMultiple(toRational(value), -1);
  }

  /**
   * Shared by `add` and `sub`; the factor is the sign of the second operand. Equal denominators
   * skip the cross multiplication, which keeps the numbers small. That branch also serves two
   * fractions over 0: 1/0 + 1/0 gives 2/0 and so 1/0, while 1/0 - 1/0 gives 0/0 and so 0/1.
   */
  private addMultiple(other: Rational, factor: 1 | -1): Rational {
    if (other.numerator === 0) return this;
    const { numerator, denominator } = this;
    return denominator === other.denominator
      ? new Rational(numerator + factor * other.numerator, denominator)
      : new Rational(
          numerator * other.denominator + factor * other.numerator * denominator,
          denominator * other.denominator,
        );
  }

  mul(value: Rational | number): Rational {
    const other = toRational(value);
    if (other.numerator === 0) return Rational.ZERO;
    return other.equals(Rational.ONE)
      ? this
      : new Rational(this.numerator * other.numerator, this.denominator * other.denominator);
  }

  div(value: Rational | number): Rational {
    const other = toRational(value);
    if (other.numerator === 0) throw new IllegalArgumentError("Division by zero");
    // A negative divisor puts its sign into the new denominator, and the constructor moves it up:
    // 1/3 by -2/3 is 3/-6, kept as -1/2.
    return other.equals(Rational.ONE)
      ? this
      : new Rational(this.numerator * other.denominator, this.denominator * other.numerator);
  }

  sign(): -1 | 0 | 1 {
    return signum(this.numerator);
  }

  compareTo(other: Rational): -1 | 0 | 1 {
    if (this.denominator === 0 || other.denominator === 0) {
      // Cross products would be 0 for both of 1/0 and -1/0, so the quotients are compared. Two
      // equal infinities differ by NaN, for which the order relies on `signum` giving 0.
      return signum(this.valueOf() - other.valueOf());
    }
    // The products may be too long for exact doubles.
    const own = BigInt(this.numerator) * BigInt(other.denominator);
    const others = BigInt(other.numerator) * BigInt(this.denominator);
    // Cross multiplication keeps the order because both denominators are positive here: 1/3
    // against 1/2 compares 2 with 3 and gives -1.
    return own > others ? 1 : own < others ? -1 : 0;
  }

  negate(): Rational {
    return new Rational(-this.numerator, this.denominator);
  }

  abs(): Rational {
    return new Rational(Math.abs(this.numerator), this.denominator);
  }

  /** Rounded down. Without a number of places there are as many as needed, up to 12. */
  toDecimalString(decimalPlaces?: number | null): string {
    if (this.denominator === 0) return String(this.valueOf());
    const places = decimalPlaces ?? MOST_DECIMAL_PLACES;
    // The number of places must be whole and not negative; otherwise BigInt throws a RangeError.
    const factor = 10n ** BigInt(places);
    // Moves the wanted places in front of the point: -1/3 with 2 places is -100 by 3, rounded down
    // to -34.
    const scaled = floorDivide(BigInt(this.numerator) * factor, BigInt(this.denominator));
    const magnitude = scaled < 0n ? -scaled : scaled;

    // Padding restores the zeros after the point: 1/20 with 2 places is scaled to 5 and needs
    // "05". Without places the remainder by 1 would print as a needless "0".
    const padded = places === 0 ? "" : String(magnitude % factor).padStart(places, "0");
    const digits = decimalPlaces == null ? padded.replace(/0+$/, "") : padded;
    // A negative fraction is rounded down to at least one unit of the last place, so the sign
    // never stands before a plain zero: -1/1000 with 2 places is -0.01.
    const sign = this.numerator < 0 ? "-" : "";
    return `${sign}${magnitude / factor}${digits && "."}${digits}`;
  }
}

function toRational(value: Rational | number): Rational {
  return typeof value === "number" ? Rational.fromNumber(value) : value;
}

/**
 * The order is the result of `compareTo` that lets the next argument replace the best one. Equal
 * arguments give 0, so the earlier one stays.
 */
function pick(rationals: readonly Rational[], order: 1 | -1): Rational {
  if (rationals.length === 0) throw new IllegalArgumentError("At least one argument must be given");
  return rationals.reduce((best, next) => (next.compareTo(best) === order ? next : best));
}

/**
 * BigInt division cuts towards 0, and the remainder has the sign of the dividend. So -100 by 3 is
 * -33 with remainder -1 and gets corrected to -34. The divisor must be positive.
 */
function floorDivide(dividend: bigint, divisor: bigint): bigint {
  const quotient = dividend / divisor;
  return dividend % divisor < 0n ? quotient - 1n : quotient;
}

/** A double is exactly significand · 2^exponent, with a whole significand. */
function split(number: number): [significand: number, exponent: number] {
  const view = new DataView(new ArrayBuffer(8));
  view.setFloat64(0, Math.abs(number));
  // The first 16 bits are the sign, 11 exponent bits and 4 bits of the fraction. `Math.abs` above
  // has cleared the sign, so the shift leaves the exponent alone.
  const biasedExponent = view.getUint16(0) >>> 4;
  // Multiplied and not shifted, as bitwise operators are limited to 32 bits while the fraction has
  // 52.
  const fraction = (view.getUint32(0) & 0xfffff) * 2 ** 32 + view.getUint32(4);
  // Normal doubles have a leading 1 that is not stored. Subnormal ones, with a stored exponent of
  // 0, lack it.
  const significand = biasedExponent === 0 ? fraction : fraction + 2 ** 52;
  // 1075 is the exponent bias of 1023 plus the 52 bits by which the fraction was made whole.
  // Subnormal doubles share the exponent of the smallest normal ones, hence the `Math.max`.
  return [signum(number) * significand, Math.max(biasedExponent, 1) - 1075];
}
