/*
 * Shows a fixed bar with the number of selected items and buttons that act on the list given by
 * `forList`. The buttons change only the list; its selectionActiveChange then opens or closes the
 * bar. Action elements, the bar's own and projected ones, inject this component as
 * SelectionControls to get the selected positions and to deselect. The count is read from the list
 * in the template, so no copy of it is kept here.
 */
import {
  Component,
  EventEmitter,
  forwardRef,
  Input,
  type OnDestroy,
  Output,
  signal,
} from "@angular/core";
import type { Subscription } from "rxjs";
import { AssetUrlPipe } from "../AssetUrlPipe";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import type { BrandingComponent } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { FAST } from "../durations";
import { HeaderHeightDirective } from "../responsive/HeaderHeightDirective";
import { ModalBarButtonComponent } from "../sheet/ModalBarButtonComponent";
import { ModalBarComponent } from "../sheet/ModalBarComponent";
import { TextPlaceholderPipe } from "../TextPlaceholderPipe";
import { SelectionControls, SelectionListActionDirective } from "./SelectionListActionDirective";
import type { SelectionListComponent } from "./SelectionListComponent";

/** The bar at the top of the screen while a list is in selection mode. */
@Component({
  selector: "ui-selection-list-controls",
  imports: [
    AssetUrlPipe,
    BrandingDirective,
    HeaderHeightDirective,
    ModalBarButtonComponent,
    ModalBarComponent,
    SelectionListActionDirective,
    TextPlaceholderPipe,
  ],
  providers: [
    { provide: BRANDING_COMPONENT, useExisting: forwardRef(() => SelectionListControlsComponent) },
    { provide: SelectionControls, useExisting: BRANDING_COMPONENT },
  ],
  template: `
    <ui-modal-bar uiBranding uiHeaderHeight [class.open]="open">
      <ui-modal-bar-button
        uiSelectionListAction
        [imageUrl]="'images/close' | uiAssetUrl"
        [tooltip]="closeText"
        (onExecute)="close()"
      />
      <span class="count" role="status">
        {{ selectionCountText | uiTextPlaceholder: listComponent?.selectedItemsCount ?? 0 }}
      </span>
      @if (listComponent && !listComponent.deactivateSelectionOnDeselection) {
        <ui-modal-bar-button
          uiSelectionListAction
          [imageUrl]="'images/deselectAll' | uiAssetUrl"
          [tooltip]="deselectAllText"
          (onExecute)="deselectAll()"
        />
      }
      <ui-modal-bar-button
        uiSelectionListAction
        [imageUrl]="'images/selectAll' | uiAssetUrl"
        [tooltip]="selectAllText"
        (onExecute)="selectAll()"
      />
      <ng-content select="[uiSelectionListAction]" />
    </ui-modal-bar>
  `,
  styles: `
    ui-modal-bar {
      position: fixed;
      inset: 0 0 auto;
      z-index: 999;
      display: flex;
      align-items: center;
      box-sizing: border-box;
      padding: 0 8px;
      white-space: nowrap;
      visibility: hidden;
      transform: translateY(-100%);
      transition: transform ${FAST}, visibility ${FAST};
      -webkit-user-select: none;
      user-select: none;
    }
    .open { visibility: inherit; transform: none; }
    .count { flex: 1; margin: 0 10px 0 25px; overflow: hidden; font-weight: bold; text-overflow: ellipsis; }
  `,
})
export class SelectionListControlsComponent
  implements BrandingComponent, SelectionControls, OnDestroy
{
  private readonly isOpen = signal(false);
  /**
   * Belongs to the present list, and is undefined while there is none.
   */
  private modeChanges?: Subscription;

  @Input() selectAllText = "";
  @Input() deselectAllText = "";
  @Input() closeText = "";
  /** "{0}" stands for the number of selected items. */
  @Input() selectionCountText = "{0}";
  @Output() readonly openChange = new EventEmitter<boolean>();

  listComponent: SelectionListComponent | null = null;

  get open(): boolean {
    return this.isOpen();
  }

  @Input()
  set open(open: boolean) {
    // Emits on every assignment, also when the value stays the same or comes from the parent's
    // binding.
    this.isOpen.set(open);
    this.openChange.emit(open);
  }

  @Input()
  set forList(list: SelectionListComponent | null) {
    // Without this, the former list would go on opening and closing the bar.
    this.modeChanges?.unsubscribe();
    this.listComponent = list;
    // A list that is already in selection mode sends no event for it, so its state is read here.
    // This way of opening emits no openChange.
    if (list?.selectionActive) this.isOpen.set(true);
    this.modeChanges = list?.selectionActiveChange.subscribe((isActive) => {
      this.open = isActive;
    });
  }

  ngOnDestroy(): void {
    this.modeChanges?.unsubscribe();
  }

  /** Also where nothing is selected, so that no deselection would end the mode. */
  close(): void {
    // The bar is not closed directly: ending the list's mode deselects all items and emits the
    // change that closes it.
    this.disableSelection();
  }

  selectAll(): void {
    // Each item that becomes selected reports to the list, so this also starts selection mode if
    // it was off.
    for (const item of this.listComponent?.items ?? []) item.selected = true;
  }

  deselectAll(): void {
    // Where the list has deactivateSelectionOnDeselection set, losing the last selected item ends
    // the mode and closes the bar. The template therefore offers a button for this only where it
    // is not set; actions with deselectAllOnExecution come here in both cases.
    this.listComponent?.deselectAllItems();
  }

  disableSelection(): void {
    // The list's setter ignores a value it already has, so a repeated call does nothing.
    if (this.listComponent) this.listComponent.selectionActive = false;
  }

  getSelectedIndices(): number[] {
    // Positions in the present order of the items, ascending: with the third, fourth and sixth
    // selected, [2, 3, 5]. They hold only until items are added, removed or moved. Without a list
    // the result is empty.
    return this.listComponent?.items.flatMap((item, index) => (item.selected ? [index] : [])) ?? [];
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return { "": { fontSize: theme.uiCommonFontSize } };
  }
}
