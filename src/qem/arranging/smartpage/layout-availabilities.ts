/** How many layouts there are for each number of pictures. */
export class LayoutAvailabilities {
  /** The picture count of each layout, rising. */
  private counts: readonly number[];

  constructor(counts: readonly number[]) {
    this.counts = [...counts].sort((a, b) => a - b);
  }

  get(pictureCount: number): number {
    return this.accumulateLayoutCount(pictureCount, pictureCount);
  }

  hasLayouts(pictureCount: number): boolean {
    return this.counts.includes(pictureCount);
  }

  /** 0 without layouts, as the maximum. */
  getMinPictureCount(): number {
    return this.counts[0] ?? 0;
  }

  getMaxPictureCount(): number {
    return this.counts.at(-1) ?? 0;
  }

  /** How many frames stay empty at most when a page takes the next larger layout. */
  getMaxEmptyCount(): number {
    return Math.max(0, ...this.counts.slice(1).map((count, i) => count - this.counts[i] - 1));
  }

  accumulateLayoutCount(min: number, max = Infinity): number {
    return this.counts.filter((count) => count >= min && count <= max).length;
  }

  /** Layouts with more pictures stop counting. */
  reduce(max: number): void {
    this.counts = this.counts.filter((count) => count <= max);
  }

  /** Only upwards: a layout with fewer frames would lose pictures. */
  findNextAvailability(pictureCount: number): number | null {
    return this.counts.find((count) => count >= pictureCount) ?? null;
  }

  /** Of the layouts that have pictures. */
  findNearestAvailability(wanted: number): number | null {
    const above = this.findNextAvailability(Math.max(1, wanted));
    const below = this.counts.findLast((count) => count >= 1 && count < wanted) ?? null;
    if (above === null || below === null) return above ?? below;
    return above - wanted < wanted - below ? above : below;
  }
}
