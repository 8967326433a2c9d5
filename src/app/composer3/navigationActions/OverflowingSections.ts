export type SectionKey =
  "undoRedo" | "cutAndPaste" | "delete" | "layer" | "mirror" | "reorderButtons";

export interface SectionBar {
  getWidth(): number;
  /** Nothing for a section that isn't on screen. */
  measure(key: SectionKey): number | undefined;
  /** Draws the bar at once, for the next measurement. */
  update(hidden: readonly SectionKey[]): void;
}

/** Decides which sections of a toolbar give way when it is too wide, and when they come back. */
export class OverflowingSections {
  /** Those that may still be hidden, the next one first. */
  private visibleElements: SectionKey[] = ["mirror", "layer", "cutAndPaste", "delete"];
  /** The last one comes back first. */
  readonly hiddenElements: SectionKey[] = [];
  /** Estimates, until a section has been measured. */
  private readonly elementsWidth: Partial<Record<SectionKey, number>> = {
    layer: 100,
    cutAndPaste: 150,
    delete: 50,
    undoRedo: 100,
  };

  constructor(private readonly bar: SectionBar) {}

  setOrderOfHide(keys: readonly SectionKey[]): void {
    this.visibleElements = keys.filter((key) => !this.hiddenElements.includes(key));
  }

  fit(availableWidth: number): void {
    this.hideElementsIfNeeded(availableWidth);
    this.showElementsIfPossible(availableWidth);
  }

  private hideElementsIfNeeded(availableWidth: number): void {
    while (this.visibleElements.length > 0) {
      const [key] = this.visibleElements;
      this.elementsWidth[key] = this.bar.measure(key) ?? this.elementsWidth[key];
      if (!this.elementsWidth[key] || this.bar.getWidth() <= availableWidth) return;
      this.hiddenElements.push(this.visibleElements.shift()!);
      this.bar.update([...this.hiddenElements]);
    }
  }

  private showElementsIfPossible(availableWidth: number): void {
    while (this.hiddenElements.length > 0) {
      const width = this.elementsWidth[this.hiddenElements.at(-1)!];
      if (!width || this.bar.getWidth() + width >= availableWidth) return;
      this.visibleElements.unshift(this.hiddenElements.pop()!);
      this.bar.update([...this.hiddenElements]);
    }
  }
}
