/*
 * Leaves the selected state with the items and reacts to their change events: it counts them,
 * extends ranges and switches selection mode. Changes made by the list itself, for a range or for
 * all items, take the same way through onListItemSelectionChange. When the set of items changes,
 * it subscribes anew and recounts.
 */
import {
  type AfterContentInit,
  Component,
  ContentChildren,
  EventEmitter,
  Input,
  Output,
  QueryList,
  signal,
} from "@angular/core";
import { merge, startWith, switchMap } from "rxjs";
import { SelectionListItemComponent } from "./SelectionListItemComponent";

/** Tiles that are browsed, or in selection mode selected one by one, by range or all at once. */
@Component({
  selector: "ui-selection-list",
  host: { role: "list" },
  template: "<ng-content />",
})
export class SelectionListComponent implements AfterContentInit {
  @ContentChildren(SelectionListItemComponent, { descendants: true })
  private children = new QueryList<SelectionListItemComponent>();
  private readonly count = signal(0);
  private isActive = false;

  /** Whether deselecting the last selected item ends selection mode. */
  @Input() deactivateSelectionOnDeselection = true;
  @Output() readonly selectionActiveChange = new EventEmitter<boolean>();
  @Output() readonly onItemSelectionChange = new EventEmitter<SelectionListItemComponent>();
  @Output() readonly selectedItemsCountChange = new EventEmitter<number>();

  /** Where a range begins. */
  lastSelectedItem: SelectionListItemComponent | null = null;

  get items(): SelectionListItemComponent[] {
    return this.children.toArray();
  }

  get selectedItemsCount(): number {
    return this.count();
  }

  get selectionActive(): boolean {
    return this.isActive;
  }

  @Input()
  set selectionActive(isActive: boolean) {
    // Ends the echo of a two-way binding, and of the deselections below, which may ask for the
    // mode to end once more. For that the field has to change before deselectAllItems runs.
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    this.setListItemsListSelection(isActive);
    if (!isActive) this.deselectAllItems();
    this.selectionActiveChange.emit(isActive);
  }

  ngAfterContentInit(): void {
    this.children.changes
      .pipe(
        startWith(null),
        switchMap(() => {
          this.setupListItems();
          return merge(...this.items.map((item) => item.onSelectionChange));
        }),
      )
      .subscribe((item) => this.onListItemSelectionChange(item));
  }

  indexOfListItem(item: SelectionListItemComponent): number {
    return this.items.indexOf(item);
  }

  isAnyListItemSelected(): boolean {
    return this.selectedItemsCount > 0;
  }

  deselectAllItems(): void {
    for (const item of this.items) item.selected = false;
  }

  /** Both ends are included, in either order. */
  rangeSetItemSelectionStatus(index1: number, index2: number, select: boolean): void {
    // From 5 to 2 gives slice(2, 6), that is items 2, 3, 4 and 5.
    const range = this.items.slice(Math.min(index1, index2), Math.max(index1, index2) + 1);
    for (const item of range) item.selected = select;
  }

  private setupListItems(): void {
    // A removed item sends no deselection, so the running count can't be trusted here and is taken
    // from the flags.
    this.count.set(this.children.filter(({ selected }) => selected).length);
    // Items that have just arrived don't know of the mode yet.
    this.setListItemsListSelection(this.isActive);
    // The screen is being checked: its handler must not change it now.
    queueMicrotask(() => this.selectedItemsCountChange.emit(this.selectedItemsCount));
  }

  private setListItemsListSelection(isActive: boolean): void {
    for (const item of this.children) item.listSelectionActive.set(isActive);
  }

  private onListItemSelectionChange(item: SelectionListItemComponent): void {
    // Relies on an item emitting only when its state really changes; a repeated event would shift
    // the count.
    this.count.update((count) => count + (item.selected ? 1 : -1));
    this.selectedItemsCountChange.emit(this.selectedItemsCount);
    this.onItemSelectionChange.emit(item);

    if (item.isShiftPressed && this.lastSelectedItem) {
      // The anchor may have been removed since; its index is then -1 and only the tapped item
      // changes.
      const anchor = this.indexOfListItem(this.lastSelectedItem);
      if (anchor >= 0)
        this.rangeSetItemSelectionStatus(anchor, this.indexOfListItem(item), item.selected);
    }
    // Comes after the range, whose own events move the anchor: the next range starts at the tapped
    // item. With nothing selected there is no anchor.
    this.lastSelectedItem = this.isAnyListItemSelected() ? item : null;

    // Selecting an item while browsing is enough to start the mode.
    if (item.selected) this.selectionActive = true;
    else if (!this.isAnyListItemSelected() && this.deactivateSelectionOnDeselection) {
      this.selectionActive = false;
    }
  }
}
