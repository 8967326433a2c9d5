import { queue, runUnobserved } from "../../core/defer";
import { Dimension, Insets, Rectangle } from "../../core/geometry";
import { Orientation } from "../../core/geometry/orientation";
import type { UiPointerEvent } from "../events/pointer-event";
import { uiDocument, uiWindow } from "../page";
import { ListGrid } from "./list-grid";
import type { ListItem } from "./list-item";
import { getContentPoint } from "./rubber-band";
import { ValueList } from "./value-list";

/** Rows or columns that are kept alive on either side of the visible ones. */
const OVERDRIVE = 2;

/**
 * Shows its values in a grid of items, of which only those near the visible part exist: a list can hold many
 * thousands of values.
 */
export abstract class VirtualList<V> extends ValueList<V> {
  private orientation: Orientation = Orientation.VERTICAL;
  private maxItemSize = Dimension.EMPTY;
  private minItemWidth: number;
  private imageSize = 0;
  private autoHeight: boolean;

  private invalidated = false;
  private grid: ListGrid | null = null;
  /** As last seen. A hidden list measures nothing, and is laid out by these until it shows again. */
  private room: Dimension | null = null;
  private view = { offset: 0, length: 0 };
  /** Where the last layout has scrolled to, and the item that it kept in sight by that. */
  private kept = { offset: 0, index: 0 };
  private itemComponents: ListItem<V>[] = [];
  /** That of every item. */
  private itemMargin = Insets.NONE;
  /** Null when every item has to be placed anew. */
  private renderedLine: number | null = null;
  /** Makes the scroll area as large as the grid. */
  private readonly scrollMarker = document.createElement("div");

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.scrollMarker.className = "scroll-marker";
    this.scrollMarker.style.cssText = "position: absolute; width: 1px; height: 1px";
    this.element.append(this.scrollMarker);
    this.setOrientation(Orientation.valueOf(this.getData("orientation", "VERTICAL")));
    this.minItemWidth = Number(this.getData("minItemWidth", 0));
    this.autoHeight = this.getData("autoHeight") === "true";
    this.onResize().add(this.invalidate, this);
    runUnobserved(() => this.onScroll().add(() => this.redraw()));
  }

  protected abstract createItemComponent(): ListItem<V>;

  /**
   * How urgent the image of an item is: those in sight come first. Never 0, which is no urgency, and below 1,
   * from where on the pictures of pages rank: a page must not wait for every thumbnail of a list.
   */
  getIndexPriority(index: number): number {
    // As last seen: measuring would cost a style pass for every item that scrolls into view.
    const range = this.grid?.getRange(this.view.offset, this.view.length, 0);
    const distance = range ? Math.max(0, range.start - index, index - range.end + 1) : index;
    return 1 / (2 + distance);
  }

  /** The item's rectangle in the content of the list, as all positions here. */
  getIndexBounds(index: number): Rectangle {
    this.checkIndex(index);
    this.validate();
    return this.grid?.getBounds(index) ?? Rectangle.EMPTY;
  }

  /** −1 beside the items. */
  getIndexAt(x: number, y: number): number {
    this.validate();
    return this.grid?.getIndexAt(x, y) ?? -1;
  }

  getIndexAtPointer(event: UiPointerEvent): number {
    return this.getIndexAt(...getContentPoint(this, event));
  }

  getIndicesInRect(rectangle: Rectangle): number[] {
    this.validate();
    return this.grid?.getIndicesInRect(rectangle) ?? [];
  }

  scrollIndexIntoView(index: number): void {
    this.scrollRectIntoView(this.getIndexBounds(index));
  }

  /** The live item that shows the value at the index. */
  getComponent(index: number): ListItem<V> | null {
    return this.itemComponents.find((item) => !item.isFree() && item.getIndex() === index) ?? null;
  }

  setOrientation(orientation: Orientation): void {
    this.orientation = orientation;
    this.toggleClass("vertical", orientation === Orientation.VERTICAL);
    this.toggleClass("horizontal", orientation === Orientation.HORIZONTAL);
    this.element.ariaOrientation = orientation.toLowerCase();
    this.invalidate();
  }

  /** Items get as near to this size as an even grid allows, and never larger. */
  setMaxItemSize(size: Dimension): void {
    if (!size.equals(this.maxItemSize)) {
      this.maxItemSize = size;
      this.invalidate();
    }
  }

  setMinItemWidth(width: number): void {
    this.minItemWidth = width;
    this.invalidate();
  }

  getImageSize(): number {
    return this.imageSize;
  }

  /** The longer side of the pictures in the items. Lists with more than a picture in each override it. */
  setImageSize(size: number): void {
    this.imageSize = size;
    this.setMaxItemSize(new Dimension(size, size));
    this.updateAll();
  }

  setAutoHeight(autoHeight: boolean): void {
    this.autoHeight = autoHeight;
    this.invalidate();
  }

  /** Asks for a new layout; all requests until then lead to one. */
  override invalidate(): void {
    this.invalidated = true;
    queue(this.validate, this);
  }

  validate(): void {
    if (!this.invalidated) {
      return;
    }
    this.invalidated = false;
    const { offsetWidth, offsetHeight } = this.element;
    const padding = this.getPadding();
    const border = this.getBorderWidth();
    const size = new Dimension(offsetWidth, offsetHeight).subInsets(border).subInsets(padding);
    const hasRoom = size.getWidth() > 0 && (size.getHeight() > 0 || this.autoHeight);
    this.room = hasRoom ? size : this.room;
    if (!this.room || this.maxItemSize.isEmpty()) {
      return;
    }
    const grid = new ListGrid({
      orientation: this.orientation,
      size: this.room,
      gap: new Dimension(padding.getLeft(), padding.getTop()),
      maxItemSize: this.maxItemSize,
      minItemWidth: this.minItemWidth,
      count: this.getItemCount(),
    });
    const former = this.grid;
    this.grid = this.autoHeight ? grid : grid.withScrollBar(uiDocument.getScrollBarSizes());
    const content = this.grid.getSize();
    if (this.autoHeight) {
      this.setHeight(content.getHeight());
    }
    const { style } = this.scrollMarker;
    style.left = `${content.getWidth() + padding.getHorizontal() - 1}px`;
    style.top = `${content.getHeight() + padding.getVertical() - 1}px`;
    const isMoved =
      former?.lineLength !== this.grid.lineLength ||
      former.getLineStep() !== this.grid.getLineStep();
    if (former && isMoved) this.keepPlace(former, this.grid);
    this.renderedLine = null;
    this.redraw();
  }

  /**
   * Whoever turns the device or chooses larger pictures goes on with the items that were in sight. Back in the former
   * layout they are the same again.
   */
  private keepPlace(former: ListGrid, grid: ListGrid): void {
    this.updateView();
    const { offset, length } = this.view;
    if (offset === 0) return;
    const isUntouched = Math.abs(offset - this.kept.offset) < 1;
    const index = isUntouched ? this.kept.index : former.getRange(offset, length, 0).start;
    this.view.offset = Math.floor(index / grid.lineLength) * grid.getLineStep();
    this.kept = { offset: this.view.offset, index };
    if (this.orientation === Orientation.VERTICAL) this.setScrollY(this.view.offset);
    else this.setScrollX(this.view.offset);
  }

  /** Returns whether the list is seen. */
  private updateView(): boolean {
    const isVertical = this.orientation === Orientation.VERTICAL;
    const { clientWidth, clientHeight } = this.element;
    if (clientWidth === 0) return false;
    const offset = isVertical ? this.getScrollY() : this.getScrollX();
    this.view = { offset, length: isVertical ? clientHeight : clientWidth };
    return true;
  }

  private getVisibleRange(margin: number) {
    const content = this.grid?.getSize() ?? Dimension.EMPTY;
    if (!this.updateView()) {
      const isVertical = this.orientation === Orientation.VERTICAL;
      const end = (isVertical ? content.getHeight() : content.getWidth()) - this.view.length;
      this.view.offset = Math.max(0, Math.min(this.view.offset, end));
    }
    return this.grid?.getRange(this.view.offset, this.view.length, margin);
  }

  /** Shows the items in or near the view, and the current one wherever it is. */
  override redraw(): this {
    const range = this.getVisibleRange(OVERDRIVE);
    const { grid } = this;
    // While a layout is due, the grid no longer fits the values.
    if (!grid || !range || this.invalidated || range.line === this.renderedLine) {
      return this;
    }
    const isRelayout = this.renderedLine === null;
    this.renderedLine = range.line;

    const current = this.values.getCurrentIndex();
    const shown = new Set(current < 0 ? [] : [current]);
    for (let index = range.start; index < range.end; index++) {
      shown.add(index);
    }
    let hasLostFocus = false;
    const kept = new Map<number, ListItem<V>>();
    const pool: ListItem<V>[] = [];
    for (const item of this.itemComponents) {
      const index = item.getIndex();
      if (shown.has(index) && this.getValue(index) === item.getValue()) {
        kept.set(index, item);
      } else {
        if (!item.isFree()) {
          hasLostFocus ||= item.element === document.activeElement;
          item.free();
        }
        pool.push(item);
      }
    }
    this.fitPool(pool, Math.min(this.getItemCount(), range.capacity + 1));
    if (isRelayout) {
      this.itemMargin = this.itemComponents[0]?.getMargin() ?? Insets.NONE;
    }

    for (const index of shown) {
      const keptItem = kept.get(index);
      const item = keptItem ?? (pool.shift() as ListItem<V>);
      const [column, row] = [grid.getColumn(index), grid.getRow(index)];
      if (!keptItem) {
        const value = this.getValue(index) as V;
        item.initItem(index, column, row, value, this.isIndexSelected(index));
      }
      if (!keptItem || isRelayout) {
        item.setCell(column, row);
        item.placeIn(grid.getBounds(index), this.itemMargin);
      }
    }
    this.updateTabStop();
    if (hasLostFocus) {
      this.getComponent(current)?.element.focus({ preventScroll: true });
    }
    return this;
  }

  /**
   * Keys go on from the current item, and the Tab key leads there. So it stays alive, however far the list is
   * scrolled, and gets the focus when that is on another item.
   */
  protected setCurrentIndex(index: number): void {
    const hasFocus = this.itemComponents.some(({ element }) => element === document.activeElement);
    this.values.setCurrentIndex(index);
    this.updateTabStop();
    if (hasFocus) {
      this.getComponent(index)?.element.focus({ preventScroll: true });
    }
  }

  private updateTabStop(): void {
    const current = this.values.getCurrentIndex();
    for (const item of this.itemComponents) {
      item.setTabStop(!item.isFree() && item.getIndex() === current);
    }
  }

  /** To where a key leads from an item; null for keys that lead nowhere. */
  protected getIndexByKey(key: string, index: number): number | null {
    const isVertical = this.orientation === Orientation.VERTICAL;
    const { clientWidth, clientHeight } = this.element;
    // A list that is as high as its items scrolls with the page.
    const length = isVertical ? Math.min(clientHeight, uiWindow.getHeight()) : clientWidth;
    return this.grid?.getIndexByKey(key, index, length) ?? null;
  }

  /** The item whose element that is, none for elements inside it. */
  protected findItem(element: EventTarget | null): ListItem<V> | null {
    return this.itemComponents.find((item) => item.element === element) ?? null;
  }

  /** Brings the number of components to what a full range takes. */
  private fitPool(pool: ListItem<V>[], capacity: number): void {
    while (this.itemComponents.length > capacity) {
      const surplus = pool.pop();
      if (!surplus) {
        break;
      }
      this.itemComponents.splice(this.itemComponents.indexOf(surplus), 1);
      surplus.destroy();
    }
    while (this.itemComponents.length < capacity) {
      const item = this.createItemComponent();
      item.free();
      this.append(item);
      this.itemComponents.push(item);
      pool.push(item);
    }
  }

  protected override updateSelectedItems(): void {
    for (const item of this.itemComponents) {
      const isSelected = this.isIndexSelected(item.getIndex());
      if (!item.isFree() && item.hasClass("selected") !== isSelected) {
        item.updateItem(isSelected);
      }
    }
    // What was selected last is the current item, also where nobody sees it.
    if (this.getComponent(this.values.getCurrentIndex())) {
      this.updateTabStop();
    } else {
      this.invalidate();
    }
  }

  updateIndex(index: number): void {
    this.getComponent(index)?.updateItem(this.isIndexSelected(index));
  }

  updateAll(): void {
    for (const item of this.itemComponents) {
      item.updateItem(this.isIndexSelected(item.getIndex()));
    }
  }
}
