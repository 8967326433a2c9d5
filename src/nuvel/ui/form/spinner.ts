import { toFloat } from "../../core/math";
import { register } from "../../core/registry";
import { format } from "../../core/text/format";
import { message } from "../../core/text/messages";
import { keysOf } from "../dom-listener-list";
import { registerElementClass } from "../element-classes";
import { UiEvent } from "../events/ui-event";
import { Button } from "./button";
import { takeNameFromLabel } from "./label";
import { NumberComponent, replaceInput } from "./number-component";
import { TextField } from "./text-field";
import { filterText } from "./text-filter";

/** Milliseconds between the steps while a finger holds a button. */
const REPEAT_PERIOD = 100;

/** A number field with a button on each side. */
export class Spinner extends NumberComponent {
  static {
    register(this, "nuvel.ui.Spinner");
    registerElementClass("INPUT", this, "number");
  }

  readonly textField = new TextField();
  readonly upButton = new Button().addClass("up-button").setText("+");
  readonly downButton = new Button().addClass("down-button").setText("\u2212");
  private decimals = 0;
  private emptyMode = false;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const field = this.textField.element;
    this.append(this.textField).append(this.upButton).append(this.downButton);
    takeNameFromLabel(this, field);
    field.setAttribute("role", "spinbutton");
    field.inputMode = "decimal";
    field.autocomplete = "off";
    this.upButton.element.ariaLabel = message("nuvel.ui.spinner.up");
    this.downButton.element.ariaLabel = message("nuvel.ui.spinner.down");
    // The arrow keys do the same in the field.
    this.upButton.element.tabIndex = -1;
    this.downButton.element.tabIndex = -1;
    // Phones offer only the decimal point of their own language.
    filterText(
      field,
      (inserted, rest) => /^[\d.,]*$/.test(inserted) && (rest + inserted).split(/[.,]/).length <= 2,
    );
    this.textField.onChanged().add(this.handleText, this);
    this.textField.onFocus().add(() => field.select());
    this.textField.onBlur().add(this.commitText, this);
    keysOf(this.textField).add(this.handleKey, this);
    this.connectButton(this.upButton, 1);
    this.connectButton(this.downButton, -1);
    this.decimals = Number(this.getData("decimals", "0"));
    this.setTextFieldReadOnly(this.getData("textFieldReadOnly") === "true");
    this.readRange();
  }

  protected override initElement(element: HTMLElement): HTMLElement {
    return replaceInput(element);
  }

  protected override getInput(): HTMLInputElement {
    return this.textField.element;
  }

  protected override getFinestStep(): number {
    return 10 ** -this.decimals;
  }

  setDecimals(decimals: number): this {
    this.decimals = decimals;
    this.showText();
    return this;
  }

  /** The buttons still work. */
  setTextFieldReadOnly(readOnly: boolean): this {
    this.textField.setReadOnly(readOnly);
    return this;
  }

  isEmptyMode(): boolean {
    return this.emptyMode;
  }

  /** While it is on, no number is shown: the spinner stands for things with different ones. */
  setEmptyMode(emptyMode: boolean): this {
    this.emptyMode = emptyMode;
    this.showText();
    return this;
  }

  /** Enables each button exactly while it can change something. */
  updateButtons(): void {
    const isEnabled = this.isEnabled();
    this.upButton.setEnabled(isEnabled && this.getValue() < this.getMax());
    this.downButton.setEnabled(isEnabled && this.getValue() > this.getMin());
  }

  override focus(): this {
    this.textField.focus();
    return this;
  }

  protected override update(): void {
    const { element } = this.textField;
    element.disabled = this.isDisabled();
    element.ariaValueNow = String(this.getValue());
    element.ariaValueMin = String(this.getMin());
    element.ariaValueMax = Number.isFinite(this.getMax()) ? String(this.getMax()) : null;
    // A text such as "1." is on its way to another number: it stays while it is being written.
    if (this.readText() !== this.getValue()) {
      this.showText();
    }
    this.updateButtons();
  }

  /** A finger that stays goes on: where the text is read-only, a large number would take many taps. */
  private connectButton(button: Button, direction: 1 | -1): void {
    const step = () => this.stepBy(direction * this.getStep());
    let isHeld = false;
    button.onPointerDown().add(() => {
      isHeld = false;
    });
    button.onHold().add((down) => {
      if (!down.isTouch() || button.isDisabled()) return;
      isHeld = true;
      step();
      const timer = window.setInterval(() => {
        if (isHeld && !button.isDestroyed() && button.hasClass("active")) step();
        else window.clearInterval(timer);
      }, REPEAT_PERIOD);
    });
    button.onTrigger().add((press) => {
      // The click that ends a hold is no further step. Keys and screen readers send theirs without a detail.
      if (!isHeld || press.getOriginalEvent().detail === 0) step();
    }, this);
  }

  /** What the buttons do. */
  protected stepBy(amount: number): void {
    this.changeValue(this.getValue() + amount);
  }

  protected override changeValue(value: number): void {
    const wasEmpty = this.emptyMode;
    this.emptyMode = false;
    const formerValue = this.getValue();
    super.changeValue(value);
    if (wasEmpty && this.getValue() === formerValue) {
      this.onChanged().trigger(formerValue);
    }
  }

  private showText(): void {
    const text = this.emptyMode ? "" : format(`%.${this.decimals}f`, this.getValue());
    this.textField.setValue(text);
  }

  private readText(): number {
    return toFloat(this.textField.getValue().replace(",", "."));
  }

  /** A number that is not allowed may be the beginning of one that is. */
  private handleText(): void {
    const value = this.readText();
    if (value === this.fit(value)) {
      this.changeValue(value);
    }
  }

  private commitText(): void {
    const value = this.readText();
    if (!Number.isNaN(value) && value !== this.getValue()) {
      this.changeValue(value);
    }
    this.showText();
  }

  private handleKey(event: UiEvent<KeyboardEvent>): void {
    const { key } = event.getOriginalEvent();
    if (key === "Enter") {
      this.commitText();
    }
    const button = { ArrowUp: this.upButton, ArrowDown: this.downButton }[key];
    if (button) {
      UiEvent.PREVENT_AND_STOP(event);
      button.element.click();
    }
  }
}
