import { register } from "../../core/registry";
import type { Action } from "./action";
import { Button, type PressEvent } from "./button";

/** A button that stays down until it is pressed again. With an action it shows what that switches. */
export class ToggleButton extends Button {
  static {
    register(this, "nuvel.ui.ToggleButton");
  }

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.setDown(this.isDown());
  }

  isDown(): boolean {
    return this.hasClass("down");
  }

  setDown(down: boolean): this {
    this.element.setAttribute("aria-pressed", String(down));
    return this.toggleClass("down", down);
  }

  protected override showAction(action: Action): void {
    this.setDown(action.isDown());
  }

  protected override press(event: PressEvent): void {
    if (!this.getAction()) {
      this.setDown(!this.isDown());
    }
    super.press(event);
  }
}
