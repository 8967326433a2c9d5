import {
  ContentChildren,
  Directive,
  EventEmitter,
  Input,
  Output,
  type QueryList,
} from "@angular/core";
import { sleep } from "@/zirca/async";
import { ReorderAnimationDirective } from "./ReorderAnimationDirective";
import type { ReorderInfo } from "./reorderInfo";

/** Shows how a list was rearranged: each moved item slides from the place that it left to its new one. */
@Directive({ selector: "[uiReorderAnimationContainer]", exportAs: "uiReorderAnimationContainer" })
export class ReorderAnimationContainerDirective {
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
    const items = this.reorderableItems?.toArray() ?? [];
    // The places stay where they were, so the one that an item left is measured on what stands there now.
    const places = items.map(({ element }) => element.getBoundingClientRect());
    for (const [index, { from, to }] of reorderInfo.entries()) {
      if (!places[from] || !places[to] || items[to].animationDisabled) continue;
      const offset = { x: places[from].x - places[to].x, y: places[from].y - places[to].y };
      if (offset.x === 0 && offset.y === 0) continue;
      items[to].cancelAnimation();
      items[to].slide(offset, this.animationDuration, index === 0, () => this.animationEnd.emit());
    }
  }

  cancelAnimations(): void {
    for (const item of this.reorderableItems ?? []) item.cancelAnimation();
  }
}
