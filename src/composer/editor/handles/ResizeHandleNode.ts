import type { ScenePointerDownEvent } from "@/duvane/scene/events";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { Direction } from "@/zirca/math/Direction";
import { ResizeRestriction } from "../../composition/PageElement";
import type { ElementSelectionNode } from "./ElementSelectionNode";
import { HandleNode } from "./HandleNode";
import { ResizeGesture } from "./ResizeGesture";

/** Sits on a side or a corner of the selection frame, and resizes the selection from there. */
export class ResizeHandleNode extends HandleNode {
  constructor(
    selectionNode: ElementSelectionNode,
    private readonly direction: Direction,
  ) {
    super(selectionNode, "resize");
    const { config } = this;
    const size = Direction.isCorner(direction)
      ? config.elementSelectionCornerResizeHandleSize
      : config.elementSelectionEdgeResizeHandleSize;
    this.setLook(
      size,
      config.elementSelectionResizeHandleIcon,
      config.elementSelectionResizeHandleIconSize,
    );
    this.onPointerDown.connect(this.handlePointerDown, this);
  }

  getDirection(): Direction {
    return this.direction;
  }

  isAllowed(restriction: ResizeRestriction): boolean {
    return (
      restriction !== ResizeRestriction.ONLY_HORIZONTAL || !Direction.isVertical(this.direction)
    );
  }

  protected place(): boolean {
    const { selectionNode: owner, direction } = this;
    const { x, y } = owner.getAnchor(direction);
    this.getTransform().setTranslate(x, y);
    this.setCursor(Direction.toCursor(Direction.fromAngle(owner.getOctant(direction)), true));
    return true;
  }

  protected override drawShape(context: AnyCanvasContext2D, growth: number): void {
    this.drawCustom(context, -growth, "rect");
  }

  private handlePointerDown(down: ScenePointerDownEvent): void {
    const { editor, selectionNode } = this;
    if (
      !this.isUsable() ||
      !selectionNode.isPrimarySelection() ||
      !editor.isSelectionAllowed("resize")
    )
      return;
    editor.gestures.drag(
      down,
      new ResizeGesture(selectionNode, this.direction, down, this.getCursor()),
    );
    down.stopPropagation();
  }
}
