import { Component } from "@angular/core";
import type { Validator } from "@/composer/composition/Validator";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { describeFailures } from "../indicators/describeFailures";

export interface TroubleshooterDialogData {
  readonly validator: Validator;
  readonly multiplePages: boolean;
}

/** Lists what the checks before an order have found, and recommends going back. True means ordering anyway. */
@downgrade()
@Component({
  selector: "troubleshooter-dialog",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <h1 id="troubleshooter-dialog-title">{{ "app.tenzo.troubleshooter.title" | message }}</h1>
    <div class="dialog-content">
      <div class="notice">
        <ui-svg-icon [imageUrl]="'images/exclamation_mark_circle_orange' | assetUrl" [size]="32" />
        <ul [class.bulleted]="failedValidationMessages.length > 1">
          @for (message of failedValidationMessages; track $index) {
            <li>{{ message }}</li>
          }
        </ul>
      </div>
      <p>{{ "app.tenzo.troubleshooter.recommendation." + (multiplePages ? "multiplePages" : "singlePage") | message }}</p>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn continue" (click)="close(false)">
        {{ "app.tenzo.troubleshooter.button.back" | message }}
      </button>
      <button type="button" class="btn quiet" (click)="close(true)">
        {{ "app.tenzo.troubleshooter.button.continue" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class TroubleshooterDialog extends AbstractDialog<TroubleshooterDialogData> {
  readonly multiplePages = this.data.multiplePages ?? false;
  readonly failedValidationMessages = this.data.validator
    ? describeFailures(this.data.validator)
    : [];
}
