import type { DragDropDirective } from "@/vrx-ui/drag/DragDropDirective";
import { sleep } from "@/zirca/async";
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

  handleHold(previewIndex: number, down: PointerDownEvent): void {
    if (this.isTouchDevice && this.editor.isOverviewShown()) this.pickUp(previewIndex, down);
  }

  handlePress(previewIndex: number, down: PointerDownEvent): void {
    if (down.isTouch() || !this.editor.isOverviewShown()) return;
    const moves = down.onPointerMove.subscribe((move) => {
      if (Math.hypot(move.getX() - down.getX(), move.getY() - down.getY()) < SLIP) return;
      moves.unsubscribe();
      this.pickUp(previewIndex, down);
    });
  }

  private async pickUp(previewIndex: number, down: PointerDownEvent): Promise<void> {
    const preview = down.getTarget().valueOf().getBoundingClientRect();
    let isPressed = true;
    down.onPointerEnd.connect(() => {
      isPressed = false;
    });
    this.editor.beginRearranging();
    // What is carried is a copy of the grid's item, which first has to take its image from the cache.
    await sleep();
    if (!isPressed) return;
    const draggable = this.editor.getDraggableElementForDraggingInitiatedInView(
      previewIndex,
      preview,
      { x: down.getX() },
    );
    draggable?.pickUp(down);
  }
}
