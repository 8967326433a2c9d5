import { Component, Inject } from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { LostPasswordForm } from "./LostPasswordForm";

interface LostPasswordScope extends angular.dialog.IDialogScope {
  readonly email?: string;
}

@downgrade()
@Component({
  selector: "lost-password-dialog",
  imports: [LostPasswordForm, MessagePipe],
  template: `
    <h1 id="lost-password-dialog-title">{{ "app.user.login.lostPassword.title" | message }}</h1>
    <lost-password-form [email]="email" (closeDialog)="close()" />
  `,
})
export class LostPasswordDialog {
  readonly email: string;

  constructor(@Inject("$scope") private readonly dialogScope: LostPasswordScope) {
    this.email = dialogScope.email ?? "";
  }

  close(): void {
    this.dialogScope.closeThisDialog();
  }
}
