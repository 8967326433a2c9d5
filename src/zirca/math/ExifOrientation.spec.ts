import { describe, expect, it } from "vitest";
import { Dimension } from "./Dimension";
import { ExifOrientation } from "./ExifOrientation";
import { ImmutableAffineTransform } from "./ImmutableAffineTransform";
import { Point } from "./Point";

describe("an EXIF orientation", () => {
  const stored = new Dimension(4, 3);

  /** Where the stored corners (0, 0) and (4, 0) are shown, as the EXIF standard draws them. */
  it.each([
    [ExifOrientation.NORMAL, "0 0", "4 0"],
    [ExifOrientation.FLIP_HORIZONTAL, "4 0", "0 0"],
    [ExifOrientation.ROTATE_180, "4 3", "0 3"],
    [ExifOrientation.FLIP_VERTICAL, "0 3", "4 3"],
    [ExifOrientation.TRANSPOSE, "0 0", "0 4"],
    [ExifOrientation.ROTATE_90, "3 0", "3 4"],
    [ExifOrientation.TRANSVERSE, "3 4", "3 0"],
    [ExifOrientation.ROTATE_270, "0 4", "0 0"],
  ])("%d turns a stored image upright and back", (orientation, topLeft, topRight) => {
    const transform = ExifOrientation.toTransform(orientation, stored);
    expect(new Point().transform(transform).toString()).toBe(topLeft);
    expect(new Point(4, 0).transform(transform).toString()).toBe(topRight);

    const upright = ExifOrientation.isSwap(orientation) ? stored.swap() : stored;
    const back = ExifOrientation.toInverseTransform(
      orientation,
      upright.getWidth(),
      upright.getHeight(),
    );
    expect(new ImmutableAffineTransform(transform).transform(back).isIdentity()).toBe(true);
    expect(ExifOrientation.fromTransform(transform)).toBe(orientation);
  });

  it("turns about the origin without a full size", () => {
    expect(ExifOrientation.toTransform(ExifOrientation.FLIP_HORIZONTAL, 4)).toMatchObject({
      m00: -1,
      dx: 0,
    });
  });

  it("is the identity when unknown", () => {
    expect(ExifOrientation.toTransform(ExifOrientation.UNDEFINED, stored)).toBe(
      ImmutableAffineTransform.identity,
    );
    expect(ExifOrientation.toTransform(9 as ExifOrientation, stored).isIdentity()).toBe(true);
  });

  it("is read off a transform with small errors, and off no other", () => {
    const { fromTransform } = ExifOrientation;
    expect(fromTransform(new ImmutableAffineTransform(0.9996, 0, 0, 1, 7, 8))).toBe(1);
    expect(fromTransform(ImmutableAffineTransform.createScale(2))).toBe(0);
  });
});
