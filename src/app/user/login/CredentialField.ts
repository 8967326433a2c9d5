import {
  afterNextRender,
  Component,
  type ElementRef,
  input,
  output,
  viewChild,
} from "@angular/core";
import { type FormControl, ReactiveFormsModule } from "@angular/forms";
import { MessagePipe } from "../../shared/pipes/MessagePipe";

let fieldCount = 0;

/** A field of the login or the lost password. It finds fault only once its form has been submitted. */
@Component({
  selector: "credential-field",
  imports: [MessagePipe, ReactiveFormsModule],
  host: { class: "form-field", "[class.error]": "hasError" },
  template: `
    <label [for]="id">{{ labelKey() | message }}</label>
    <input
      #field
      autocapitalize="off"
      spellcheck="false"
      [id]="id"
      [type]="kind() === 'password' ? 'password' : 'text'"
      [attr.inputmode]="kind() === 'email' ? 'email' : null"
      [attr.autocomplete]="kind() === 'password' ? 'current-password' : 'username'"
      [attr.aria-invalid]="hasError"
      [attr.aria-describedby]="id + '-hint'"
      [formControl]="control()"
      (blur)="left.emit()"
    />
    <p class="field-hint" [id]="id + '-hint'">{{ hint }}</p>
  `,
})
export class CredentialField {
  readonly control = input.required<FormControl<string>>();
  readonly labelKey = input.required<string>();
  readonly kind = input.required<"email" | "name" | "password">();
  readonly submitted = input(false);
  readonly autofocus = input(false);
  /** The field has lost the focus. */
  readonly left = output();
  protected readonly id = `credential-${++fieldCount}`;
  private readonly field = viewChild.required<ElementRef<HTMLElement>>("field");

  constructor() {
    afterNextRender(() => {
      // New customers look above it for the way to an account.
      if (this.autofocus()) this.field().nativeElement.focus({ preventScroll: true });
    });
  }

  protected get hasError(): boolean {
    return this.submitted() && this.control().invalid;
  }

  protected get hint(): string {
    if (!this.hasError) return "";
    const label = nuvel.message(this.labelKey());
    const key = this.control().hasError("required") ? "app.error.required" : "app.error.invalid";
    return nuvel.message(key, label, label);
  }
}
