import { Direction } from "@/zirca/math/Direction";
import type { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { SceneNode } from "./SceneNode";

/**
 * A node that lies on one side of its origin. The direction names that side, for a node that draws
 * from its origin to its width and height.
 */
export abstract class AlignedNode extends SceneNode {
  private alignment = Direction.SOUTH_EAST;

  abstract getWidth(): number;
  abstract getHeight(): number;

  getAlignment(): Direction {
    return this.alignment;
  }

  setAlignment(alignment: Direction): void {
    if (alignment === this.alignment) return;
    this.alignment = alignment;
    this.invalidate();
  }

  override alignNode(sceneTransform: MutableAffineTransform): void {
    const { alignment } = this;
    if (alignment === Direction.SOUTH_EAST) return;
    sceneTransform.translate(
      -this.getWidth() * getShift(alignment, Direction.WEST, Direction.EAST),
      -this.getHeight() * getShift(alignment, Direction.NORTH, Direction.SOUTH),
    );
  }
}

function getShift(alignment: Direction, before: Direction, after: Direction): number {
  if ((alignment & before) !== 0) return 1;
  return (alignment & after) !== 0 ? 0 : 0.5;
}
