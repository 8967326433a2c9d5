import { queue } from "../../core/defer";
import { register } from "../../core/registry";
import { registerElementClass } from "../element-classes";
import { FormComponent } from "./form-component";
import { filterText } from "./text-filter";

const HIDE_NATIVE_SPINNER = "hideNativeSpinner";

/** A field for one line of text. */
export class TextField extends FormComponent {
  static {
    register(this, "nuvel.ui.TextField");
    registerElementClass("INPUT", this, "text");
  }

  declare readonly element: HTMLInputElement;
  private allowedCharacters: RegExp | null = null;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    filterText(this.element, (inserted) => {
      const { allowedCharacters } = this;
      return !allowedCharacters || [...inserted].every((char) => allowedCharacters.test(char));
    });
  }

  protected override createElement(): HTMLElement {
    const input = document.createElement("input");
    input.type = "text";
    return input;
  }

  setPlaceholder(text: string | null): this {
    this.element.placeholder = text ?? "";
    return this;
  }

  setReadOnly(readOnly: boolean): this {
    this.element.readOnly = readOnly;
    return this;
  }

  /** Characters that do not match the pattern can no longer be entered; null allows all. */
  setAllowedCharacters(pattern: RegExp | string | null): this {
    // A global pattern would go on from where it matched last.
    const flags = pattern instanceof RegExp ? pattern.flags.replace(/[gy]/g, "") : "";
    this.allowedCharacters = pattern === null ? null : new RegExp(pattern, flags);
    return this;
  }

  getType(): string {
    return this.element.type;
  }

  /**
   * Changes the type of the element. A number field brings the browser's own spin buttons; where
   * `hideNativeSpinner` asks for none and they cannot be hidden, the field keeps its former type.
   */
  setType(type: string, hideNativeSpinner = false): this {
    const formerType = this.getType();
    if (type === formerType) {
      return this;
    }
    this.removeClass(HIDE_NATIVE_SPINNER);
    this.element.type = type;
    if (hideNativeSpinner && type === "number") {
      queue(this.hideNativeSpinner, this, formerType);
    }
    return this;
  }

  private hideNativeSpinner(formerType: string): void {
    if (this.getType() !== "number") {
      return;
    }
    this.addClass(HIDE_NATIVE_SPINNER);
    if (getComputedStyle(this.element).appearance !== "textfield") {
      this.removeClass(HIDE_NATIVE_SPINNER);
      this.element.type = formerType;
    }
  }
}
