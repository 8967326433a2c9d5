/*
 * Pins down how fractions are normalized, read, calculated, ordered and written. Most cases
 * compare texts such as "-3/2", so one string shows sign, numerator and denominator at once. Where
 * `toBe` is used on a fraction, the identity of the object is part of the expected behaviour, not
 * just its value.
 */
import { describe, expect, it } from "vitest";
import { Rational } from "./Rational";

const of = Rational.fromString;

describe("a fraction", () => {
  // Arguments are rounded before they are reduced. `Math.round` takes halves upwards, hence 2.5
  // gives 3 but -2.5 gives -2. The denominator -0.2 rounds to -0, which is not below 0, so 5 over
  // it becomes 1/0 and not -1/0.
  it.each([
    [[6, -4], "-3/2"],
    [[0, -5], "0/1"],
    [[2.5], "3/1"],
    [[-2.5], "-2/1"],
    [[-5, 0], "-1/0"],
    [[5, -0.2], "1/0"],
    [[0, 0], "0/1"],
  ] as [[number, number?], string][])("of %j is kept as %s", ([numerator, denominator], text) => {
    const rational = new Rational(numerator, denominator);
    expect(rational.toJSON()).toBe(text);
    expect(Rational.fromJSON(text).equals(rational)).toBe(true);
  });

  it.each([
    ["", "0/1"],
    ["1.25", "5/4"],
    ["-.5", "-1/2"],
    ["5.", "5/1"],
    [" 1 / -2 ", "-1/2"],
  ])("is read from %j", (text, expected) => {
    expect(of(text).toString()).toBe(expected);
  });

  // The message must quote the text as it was passed in.
  it.each(["+5", "1e5", "1/2/3", "1,5"])("is not read from %j", (text) => {
    expect(() => of(text)).toThrow(`Unable to parse rational number: ${text}`);
  });

  it.each([0.1, -0.75, 3, 1e300, -5e-290, 1 / 3])("holds exactly the double %d", (number) => {
    expect(Rational.fromNumber(number).valueOf()).toBe(number);
  });

  it("refuses what it can't hold", () => {
    // The significand of 0.1 is even and stands over 2^56, so reducing takes out one factor of 2.
    expect(Rational.fromNumber(0.1).getDenominator()).toBe(2 ** 55);
    // The power of two for the denominator overflows to Infinity here, and it is the constructor
    // that refuses it.
    expect(() => Rational.fromNumber(1e-300)).toThrow("Denominator must be finite: Infinity");
    expect(() => of("1").add(Number.NaN)).toThrow("Number must not be NaN or infinite");
    expect(() => new Rational(Number.NaN)).toThrow("Numerator must be finite");
  });

  it("calculates with fractions and numbers", () => {
    const third = new Rational(1, 3);
    expect(third.add(0.5).toString()).toBe("5/6");
    expect(third.sub(new Rational(2, 3)).toString()).toBe("-1/3");
    expect(third.mul(1.5).toString()).toBe("1/2");
    expect(third.div(new Rational(-2, 3)).toString()).toBe("-1/2");
    // Neutral operands must hand back the very same object.
    expect([third.add(0), third.mul(1), third.div(1)].every((same) => same === third)).toBe(true);
    expect(third.mul(0)).toBe(Rational.ZERO);
    expect(() => third.div(0)).toThrow("Division by zero");
  });

  it("is ordered by value, also over 0 and where doubles can't tell", () => {
    // The two fractions near 1 have the same double as quotient. Their cross products differ by
    // just 1, at a size of about 2^106.
    const large = 2 ** 53 - 1;
    const ascending = [
      new Rational(-1, 0),
      new Rational(-1, 2),
      new Rational(1, 3),
      new Rational(large - 2, large - 1),
      new Rational(large - 1, large),
      new Rational(1000000),
      new Rational(1, 0),
    ];
    // Compares each pair in both directions and each entry with itself, so 1/0 against 1/0 has to
    // give 0.
    for (const [i, a] of ascending.entries()) {
      expect(ascending.map((b) => a.compareTo(b))).toEqual(
        ascending.map((_, j) => Math.sign(i - j)),
      );
    }
    expect(Rational.max(...ascending)).toBe(ascending[6]);
    expect(Rational.min(...ascending)).toBe(ascending[0]);
    const half = [new Rational(1, 2), new Rational(2, 4)];
    expect(Rational.max(...half)).toBe(half[0]);
  });

  // Rounding goes towards negative infinity, not towards 0: -1/3 becomes -0.34 and -1/2 without
  // places becomes -1.
  it.each([
    ["1/8", undefined, "0.125"],
    ["1/3", undefined, "0.333333333333"],
    ["41/10", undefined, "4.1"],
    ["-5/1", undefined, "-5"],
    ["5/1", 2, "5.00"],
    ["1/1000", 2, "0.00"],
    ["-1/3", 2, "-0.34"],
    ["-1/2", 0, "-1"],
    ["1/0", 2, "Infinity"],
  ])("%s with %s places is written %s", (text, places, expected) => {
    expect(of(text).toDecimalString(places)).toBe(expected);
  });
});
