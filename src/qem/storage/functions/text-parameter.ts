import { createComponent } from "../../ui/elements";
import { Parameter } from "./parameter";

/** Milliseconds after which what was pasted stands in the field. */
const UPDATE_DELAY = 10;

export class TextParameter extends Parameter {
  static {
    nuvel.register(this, "qem.storage.TextParameter");
  }

  private field: HTMLInputElement | null = null;

  override isVisible(): boolean {
    return true;
  }

  override getUserValue(): string | null {
    return this.field ? this.field.value : super.getUserValue();
  }

  override isFulfilled(): boolean {
    return !!this.getUserValue();
  }

  override createControl(): nuvel.ui.Component {
    const textField = new nuvel.ui.TextField().addClass(this.getName());
    const field = textField.setType(this.getType().toLowerCase()).element;
    this.field = field;
    field.id = `${this.getId()}-control`;
    field.value = this.getFirstText();
    field.required = this.isRequired();
    field.autocapitalize = "none";
    if (this.record.validationRegExp) field.pattern = this.record.validationRegExp;
    field.addEventListener("keydown", ({ key }) => key === "Enter" && this.submit());
    for (const type of ["keyup", "blur", "paste", "input"]) {
      field.addEventListener(type, () => setTimeout(() => this.trigger("updated"), UPDATE_DELAY));
    }

    const label = createComponent("label", "", this.getTitle());
    label.element.setAttribute("for", field.id);
    const control = createComponent("div", "parameter").append(label).append(textField);
    const description = this.getDescription();
    return description ? control.append(createComponent("p", "description", description)) : control;
  }

  /** What was typed, a password perhaps, goes with the field. */
  override releaseControl(): void {
    this.field = null;
  }

  override setControlEnabled(enabled: boolean): void {
    if (this.field) this.field.disabled = !enabled;
  }

  protected override maySubmitAt(index: number, count: number): boolean {
    return index === count - 1;
  }
}

export class PasswordParameter extends TextParameter {
  static {
    nuvel.register(this, "qem.storage.PasswordParameter");
  }
}
