import type { Insets, Rectangle } from "../../core/geometry";
import { register } from "../../core/registry";
import { Component } from "../component";
import type { List } from "./list";

/** One place of a list. It shows a value while that is in or near the view, and then another. */
export class ListItem<V = unknown> extends Component {
  static {
    register(this, "nuvel.ui.ListItem");
  }

  private value: V | null = null;
  private index = -1;
  private column = -1;
  private row = -1;

  constructor(private readonly list: List<V>) {
    super();
    this.element.setAttribute("role", "option");
    this.element.tabIndex = -1;
  }

  getList(): List<V> {
    return this.list;
  }

  /** Null while the item is free. */
  getValue(): V | null {
    return this.value;
  }

  getIndex(): number {
    return this.index;
  }

  getColumn(): number {
    return this.column;
  }

  getRow(): number {
    return this.row;
  }

  isFree(): boolean {
    return this.index < 0;
  }

  initItem(index: number, column: number, row: number, value: V, selected: boolean): void {
    this.index = index;
    this.value = value;
    this.element.ariaPosInSet = String(index + 1);
    this.setCell(column, row);
    this.element.style.display = "";
    this.init(value);
    this.updateItem(selected);
  }

  /** A new layout can move the value to another cell. */
  setCell(column: number, row: number): void {
    this.column = column;
    this.row = row;
    this.element.ariaSetSize = String(this.list.getItemCount());
  }

  /** Whether the Tab key leads here, as it does to one item of a list. */
  setTabStop(isTabStop: boolean): void {
    const tabIndex = isTabStop ? 0 : -1;
    if (this.element.tabIndex !== tabIndex) {
      this.element.tabIndex = tabIndex;
    }
  }

  /**
   * Takes the outer bounds of the cell. Written without asking the element for its style, which would
   * cost a style pass for every item that scrolls into view.
   */
  placeIn(bounds: Rectangle, margin: Insets): void {
    Object.assign(this.element.style, {
      boxSizing: "border-box",
      left: `${bounds.getX()}px`,
      top: `${bounds.getY()}px`,
      width: `${bounds.getWidth() - margin.getHorizontal()}px`,
      height: `${bounds.getHeight() - margin.getVertical()}px`,
    });
  }

  /** Shows the present state of the value. */
  updateItem(selected: boolean): void {
    if (this.value !== null) {
      this.toggleClass("selected", selected);
      this.element.ariaSelected = this.list.canSelect() ? String(selected) : null;
      this.update(this.value, selected);
    }
  }

  free(): void {
    this.index = -1;
    this.value = null;
    this.element.style.display = "none";
  }

  /** Subclasses prepare themselves for a new value here and show it in `update`. */
  protected init(_value: V): void {}

  protected update(value: V, _selected: boolean): void {
    this.setText(String(value));
  }
}
