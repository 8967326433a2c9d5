/*
 * Asks the user to save before going on: one button closes the dialog with false, the other with
 * true. The title, the text and the label of the cancel button are message keys from the opener's
 * data, each with a default of its own. The saving itself does not happen here, the answer just
 * goes back through close.
 */
import { Component } from "@angular/core";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { downgrade } from "../../utils/bridge/marks";

export interface ForceToSaveProjectDialogData {
  readonly titleKey: string;
  readonly msgKey: string;
  readonly cancelSaveBtnKey: string;
}

/** Tells that the user can only go on by saving. True means saving. */
@downgrade()
@Component({
  selector: "force-to-save-project-dialog",
  imports: [MessagePipe],
  template: `
    <h1 id="force-to-save-project-dialog-title">{{ titleKey | message }}</h1>
    <div class="dialog-content">
      <p>{{ msgKey | message }}</p>
      @if (isCurrentProjectPresent) {
        <p class="warning">{{ "app.editor.forceToSaveDialog.currentProjectWarning.txt" | message }}</p>
      }
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close(false)">
        {{ cancelSaveBtnKey | message }}
      </button>
      <button type="button" class="btn continue" (click)="close(true)">
        {{ "app.editor.forceToSaveDialog.save" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class ForceToSaveProjectDialog extends AbstractDialog<ForceToSaveProjectDialogData> {
  /**
   * The fallback applies to null and undefined alone, so a key that the opener does pass is used
   * as it is.
   */
  readonly titleKey = this.data.titleKey ?? "app.editor.forceToSaveDialog.title";
  readonly msgKey = this.data.msgKey ?? "app.editor.forceToSaveDialog.saveBeforeCheckout.txt";
  readonly cancelSaveBtnKey =
    this.data.cancelSaveBtnKey ?? "app.editor.forceToSaveDialog.cancelSave";
  /**
   * Read once, when the dialog is created. A current project that appears or goes away later does
   * not change the warning.
   */
  readonly isCurrentProjectPresent =
    injectByName<{ getCurrentProject(): unknown }>("ProjectService").getCurrentProject() != null;
}
