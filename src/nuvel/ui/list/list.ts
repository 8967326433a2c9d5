import { queue } from "../../core/defer";
import { Orientation } from "../../core/direction";
import { Dimension, Insets, Rectangle } from "../../core/geometry";
import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { ListItemTapEvent, type TapEvent, type UiDragEvent } from "../events/gesture-events";
import type { PointerDownEvent } from "../events/pointer-down-event";
import type { UiPointerEvent } from "../events/pointer-event";
import { UiEvent } from "../events/ui-event";
import { detectDrag } from "../gestures/detect";
import { ScrollGesture } from "../gestures/scroll-gesture";
import type { ContextMenu } from "../interactive-element";
import type { Release } from "../listen";
import { uiDocument } from "../page";
import { ListGrid } from "./list-grid";
import { ListItem } from "./list-item";
import { getContentPoint, RubberBand } from "./rubber-band";
import { SelectionMode } from "./selection-mode";
import { ValueList } from "./value-list";

/** Rows or columns that are kept alive on either side of the visible ones. */
const OVERDRIVE = 2;
const SECONDARY_BUTTON = 2;

/**
 * A grid of items, of which only those near the visible part exist: a list can hold many thousands of
 * values. Each value is in it at most once, by its id.
 */
export class List<V = unknown> extends ValueList<V> {
  static {
    register(this, "nuvel.ui.List");
  }

  private orientation: Orientation = Orientation.VERTICAL;
  private maxItemSize = Dimension.EMPTY;
  private minItemWidth: number;
  private imageSize = 0;
  private autoHeight: boolean;
  private doubleTapEnabled = false;

  private invalidated = false;
  private grid: ListGrid | null = null;
  private itemComponents: ListItem<V>[] = [];
  /** That of every item. */
  private itemMargin = Insets.NONE;
  /** Null when every item has to be placed anew. */
  private renderedLine: number | null = null;
  /** Makes the scroll area as large as the grid. */
  private readonly scrollMarker = document.createElement("div");
  private readonly rubberBand = new RubberBand();

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.scrollMarker.className = "scroll-marker";
    this.scrollMarker.style.cssText = "position: absolute; width: 1px; height: 1px";
    this.element.append(this.scrollMarker);

    this.setOrientation(Orientation.valueOf(this.getData("orientation", "VERTICAL")));
    this.minItemWidth = Number(this.getData("minItemWidth", 0));
    this.autoHeight = this.getData("autoHeight") === "true";
    this.setDoubleTapEnabled(this.getData("doubleTapEnabled") === "true");

