import { Component, Inject } from "@angular/core";
import { PrivacyPolicyInfo } from "../../shared/online/PrivacyPolicyInfo";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** Tells that the photos go to the server on the way to the cart. Closes with whether the user agrees. */
@downgrade()
@Component({
  selector: "upload-dialog-info-template",
  imports: [MessagePipe, PrivacyPolicyInfo],
  template: `
    <h1 id="upload-info-dialog-title">{{ "app.editor.uploadInfo.title" | message }}</h1>
    <div class="dialog-content">
      <h2>{{ "app.editor.uploadInfo.content.title" | message }}</h2>
      <p>{{ "app.editor.uploadInfo.content.main" | message }}</p>
      <p>{{ "app.editor.uploadInfo.content.continue" | message }}</p>
      <privacy-policy-info />
      <ol class="upload-info-steps">
        <li><span class="upload-icon"></span>{{ "app.editor.uploadInfo.upload" | message }}</li>
        <li>
          <span class="upload-icon uploadCartItems"></span>{{ "app.editor.uploadInfo.basket" | message }}
        </li>
      </ol>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="dialogScope.closeThisDialog(false)">
        {{ "app.editor.uploadInfo.back" | message }}
      </button>
      <button type="button" class="btn" (click)="dialogScope.closeThisDialog(true)">
        {{ "app.editor.uploadInfo.proceed" | message }}
      </button>
    </div>
  `,
})
export class UploadDialogInfoTemplate {
  constructor(@Inject("$scope") protected readonly dialogScope: angular.dialog.IDialogScope) {}
}
