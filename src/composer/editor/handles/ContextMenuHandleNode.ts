import type { SceneTapEvent } from "@/duvane/scene/events";
import { Direction } from "@/zirca/math/Direction";
import { AntennaHandleNode } from "./AntennaHandleNode";
import type { ElementSelectionNode } from "./ElementSelectionNode";

const { NORTH, NORTH_EAST, EAST, SOUTH_EAST, SOUTH, SOUTH_WEST, WEST, NORTH_WEST } = Direction;
const DIRECTIONS = [NORTH_EAST, NORTH_WEST, SOUTH_EAST, SOUTH_WEST, EAST, WEST, NORTH, SOUTH];

/** Asks for the menu of the selection, where there is no right mouse button for that. */
export class ContextMenuHandleNode extends AntennaHandleNode {
  constructor(selectionNode: ElementSelectionNode) {
    super(selectionNode, null);
    const { config } = this;
    this.setLook(
      config.elementSelectionMenuHandleSize,
      config.elementSelectionMenuHandleIcon,
      config.elementSelectionMenuHandleIconSize,
      false,
    );
    this.onTap.connect(this.handleTap, this);
    this.onPointerDown.connect((down) => {
      if (this.isUsable()) down.stopPropagation();
    });
  }

  protected getDirections(): readonly Direction[] {
    return DIRECTIONS;
  }

  protected isInsideAllowed(): boolean {
    return true;
  }

  protected getHandleCursor(): string {
    return "pointer";
  }

  protected override place(width: number, height: number): boolean {
    return !this.editor.onElementContextMenu.isEmpty() && super.place(width, height);
  }

  private handleTap(tap: SceneTapEvent): void {
    if (!this.isUsable()) return;
    this.editor.onElementContextMenu.emit(tap.getPosition());
    tap.stopPropagation();
  }
}
