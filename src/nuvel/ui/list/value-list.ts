import { NotFoundError } from "../../core/errors";
import { type ListenerList, listOf } from "../../core/listener-list";
import { Component } from "../component";
import { ListValues } from "./list-values";
import { SelectionMode } from "./selection-mode";

/** What a list holds and what of it is selected, without a thought of how that is shown. */
export abstract class ValueList<V> extends Component {
  protected readonly values = new ListValues<V>();
  private selectionMode: SelectionMode;
  /** 0 or less is no cap. */
  private maxItemCount: number;
  private sortComparer: ((a: V, b: V) => number) | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    const mode = this.getData("selectionMode");
    this.selectionMode = mode ? SelectionMode.valueOf(mode) : this.getDefaultSelectionMode();
    this.maxItemCount = Number(this.getData("maxItemCount", 0));
    this.updateEmptyState();
  }

  /** Used where the markup names none. */
  protected getDefaultSelectionMode(): SelectionMode {
    return SelectionMode.MULTI;
  }

  /** The values have changed. */
  abstract invalidate(): void;

  /** The selection has changed. */
  protected abstract updateSelectedItems(): void;

  /** Values are about to be announced as added. */
  onAddItems(): ListenerList<V[]> {
    return listOf(this, "onAddItems");
  }

  onItemsAdded(): ListenerList<V[]> {
    return listOf(this, "onItemsAdded");
  }

  onItemsRemoved(): ListenerList<V[]> {
    return listOf(this, "onItemsRemoved");
  }

  /** Values had no room. */
  onItemsSpilled(): ListenerList<V[]> {
    return listOf(this, "onItemsSpilled");
  }

  onSelectionChanged(): ListenerList<null> {
    return listOf(this, "onSelectionChanged");
  }

  getValues(): V[] {
    return this.values.getValues();
  }

  getValue(index: number): V | undefined {
    return this.values.getValue(index);
  }

  getItemCount(): number {
    return this.values.getCount();
  }

  containsValue(value: V): boolean {
    return this.getValueIndex(value) >= 0;
  }

  /** −1 for a value that is not in the list. */
  getValueIndex(value: V): number {
    return this.values.getIndex(value);
  }

  /** False for a value that is there already or has no room. */
  addValue(value: V): boolean {
    if (this.containsValue(value)) {
      return false;
    }
    if (this.getRoom() === 0) {
      this.onItemsSpilled().trigger([value]);
      return false;
    }
    this.onAddItems().trigger([value]);
    this.values.insert(this.getItemCount(), [value]);
    this.settle();
    this.onItemsAdded().trigger([value]);
    return true;
  }

  /** Answers how many were added. */
  addValues(values: readonly V[]): number {
    const found = this.values.getNew(values);
    const added = found.slice(0, this.getRoom());
    const spilled = found.slice(added.length);
    if (added.length > 0) {
      this.values.insert(this.getItemCount(), added);
      this.onAddItems().trigger(added);
      this.settle();
      this.onItemsAdded().trigger(added);
    }
    this.spill(spilled);
    return added.length;
  }

  /** Replaces all values and selects none. */
  setValues(values: readonly V[]): void {
    const old = this.getValues();
    const hadSelection = this.getSelectionCount() > 0;
    this.values.remove(old.keys());
    const found = this.values.getNew(values);
    const added = found.slice(0, this.getRoom());
    this.values.insert(0, added);
    if (added.length > 0) {
      this.onAddItems().trigger(added);
    }
    if (hadSelection) {
      this.onSelectionChanged().trigger(null);
    }
    this.settle();
    if (old.length > 0) {
      this.onItemsRemoved().trigger(old);
    }
    if (added.length > 0) {
      this.onItemsAdded().trigger(added);
    }
    this.spill(found.slice(added.length));
  }

  clear(): void {
    this.setValues([]);
  }

  /** The item components are the list's own and stay. */
  override empty(): this {
    this.clear();
    return this;
  }

  /** A value that is there already moves to the index; both arrive unselected. */
  insertValue(index: number, value: V): void {
    this.checkIndex(index, this.getItemCount());
    if (this.getValueIndex(value) !== index) {
      this.insertValues(index, [value]);
    }
  }

  insertValues(index: number, values: readonly V[]): void {
    this.checkIndex(index, this.getItemCount());
    const added = this.values.getNew(values);
    const spilled = new Set(added.splice(this.getRoom()));
    const moved = new Set(values.map((value) => this.getValueIndex(value)).filter((i) => i >= 0));
    const movedBefore = [...moved].filter((i) => i < index).length;
    const hadSelection = this.getSelectionCount();
    this.values.remove(moved);
    const arriving = this.values.getNew(values).filter((value) => !spilled.has(value));
    this.values.insert(index - movedBefore, arriving);
    if (added.length > 0) {
      this.onAddItems().trigger(added);
    }
    if (this.getSelectionCount() !== hadSelection) {
      this.onSelectionChanged().trigger(null);
    }
    this.settle();
    if (added.length > 0) {
      this.onItemsAdded().trigger(added);
    }
    this.spill([...spilled]);
  }

  removeIndex(index: number): V {
    this.checkIndex(index);
    const wasSelected = this.isIndexSelected(index);
    const [value] = this.values.remove([index]);
    if (wasSelected) {
      this.onSelectionChanged().trigger(null);
    }
    this.settle();
    this.onItemsRemoved().trigger([value]);
    return value;
  }

  /** Answers the removed values, from the last to the first. */
  removeIndices(indices: readonly number[]): V[] {
    const hadSelection = this.getSelectionCount();
    const removed = this.values.remove(indices);
    const hasLostSelection = this.getSelectionCount() !== hadSelection;
    this.settle();
    this.onItemsRemoved().trigger(removed);
    if (hasLostSelection) {
      this.onSelectionChanged().trigger(null);
    }
    return removed;
  }

  removeValues(values: readonly V[]): V[] {
    return this.removeIndices(values.map((value) => this.getValueIndex(value)));
  }

  /** Takes a newer version of a value with the same id. */
  updateValue(value: V): void {
    if (this.values.replace(value) >= 0) {
      this.invalidate();
    }
  }

  setMaxItemCount(maxItemCount: number): void {
    if (maxItemCount === this.maxItemCount) {
      return;
    }
    this.maxItemCount = maxItemCount;
    const count = this.getItemCount();
    if (maxItemCount <= 0 || maxItemCount >= count) {
      return;
    }
    const hadSelection = this.getSelectionCount();
    const surplus = Array.from({ length: count - maxItemCount }, (_, i) => maxItemCount + i);
    const removed = this.values.remove(surplus).reverse();
    if (this.getSelectionCount() !== hadSelection) {
      this.onSelectionChanged().trigger(null);
    }
    this.settle();
    this.onItemsRemoved().trigger(removed);
  }

  private getRoom(): number {
    return this.maxItemCount > 0
      ? Math.max(0, this.maxItemCount - this.getItemCount())
      : Number.POSITIVE_INFINITY;
  }

  private spill(values: V[]): void {
    if (values.length > 0) {
      this.onItemsSpilled().trigger(values);
    }
  }

  protected checkIndex(index: number, last = this.getItemCount() - 1): void {
    if (!(index >= 0 && index <= last)) {
      throw new NotFoundError(`Index out of bounds: ${index}`);
    }
  }

  /** After every change of the values. */
  private settle(): void {
    this.correctSelection();
    this.sort();
    this.updateEmptyState();
    this.invalidate();
  }

  private updateEmptyState(): void {
    this.toggleClass("empty", this.getItemCount() === 0);
  }

  /** Null keeps the values in the order of adding. */
  setSortComparer(comparer: ((a: V, b: V) => number) | null): void {
    this.sortComparer = comparer;
    this.sort();
  }

  sort(): void {
    if (this.sortComparer) {
      this.values.sort(this.sortComparer);
      this.invalidate();
    }
  }

  setSelectionMode(mode: SelectionMode): void {
    this.selectionMode = mode;
    this.correctSelection();
  }

  getSelectionMode(): SelectionMode {
    return this.selectionMode;
  }

  protected isMulti(): boolean {
    return (
      this.selectionMode === SelectionMode.MULTI ||
      this.selectionMode === SelectionMode.SIMPLE_MULTI
    );
  }

  getSelectionCount(): number {
    return this.values.getSelectedCount();
  }

  isIndexSelected(index: number): boolean {
    return this.values.isSelected(index);
  }

  /** The one selected last; −1 without a selection. */
  getSelectedIndex(): number {
    return this.values.getPrimaryIndex();
  }

  getSelectedIndices(): number[] {
    return this.values.getSelectedIndices();
  }

  getSelectedValue(): V | null {
    return this.getValue(this.getSelectedIndex()) ?? null;
  }

  getSelectedValues(): V[] {
    return this.getSelectedIndices().map((index) => this.getValue(index) as V);
  }

  setIndexSelected(index: number, selected: boolean): void {
    this.checkIndex(index);
    const isForced = this.selectionMode === SelectionMode.FORCED_SINGLE && !selected;
    if (this.selectionMode === SelectionMode.NONE || isForced) {
      return;
    }
    const others = this.getSelectedIndices().filter((other) => other !== index);
    this.select(selected ? [...(this.isMulti() ? others : []), index] : others);
  }

  selectIndex(index: number): void {
    this.setIndexSelected(index, true);
  }

  setSelectedIndex(index: number): void {
    this.setSelectedIndices([index]);
  }

  /** The last one is the primary one, and the only one of a list with a single selection. */
  setSelectedIndices(indices: readonly number[]): void {
    for (const index of indices) {
      this.checkIndex(index);
    }
    if (this.selectionMode === SelectionMode.NONE) {
      return;
    }
    if (this.selectionMode === SelectionMode.FORCED_SINGLE && indices.length === 0) {
      return;
    }
    this.select(this.isMulti() ? indices : indices.slice(-1));
  }

  setSelectedValues(values: readonly V[]): void {
    const indices = values.map((value) => this.getValueIndex(value));
    this.setSelectedIndices(indices.filter((index) => index >= 0));
  }

  selectAll(): void {
    if (this.isMulti()) {
      this.select([...Array(this.getItemCount()).keys()]);
    }
  }

  deselectAll(): void {
    this.setSelectedIndices([]);
  }

  /** Brings the selection in line with the mode. */
  correctSelection(): void {
    const count = this.getSelectionCount();
    if (this.selectionMode === SelectionMode.NONE) {
      this.select([]);
    } else if (!this.isMulti() && count > 1) {
      this.select([this.getSelectedIndex()]);
    } else if (
      this.selectionMode === SelectionMode.FORCED_SINGLE &&
      count === 0 &&
      this.getItemCount() > 0
    ) {
      this.select([0]);
    }
  }

  /** Selects exactly these, whatever the mode. */
  protected select(indices: readonly number[]): void {
    const selected = new Set(indices);
    let hasChanged = false;
    for (const index of this.getSelectedIndices()) {
      if (!selected.has(index)) {
        hasChanged = this.values.setSelected(index, false) || hasChanged;
      }
    }
    for (const index of selected) {
      hasChanged = this.values.setSelected(index, true) || hasChanged;
    }
    if (!hasChanged) {
      return;
    }
    this.updateSelectedItems();
    this.onSelectionChanged().trigger(null);
  }
}
