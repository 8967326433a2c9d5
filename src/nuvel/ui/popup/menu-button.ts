import type { Direction } from "../../core/geometry/direction";
import { register } from "../../core/registry";
import { Component } from "../component";
import { Button, type PressEvent } from "../form/button";
import { PopupMenu } from "./menu";
import { getEffectiveDirection, placeBeside } from "./popup-placement";

/** A button that opens a menu beside itself. A list in its markup is that menu. */
export class MenuButton extends Button {
  static {
    register(this, "nuvel.ui.MenuButton");
  }

  private menu: PopupMenu | null = null;
  private menuDirection: Direction | null = null;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.element.ariaHasPopup = "menu";
    const list = this.element.querySelector<HTMLElement>("ul, ol");
    if (list) {
      this.setMenu(Component.fromElement(list, PopupMenu));
    }
  }

  getMenu(): PopupMenu {
    this.menu ??= new PopupMenu();
    return this.menu;
  }

  setMenu(menu: PopupMenu | null): this {
    this.menu = menu;
    return this;
  }

  /** Null opens the menu towards the larger part of the window. */
  setMenuDirection(direction: Direction | null): this {
    this.menuDirection = direction;
    return this;
  }

  getEffectiveMenuDirection(): Direction {
    return getEffectiveDirection(this, this.menuDirection);
  }

  openMenu(): void {
    this.getMenu().open(0, 0, this);
    this.redrawMenu();
  }

  /** Puts the open menu beside the button again. */
  redrawMenu(): void {
    const popup = this.getMenu().getPopup();
    if (popup.isOpen()) {
      placeBeside(popup, this, this.getEffectiveMenuDirection());
    }
  }

  override destroy(): void {
    if (!this.menu?.isDestroyed()) {
      this.menu?.destroy();
    }
    super.destroy();
  }

  protected override press(event: PressEvent): void {
    super.press(event);
    this.openMenu();
    const isByKey = event.getOriginalEvent().detail === 0;
    if (isByKey) {
      this.getMenu().focusFirstItem();
    }
  }
}
