import { Component, Inject } from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { UploadProgress } from "./UploadProgress";
import type { UploadProgressDialogData } from "./UploadService";

/** Closes with whether the work has finished. */
@downgrade()
@Component({
  selector: "upload-progress-dialog",
  imports: [MessagePipe, UploadProgress],
  template: `
    <h1 id="upload-progress-dialog-title">{{ textKeyPrefix + ".title" | message }}</h1>
    <div class="dialog-content" data-holds-work>
      <upload-progress
        [context]="data.context"
        [progress]="data.progress"
        (onFinished)="close(true)"
        (onError)="close(false)"
      />
    </div>
    @if (data.cancelable) {
      <div class="bottom-bar">
        <button type="button" class="btn quiet" (click)="close(false)">
          {{ textKeyPrefix + ".cancel" | message }}
        </button>
      </div>
    }
  `,
})
export class UploadProgressDialog {
  protected readonly data: UploadProgressDialogData;
  protected readonly textKeyPrefix: string;

  constructor(@Inject("$scope") private readonly dialogScope: angular.dialog.IDialogScope) {
    this.data = dialogScope.ngDialogData as UploadProgressDialogData;
    const { context } = this.data;
    this.textKeyPrefix = `app.editor.${context === "upload" ? "uploadProgress" : context}`;
  }

  close(isFinished: boolean): void {
    this.dialogScope.closeThisDialog(isFinished);
  }
}
