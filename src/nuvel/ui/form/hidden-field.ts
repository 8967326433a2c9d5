/*
 * Serves hidden inputs from markup and creates such an input when there is none; value and name
 * are handled by FormComponent.
 */
import { register } from "../../core/registry";
import { registerElementClass } from "../element-classes";
import { FormComponent } from "./form-component";

/** A value that a form sends along unseen. */
export class HiddenField extends FormComponent {
  static {
    register(this, "nuvel.ui.HiddenField");
    registerElementClass("INPUT", this, "hidden");
  }

  protected override createElement(): HTMLElement {
    const input = document.createElement("input");
    input.type = "hidden";
    return input;
  }
}
