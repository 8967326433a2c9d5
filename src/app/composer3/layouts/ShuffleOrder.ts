interface Choice {
  readonly layoutId: string;
}

/** Hands out each layout once, in random order, before any comes again. */
export class ShuffleOrder<Preview extends Choice> {
  /** Taken from the end. */
  private shuffledLayouts: Preview[] = [];

  get isEmpty(): boolean {
    return this.shuffledLayouts.length === 0;
  }

  clear(): void {
    this.shuffledLayouts = [];
  }

  /** Leaves the selected layout out. */
  refresh(previews: readonly Preview[], selectedLayoutId: string | null): void {
    const others = previews.filter(({ layoutId }) => layoutId !== selectedLayoutId);
    this.shuffledLayouts = Array.from(
      { length: others.length },
      () => others.splice(Math.floor(Math.random() * others.length), 1)[0],
    );
  }

  /** With the last one a new round is drawn, which starts at the layout that this one replaces. */
  take(previews: readonly Preview[], selectedLayoutId: string | null): Preview | undefined {
    const next = this.shuffledLayouts.pop();
    if (this.isEmpty) {
      this.refresh(previews, selectedLayoutId);
      const selected = previews.find(({ layoutId }) => layoutId === selectedLayoutId);
      if (selected) this.shuffledLayouts.push(selected);
    }
    return next;
  }
}
