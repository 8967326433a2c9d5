import type { ScenePointerDownEvent } from "@/duvane/scene/events";
import { toDegrees } from "@/zirca/math";
import { Direction } from "@/zirca/math/Direction";
import { AntennaHandleNode } from "./AntennaHandleNode";
import type { ElementSelectionNode } from "./ElementSelectionNode";
import { RotateGesture } from "./RotateGesture";

const { NORTH, NORTH_EAST, EAST, SOUTH_EAST, SOUTH, SOUTH_WEST, WEST, NORTH_WEST } = Direction;
const CORNERS = [NORTH_EAST, NORTH_WEST, SOUTH_EAST, SOUTH_WEST];
// The middle of a short side comes first.
const LANDSCAPE_DIRECTIONS = [EAST, WEST, ...CORNERS, NORTH, SOUTH];
const PORTRAIT_DIRECTIONS = [NORTH, ...CORNERS, EAST, WEST, SOUTH];

/** Turns the selected elements, each about its own centre. */
export class RotateHandleNode extends AntennaHandleNode {
  constructor(selectionNode: ElementSelectionNode) {
    super(selectionNode, "rotate");
    const { config } = this;
    this.setLook(
      config.elementSelectionRotateHandleSize,
      config.elementSelectionRotateHandleIcon,
      config.elementSelectionRotateHandleIconSize,
    );
    this.onPointerDown.connect(this.handlePointerDown, this);
  }

  protected getDirections(): readonly Direction[] {
    const element = this.getPageElement();
    const isOnItsSide = Math.round(toDegrees(element.getRotation()) / 90) % 2 === 1;
    const isWide = element.getWidth() > element.getHeight();
    return isWide !== isOnItsSide ? LANDSCAPE_DIRECTIONS : PORTRAIT_DIRECTIONS;
  }

  protected isInsideAllowed(): boolean {
    return false;
  }

  /** Across the stem: the way that the handle travels. */
  protected getHandleCursor(octant: number): string {
    return Direction.toCursor(Direction.fromAngle(octant + 2), true);
  }

  private handlePointerDown(down: ScenePointerDownEvent): void {
    const { editor, selectionNode } = this;
    if (
      !this.isUsable() ||
      !selectionNode.isPrimarySelection() ||
      !editor.isSelectionAllowed("rotate")
    )
      return;
    const { dx, dy } = this.getTransform();
    editor.gestures.drag(down, new RotateGesture(selectionNode, down, Math.atan2(dx, dy)));
    down.stopPropagation();
  }
}
