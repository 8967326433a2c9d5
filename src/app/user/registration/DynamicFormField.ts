import { Component, inject, input } from "@angular/core";
import { type FormControl, type FormGroup, ReactiveFormsModule } from "@angular/forms";
import { ScrollIntoViewDirective } from "../../shared/focus/ScrollIntoViewDirective";
import { getAutocomplete, scrollsOnFocus } from "../../shared/pages/forms";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import type { DropdownOption, DynFormField } from "./formFields";

let fieldCount = 0;

/** One row of a form that is built from descriptions. */
@Component({
  selector: "dyn-form-field",
  imports: [ReactiveFormsModule, ScrollIntoViewDirective],
  host: {
    class: "form-field",
    "[class.error]": "hasError",
    "[class.mandatory]": "formField().required",
    "[hidden]": "lacksChoices",
  },
  template: `
    @let field = formField();
    <label [for]="id">{{ field.label }}</label>
    @if (field.controlType === "textbox") {
      <input
        scrollIntoView
        [id]="id"
        [type]="field.type"
        [readOnly]="field.readOnly"
        [formControl]="control"
        [scrollOnFocus]="scrollOnFocus"
        [attr.autocomplete]="autocomplete"
        [attr.aria-required]="field.required"
        [attr.aria-invalid]="hasError"
        [attr.aria-describedby]="id + '-hint'"
      />
    } @else {
      <select
        scrollIntoView
        [id]="id"
        [formControl]="control"
        [compareWith]="compare"
        [scrollOnFocus]="scrollOnFocus"
        [attr.autocomplete]="autocomplete"
        [attr.aria-required]="field.required"
        [attr.aria-invalid]="hasError"
        [attr.aria-describedby]="id + '-hint'"
      >
        @for (option of field.options; track option.value) {
          <option [ngValue]="option">{{ option.key }}</option>
        }
      </select>
    }
    <p class="field-hint" [id]="id + '-hint'">{{ hint }}</p>
  `,
})
export class DynamicFormField {
  readonly formField = input.required<DynFormField>();
  readonly form = input.required<FormGroup>();
  protected readonly id = `form-field-${++fieldCount}`;
  protected readonly scrollOnFocus = scrollsOnFocus(inject(VistrelXApp));

  protected get control(): FormControl {
    return this.form().controls[this.formField().key] as FormControl;
  }

  /** Not every country has provinces. */
  protected get lacksChoices(): boolean {
    const field = this.formField();
    return field.controlType !== "textbox" && field.options.length === 0;
  }

  get isValid(): boolean {
    return this.control.valid;
  }

  protected get hasError(): boolean {
    return !this.isValid && this.control.dirty;
  }

  protected get autocomplete(): string | undefined {
    return getAutocomplete(this.formField().key);
  }

  protected get hint(): string | undefined {
    const field = this.formField();
    if (this.control.hasError("backend")) return field.error;
    if (this.hasError) return nuvel.message("app.error.required", field.label);
    return field.controlType === "textbox" ? field.hint : "";
  }

  compare(a: DropdownOption | null, b: DropdownOption | null): boolean {
    return a?.value === b?.value;
  }
}
