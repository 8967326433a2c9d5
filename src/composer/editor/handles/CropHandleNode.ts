import type { ScenePointerDownEvent } from "@/duvane/scene/events";
import { followPress } from "@/duvane/scene/SceneElement";
import { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import { PictureElementNode } from "../../rendering/picture/PictureElementNode";
import type { ElementSelectionNode } from "./ElementSelectionNode";
import { HandleNode } from "./HandleNode";

/** Moves a picture within its frame, where dragging its body would move the element. */
export class CropHandleNode extends HandleNode {
  constructor(selectionNode: ElementSelectionNode) {
    super(selectionNode, "crop");
    const { config } = this;
    this.setLook(
      config.elementSelectionMoveHandleSize,
      config.elementSelectionMoveHandleIcon,
      config.elementSelectionMoveHandleIconSize,
      false,
    );
    this.setCursor("all-scroll");
    this.onPointerDown.connect(this.handlePointerDown, this);
    // It lies in the middle of the photo, for which a press that moves nothing is meant.
    this.onTap.connect(selectionNode.passTapOn, selectionNode);
  }

  protected place(): boolean {
    const { editor } = this;
    const node = this.getElementNode();
    if (!(node instanceof PictureElementNode) || node.hasError()) return false;
    const element = node.getPageElement();
    return (
      editor.selection.elements.length === 1 &&
      editor.isAllowed(element, "move") &&
      !element.isMaximized() &&
      node.getPictureAreaNode().isCropAllowed() &&
      element.getEffectiveCropping().hasEffect()
    );
  }

  /** The press is the picture's, which so has both fingers of a pinch when the other one lies beside the handle. */
  private handlePointerDown(down: ScenePointerDownEvent): void {
    const node = this.getElementNode();
    const input = down.getOrigPointerEvent();
    if (!(node instanceof PictureElementNode && input instanceof PointerDownEvent)) return;
    if (!this.isUsable()) return;
    const picture = node.getPictureAreaNode();
    picture.onPointerDown.emit(followPress(picture, input));
    down.stopPropagation();
  }
}
