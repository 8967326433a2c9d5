import type { CdkVirtualScrollViewport, VirtualScrollStrategy } from "@angular/cdk/scrolling";
import { distinctUntilChanged, Subject } from "rxjs";

/** What a viewport is to show at one scroll offset. Lengths are pixels along the direction of scrolling. */
export interface ViewportLayout {
  readonly totalSize: number;
  readonly start: number;
  /** The index after the last rendered item. */
  readonly end: number;
  /** Where the first rendered item starts. */
  readonly offset: number;
  readonly firstVisible: number;
}

/** Keeps a viewport at the layout that a subclass computes. */
export abstract class ViewportStrategy implements VirtualScrollStrategy {
  private readonly scrolledIndex = new Subject<number>();
  readonly scrolledIndexChange = this.scrolledIndex.pipe(distinctUntilChanged());
  protected viewport: CdkVirtualScrollViewport | null = null;

  protected abstract layOut(viewport: CdkVirtualScrollViewport): ViewportLayout;

  attach(viewport: CdkVirtualScrollViewport): void {
    this.viewport = viewport;
    this.updateRenderedRange();
  }

  detach(): void {
    this.scrolledIndex.complete();
    this.viewport = null;
  }

  onContentScrolled(): void {
    this.updateRenderedRange();
  }

  onDataLengthChanged(): void {
    this.updateRenderedRange();
  }

  onContentRendered(): void {}

  onRenderedOffsetChanged(): void {}

  scrollToIndex(_index: number, _behavior: ScrollBehavior): void {}

  updateRenderedRange(): void {
    const { viewport } = this;
    if (!viewport) return;
    const { totalSize, start, end, offset, firstVisible } = this.layOut(viewport);
    viewport.setTotalContentSize(totalSize);
    viewport.setRenderedRange({ start, end });
    viewport.setRenderedContentOffset(offset);
    this.scrolledIndex.next(firstVisible);
  }
}
