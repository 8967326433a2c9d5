import { Injectable } from "@angular/core";
import { sleep } from "@/zirca/async";
import type { ReorderAnimationDirective } from "./ReorderAnimationDirective";
import type { ReorderInfo } from "./reorderInfo";

type Items = readonly ReorderAnimationDirective[];

/** Finds from where each item of a rearranged list has to slide to its new place. */
@Injectable({ providedIn: "root" })
export class ReorderAnimationService {
  updateReorderElementRects(items: Items, which: "previous" | "current"): void {
    for (const item of items) this.updateReorderElementRect(item, which);
  }

  updateReorderElementRect(item: ReorderAnimationDirective, which: "previous" | "current"): void {
    if (item.animationDisabled) return;
    const rectangle = item.element.getBoundingClientRect();
    if (which === "previous") item.previousElementRect = rectangle;
    else item.currentElementRect = rectangle;
  }

  /** The places stay where they were, so the one that an item left is measured on what stands there now. */
  updatePreviousElementRectsForReorderedItems(items: Items, reorderInfo: ReorderInfo): void {
    for (const [index, { from, to }] of reorderInfo.entries()) {
      const item = items[to];
      if (!item) continue;
      if (index === 0) item.zIndexWhileAnimating = 9999;
      if (items[from]) item.previousElementRect = items[from].element.getBoundingClientRect();
    }
  }

  updatePreviousElementRectsForNonReorderedItems(items: Items, reorderInfo: ReorderInfo): void {
    const moved = new Set(reorderInfo.map(({ to }) => to));
    for (const [index, item] of items.entries()) {
      if (!moved.has(index)) item.previousElementRect = item.currentElementRect;
    }
  }

  /** Puts the item back to where it stood. */
  applyTranslation(item: ReorderAnimationDirective): void {
    if (item.animationDisabled) return;
    const { previousElementRect: from, currentElementRect: to, element } = item;
    item.translationApplied = !!from && !!to && (from.left !== to.left || from.top !== to.top);
    if (!from || !to || !item.translationApplied) return;
    element.style.transform += ` translate(${from.left - to.left}px, ${from.top - to.top}px)`;
  }

  async allReorderItemViewsInitialized$(items: Items): Promise<void> {
    while (!items.every(({ viewInitialized }) => viewInitialized)) await sleep(10);
  }
}
