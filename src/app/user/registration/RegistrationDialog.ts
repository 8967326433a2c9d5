import { Component, Inject, inject, signal, viewChild } from "@angular/core";
import { PrivacyPolicyInfo } from "../../shared/online/PrivacyPolicyInfo";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { RegistrationForm } from "./RegistrationForm";

/** Creates an account above the screen that needs one. Closes with whether the customer is logged in. */
@downgrade()
@Component({
  selector: "registration-dialog",
  imports: [MessagePipe, PrivacyPolicyInfo, RegistrationForm],
  template: `
    <h1 id="registration-dialog-title">{{ "app.register.dialog.title" | message }}</h1>
    <div class="dialog-content">
      <registration-form
        [showHeader]="false"
        [pwMandatory]="true"
        (onBusy)="onBusy($event)"
        (onSuccess)="close(true)"
      />
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" [disabled]="busy()" (click)="close(false)">
        {{ "app.products.details.back.button" | message }}
      </button>
      @if (!isPhone) {
        <div class="page-bar-note">
          <privacy-policy-info />
          <p>{{ "app.user.register.notice.text" | message }}</p>
        </div>
      }
      <button type="button" class="btn" [attr.aria-disabled]="busy()" (click)="register()">
        {{ "app.user.register.register.button" | message }}
      </button>
    </div>
  `,
})
export class RegistrationDialog {
  private readonly form = viewChild.required(RegistrationForm);
  protected readonly isPhone = inject(VistrelXApp).device === "phone";
  protected readonly busy = signal(false);

  constructor(@Inject("$scope") private readonly dialogScope: angular.dialog.IDialogScope) {}

  register(): void {
    this.form().saveUser();
  }

  onBusy(isBusy: boolean): void {
    this.busy.set(isBusy);
  }

  close(loginSuccess = false): void {
    this.dialogScope.closeThisDialog(loginSuccess);
  }
}
