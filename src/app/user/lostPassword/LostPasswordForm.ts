import { Component, ElementRef, inject, input, type OnInit, output, signal } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { FormError } from "../../shared/pages/FormError";
import { describeFailure, focusFirstError } from "../../shared/pages/forms";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { CredentialField } from "../login/CredentialField";
import type { UserService } from "../UserService";

/** How older servers refuse a request. */
interface ErrorListResponse {
  readonly responseJSON?: { readonly objectErrorList?: readonly { defaultMessage: string }[] };
}

/** Asks the server for the mail with which a password is set anew. */
@Component({
  selector: "lost-password-form",
  imports: [CredentialField, FormError, MessagePipe, ReactiveFormsModule],
  template: `
    <form [formGroup]="lostPasswordForm" (ngSubmit)="requestPassword()">
      <div class="dialog-content">
        <form-error [message]="error()" />
        <credential-field
          labelKey="app.user.login.lostPassword.label"
          kind="email"
          [control]="lostPasswordForm.controls.email"
          [submitted]="submitted()"
          [autofocus]="true"
        />
      </div>
      <div class="bottom-bar">
        <button type="button" class="btn quiet" (click)="close()">
          {{ "app.user.login.lostPassword.close" | message }}
        </button>
        <button type="submit" class="btn" [attr.aria-disabled]="busy()">
          {{ "app.user.login.lostPassword.apply" | message }}
        </button>
      </div>
    </form>
  `,
})
export class LostPasswordForm implements OnInit {
  private readonly users = injectByName<UserService>("UserService");
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly email = input("");
  readonly closeDialog = output();

  readonly lostPasswordForm = new FormGroup({
    email: new FormControl("", {
      nonNullable: true,
      validators: [Validators.required, Validators.email],
    }),
  });
  protected readonly submitted = signal(false);
  protected readonly error = signal("");
  protected readonly busy = signal(false);

  ngOnInit(): void {
    this.lostPasswordForm.setValue({ email: this.email() });
  }

  async requestPassword(): Promise<void> {
    if (this.busy()) return;
    const email = this.lostPasswordForm.controls.email.value.trim();
    this.lostPasswordForm.setValue({ email });
    this.error.set("");
    this.submitted.set(true);
    if (this.lostPasswordForm.invalid) {
      focusFirstError(this.element);
      return;
    }
    this.busy.set(true);
    try {
      await this.users.lostPassword(email);
      const text = nuvel.message("app.user.login.lostPassword.sent", email);
      qem.notification.showSimpleToast(text, qem.notification.ToastDuration.LONG);
      this.close();
    } catch (reason) {
      this.error.set(describeRefusal(reason));
    }
    this.busy.set(false);
  }

  close(): void {
    this.closeDialog.emit();
  }
}

function describeRefusal(reason: unknown): string {
  const detail =
    reason instanceof qem.error.ValidationServerError
      ? reason.getValidationErrors()[0]?.message
      : (reason as ErrorListResponse | undefined)?.responseJSON?.objectErrorList?.[0]
          ?.defaultMessage;
  return detail ?? describeFailure(reason);
}
