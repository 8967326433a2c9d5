import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { Component } from "../component";
import { registerElementClass } from "../element-classes";
import { listen, type Release, release } from "../listen";
import { FormComponent } from "./form-component";

export class SelectOption extends Component {
  static {
    register(this, "nuvel.ui.SelectOption");
    registerElementClass("OPTION", this);
  }

  declare readonly element: HTMLOptionElement;

  protected override createElement(): HTMLElement {
    return document.createElement("option");
  }

  getValue(): string {
    return this.element.value;
  }

  setValue(value: string): this {
    this.element.value = value;
    return this;
  }
}

export class SelectOptionGroup extends Component {
  static {
    register(this, "nuvel.ui.SelectOptionGroup");
    registerElementClass("OPTGROUP", this);
  }

  protected override createElement(): HTMLElement {
    return document.createElement("optgroup");
  }
}

/** The browser's own list of choices. */
export class SelectBox extends FormComponent {
  static {
    register(this, "nuvel.ui.SelectBox");
  }

  protected override createElement(): HTMLElement {
    return document.createElement("select");
  }

  addOption(value: string, label: string): this {
    return this.append(new SelectOption().setValue(value).setText(label));
  }

  /** The user has chosen an option, of this value. */
  onChange(): ListenerList<string> {
    return listOf<string, this, Release>(
      this,
      "onChange",
      (list) => listen(this.element, "change", () => list.trigger(this.getValue())),
      release,
    );
  }
}
