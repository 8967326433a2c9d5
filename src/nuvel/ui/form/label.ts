import { register } from "../../core/registry";
import { UUID } from "../../core/uuid";
import { Component, get } from "../component";

/** The text that belongs to a field. */
export class Label extends Component {
  static {
    register(this, "nuvel.ui.Label");
  }

  declare readonly element: HTMLLabelElement;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.on("click", this.focusWidget, this);
  }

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

  /** The browser does it for fields of its own. */
  private focusWidget(): void {
    if (this.getFor() && !this.element.control) {
      get(this.getFor())?.focus();
    }
  }
}

/**
 * Lets the label of a widget name the part that has the focus: the browser itself knows no labels of
 * widgets that consist of several elements.
 */
export function takeNameFromLabel(widget: Component, part: HTMLElement): void {
  part.addEventListener("focus", () => {
    const id = widget.getId();
    const label = id && document.querySelector(`label[for="${CSS.escape(id)}"]`);
    if (label) {
      label.id ||= `label-${UUID.randomUUID()}`;
      part.setAttribute("aria-labelledby", label.id);
    }
  });
}
