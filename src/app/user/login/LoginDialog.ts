import { Component, Inject } from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { LoginDialogNextAction, type LoginDialogResult } from "./LoginDialogResult";
import { LoginForm } from "./LoginForm";

/** Logs a customer in above the screen that needs one. */
@downgrade()
@Component({
  selector: "login-dialog",
  imports: [LoginForm, MessagePipe],
  template: `
    <h1 id="login-dialog-title">{{ "app.login.dialog.title" | message }}</h1>
    <div class="dialog-content">
      <login-form (onSuccess)="close(true)" (openRegistration)="openRegistration()" />
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet continue" (click)="close(false)">
        {{ "app.login.dialog.close" | message }}
      </button>
    </div>
  `,
})
export class LoginDialog {
  constructor(@Inject("$scope") private readonly dialogScope: angular.dialog.IDialogScope) {}

  close(loginSuccess = false): void {
    this.closeWith({ result: loginSuccess, nextAction: LoginDialogNextAction.NONE });
  }

  openRegistration(): void {
    this.closeWith({ result: true, nextAction: LoginDialogNextAction.REGISTRATION });
  }

  private closeWith(result: LoginDialogResult): void {
    this.dialogScope.closeThisDialog(result);
  }
}
