import { type ListenerList, listOf } from "../../core/listener-list";
import { SelectableList } from "./selectable-list";

/** Written as a method so that a list of narrower values passes for one of wider ones. */
type Comparer<V> = { compare(a: V, b: V): number }["compare"];

/** What a list holds, each value once by its id, up to a cap and in an order, without a thought of how it is shown. */
export abstract class ValueList<V> extends SelectableList<V> {
  /** 0 or less is no cap. */
  private maxItemCount: number;
  private sortComparer: Comparer<V> | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.maxItemCount = Number(this.getData("maxItemCount", 0));
    this.updateEmptyState();
  }

  /** The values have changed. */
  abstract invalidate(): void;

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

  /** Returns how many were added. */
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

  /** Returns the removed values, from the last to the first. */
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
  setSortComparer(comparer: Comparer<V> | null): void {
    this.sortComparer = comparer;
    this.sort();
  }

  sort(): void {
    if (this.sortComparer) {
      this.values.sort(this.sortComparer);
      this.invalidate();
    }
  }
}
