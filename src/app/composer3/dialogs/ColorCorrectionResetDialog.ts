import { Component } from "@angular/core";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** Asks whether a filter may replace a picture's colour correction. */
@downgrade()
@Component({
  selector: "color-correction-reset-dialog",
  imports: [MessagePipe],
  template: `
    <h1 id="color-correction-reset-dialog-title">{{ "app.colorCorrectionResetDialog.title" | message }}</h1>
    <div class="dialog-content">
      <p>{{ "app.colorCorrectionResetDialog.message" | message }}</p>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close(false)">
        {{ "app.colorCorrectionResetDialog.button.cancel" | message }}
      </button>
      <button type="button" class="btn continue" (click)="close(true)">
        {{ "app.colorCorrectionResetDialog.button.apply" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class ColorCorrectionResetDialog extends AbstractDialog {}
