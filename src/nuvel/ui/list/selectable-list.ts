/*
 * Joins the values of a list with the rules of its selection mode. The public setters check
 * indices and mode and then hand the complete wanted selection to select, which compares it with
 * the present one in values, changes the difference and then updates the items and tells the
 * listeners. select itself does not look at the mode, so a subclass that calls it must do so.
 * After a change of the mode, correctSelection makes the existing selection fit again.
 */
import { NotFoundError } from "../../core/errors";
import { type ListenerList, listOf } from "../../core/listener-list";
import { Identifiable } from "../../core/values";
import { Component } from "../component";
import { ListValues } from "./list-values";
import { SelectionMode } from "./selection-mode";

/** Values of which the user selects some, as the mode allows. */
export abstract class SelectableList<V> extends Component {
  /**
   * The arrow function looks up getValueId at each call, so an override in a subclass takes
   * effect.
   */
  protected readonly values = new ListValues<V>({ getId: (value) => this.getValueId(value) });
  private selectionMode: SelectionMode;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    const mode = this.getData("selectionMode");
    // Runs before the fields of a subclass are initialised, so an override of
    // getDefaultSelectionMode must not rely on them.
    this.selectionMode = mode ? SelectionMode.valueOf(mode) : this.getDefaultSelectionMode();
    this.element.setAttribute("role", "listbox");
    this.element.ariaMultiSelectable = String(this.isMulti());
  }

  /** Used where the markup names none. */
  protected getDefaultSelectionMode(): SelectionMode {
    return SelectionMode.MULTI;
  }

  /** What tells values apart. It must not change while the value is in the list. */
  protected getValueId(value: V): unknown {
    return Identifiable.getId(value);
  }

  /** The selection has changed. */
  protected abstract updateSelectedItems(): void;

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

  protected checkIndex(index: number, last = this.getItemCount() - 1): void {
    // Written as a negation so that NaN, for which both comparisons are false, is rejected too.
    if (!(index >= 0 && index <= last)) {
      throw new NotFoundError(`Index out of bounds: ${index}`);
    }
  }

  setSelectionMode(mode: SelectionMode): void {
    this.selectionMode = mode;
    this.element.ariaMultiSelectable = String(this.isMulti());
    // May trigger onSelectionChanged, for example when three values are selected and the new mode
    // allows one.
    this.correctSelection();
  }

  getSelectionMode(): SelectionMode {
    return this.selectionMode;
  }

  canSelect(): boolean {
    return this.selectionMode !== SelectionMode.NONE;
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
    // Without a selection the index is −1, which has no value, and the result is null.
    return this.getValue(this.getSelectedIndex()) ?? null;
  }

  getSelectedValues(): V[] {
    return this.getSelectedIndices().map((index) => this.getValue(index) as V);
  }

  setIndexSelected(index: number, selected: boolean): void {
    this.checkIndex(index);
    // The forced mode refuses to lose its value; another one can only replace it.
    const isForced = this.selectionMode === SelectionMode.FORCED_SINGLE && !selected;
    if (!this.canSelect() || isForced) {
      return;
    }
    const others = this.getSelectedIndices().filter((other) => other !== index);
    // Deselecting keeps the others in every mode: with 4 selected in a single selection,
    // deselecting 2 leaves 4. Selecting drops them unless the mode allows several.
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
    // All indices are checked before anything changes, so a wrong one throws with the selection
    // intact, even in a mode that selects nothing.
    for (const index of indices) {
      this.checkIndex(index);
    }
    if (!this.canSelect()) {
      return;
    }
    if (this.selectionMode === SelectionMode.FORCED_SINGLE && indices.length === 0) {
      return;
    }
    // An empty array stays empty here, and that is how deselectAll clears the selection.
    this.select(this.isMulti() ? indices : indices.slice(-1));
  }

  setSelectedValues(values: readonly V[]): void {
    const indices = values.map((value) => this.getValueIndex(value));
    // Unknown values would give −1 and make the check throw. If none is left, the selection is
    // cleared as far as the mode permits.
    this.setSelectedIndices(indices.filter((index) => index >= 0));
  }

  selectAll(): void {
    if (this.isMulti()) {
      // The last index is named as primary because values that were selected already do not take
      // over that role. In an empty list nothing changes, and the −1 is not used.
      this.select([...Array(this.getItemCount()).keys()], this.getItemCount() - 1);
    }
  }

  deselectAll(): void {
    this.setSelectedIndices([]);
  }

  /** Brings the selection in line with the mode. */
  correctSelection(): void {
    const count = this.getSelectionCount();
    if (!this.canSelect()) {
      this.select([]);
    } else if (!this.isMulti() && count > 1) {
      // Of several values the primary one survives.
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
  protected select(indices: readonly number[], primary?: number): void {
    // Duplicates collapse, and the set keeps the given order in which new values are selected.
    const selected = new Set(indices);
    let hasChanged = false;
    // This is a copy, so deselecting inside the loop does not disturb it.
    for (const index of this.getSelectedIndices()) {
      if (!selected.has(index)) {
        // The call stands before the || so that it runs even after a change has been found; the
        // other way round, later values would be skipped.
        hasChanged = this.values.setSelected(index, false) || hasChanged;
      }
    }
    for (const index of selected) {
      hasChanged = this.values.setSelected(index, true) || hasChanged;
    }
    // Callers may repeat the same selection freely, as the rubber band does while it moves:
    // listeners hear only of real changes.
    if (!hasChanged) {
      return;
    }
    if (primary !== undefined) {
      this.values.setPrimaryIndex(primary);
    }
    // The items are updated first, so listeners find them in line with the selection.
    this.updateSelectedItems();
    this.onSelectionChanged().trigger(null);
  }
}
