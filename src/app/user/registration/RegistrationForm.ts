import { Component, ElementRef, inject, input, type OnInit, output, signal } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { HideOnOnlineDirective } from "../../shared/online/HideOnOnlineDirective";
import { OfflineBox } from "../../shared/online/OfflineBox";
import { PrivacyPolicyInfo } from "../../shared/online/PrivacyPolicyInfo";
import { FormError } from "../../shared/pages/FormError";
import { focusFirstError } from "../../shared/pages/forms";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { BrandedBoxes } from "../BrandedBoxes";
import type { UserService } from "../UserService";
import { DynamicFormField } from "./DynamicFormField";
import { blankSalutation, type RegistrationFormModel } from "./RegistrationFormModel";
import { showServerErrors } from "./serverErrors";

/** Creates an account, or changes that of the customer who is logged in. Its host has the button. */
@Component({
  selector: "registration-form",
  imports: [
    DynamicFormField,
    FormError,
    HideOnOnlineDirective,
    MessagePipe,
    OfflineBox,
    PrivacyPolicyInfo,
    ReactiveFormsModule,
  ],
  hostDirectives: [BrandedBoxes],
  template: `
    <offline-box />
    @if (model(); as model) {
      <section class="form-box">
        <div class="offline overlay" hideOnOnline></div>
        @if (showHeader()) {
          <h2>{{ "app.user.register.billingAddress.title" | message }}</h2>
        }
        <form class="form-columns" [formGroup]="model.registerForm" (ngSubmit)="saveUser()">
          @for (field of model.registerFormFields; track $index) {
            <dyn-form-field [formField]="field" [form]="model.registerForm" />
          }
          <button type="submit" hidden></button>
        </form>
      </section>
      <section class="form-box">
        <div class="offline overlay" hideOnOnline></div>
        @if (showHeader()) {
          <h2>{{ "app.user.register." + (newUser ? "newAccount" : "changePassword") + ".title" | message }}</h2>
          @if (newUser && !model.passwordFormFields[0].required) {
            <p class="secondary">{{ "app.user.register.account.description" | message }}</p>
          }
        }
        <form class="form-columns" [formGroup]="model.passwordForm" (ngSubmit)="saveUser()">
          <!-- Browsers save the password under the name that they find in its own form. -->
          <input type="text" autocomplete="username" hidden [value]="model.registerForm.value.email" />
          @for (field of model.passwordFormFields; track $index) {
            <dyn-form-field [formField]="field" [form]="model.passwordForm" />
          }
          <button type="submit" hidden></button>
        </form>
        @if (isPhone && users.showUserRegistration) {
          <p class="secondary">{{ "app.user.register.notice.text" | message }}</p>
        }
      </section>
      @if (!hideNewsletter) {
        <section class="form-box">
          @if (isPhone && showHeader()) {
            <h2>{{ "app.user.register.newsletter.title" | message }}</h2>
          }
          <label class="option">
            <input #box type="checkbox" [checked]="newsletter" (change)="newsletter = box.checked" />
            {{ "app.user.register.newsletter.label" | message }}
          </label>
        </section>
      }
    } @else if (!error()) {
      <p class="secondary" role="status">{{ "app.loading.defaultMessage" | message }}</p>
    }
    <form-error [message]="error()" />
    @if (error() && !model()) {
      <button type="button" class="btn quiet" (click)="load()">{{ "app.checkout.retry" | message }}</button>
    }
    @if (isPhone && model()) {
      <privacy-policy-info />
    }
  `,
})
export class RegistrationForm implements OnInit {
  protected readonly users = injectByName<UserService>("UserService");
  private readonly deviceStatus = inject(DeviceStatusService);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly showHeader = input(true);
  /** Asks for a password even where the retailer takes single orders without an account. */
  readonly pwMandatory = input(false);
  readonly onSuccess = output();
  /** True while saving; after a success it stays so. */
  readonly onBusy = output<boolean>();

  protected readonly isPhone = this.vrxApp.device === "phone";
  protected readonly hideNewsletter = this.vrxApp.getBrandingValue(
    ["legal", "hideNewsletter"],
    false,
  );
  protected readonly newUser = !this.users.getSessionStatus();
  protected readonly model = signal<RegistrationFormModel | undefined>(undefined);
  protected readonly error = signal("");
  protected newsletter = false;
  private isSaving = false;

  ngOnInit(): void {
    this.load();
  }

  protected async load(): Promise<void> {
    this.error.set("");
    await this.deviceStatus.waitDeviceOnline();
    try {
      const model = await this.users.generateRegistrationFormAndFields(this.pwMandatory());
      // The session has run out since the last screen. The form would make a new account of the customer's changes.
      if (!this.newUser && model.userId === "") {
        if (await this.users.askUserToLogin()) return await this.load();
        throw nuvel.message("app.login.dialog.title");
      }
      this.newsletter = model.newsletterSwitch;
      this.model.set(model);
    } catch (reason) {
      const isText = typeof reason === "string";
      this.error.set(isText ? reason : nuvel.message("app.user.error.serverNotAvalailable"));
    }
  }

  async saveUser(): Promise<void> {
    const model = this.model();
    if (!model || this.isSaving) return;
    this.setSaving(true);
    this.error.set("");
    if (validate(model)) {
      try {
        const { value } = model.registerForm;
        if (await this.mayWrite(model.userId, value.email)) {
          await this.users.saveUser(value, model.passwordForm.value, this.newsletter);
          this.users.getSessionStatus();
          this.onSuccess.emit();
          return;
        }
      } catch (reason) {
        this.error.set(showServerErrors(model, reason));
      }
    }
    this.setSaving(false);
    focusFirstError(this.element);
  }

  private async mayWrite(userId: string, email: string): Promise<boolean> {
    if (userId) {
      if (!(await this.users.askUserToLogin())) return false;
      if ((await this.users.getUser()).id === userId) return true;
      // Somebody else has logged in above this form.
      await this.load();
      if (!this.error()) this.error.set(nuvel.message("app.user.register.ownData"));
      return false;
    }
    // Another window may have logged somebody in, whose account a new one would replace. With this address, it is the new
    // one itself: only the server's answer was lost.
    const { id, plainEmail } = await this.users.getLoggedInUser();
    if (id && plainEmail !== email) throw nuvel.message("app.user.otherAccount");
    return true;
  }

  private setSaving(isSaving: boolean): void {
    this.isSaving = isSaving;
    this.onBusy.emit(isSaving);
  }
}

/** Marks what is missing, and returns whether the forms may be sent. */
function validate({
  registerForm,
  passwordForm,
  registerFormFields,
}: RegistrationFormModel): boolean {
  for (const control of [registerForm, passwordForm].flatMap((form) =>
    Object.values(form.controls),
  )) {
    control.markAsDirty();
    // The cure for a refused value may lie in another field, as a postcode's in the country.
    control.updateValueAndValidity({ emitEvent: false });
  }
  const salutation = registerForm.get("salutation");
  const isRequired = registerFormFields.some(
    ({ key, required }) => key === "salutation" && required,
  );
  if (isRequired && salutation?.value?.value === blankSalutation) {
    salutation.setErrors({ required: true });
  }
  return registerForm.valid && passwordForm.valid;
}
