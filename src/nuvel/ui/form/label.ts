import { register } from "../../core/registry";
import { Component } from "../component";

/** The text that belongs to a field. */
export class Label extends Component {
  static {
    register(this, "nuvel.ui.Label");
  }

  declare readonly element: HTMLLabelElement;

  protected override createElement(): HTMLElement {
    return document.createElement("label");
  }

  /** The id of the field. */
  getFor(): string {
    return this.element.htmlFor;
  }

  setFor(id: string | null): this {
    this.element.htmlFor = id ?? "";
    return this;
  }
}
