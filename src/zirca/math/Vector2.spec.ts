/*
 * Runs one set of expectations against both vector classes, whose results must agree in their
 * numbers. The class and its kind come in as parameters, and the tests branch on the kind where
 * identity or error texts differ. A second group checks queries, mostly on fixed immutable
 * vectors.
 */
import { describe, expect, it } from "vitest";
import { ImmutableAffineTransform } from "./ImmutableAffineTransform";
import { ImmutableVector2 } from "./ImmutableVector2";
import { MutableVector2 } from "./MutableVector2";
import { Point } from "./Point";

type AnyVector = ImmutableVector2 | MutableVector2;

describe.each([
  ["immutable", ImmutableVector2],
  ["mutable", MutableVector2],
])("an %s vector", (kind, Vector) => {
  it.each([
    ["one number", new Vector(3), [3, 0]],
    ["a point", new Vector(new Point(2, 5)), [2, 5]],
    ["JSON", Vector.fromJSON<AnyVector>([1.5, -2]), [1.5, -2]],
    ["sub", new Vector(1, 2).sub(new Point(3, 5)), [-2, -3]],
    ["scale", new Vector(1, 2).scale(3), [3, 6]],
    ["rotate", new Vector(1, 2).rotate(Math.PI / 2), [-2, 1]],
    ["orthogonalize", new Vector(1, 2).orthogonalize(), [-2, 1]],
    ["cross", new Vector(1, 0).cross(new Vector(0, 1)), [-1, 1]],
    ["normalize", new Vector(3, 4).normalize(), [0.6, 0.8]],
    ["round", new Vector(2.5, -2.5).round(), [3, -2]],
  ])("%s", (_, vector, [x, y]) => {
    expect(vector).toBeInstanceOf(Vector);
    // In floating point cos(π/2) is tiny but not 0, so rotate misses whole numbers by a hair and
    // an exact comparison would fail.
    expect(vector.x).toBeCloseTo(x);
    expect(vector.y).toBeCloseTo(y);
  });

  it("changes only when mutable", () => {
    const vector = new Vector(1, 2);
    // The components go from (1, 2) to (2, 3) and then to (3, 2). A mutable vector takes both
    // steps itself, so the chain returns the same object.
    const moved = vector.translate(1, 1).swap();
    expect(moved === vector).toBe(kind === "mutable");
    expect(vector.toJSON()).toEqual(kind === "mutable" ? [3, 2] : [1, 2]);
  });

  it("maps through a transform and back", () => {
    // Forward, x = 1·3 + 3·4 + 5 = 20 and y = 2·3 + 4·4 + 6 = 28. The way back subtracts (5, 6)
    // and divides by the determinant 1·4 - 2·3 = -2.
    const transform = new ImmutableAffineTransform(1, 2, 3, 4, 5, 6);
    const vector = new Vector(3, 4).transform(transform);
    expect(vector.toString()).toBe("[ 20, 28 ]");
    expect(vector.inverseTransform(transform).toJSON()).toEqual([3, 4]);
  });

  it("stays as it was when an operation fails", () => {
    const origin = new Vector();
    expect(() => origin.normalize()).toThrow(
      kind === "mutable" ? "Can't normalize origin vector" : "Can't normalize vector with length 0",
    );
    expect(() => origin.inverseTransform(ImmutableAffineTransform.createScale(0))).toThrow(
      "Matrix determinant is 0",
    );
    expect(origin.isOrigin()).toBe(true);
    expect(() => Vector.fromJSON<AnyVector>([1, 2, 3] as never)).toThrow(
      "Expected exactly two values",
    );
  });
});

describe("vectors", () => {
  it("measure angles from the y axis towards the x axis", () => {
    expect(new ImmutableVector2(0, 1).getAngle()).toBe(0);
    expect(new ImmutableVector2(1, 0).getAngle()).toBe(Math.PI / 2);
    // The first angle is π and the other lies just above -π, so the unwrapped difference is almost
    // 2π rather than about 0.
    expect(new ImmutableVector2(0, -1).getAngle(new Point(-0.0001, -1))).toBeCloseTo(
      2 * Math.PI,
      3,
    );
  });

  it("compare by components, whatever their kind, but not with points", () => {
    const vector = new ImmutableVector2(1, 2);
    expect(vector.equals(new MutableVector2(1, 2))).toBe(true);
    // isEqual compares the equals functions themselves before any component, so matching numbers
    // are not enough.
    expect(vector.equals(new Point(1, 2))).toBe(false);
  });

  it("measure distances to vectors and to numbers, and refill", () => {
    const vector = new MutableVector2().set(new Point(3, 4));
    expect([
      vector.getLength(),
      vector.getDistance(3, 0),
      vector.getDistance(vector.clone()),
    ]).toEqual([5, 4, 0]);
    expect(vector.set(0, 7).toJSON()).toEqual([0, 7]);
  });
});
