import { round } from "../math";
import type { AffineTransform } from "./AffineTransform";
import { type DimensionLike, isDimensionLike } from "./DimensionLike";
import { ImmutableAffineTransform } from "./ImmutableAffineTransform";
import { MutableAffineTransform } from "./MutableAffineTransform";

/** The values of the EXIF orientation tag: how the stored pixels must be turned to be upright. */
export enum ExifOrientation {
  UNDEFINED = 0,
  NORMAL = 1,
  FLIP_HORIZONTAL = 2,
  ROTATE_180 = 3,
  FLIP_VERTICAL = 4,
  TRANSPOSE = 5,
  ROTATE_90 = 6,
  TRANSVERSE = 7,
  ROTATE_270 = 8,
}

/** The size of an image. Without it, or with a width alone, transforms turn about the origin. */
type SizeArgs = [size?: DimensionLike] | [width: number, height?: number];

/** Exact, unlike the sine and cosine of π/2, whose residues would blur the edges of drawn images. */
const QUARTER_TURN = new ImmutableAffineTransform(0, 1, -1, 0);

export namespace ExifOrientation {
  /** The quarter turns clockwise. */
  export function toAngle(orientation: ExifOrientation): 0 | 1 | 2 | 3 {
    switch (orientation) {
      case ExifOrientation.TRANSPOSE:
      case ExifOrientation.ROTATE_90:
        return 1;
      case ExifOrientation.ROTATE_180:
        return 2;
      case ExifOrientation.TRANSVERSE:
      case ExifOrientation.ROTATE_270:
        return 3;
      default:
        return 0;
    }
  }

  /** Whether the upright image has the stored height as its width. */
  export function isSwap(orientation: ExifOrientation): boolean {
    return toAngle(orientation) % 2 === 1;
  }

  export function isMirrorX(orientation: ExifOrientation): boolean {
    return (
      orientation === ExifOrientation.FLIP_HORIZONTAL ||
      orientation === ExifOrientation.TRANSPOSE ||
      orientation === ExifOrientation.TRANSVERSE
    );
  }

  export function isMirrorY(orientation: ExifOrientation): boolean {
    return orientation === ExifOrientation.FLIP_VERTICAL;
  }

  /** From stored to upright coordinates, for a stored image of the given size. */
  export function toTransform(orientation: ExifOrientation, ...size: SizeArgs): AffineTransform {
    if (isUpright(orientation)) return ImmutableAffineTransform.identity;
    const [x, y] = getCenter(...size);
    const transform = moveTo(orientation, x, y);
    mirror(transform, orientation);
    turn(transform, toAngle(orientation));
    return transform.translate(-x, -y);
  }

  /** From upright back to stored coordinates. The size is that of the upright image. */
  export function toInverseTransform(
    orientation: ExifOrientation,
    ...size: SizeArgs
  ): AffineTransform {
    if (isUpright(orientation)) return ImmutableAffineTransform.identity;
    const [x, y] = getCenter(...size);
    const transform = moveTo(orientation, x, y);
    turn(transform, (4 - toAngle(orientation)) % 4);
    mirror(transform, orientation);
    return transform.translate(-x, -y);
  }

  /** The orientation that turns and mirrors as the transform does, wherever it moves the image. */
  export function fromTransform(transform: AffineTransform): ExifOrientation {
    return ORIENTATIONS.get(toTurnKey(transform)) ?? ExifOrientation.UNDEFINED;
  }
}

function isUpright(orientation: ExifOrientation): boolean {
  return orientation === ExifOrientation.UNDEFINED || orientation === ExifOrientation.NORMAL;
}

function getCenter(...[size, height]: SizeArgs): [x: number, y: number] {
  if (isDimensionLike(size)) return [size.getWidth() / 2, size.getHeight() / 2];
  return size == null || height == null ? [0, 0] : [size / 2, height / 2];
}

function moveTo(orientation: ExifOrientation, x: number, y: number): MutableAffineTransform {
  const isSwap = ExifOrientation.isSwap(orientation);
  return MutableAffineTransform.createTranslate(isSwap ? y : x, isSwap ? x : y);
}

function mirror(transform: MutableAffineTransform, orientation: ExifOrientation): void {
  transform.scale(
    ExifOrientation.isMirrorX(orientation) ? -1 : 1,
    ExifOrientation.isMirrorY(orientation) ? -1 : 1,
  );
}

function turn(transform: MutableAffineTransform, quarterTurns: number): void {
  for (let i = 0; i < quarterTurns; i++) {
    transform.transform(QUARTER_TURN);
  }
}

function toTurnKey({ m00, m01, m10, m11 }: AffineTransform): string {
  return [m00, m01, m10, m11].map((entry) => round(entry, 3)).join(" ");
}

const ORIENTATIONS: ReadonlyMap<string, ExifOrientation> = new Map(
  [1, 2, 3, 4, 5, 6, 7, 8].map((orientation: ExifOrientation) => [
    toTurnKey(ExifOrientation.toTransform(orientation)),
    orientation,
  ]),
);
