import {
  ContentChildren,
  Directive,
  EventEmitter,
  Input,
  inject,
  Output,
  type QueryList,
} from "@angular/core";
import { sleep } from "@/zirca/async";
import { ReorderAnimationDirective } from "./ReorderAnimationDirective";
import { ReorderAnimationService } from "./ReorderAnimationService";
import type { ReorderInfo } from "./reorderInfo";

/** Shows how a list was rearranged: each moved item slides from the place that it left to its new one. */
@Directive({ selector: "[uiReorderAnimationContainer]", exportAs: "uiReorderAnimationContainer" })
export class ReorderAnimationContainerDirective {
  private readonly service = inject(ReorderAnimationService);

  @ContentChildren(ReorderAnimationDirective, { descendants: true })
  reorderableItems?: QueryList<ReorderAnimationDirective>;

  /** Starts right after the screen's check, not a timer's turn later. */
  @Input("uiReorderAnimationSkipWait") skipWaitForFrame = false;
  /** In seconds. */
  @Input("uiReorderAnimationDuration") animationDuration = 0.5;
  /** Emits once for each item whose slide has ended or was cut short. */
  @Output("uiReorderAnimationEnd") readonly animationEnd = new EventEmitter<void>();

  /** Each new value starts an animation. */
  @Input("uiReorderInfo")
  set reorderInfo(reorderInfo: ReorderInfo | null | undefined) {
    if (reorderInfo && this.reorderableItems) this.onReorder(reorderInfo);
  }

  async onReorder(reorderInfo: ReorderInfo): Promise<void> {
    // The new order must be rendered first.
    await (this.skipWaitForFrame ? Promise.resolve() : sleep());
    this.cancelAnimations();
    const { service } = this;
    const items = this.reorderableItems?.toArray() ?? [];
    for (const item of items) item.previousElementRect = item.zIndexWhileAnimating = null;
    service.updateReorderElementRects(items, "current");
    service.updatePreviousElementRectsForReorderedItems(items, reorderInfo);
    service.updatePreviousElementRectsForNonReorderedItems(items, reorderInfo);
    this.animateListItems(items);
  }

  animateListItems(items: readonly ReorderAnimationDirective[]): void {
    for (const item of items) this.service.applyTranslation(item);
    for (const item of items) {
      if (item.translationApplied)
        item.slide(this.animationDuration, () => this.animationEnd.emit());
    }
  }

  cancelAnimations(): void {
    for (const item of this.reorderableItems ?? []) item.cancelAnimation();
  }
}
