import type { Direction } from "../../core/geometry/direction";
import { register } from "../../core/registry";
import { Button, type PressEvent } from "../form/button";
import { Popup } from "./popup";
import { getEffectiveDirection, placeBeside } from "./popup-placement";

/** A button that opens a popup beside itself. */
export class PopupButton extends Button {
  static {
    register(this, "nuvel.ui.PopupButton");
  }

  private readonly popup = new Popup().setAutoClose(true);
  private popupDirection: Direction | null = null;

  getPopup(): Popup {
    return this.popup;
  }

  /** Null opens the popup towards the larger part of the window. */
  setPopupDirection(direction: Direction | null): this {
    this.popupDirection = direction;
    return this;
  }

  getEffectivePopupDirection(): Direction {
    return getEffectiveDirection(this, this.popupDirection);
  }

  openPopup(): void {
    this.popup.open();
    this.refresh();
  }

  closePopup(): void {
    this.popup.close();
  }

  /** Puts the open popup beside the button again. */
  refresh(): void {
    if (this.popup.isOpen()) {
      placeBeside(this.popup, this, this.getEffectivePopupDirection());
    }
  }

  override destroy(): void {
    this.popup.destroy();
    super.destroy();
  }

  protected override press(event: PressEvent): void {
    super.press(event);
    this.openPopup();
  }
}
