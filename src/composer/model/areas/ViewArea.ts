import type { Path } from "@/duvane/geometry/Path";
import { cacheResult } from "@/zirca/cache";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { CutmaskArea } from "./CutmaskArea";

/** The optional arguments that most kinds of area end with. */
export type ViewAreaArgs = [
  rotation?: number,
  mirrorX?: boolean,
  mirrorY?: boolean,
  clipping?: Path | null,
  cutmask?: CutmaskArea | null,
  opacity?: number,
];

/**
 * One immutable layer of a view. Its own coordinates run from (0, 0) to the size of the target
 * rectangle, in millimetres; it is mirrored and turned about its centre.
 */
export class ViewArea {
  constructor(
    private readonly targetArea: Rectangle,
    private readonly rotation = 0,
    private readonly mirrorX = false,
    private readonly mirrorY = false,
    private readonly clipping: Path | null = null,
    private readonly cutmask: CutmaskArea | null = null,
    private readonly opacity = 1,
  ) {}

  /** Its x and y are the area's centre in the view, not a corner. */
  getTargetArea(): Rectangle {
    return this.targetArea;
  }

  /** In radians, clockwise. */
  getRotation(): number {
    return this.rotation;
  }

  isMirrorX(): boolean {
    return this.mirrorX;
  }

  isMirrorY(): boolean {
    return this.mirrorY;
  }

  /** In the area's own coordinates. */
  getClipping(): Path | null {
    return this.clipping;
  }

  /** The area shows only where this image is opaque. */
  getCutmask(): CutmaskArea | null {
    return this.cutmask;
  }

  getOpacity(): number {
    return this.opacity;
  }

  /** From the area's own coordinates to those of the view. */
  @cacheResult
  getViewTransform(): ImmutableAffineTransform {
    return this.place(this.mirrorX ? -1 : 1, this.mirrorY ? -1 : 1);
  }

  /** The way into the view for content that is scaled about the centre. */
  protected place(scaleX: number, scaleY: number): ImmutableAffineTransform {
    const target = this.targetArea;
    return ImmutableAffineTransform.createTranslate(target.getX(), target.getY())
      .rotate(this.rotation)
      .scale(scaleX, scaleY)
      .translate(-target.getWidth() / 2, -target.getHeight() / 2);
  }
}
