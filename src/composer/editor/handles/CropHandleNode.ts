import type { SceneTransformStartEvent } from "@/duvane/scene/events";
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
    this.onTransformStart.connect(this.handleTransformStart, this);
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
      element.isCropAllowed() &&
      element.getEffectiveCropping().hasEffect()
    );
  }

  private handleTransformStart(start: SceneTransformStartEvent): void {
    const node = this.getElementNode();
    if (!(node instanceof PictureElementNode) || !this.isUsable()) return;
    this.editor.startTransform(start, node.getPictureAreaNode());
    start.stopPropagation();
  }
}
