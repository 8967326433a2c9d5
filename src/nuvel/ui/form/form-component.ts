import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { Component } from "../component";
import { registerElementClass } from "../element-classes";
import { listen, type Release, release } from "../listen";

/**
 * A widget with a value. The base serves every input element that has no widget of its own; widgets
 * whose value is no text, or that have another element, replace `getValue` and `setValue`.
 */
export class FormComponent<V = string> extends Component {
  static {
    register(this, "nuvel.ui.FormComponent");
    registerElementClass("INPUT", this);
  }

  /** The user has changed the value, to this one. */
  override onChanged(): ListenerList<V> {
    return listOf(this, "onChanged", this.initChanged, release);
  }

  private initChanged(list: ListenerList<V>): Release {
    return listen(this.element, "input", ({ target }) => {
      // The events of fields inside a widget also come by.
      if (target === this.element) {
        list.trigger(this.getValue());
      }
    });
  }

  getValue(): V {
    return this.getInput().value as V;
  }

  setValue(value: V): this {
    this.getInput().value = String(value ?? "");
    return this;
  }

  /** Takes a value that the user chose and tells of it when it is a new one. */
  protected changeValue(value: V): void {
    const oldValue = this.getValue();
    this.setValue(value);
    const newValue = this.getValue();
    if (newValue !== oldValue) {
      this.onChanged().trigger(newValue);
    }
  }

  getName(): string {
    return this.getInput().name;
  }

  /** The name under which a form sends the value. */
  setName(name: string): this {
    this.getInput().name = name;
    return this;
  }

  /** The element that holds the value in a form. */
  protected getInput(): HTMLInputElement {
    return this.element as HTMLInputElement;
  }
}
