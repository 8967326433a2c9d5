import { register } from "../../core/registry";
import { FormComponent } from "./form-component";

/** One choice of several with the same name. */
export class RadioButton extends FormComponent {
  static {
    register(this, "nuvel.ui.RadioButton");
  }

  declare readonly element: HTMLInputElement;

  protected override createElement(): HTMLElement {
    const input = document.createElement("input");
    input.type = "radio";
    return input;
  }

  isChecked(): boolean {
    return this.element.checked;
  }

  setChecked(checked: boolean): this {
    this.element.checked = checked;
    return this;
  }
}
