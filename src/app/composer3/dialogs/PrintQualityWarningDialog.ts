import { Component } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

export interface PrintQualityWarningDialogData {
  /** Only informs: there is no way back to offer. */
  readonly infoView: boolean;
  readonly multiplePages: boolean;
}

/** Warns of pictures that are too small to print well. True means going on. */
@downgrade()
@Component({
  selector: "print-quality-warning-dialog",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <h1 id="print-quality-warning-dialog-title">{{ "app.printQualityWarningDialog.title" | message }}</h1>
    <div class="dialog-content">
      <div class="notice">
        <ui-svg-icon [imageUrl]="'images/exclamation_mark_circle_orange' | assetUrl" [size]="32" />
        <p>{{ messageKey | message }}</p>
      </div>
    </div>
    <div class="bottom-bar">
      @if (!data.infoView) {
        <button type="button" class="btn continue" (click)="close(false)">
          {{ "app.printQualityWarningDialog.button.back" | message }}
        </button>
      }
      <button type="button" class="btn quiet" (click)="close(true)">
        {{ "app.printQualityWarningDialog.button.continue" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class PrintQualityWarningDialog extends AbstractDialog<PrintQualityWarningDialogData> {
  get messageKey(): string {
    if (this.data.infoView) return "app.printQualityWarningDialog.infoView.message";
    if (this.data.multiplePages) return "app.printQualityWarningDialog.multiplePages.message";
    return "app.printQualityWarningDialog.message";
  }
}
