import { Component, Input, inject } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { InformationMark } from "../popover/InformationMark";
import { type SelectionPanelEntry, SelectionPanelOwner } from "./SelectionPanelEntry";

@downgrade()
@Component({
  selector: "selection-panel-item",
  imports: [InformationMark],
  template: `
    <div
      class="SelectionPanel-item"
      [class.hasItemImage]="item.hasImage"
      [class.hasItemDescription]="item.description"
      (click)="panel.selectItem(item)"
    >
      @if (item.hasImage) {
        <img alt="" [src]="item.imageUrl" />
      }
      <button type="button" [attr.aria-pressed]="panel.isSelectedItem(item)">
        <b>{{ item.title }}</b>
        <i>{{ item.subTitle }}</i>
      </button>
      @if (item.description; as description) {
        <information-mark [description]="description" [offset]="popOverOffset" />
      }
    </div>
  `,
  styles: `
    :host { flex: none; display: block; border-bottom: 1px solid var(--line); background: var(--paper); }
    :host(.isSelected) { --mark: var(--line); --on-mark: var(--ink); background: var(--ink); color: #fff; }
    .SelectionPanel-item {
      display: flex;
      align-items: center;
      gap: var(--s4);
      min-height: 64px;
      padding: 0 var(--s4);
      cursor: pointer;
    }
    .hasItemImage { height: 86px; }
    img { flex: none; width: 55px; height: 55px; object-fit: contain; }
    button { flex: auto; display: grid; text-align: start; }
    i { font-size: var(--t14); opacity: 0.8; }
  `,
})
export class SelectionPanelItem {
  @Input({ required: true }) item!: SelectionPanelEntry;
  protected readonly panel = inject(SelectionPanelOwner);
  protected readonly popOverOffset = { x: 0, y: 2 };
}
