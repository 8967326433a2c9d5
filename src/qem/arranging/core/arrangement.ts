import type { LayoutMapping } from "../smartpage/layout-mapping";

/** The layouts of a book's inner pages with their pictures, in page order; null for a page that stays empty. */
export class Arrangement {
  readonly layouts: (LayoutMapping | null)[] = [];

  /** A double page counts as two. */
  constructor(readonly singlePageCount: number) {}

  addLayouts(layouts: readonly (LayoutMapping | null)[]): void {
    this.layouts.push(...layouts);
  }

  getLayoutCount(): number {
    return this.layouts.length;
  }

  getLayout(index: number): LayoutMapping | null {
    return this.layouts[index] ?? null;
  }
}
