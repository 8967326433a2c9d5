/*
 * Turns clicks on an element into presses: the bound action runs first, then the button's own
 * listeners, then those of the trigger event. Mouse, finger and keys all end in the same click
 * handler, where a disabled button stops the click. The binding carries state the other way, from
 * the action to the widget. Pointer events only set the hover and active classes.
 */
import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { Component } from "../component";
import { clicksOf } from "../dom-listener-list";
import { registerElementClass } from "../element-classes";
import type { PointerDownEvent } from "../events/pointer-down-event";
import type { PointerEnterEvent } from "../events/pointer-event";
import type { UiEvent } from "../events/ui-event";
import { makePressable } from "../pressable";
import { type Action, ActionBinding, findAction } from "./action";

/** A press by mouse, finger or key. */
export type PressEvent = UiEvent<MouseEvent>;

/** A button on any element. */
export class Button extends Component {
  static {
    register(this, "nuvel.ui.Button");
    registerElementClass("BUTTON", this);
  }

  private readonly binding = new ActionBinding(this, (action) => this.showAction(action));

  constructor(source?: HTMLElement | string | null) {
    super(source);
    // These elements turn Enter or space into clicks by themselves where the browser provides for
    // it; others need makePressable, whose callback clicks the element so that handleClick stays
    // the one way in.
    if (!this.element.matches("button, input, a[href]")) {
      makePressable(this, () => this.element.click());
    }
    clicksOf(this).add(this.handleClick, this);
    this.onPointerEnter().add(this.handleEnter, this);
    this.onPointerLeave().add(() => this.removeClass("hover"));
    this.onPointerDown().add(this.showPress, this);
    // This calls showAction when the markup names an action, so an override in a subclass can run
    // before the subclass's own fields are initialised.
    this.setAction(findAction(this));
  }

  protected override createElement(): HTMLElement {
    const button = document.createElement("button");
    // Without this the browser's default type, submit, would send a surrounding form.
    button.type = "button";
    return button;
  }

  /** The button was pressed and its action, if any, has run. */
  onTrigger(): ListenerList<PressEvent> {
    return listOf(this, "onTrigger");
  }

  getAction(): Action | null {
    return this.binding.getAction();
  }

  /** The button follows the action's state and runs it when pressed. */
  setAction(action: Action | null): this {
    this.binding.setAction(action);
    return this;
  }

  /** Shows what the widget takes from the action beside its state. */
  protected showAction(_action: Action): void {}

  override disable(): this {
    // The pointer may still be over or on the button, and the handlers that add these classes do
    // nothing once it is disabled.
    return super.disable().removeClass("hover active");
  }

  override destroy(): void {
    // Unbinding comes first, so that the action keeps no listener that would update a destroyed
    // widget.
    this.setAction(null);
    super.destroy();
  }

  /** What a press does before its listeners hear of it. */
  protected press(_event: PressEvent): void {
    this.getAction()?.execute();
  }

  private handleClick(event: PressEvent): void {
    if (this.isDisabled()) {
      // Also keeps a link from being followed or a form from being sent, and the parents from
      // hearing the click.
      event.preventDefault();
      event.stopPropagation();
      return;
    }
    this.press(event);
    // The action or a listener may destroy the button, so this is asked again before each trigger.
    if (!this.isDestroyed()) {
      this.onTrigger().trigger(event);
    }
    if (!this.isDestroyed()) {
      this.trigger("trigger", event);
    }
  }

  private handleEnter(event: PointerEnterEvent): void {
    // A finger does not hover, so only a mouse sets the class.
    if (event.isMouse() && this.isEnabled()) {
      this.addClass("hover");
    }
  }

  private showPress(down: PointerDownEvent): void {
    if (this.isEnabled()) {
      this.addClass("active");
      const release = () => this.removeClass("active");
      // The release is awaited on this one press, so no listener for it stays on the button.
      down.onPointerUp().add(release, this);
      down.onPointerCancel().add(release, this);
    }
  }
}
