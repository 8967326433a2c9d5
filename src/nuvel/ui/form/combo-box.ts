/*
 * Joins a text field and a popup list into one form widget. The chosen value is kept apart from
 * the field, which may show an entry's text in its place. Presses and keys open the list, choosing
 * an entry or typing goes through changeValue, and that tells listeners of new values only. The
 * focus stays on the box, or on the field when it is editable, while the list merely marks an
 * entry with a class. The list is sized and placed anew at each opening, and a window resize
 * closes it.
 */
import { register } from "../../core/registry";
import { Component } from "../component";
import { keysOf } from "../dom-listener-list";
import type { PointerDownEvent } from "../events/pointer-down-event";
import { UiEvent } from "../events/ui-event";
import { uiWindow } from "../page";
import { Popup } from "../popup/popup";
import { FormComponent } from "./form-component";
import { takeNameFromLabel } from "./label";
import { TextField } from "./text-field";

/** Pixels between the list and the edge of the window. */
const WINDOW_MARGIN = 5;

/**
 * Keeps an entry's value apart from its content, whose text is what a read-only combo box shows.
 */
class ComboBoxItem extends Component {
  static {
    register(this, "nuvel.ui.ComboBoxItem");
  }

  constructor(private readonly value: string) {
    super();
    this.element.setAttribute("role", "option");
  }

  getValue(): string {
    return this.value;
  }
}

/** While the list is open the combo box keeps the focus. */
class ListPopup extends Popup {
  protected override takeFocus(): void {}
}

/** A value chosen from a list or, when the combo box is editable, typed. */
export class ComboBox extends FormComponent {
  static {
    register(this, "nuvel.ui.ComboBox");
  }

