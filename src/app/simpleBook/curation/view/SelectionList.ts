import { SelectionModel } from "@angular/cdk/collections";
import { booleanAttribute, ChangeDetectionStrategy, Component, input, Output } from "@angular/core";
import { Subject } from "rxjs";

/** Holds which of the `selection-item`s inside it are selected, also of those that are scrolled away. */
@Component({
  selector: "selection-list",
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: "<ng-content />",
  styles: ":host { display: block; width: 100%; height: 100%; }",
})
export class SelectionList<Value = unknown> {
  readonly selectedItems = new SelectionModel<Value>(true);
  readonly cleared$ = new Subject<void>();

  /** Holds only for the items that are disabled themselves. */
  readonly disabled = input(true, { transform: booleanAttribute });
  @Output() readonly changed = this.selectedItems.changed;

  clear(): void {
    this.selectedItems.clear();
    this.cleared$.next();
  }
}
