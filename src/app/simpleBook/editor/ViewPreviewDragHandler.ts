import type { DragDropDirective } from "@/vrx-ui/drag/DragDropDirective";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";

/** Pixels that a pressed mouse may slip and still click. */
const SLIP = 10;

export interface RearrangeableOverview {
  isOverviewShown(): boolean;
  /** Shows the rearrange grid before it returns. */
  beginRearranging(): void;
  getDraggableElementForDraggingInitiatedInView(
    previewIndex: number,
    preview: DOMRect,
    start: { readonly x: number },
  ): DragDropDirective | undefined;
}

/** Leads from the overview into rearranging: a mouse by dragging a page away, a finger by resting on one. */
export class ViewPreviewDragHandler {
  constructor(
    private readonly editor: RearrangeableOverview,
    private readonly isTouchDevice: boolean,
  ) {}

  handleHold(): void {
    if (this.isTouchDevice && this.editor.isOverviewShown()) this.editor.beginRearranging();
  }

  handlePress(previewIndex: number, down: PointerDownEvent): void {
    if (down.isTouch() || !this.editor.isOverviewShown()) return;
    const preview = down.getTarget().valueOf().getBoundingClientRect();
    const start = { x: down.getX() };
    const moves = down.onPointerMove.subscribe((move) => {
      if (Math.hypot(move.getX() - down.getX(), move.getY() - down.getY()) < SLIP) return;
      moves.unsubscribe();
      this.editor.beginRearranging();
      this.editor
        .getDraggableElementForDraggingInitiatedInView(previewIndex, preview, start)
        ?.pickUp(down);
    });
  }
}
