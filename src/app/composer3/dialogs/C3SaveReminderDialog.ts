import { Component, inject } from "@angular/core";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { Composer3Service } from "../core/Composer3Service";

/** Reminds the user of a newer editor to save. True means saving. */
@downgrade()
@Component({
  selector: "c3-save-reminder-dialog",
  imports: [MessagePipe, TapDirective],
  template: `
    <h1 id="c3-save-reminder-dialog-title">{{ "app.editor.saveReminderDialog.title" | message }}</h1>
    <div class="dialog-content">
      <p>{{ "app.editor.saveReminderDialog.txt" | message }}</p>
      <label class="option">
        <input #box type="checkbox" (change)="noReminder = box.checked" />
        {{ "app.editor.saveReminderDialog.noReminder.label" | message }}
      </label>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (uiTap)="close(false)">
        {{ "app.editor.saveReminderDialog.skip" | message }}
      </button>
      <button type="button" class="btn continue" (uiTap)="close(true)">
        {{ "app.editor.saveReminderDialog.save" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class C3SaveReminderDialog extends AbstractDialog {
  private readonly composer3Service = inject(Composer3Service);

  /** Holds at once, however the dialog is closed. */
  set noReminder(noReminder: boolean) {
    this.composer3Service.setSaveReminderDisabled(noReminder);
  }
}
