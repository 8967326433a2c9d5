export interface DropdownOption {
  /** The text that is shown. */
  readonly key: string;
  /** What is compared and saved. */
  readonly value: string;
  /** Of a country. */
  readonly id?: string;
}

interface FieldOptions<Value> {
  readonly key?: string;
  readonly label?: string;
  readonly value?: Value;
  readonly required?: boolean;
  readonly readOnly?: boolean;
}

/** Describes one row of a form that is built at run time. */
export abstract class DynFormFieldBase<Value> {
  abstract readonly controlType: "textbox" | "dropdown";
  /** The name of the form's control. */
  readonly key: string;
  readonly label: string;
  /** What the control starts with. */
  readonly value?: Value;
  readonly required: boolean;
  readonly readOnly: boolean;
  /** Why the server has refused the value. */
  error?: string;

  constructor({ key = "", label = "", value, required, readOnly }: FieldOptions<Value>) {
    this.key = key;
    this.label = label;
    this.value = value;
    this.required = required ?? false;
    this.readOnly = readOnly ?? false;
  }
}

export class TextboxFormField extends DynFormFieldBase<string> {
  readonly controlType = "textbox";
  readonly type: "text" | "email" | "password";

  /** What the server will ask of the value. */
  readonly hint?: string;

  constructor(options: FieldOptions<string> & Partial<Pick<TextboxFormField, "type" | "hint">>) {
    super(options);
    this.type = options.type ?? "text";
    this.hint = options.hint;
  }
}

export class DropdownFormField extends DynFormFieldBase<DropdownOption> {
  readonly controlType = "dropdown";
  options: readonly DropdownOption[];

  constructor(
    options: FieldOptions<DropdownOption> & { readonly options?: readonly DropdownOption[] },
  ) {
    super(options);
    this.options = options.options ?? [];
  }
}

export type DynFormField = TextboxFormField | DropdownFormField;
