/*
 * Serves file inputs from markup and creates such an input when there is none, leaving value, name
 * and change events to FormComponent.
 */
import { register } from "../../core/registry";
import { registerElementClass } from "../element-classes";
import { FormComponent } from "./form-component";

export class FileSelector extends FormComponent {
  static {
    register(this, "nuvel.ui.FileSelector");
    registerElementClass("INPUT", this, "file");
  }

  protected override createElement(): HTMLElement {
    const input = document.createElement("input");
    input.type = "file";
    return input;
  }
}
