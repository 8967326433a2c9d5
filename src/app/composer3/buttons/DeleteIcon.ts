import { Component, input, output } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";

/** The red badge in the corner of a tile. */
@Component({
  selector: "delete-icon",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent, TapDirective],
  template: `
    <button type="button" [title]="label() || ('app.editor.deleteElements' | message)" (uiTap)="onTap()">
      <ui-svg-icon [imageUrl]="'images/delete-page' | assetUrl" [size]="24" />
    </button>
  `,
  styles: `
    :host { position: absolute; top: -5px; right: -5px; z-index: 1; width: 24px; height: 24px; }
    button { display: block; border-radius: 50%; background: var(--paper); color: #f44336; }
    @media (pointer: coarse) {
      button::after { content: ""; position: absolute; inset: -10px; }
    }
  `,
  host: { "(pointerdown)": "stopPropagation($event)" },
})
export class DeleteIcon {
  /** What it deletes, where there are several. */
  readonly label = input("");
  readonly onDelete = output();

  onTap(): void {
    this.onDelete.emit();
  }

  /** The tile below must not be selected or dragged. */
  stopPropagation(event: Event): void {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}
