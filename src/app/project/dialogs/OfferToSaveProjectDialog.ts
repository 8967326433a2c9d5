/*
 * Lets the user save or skip, and hands the choice back through close: true for saving, false for
 * skipping. Title and text are message keys from the opener's data, with defaults for those left
 * out. Nothing is saved here, so the opener has to act on the answer.
 */
import { Component } from "@angular/core";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

export interface OfferToSaveProjectDialogData {
  readonly titleKey: string;
  readonly msgKey: string;
}

/** Offers to save before the user goes on. True means saving. */
@downgrade()
@Component({
  selector: "offer-to-save-project-dialog",
  imports: [MessagePipe],
  template: `
    <h1 id="offer-to-save-project-dialog-title">{{ titleKey | message }}</h1>
    <div class="dialog-content">
      <p>{{ msgKey | message }}</p>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close(false)">
        {{ "app.editor.autoSaveDialog.skip" | message }}
      </button>
      <button type="button" class="btn continue" (click)="close(true)">
        {{ "app.editor.autoSaveDialog.save" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class OfferToSaveProjectDialog extends AbstractDialog<OfferToSaveProjectDialogData> {
  /**
   * Null and undefined bring the default, and each key falls back by itself, so an opener can
   * replace the title alone.
   */
  readonly titleKey = this.data.titleKey ?? "app.editor.autoSaveDialog.title";
  readonly msgKey = this.data.msgKey ?? "app.editor.autoSaveDialog.txt";
}
