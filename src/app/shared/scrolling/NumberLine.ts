export interface Neighbor {
  readonly index: number;
  readonly position: number;
}

/** Items of known sizes, one after the other. */
export class NumberLine {
  private sizes: readonly number[] = [];
  /** Where each item starts, and then the total. */
  private positions: readonly number[] = [0];

  /** Lists are told apart by identity, so that a long one is not read at every check. */
  updateIfChanged(sizes: readonly number[] = []): boolean {
    if (sizes === this.sizes) return false;
    this.update(sizes);
    return true;
  }

  update(sizes: readonly number[]): void {
    let total = 0;
    this.sizes = sizes;
    this.positions = [0, ...sizes.map((size) => (total += size))];
  }

  /** The start and the end of the item that holds the position; of the nearest item where none does. */
  findNeighbors(position: number): { readonly previous: Neighbor; readonly next: Neighbor } {
    const { positions } = this;
    let [min, max] = [0, positions.length - 1];
    if (position <= 0) max = Math.min(max, 1);
    while (max - min > 1) {
      const pivot = min + Math.ceil((max - min) / 2);
      if (position < positions[pivot]!) max = pivot;
      else min = pivot;
    }
    return {
      previous: { index: min, position: positions[min]! },
      next: { index: max, position: positions[max]! },
    };
  }

  getLastPosition(): number {
    return this.positions.at(-1)!;
  }
}
