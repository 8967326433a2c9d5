import { Component, ElementRef, inject, input, output, signal } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { DialogService } from "../../services/dialog/DialogService";
import { HideOnOnlineDirective } from "../../shared/online/HideOnOnlineDirective";
import { OfflineBox } from "../../shared/online/OfflineBox";
import { FormError } from "../../shared/pages/FormError";
import { focusFirstError } from "../../shared/pages/forms";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { openExternalLink } from "../../vrx/externalLink";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { BrandedBoxes } from "../BrandedBoxes";
import { EmbeddedRegistration } from "../EmbeddedRegistration";
import "../lostPassword/LostPasswordDialog";
import { injectByName } from "../../utils/bridge/injectByName";
import type { UserService } from "../UserService";
import { CredentialField } from "./CredentialField";

/** Logs a customer in, and shows a new one the way to an account. */
@Component({
  selector: "login-form",
  imports: [
    CredentialField,
    FormError,
    HideOnOnlineDirective,
    MessagePipe,
    OfflineBox,
    ReactiveFormsModule,
  ],
  hostDirectives: [BrandedBoxes],
  template: `
    <offline-box />
    <div class="box-pair">
      @if (users.showUserRegistration) {
        <section class="form-box">
          <div class="offline overlay" hideOnOnline></div>
          <h2>{{ "app.user.login.register.title" | message }}</h2>
          <p class="secondary">{{ "app.user.login.register.info" | message }}</p>
          <button type="button" class="btn quiet" [disabled]="busy()" (click)="register()">
            {{ "app.user.login.register.continue" | message }}
          </button>
        </section>
      }
      <section class="form-box">
        <div class="offline overlay" hideOnOnline></div>
        <h2>{{ "app.user.login.login.title" | message }}</h2>
        <form [formGroup]="loginForm" (ngSubmit)="login()">
          <form-error [message]="error()" />
          <credential-field
            [labelKey]="'app.user.login.login.' + (allowUsername ? 'emailOrName' : 'username')"
            [kind]="allowUsername ? 'name' : 'email'"
            [control]="loginForm.controls.username"
            [submitted]="submitted()"
            [autofocus]="true"
            (left)="trimUsername()"
          />
          <credential-field
            labelKey="app.user.login.login.password"
            kind="password"
            [control]="loginForm.controls.password"
            [submitted]="submitted()"
          />
          <button type="submit" class="btn" [attr.aria-disabled]="busy()">
            {{ "app.user.login.login.continue" | message }}
          </button>
        </form>
        <button type="button" class="link" (click)="recoverPassword()">
          {{ "app.user.login.login.lostPassword" | message }}
        </button>
      </section>
    </div>
  `,
})
export class LoginForm {
  protected readonly users = injectByName<UserService>("UserService");
  private readonly dialogs = inject(DialogService);
  private readonly embeddedRegistration = inject(EmbeddedRegistration);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Requests that a login must not overtake: the session to which they belong ends with it. */
  readonly preparation = input<Promise<void>>();
  readonly onSuccess = output();
  /** The customer wants to register with the application's own form. */
  readonly openRegistration = output();

  protected readonly allowUsername = this.users.isLoginByUsernameAllowed();
  readonly loginForm = new FormGroup({
    username: new FormControl("", {
      nonNullable: true,
      validators: [Validators.required, ...(this.allowUsername ? [] : [Validators.email])],
    }),
    password: new FormControl("", { nonNullable: true, validators: Validators.required }),
  });
  protected readonly submitted = signal(false);
  protected readonly error = signal("");
  protected readonly busy = signal(false);

  async login(): Promise<void> {
    if (this.busy()) return;
    // The Enter key submits without leaving the field.
    this.trimUsername();
    this.error.set("");
    this.submitted.set(true);
    if (this.loginForm.invalid) {
      focusFirstError(this.element);
      return;
    }
    this.busy.set(true);
    const { username, password } = this.loginForm.getRawValue();
    // Its failure doesn't keep the customer from trying.
    await this.preparation()?.catch(() => undefined);
    try {
      await this.users.login(username, password);
      this.onSuccess.emit();
    } catch (reason) {
      const isText = typeof reason === "string";
      this.tryAgain(isText ? reason : nuvel.message("app.user.error.serverNotAvalailable"));
    }
  }

  /** Tells why the customer isn't logged in, and takes the next try. */
  tryAgain(reason: string): void {
    this.error.set(reason);
    this.busy.set(false);
  }

  trimUsername(): void {
    const { username } = this.loginForm.controls;
    if (username.value !== username.value.trim()) username.setValue(username.value.trim());
  }

  protected register(): void {
    const { externalRegisterUrl } = this.users;
    if (this.embeddedRegistration.isRequired()) this.embeddedRegistration.open();
    else if (externalRegisterUrl) openExternalLink(externalRegisterUrl, this.vrxApp);
    else this.openRegistration.emit();
  }

  protected recoverPassword(): void {
    const { externalLostPasswordUrl } = this.users;
    if (externalLostPasswordUrl) openExternalLink(externalLostPasswordUrl, this.vrxApp);
    else this.openLostPasswordDialog();
  }

  openLostPasswordDialog(): void {
    this.error.set("");
    this.submitted.set(false);
    this.dialogs.open({
      template: "<lost-password-dialog></lost-password-dialog>",
      plain: true,
      center: true,
      className: "lostPassword",
      ariaLabelledById: "lost-password-dialog-title",
      scope: { email: this.allowUsername ? "" : this.loginForm.controls.username.value },
    });
  }
}