    this.onResize().add(this.invalidate, this);
    this.onScroll().add(() => this.redraw());
    this.onPointerDown().add(this.handlePointerDown, this);
    this.onTap().add(this.handleTap, this);
    this.onContextMenu().add(UiEvent.PREVENT_AND_STOP);
    new ScrollGesture(this);
  }

  protected createItemComponent(): ListItem<V> {
    return new ListItem<V>(this);
  }

  /** What opens on a secondary tap; null for nothing. */
  protected getContextMenuPopup(_event: TapEvent): ContextMenu | null {
    return null;
  }

  /** How urgent the image of an item is: those in sight come first. Never 0, which is no urgency. */
  getIndexPriority(index: number): number {
    const range = this.getVisibleRange(0);
    if (!range) {
      return 1;
    }
    return Math.max(1, 1000 - Math.max(0, range.start - index, index - range.end + 1));
  }

  onItemTap(): ListenerList<ListItemTapEvent<V, ListItem<V>>> {
    return listOf(this, "onItemTap");
  }

  onItemDoubleTap(): ListenerList<ListItemTapEvent<V, ListItem<V>>> {
    return listOf(this, "onItemDoubleTap");
  }

  private handlePointerDown(down: PointerDownEvent): void {
    if (!down.isMouse()) {
      return;
    }
    UiEvent.PREVENT_AND_STOP(down);
    if (down.getButton() === 0 && this.isMulti() && this.getIndexAtPointer(down) < 0) {
      const adds =
        down.isCtrlPressed() ||
        down.isMetaPressed() ||
        this.getSelectionMode() === SelectionMode.SIMPLE_MULTI;
      const before = adds ? this.getSelectedIndices() : [];
      this.rubberBand.onChanged().clear();
      this.rubberBand.onChanged().add((band) => {
        this.select([...before, ...this.getIndicesInRect(band)]);
      });
      this.rubberBand.start(this, down);
    }
  }

  /** A pointer that draws the rubber band drags nothing, whatever item it comes by. */
  protected override initDragDetect(list: ListenerList<UiDragEvent>): Release {
    return detectDrag(this, (drag) => {
      if (!this.rubberBand.isRunning()) {
        list.trigger(drag);
      }
    });
  }

  private handleTap(tap: TapEvent): void {
    const index = this.getIndexAtPointer(tap);
    const isSecondary = tap.getButton() === SECONDARY_BUTTON;
    if (index >= 0) {
      if (tap.isMouse()) {
        this.handleClick(index, tap, isSecondary);
      } else {
        this.toggle(index);
      }
      this.triggerTap(this.onItemTap(), tap, index);
      UiEvent.PREVENT_AND_STOP(tap);
    } else if (tap.isMouse() && (!this.toggles(tap) || tap.isMetaPressed())) {
      this.deselectAll();
    }
    if (isSecondary && !this.isDestroyed()) {
      this.getContextMenuPopup(tap)?.open(tap.getX(), tap.getY());
    }
  }

  private toggles(tap: TapEvent): boolean {
    return tap.isCtrlPressed() || this.getSelectionMode() === SelectionMode.SIMPLE_MULTI;
  }

  private handleClick(index: number, tap: TapEvent, isSecondary: boolean): void {
    const toggles = this.toggles(tap);
    const anchor = this.values.getAnchorIndex();
    if (this.isMulti() && tap.isShiftPressed() && anchor >= 0) {
      const start = Math.min(anchor, index);
      const range = Array.from({ length: Math.abs(anchor - index) + 1 }, (_, i) => start + i);
      const adds = toggles || tap.isMetaPressed();
      this.select([...(adds ? this.getSelectedIndices() : []), ...range]);
    } else if ((this.isMulti() && toggles) || tap.isMetaPressed()) {
      this.toggle(index);
      if (this.isIndexSelected(index)) {
        this.values.setAnchorIndex(index);
      }
    } else if (!isSecondary || !this.isIndexSelected(index)) {
      this.setSelectedIndex(index);
      this.values.setAnchorIndex(index);
    }
  }

  private toggle(index: number): void {
    this.setIndexSelected(index, !this.isIndexSelected(index));
  }

  setDoubleTapEnabled(enabled: boolean): void {
    if (enabled === this.doubleTapEnabled) {
      return;
    }
    this.doubleTapEnabled = enabled;
    if (enabled) {
      this.onDoubleTap().add(this.handleDoubleTap, this);
    } else {
      this.onDoubleTap().remove(this.handleDoubleTap, this);
    }
  }

  private handleDoubleTap(tap: TapEvent): void {
    this.triggerTap(this.onItemDoubleTap(), tap, this.getIndexAtPointer(tap));
  }

  private triggerTap(
    list: ListenerList<ListItemTapEvent<V, ListItem<V>>>,
    tap: TapEvent,
    index: number,
  ): void {
    const item = this.getComponent(index);
    if (item) {
      list.trigger(new ListItemTapEvent(tap, this.getValue(index) as V, item));
    }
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
    if (!hasRoom || this.maxItemSize.isEmpty()) {
      return;
    }
    const grid = new ListGrid({
      orientation: this.orientation,
      size,
      gap: new Dimension(padding.getLeft(), padding.getTop()),
      maxItemSize: this.maxItemSize,
      minItemWidth: this.minItemWidth,
      count: this.getItemCount(),
    });
    this.grid = this.autoHeight ? grid : grid.withScrollBar(uiDocument.getScrollBarSizes());
    const content = this.grid.getSize();
    if (this.autoHeight) {
      this.setHeight(content.getHeight());
    }
    const { style } = this.scrollMarker;
    style.left = `${content.getWidth() + padding.getHorizontal() - 1}px`;
    style.top = `${content.getHeight() + padding.getVertical() - 1}px`;
    this.renderedLine = null;
    this.redraw();
  }

  private getVisibleRange(margin: number) {
    const isVertical = this.orientation === Orientation.VERTICAL;
    const { clientWidth, clientHeight } = this.element;
    const offset = isVertical ? this.getScrollY() : this.getScrollX();
    return this.grid?.getRange(offset, isVertical ? clientHeight : clientWidth, margin);
  }

  /** Shows the items that are near to be seen. The others keep their components. */
  override redraw(): this {
    const range = this.getVisibleRange(OVERDRIVE);
    const { grid } = this;
    if (!grid || !range || range.line === this.renderedLine) {
      return this;
    }
    const isRelayout = this.renderedLine === null;
    this.renderedLine = range.line;

    const kept = new Map<number, ListItem<V>>();
    const pool: ListItem<V>[] = [];
    for (const item of this.itemComponents) {
      const index = item.getIndex();
      const isInRange = index >= range.start && index < range.end;
      if (isInRange && this.getValue(index) === item.getValue()) {
        kept.set(index, item);
      } else {
        if (!item.isFree()) {
          item.free();
        }
        pool.push(item);
      }
    }
    this.fitPool(pool, range.capacity);
    if (isRelayout) {
      this.itemMargin = this.itemComponents[0]?.getMargin() ?? Insets.NONE;
    }

    for (let index = range.start; index < range.end; index++) {
      const keptItem = kept.get(index);
      const item = keptItem ?? (pool.pop() as ListItem<V>);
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
    return this;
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
  }

  updateIndex(index: number): void {
    this.getComponent(index)?.updateItem(this.isIndexSelected(index));
  }

  updateAll(): void {
    for (const item of this.itemComponents) {
      item.updateItem(this.isIndexSelected(item.getIndex()));
    }
  }

  override destroy(): void {
    this.rubberBand.destroy();
    super.destroy();
  }
}