  /**
   * The real value; the text in the field may differ from it, as with roboto and Roboto Regular.
   */
  private value = "";
  private readonly textField = new TextField();
  private readonly list = new ListPopup().addClass("nuvel-ui-combobox-popup").setAutoClose(true);

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const { textField, element } = this;
    this.append(textField).setEditable(false);
    takeNameFromLabel(this, element);
    // Either the box or its field holds the focus, depending on editability, so both need the
    // name.
    takeNameFromLabel(this, textField.element);
    element.setAttribute("role", "combobox");
    element.ariaHasPopup = "listbox";
    element.ariaExpanded = "false";
    this.list.element.setAttribute("role", "listbox");
    // Set from the list's own event, so that it is also right when the list closes without
    // closeList.
    this.list.on("popupClose", () => {
      element.ariaExpanded = "false";
    });
    // In an editable field a press should place the caret. Without this it would reach
    // handlePress, which prevents the default and opens the list.
    textField.onPointerDown().add((down) => this.isEditable() && down.stopPropagation(), this);
    textField.onFocus().add(this.refuseFocus, this);
    textField.on("change", () => this.changeValue(textField.getValue()), this);
    this.onPointerDown().add(this.handlePress, this);
    this.onDisabled().add(this.closeList, this);
    // The window outlives the box, so destroy must remove this listener with the same function and
    // context.
    uiWindow.on("resize", this.closeList, this);
    keysOf(this).add(this.handleKey, this);
  }

  protected override getInput(): HTMLInputElement {
    return this.textField.element;
  }

  getTextField(): TextField {
    return this.textField;
  }

  isEditable(): boolean {
    return !this.textField.element.readOnly;
  }

  /** Whether values can be typed. */
  setEditable(editable: boolean): this {
    // Just one of the two can be reached by Tab: the field when editable, otherwise the box.
    this.textField.setReadOnly(!editable).element.tabIndex = editable ? 0 : -1;
    this.element.tabIndex = editable ? -1 : 0;
    return this;
  }

  /** Adds an entry that shows the given content. */
  addItem(value: string, content: Component | Element): this {
    const item = new ComboBoxItem(value);
    item.element.append(content instanceof Component ? content.element : content);
    // Keeps the press from moving the focus off the combo box; the choice itself follows on the
    // click.
    item.onPointerDown().add(UiEvent.PREVENT_AND_STOP);
    item.on("click", () => this.choose(item), this);
    this.list.append(item);
    // The entry for the current value may have been added just now, so the field's text is worked
    // out again. A value set before its entry existed thus gets the entry's text.
    return this.setValue(this.value);
  }

  /** Removes the entries. */
  override empty(): this {
    // The value and the text in the field stay as they are.
    this.list.empty();
    return this;
  }

  override getValue(): string {
    return this.value;
  }

  /** The field shows an entry's own text: the value of a font or a colour may be no text to read. */
  override setValue(value: string): this {
    this.value = String(value ?? "");
    // With duplicate values the first entry gives the text; a value without an entry is kept and
    // shown as it is.
    const item = this.getItems().find((candidate) => candidate.getValue() === this.value);
    const text = item && !this.isEditable() ? item.element.textContent : this.value;
    this.textField.setValue(text ?? "");
    return this;
  }

  override focus(): this {
    (this.isEditable() ? this.textField.element : this.element).focus({ preventScroll: true });
    return this;
  }

  override enable(): this {
    this.textField.enable();
    return super.enable();
  }

  override disable(): this {
    this.textField.disable();
    return super.disable();
  }

  override destroy(): void {
    // The same function and context as in the constructor, or the window would go on calling a
    // destroyed box.
    uiWindow.off("resize", this.closeList, this);
    this.list.destroy();
    super.destroy();
  }

  private getItems(): ComboBoxItem[] {
    // The cast holds because addItem alone appends to this private list.
    return this.list.getChildren() as ComboBoxItem[];
  }

  private refuseFocus(): void {
    // Focus can reach the field without a press, from a script for instance, so a read-only or
    // disabled one drops it here.
    if (!this.isEditable() || this.isDisabled()) {
      this.textField.blur();
    }
  }

  private handlePress(down: PointerDownEvent): void {
    // Done for a disabled box too, so the browser moves no focus; an enabled one sets it itself
    // below.
    UiEvent.PREVENT_AND_STOP(down);
    if (this.isEnabled()) {
      this.focus();
      this.openList();
    }
  }

  private openList(): void {
    const { list } = this;
    if (this.getId()) {
      list.setId(`${this.getId()}-items`);
    }
    for (const item of this.getItems()) {
      const isSelected = item.getValue() === this.value;
      // Both marks start on the current value, which clears what the last opening left; the arrow
      // keys then move only the focus class.
      item.toggleClass("selected", isSelected).toggleClass("focus", isSelected);
      item.element.ariaSelected = String(isSelected);
    }
    // The old height limit goes and the list opens before it is measured, because a hidden element
    // has no height to compare.
    list.setMaxHeight(null).setMinWidth(this.getOuterWidth()).open();
    this.element.ariaExpanded = "true";

    const above = this.getY(uiWindow) - WINDOW_MARGIN;
    // One margin makes up for the one already taken from above, the other is for the lower edge.
    // In a window of 800, a box 30 high at 200 has 195 above and 800 - 195 - 30 - 10 = 565 below.
    const below = uiWindow.getHeight() - above - this.getOuterHeight() - 2 * WINDOW_MARGIN;
    // Below is preferred: when the whole list fits there, or when there is at least as much room
    // as above.
    if (below >= list.getOuterHeight() || below >= above) {
      list.setMaxHeight(below).setXY(0, this.getOuterHeight(), this);
    } else {
      list.setMaxHeight(above);
      // Measured after the limit is set, as the limit can shorten the list: a content of 400 cut
      // to 295 must start 295 above the box, not 400.
      list.setXY(0, -list.getOuterHeight(), this);
    }
    this.getFocusedItem()?.scrollIntoView();
  }

  private closeList(): void {
    this.list.close();
  }

  private choose(item: ComboBoxItem): void {
    // Closed first, so that listeners of the change find the list already shut.
    this.closeList();
    this.changeValue(item.getValue());
  }

  private getFocusedItem(): ComboBoxItem | undefined {
    return this.getItems().find((item) => item.hasClass("focus"));
  }

  private focusItem(index: number): void {
    const items = this.getItems();
    this.getFocusedItem()?.removeClass("focus");
    // The index is kept within the list: of three entries, 3 becomes 2 and -1 becomes 0. In an
    // empty list nothing is found and nothing happens.
    items[Math.max(0, Math.min(items.length - 1, index))]?.addClass("focus").scrollIntoView();
  }

  private handleKey(event: UiEvent<KeyboardEvent>): void {
    const { key } = event.getOriginalEvent();
    const focused = this.getFocusedItem();
    // With no entry marked, -1 makes the down arrow start at the first entry.
    const index = focused ? this.getItems().indexOf(focused) : -1;
    const open = () => this.openList();
    const whileOpen: Record<string, () => unknown> = {
      ArrowDown: () => this.focusItem(index + 1),
      ArrowUp: () => this.focusItem(index - 1),
      Enter: () => focused && this.choose(focused),
    };
    // In an editable box Enter and space belong to typing, so only the arrows open the list.
    const whileClosed: Record<string, () => unknown> = this.isEditable()
      ? { ArrowDown: open, ArrowUp: open }
      : { ArrowDown: open, ArrowUp: open, Enter: open, " ": open };
    const actions = this.list.isOpen() ? whileOpen : whileClosed;
    // hasOwn keeps names that every object inherits from passing as actions.
    const action = this.isEnabled() && Object.hasOwn(actions, key) ? actions[key] : null;
    if (action) {
      UiEvent.PREVENT_AND_STOP(event);
      action();
    } else if (key === "Tab") {
      // The event goes on, so the focus moves as usual while the list closes behind it.
      this.closeList();
    }
  }
}
