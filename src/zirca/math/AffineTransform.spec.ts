import { describe, expect, it } from "vitest";
import { TransformType } from "./AffineTransform";
import { ImmutableAffineTransform } from "./ImmutableAffineTransform";
import { ImmutableVector2 } from "./ImmutableVector2";
import { MutableAffineTransform } from "./MutableAffineTransform";
import { Point } from "./Point";

function expectEntries(
  transform: { toJSON(): readonly number[] },
  expected: readonly number[],
): void {
  expect(transform.toJSON().map((entry) => Math.round(entry * 1e9) / 1e9 + 0)).toEqual(expected);
}

type AnyTransform = ImmutableAffineTransform | MutableAffineTransform;

describe.each([
  ["immutable", ImmutableAffineTransform],
  ["mutable", MutableAffineTransform],
])("an %s transform", (kind, Transform) => {
  const make = () => new Transform(1, 2, 3, 4, 5, 6);

  it("applies the last call first, as a canvas does", () => {
    const calls = (target: DOMMatrix) =>
      target
        .translate(10, 5)
        .rotate(30)
        .scale(2, 3)
        .multiply(new DOMMatrix([1, 2, 3, 4, 5, 6]));
    const transform = new Transform()
      .translate(10, 5)
      .rotate(Math.PI / 6)
      .scale(2, 3)
      .transform(make());
    const expected = Transform.fromDOMMatrix<AnyTransform>(calls(new DOMMatrix())).toJSON();
    transform.toJSON().forEach((entry, i) => {
      expect(entry).toBeCloseTo(expected[i]);
    });
  });

  it("undoes itself", () => {
    expectEntries(new Transform(2, 0, 0, 4, 6, 8).invert(), [0.5, 0, 0, 0.25, -3, -2]);
    expectEntries(make().inverseTransform(make()), [1, 0, 0, 1, 0, 0]);
  });

  it("refuses to invert what has lost a dimension and stays as it was", () => {
    const flat = new Transform(1, 2, 2, 4, 0, 0);
    expect(() => flat.invert()).toThrow(expect.objectContaining({ name: "IllegalStateError" }));
    expect(() => flat.inverseTransform(flat)).toThrow(
      expect.objectContaining({ name: "IllegalArgumentError", message: "Invalid matrix" }),
    );
    expect(flat.toJSON()).toEqual([1, 2, 2, 4, 0, 0]);
  });

  it("changes only when mutable, also when composed with itself", () => {
    const transform = make();
    const square = transform.transform(transform);
    expect(square === transform).toBe(kind === "mutable");
    expectEntries(square, [7, 10, 15, 22, 28, 40]);
  });

  it("reads scale and rotation off at any angle", () => {
    const transform = Transform.createTranslate<AnyTransform>(7, 8).rotate(2).scale(3);
    expect(transform.getScaleX()).toBeCloseTo(3);
    expect(transform.getScaleY()).toBeCloseTo(3);
    expect(transform.getRotation()).toBeCloseTo(2);
    expectEntries(transform.getTranslation(), [1, 0, 0, 1, 7, 8]);
    expectEntries(transform.getScale(), [3, 0, 0, 3, 0, 0]);
  });

  it("has a JSON form, and a text form to three decimals", () => {
    expect(Transform.fromJSON<AnyTransform>(make().toJSON()).equals(make())).toBe(true);
    expect(new Transform(0.12345, -0.0001, 0, 1, 10.5, -3).toString()).toBe("0.123 0 0 1 10.5 -3");
    expect(() => Transform.fromJSON<AnyTransform>([1, 2, 3, 4, 5] as never)).toThrow(
      "AffineTransform needs 6 entries but 5 given",
    );
  });
});

describe("a transform fitted to moved points", () => {
  const vectors = (...points: [number, number][]) => points.map((p) => new ImmutableVector2(...p));
  const { T, S, R, TS, TR, SR, TSR } = TransformType;
  const origin = new ImmutableVector2();
  const pivot = new ImmutableVector2(1, 2);

  it.each([
    ["T", T, origin, [1, 0, 0, 1, 0, 15]],
    ["S", S, pivot, [2, 0, 0, 2, -1, -2]],
    ["R", R, pivot, [0, 1, -1, 0, 3, 1]],
    ["TS", TS, origin, [2, 0, 0, 2, -5, 15]],
    ["TR", TR, origin, [0, 1, -1, 0, 5, 10]],
    ["SR", SR, pivot, [0, 2, -2, 0, 5, 0]],
    ["TSR", TSR, origin, [0, 2, -2, 0, 5, 5]],
  ])("two points, %s", (_, type, around, expected) => {
    const before = vectors([0, 0], [10, 0], [99, 99]);
    const after = vectors([5, 5], [5, 25], [0, 0]);
    expectEntries(ImmutableAffineTransform.estimate(before, after, type, around), expected);
  });

  it.each([
    ["TSR", TSR, [1, 0, 0, 1, -10, 20]],
    ["S", S, [2, 0, 0, 2, 0, 0]],
    ["R", R, [0, 1, -1, 0, 0, 0]],
    ["SR", SR, [0, 2, -2, 0, 0, 0]],
  ])("one point, %s", (_, type, expected) => {
    const [before, after] = [vectors([10, 0]), vectors([0, 20])];
    expectEntries(MutableAffineTransform.estimate(before, after, type), expected);
  });

  it("turns from the first point to the second also when they began in one place", () => {
    const [before, after] = [vectors([0, 0], [0, 0]), vectors([0, 0], [10, 0])];
    expectEntries(ImmutableAffineTransform.estimate(before, after, R), [0, -1, 1, 0, 0, 0]);
  });

  it("is a translation when the points coincide, and the identity without points", () => {
    const same = ImmutableAffineTransform.estimate(
      vectors([1, 1], [1, 1]),
      vectors([2, 4], [4, 4]),
    );
    expectEntries(same, [1, 0, 0, 1, 2, 3]);
    expect(ImmutableAffineTransform.estimate([], vectors([1, 1]))).toBe(
      ImmutableAffineTransform.identity,
    );
    const [first, second] = [MutableAffineTransform.estimate([], []), new MutableAffineTransform()];
    expect(first.equals(second)).toBe(true);
    expect(first.translateX(5).equals(MutableAffineTransform.estimate([], []))).toBe(false);
  });
});

describe("transforms", () => {
  it("compare by entries, whatever their kind", () => {
    const immutable = new ImmutableAffineTransform(1, 0, 0, 1, 5, 0);
    expect(immutable.equals(new MutableAffineTransform(1, -0, 0, 1, 5, 0))).toBe(true);
    expect(immutable.equals(new MutableAffineTransform(1, 0, 0, 1, 5, 1e-12))).toBe(false);
  });

  it("draw what they map", () => {
    const context = document.createElement("canvas").getContext("2d")!;
    context.scale(2, 2);
    const transform = MutableAffineTransform.createRotate(Math.PI / 2).translate(3, 4);
    transform.apply(context);
    const { a, b, c, d, e, f } = context.getTransform();
    const [x, y] = [a * 1 + c * 2 + e, b * 1 + d * 2 + f];
    const mapped = new Point(1, 2).transform(transform).scale(2);
    expect([x, y].map(Math.round)).toEqual([mapped.x, mapped.y].map(Math.round));
  });

  it("write read-outs into a transform that the caller keeps", () => {
    const kept = new MutableAffineTransform(1, 2, 3, 4, 5, 6);
    expect(new MutableAffineTransform(3, 0, 0, 4, 7, 8).getScale(kept)).toBe(kept);
    expectEntries(kept, [3, 0, 0, 4, 0, 0]);
  });
});
