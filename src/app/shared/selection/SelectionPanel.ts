import { Component, forwardRef, input, output } from "@angular/core";
import { FlyOutPanel } from "../panels/FlyOutPanel";
import type { SlidePosition } from "../panels/Slide";
import { type SelectionPanelEntry, SelectionPanelOwner } from "./SelectionPanelEntry";
import { SelectionPanelItem } from "./SelectionPanelItem";

/** A fly-out panel of choices. It only reports a tap: whoever shows it selects, and closes it. */
@Component({
  selector: "selection-panel",
  imports: [FlyOutPanel, SelectionPanelItem],
  providers: [{ provide: SelectionPanelOwner, useExisting: forwardRef(() => SelectionPanel) }],
  template: `
    <fly-out-panel
      [isOpen]="isOpen()"
      [title]="title()"
      [description]="description()"
      [slidePosition]="slidePosition()"
      [closablePanel]="true"
      [isBesideWork]="isBesideWork()"
      (onOpen)="onOpen.emit()"
      (onClose)="close()"
      (afterClose)="afterClose.emit()"
    >
      <div class="list">
        @for (item of items(); track item.id) {
          <selection-panel-item [item]="item" [class.isSelected]="isSelectedItem(item)" />
        }
      </div>
    </fly-out-panel>
  `,
  styles: ".list { overflow: auto; }",
  host: { "[attr.title]": "null" },
})
export class SelectionPanel implements SelectionPanelOwner {
  readonly isOpen = input(false);
  readonly isBesideWork = input(false);
  readonly title = input("");
  readonly description = input<string | null>();
  readonly items = input<readonly SelectionPanelEntry[] | null>([]);
  readonly selectedItem = input<SelectionPanelEntry | null>();
  readonly slidePosition = input<SlidePosition>("left");
  readonly onOpen = output();
  readonly onClose = output();
  readonly afterClose = output();
  readonly onItemSelect = output<SelectionPanelEntry>();

  selectItem(item: SelectionPanelEntry): void {
    this.onItemSelect.emit(item);
  }

  isSelectedItem(item: SelectionPanelEntry): boolean {
    return item === this.selectedItem();
  }

  close(): void {
    this.onClose.emit();
  }
}
