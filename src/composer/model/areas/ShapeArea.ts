import type { Path } from "@/duvane/geometry/Path";
import type { Shape } from "@/duvane/shape/Shape";
import type { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { CutmaskArea } from "./CutmaskArea";
import { ViewArea } from "./ViewArea";

/** A vector shape: a cover material, the white of a page, the line of a fold. */
export class ShapeArea extends ViewArea {
  constructor(
    targetArea: Rectangle,
    private readonly shape: Shape,
    private readonly scaleLineWidth = true,
    rotation = 0,
    private readonly scale = 1,
    ...args: [
      mirrorX?: boolean,
      mirrorY?: boolean,
      clipping?: Path | null,
      cutmask?: CutmaskArea | null,
    ]
  ) {
    super(targetArea, rotation, ...args);
  }

  getShape(): Shape {
    return this.shape;
  }

  /** Whether lines and patterns grow with the view, or else keep their size on the screen. */
  isScaleLineWidth(): boolean {
    return this.scaleLineWidth;
  }

  /** About the centre. It sets the size of a fill pattern. */
  getScale(): number {
    return this.scale;
  }

  /** From the coordinates of the shape and its clipping to those of the view. */
  getShapeTransform(): ImmutableAffineTransform {
    const { scale } = this;
    return this.place(this.isMirrorX() ? -scale : scale, this.isMirrorY() ? -scale : scale);
  }
}
