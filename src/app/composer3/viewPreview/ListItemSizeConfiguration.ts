import { sleep } from "@/zirca/async";
import type { Element } from "@/zirca-ui/Element";

/** In pixels. */
const SCROLL_BAR_WIDTH = 18;
const DEFAULT_EXTRA_WIDTH = 10;
/** In milliseconds. */
const POLLING_INTERVAL = 100;

export interface ListItemSizes {
  readonly listItemPreferredSize: number;
  readonly listItemMaxSize: number;
  readonly minColumns?: number;
}

interface Loading {
  readonly isLoading: boolean;
}

/** Makes the items of an overview as wide as it takes for their columns to fill it. */
export class ListItemSizeConfiguration {
  private readonly listItemPreferredSize: number;
  private readonly listItemMaxSize: number;
  private readonly minColumns: number;
  private lastScrollBarVisibility = false;

  constructor(sizes: ListItemSizes) {
    this.listItemPreferredSize = sizes.listItemPreferredSize;
    this.listItemMaxSize = sizes.listItemMaxSize;
    this.minColumns = sizes.minColumns || 1;
  }

  getListItemMaxSize(): number {
    return this.listItemMaxSize;
  }

  getListItemSize(
    container: Element | null | undefined,
    isScrollBarVisible = true,
    firstItem: Element | null = null,
  ): number {
    const width = container?.getWidth();
    if (!width) return 0;
    const extraWidth = firstItem
      ? [firstItem.getMargin(), firstItem.getPadding(), firstItem.getBorderWidth()].reduce(
          (sum, insets) => sum + insets.getLeft() + insets.getRight(),
          0,
        )
      : DEFAULT_EXTRA_WIDTH;
    return this.calculateBestItemSize(
      isScrollBarVisible ? width - SCROLL_BAR_WIDTH : width,
      extraWidth,
    );
  }

  /** The extra width is what each item needs around itself. */
  calculateBestItemSize(availableWidth: number, extraWidth: number): number {
    const available = Math.floor(availableWidth);
    const extra = Math.ceil(extraWidth);
    const sizeIn = (count: number) => Math.floor(available / count) - extra;
    const maxSizeIn = (count: number) =>
      this.listItemMaxSize + (count === 1 ? this.getListItemSizeDelta(extra) : 0);

    // Rounding down leaves no item below the preferred width, unless the minimum of columns does.
    const fitting = Math.floor(available / (this.listItemPreferredSize + extra));
    let columns = Math.max(fitting, this.minColumns);
    while (sizeIn(columns) > maxSizeIn(columns)) columns++;
    return sizeIn(columns);
  }

  /** How far a single column may exceed the maximum, because two would be much too narrow. */
  getListItemSizeDelta(extraWidth: number): number {
    const halfSize = Math.floor((this.listItemMaxSize + extraWidth) / 2) - extraWidth;
    return Math.max(0, Math.floor((this.listItemPreferredSize - halfSize) / 3));
  }

  /** A resize may be the scroll bar's own coming or going, so it isn't measured then. */
  getCurrentScrollBarVisibility(container: Element, isOnContainerResize = false): boolean {
    if (!isOnContainerResize) {
      const { offsetWidth, clientWidth } = container.valueOf();
      this.lastScrollBarVisibility = offsetWidth !== clientWidth;
    }
    return this.lastScrollBarVisibility;
  }

  async getListItemHeight(viewPreview: Loading, listItemElement: Element): Promise<number> {
    await this.viewPreviewLoadingFinished(viewPreview);
    return listItemElement.getHeight();
  }

  async viewPreviewLoadingFinished(viewPreview: Loading): Promise<void> {
    do await sleep(POLLING_INTERVAL);
    while (viewPreview.isLoading);
  }
}
