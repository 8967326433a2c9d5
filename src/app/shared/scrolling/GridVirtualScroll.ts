import { type CdkVirtualScrollViewport, VIRTUAL_SCROLL_STRATEGY } from "@angular/cdk/scrolling";
import { Directive, effect, inject, input, numberAttribute, untracked } from "@angular/core";
import type { GridContainer } from "./GridContainer";
import { type ViewportLayout, ViewportStrategy } from "./ViewportStrategy";

/** Renders whole rows. They are as high as a rendered cell; before there is one, as a cell is wide. */
class GridVirtualScrollStrategy extends ViewportStrategy {
  private rowPitch = 0;
  /** Asked for before the viewport had a size to scroll in. */
  private wantedIndex: number | null = null;

  constructor(private readonly settings: GridVirtualScroll) {
    super();
  }

  override scrollToIndex(index: number, behavior: ScrollBehavior): void {
    const isReady = this.viewport && this.settings.gridContainer()?.nativeElement.firstElementChild;
    this.wantedIndex = isReady ? null : index;
    if (!isReady) return;
    const row = Math.floor(Math.max(0, index) / this.columns);
    this.viewport?.scrollToOffset(row * this.measureRow(), behavior);
  }

  override onContentRendered(): void {
    if (this.measureRow() !== this.rowPitch) this.updateRenderedRange();
    else if (this.wantedIndex !== null) this.scrollToIndex(this.wantedIndex, "auto");
  }

  protected layOut(viewport: CdkVirtualScrollViewport): ViewportLayout {
    const { columns, settings } = this;
    const pitch = this.measureRow();
    this.rowPitch = pitch;
    const count = viewport.getDataLength();
    const rows = Math.ceil(count / columns);
    const scrolled = viewport.measureScrollOffset();
    const buffer = Math.max(settings.minBuffer(), settings.maxBuffer());
    const rowAt = (position: number) =>
      Math.max(0, Math.min(Math.floor(position / pitch), rows - 1));
    const first = rowAt(scrolled - buffer);
    const last = rowAt(scrolled + viewport.getViewportSize() + buffer);
    return {
      totalSize: Math.max(0, rows * pitch - this.gap),
      start: first * columns,
      end: Math.min(count, (last + 1) * columns),
      offset: first * pitch,
      firstVisible: rowAt(scrolled) * columns,
    };
  }

  private get columns(): number {
    return Math.max(1, this.settings.gridContainer()?.gridElementsPerGroup() ?? 1);
  }

  private get gap(): number {
    return this.settings.gridContainer()?.gridGapSize() ?? 0;
  }

  /** From the top of one row to that of the next. */
  private measureRow(): number {
    const grid = this.settings.gridContainer()?.nativeElement;
    const height = grid?.firstElementChild?.getBoundingClientRect().height;
    const pitch = height ? height + this.gap : ((grid?.clientWidth ?? 0) + this.gap) / this.columns;
    // Fractions that differ from row to row must not count as a change.
    return Math.abs(pitch - this.rowPitch) < 0.01 ? this.rowPitch : Math.max(1, pitch);
  }
}

/** Scrolls a `ui-grid` of which only the rows near the visible ones exist. */
@Directive({
  selector: "cdk-virtual-scroll-viewport[gridScroll]",
  providers: [
    { provide: VIRTUAL_SCROLL_STRATEGY, useFactory: () => inject(GridVirtualScroll).strategy },
  ],
})
export class GridVirtualScroll {
  /** Pixels. */
  readonly minBuffer = input(100, { transform: numberAttribute });
  readonly maxBuffer = input(200, { transform: numberAttribute });
  readonly gridContainer = input<GridContainer>();
  readonly strategy: ViewportStrategy = new GridVirtualScrollStrategy(this);

  constructor() {
    effect(() => {
      const grid = this.gridContainer();
      void [this.minBuffer(), this.maxBuffer(), grid?.gridElementsPerGroup(), grid?.gridGapSize()];
      untracked(() => this.strategy.updateRenderedRange());
    });
  }
}
