import type { LayoutPreview } from "./LayoutsService";

/** Hands out each layout once, in random order, before any comes again. */
export class ShuffleOrder {
  private waiting: LayoutPreview[] = [];

  reset(): void {
    this.waiting = [];
  }

  /** Never the one that is applied already. */
  next(
    previews: readonly LayoutPreview[],
    selectedLayoutId: string | null,
  ): LayoutPreview | undefined {
    const isOther = (preview: LayoutPreview) => preview.layoutId !== selectedLayoutId;
    this.waiting = this.waiting.filter(isOther);
    if (this.waiting.length === 0) this.waiting = previews.filter(isOther);
    return this.waiting.splice(Math.floor(Math.random() * this.waiting.length), 1)[0];
  }
}
