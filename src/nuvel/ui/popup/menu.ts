import { Direction } from "../../core/geometry/direction";
import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { UUID } from "../../core/uuid";
import { Component } from "../component";
import { clicksOf, keysOf } from "../dom-listener-list";
import type { Reference } from "../element-geometry";
import { UiPointerEvent } from "../events/pointer-event";
import { UiEvent } from "../events/ui-event";
import { type Action, ActionBinding, findAction } from "../form/action";
import { uiDocument, uiWindow } from "../page";
import { Popup } from "./popup";
import { placeBeside } from "./popup-placement";

type KeyEvent = UiEvent<KeyboardEvent>;

/** Milliseconds for which an item is focused before its sub-menu opens. */
const SUB_MENU_DELAY = 500;

/**
 * A list of items. The one under the pointer or reached by the arrow keys is focused; the event
 * "trigger" rises from the one that is chosen.
 */
export class Menu extends Component {
  static {
    register(this, "nuvel.ui.Menu");
  }

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.element.setAttribute("role", "menu");
    this.element.tabIndex = 0;
    for (const child of this.container.children) {
      this.connectMenuItem(Component.fromElement(child, getItemClass(child)));
    }
    this.onChildInserted().add(this.connectMenuItem, this);
    this.onChildRemoved().add(this.disconnectMenuItem, this);
    this.onShow().add(this.resetMenu, this);
    this.onHide().add(this.resetMenu, this);
    keysOf(this).add(this.handleKey, this);
  }

  protected override createElement(): HTMLElement {
    return document.createElement("ul");
  }

  connectMenuItem(item: Component): void {
    if (item instanceof MenuItem) {
      item.setMenu(this);
    }
  }

  private disconnectMenuItem(item: Component): void {
    if (item instanceof MenuItem) {
      item.unfocus();
      item.setMenu(null);
    }
  }

  getFocusedItem(): MenuItem | null {
    return this.getItems().find((item) => item.isFocused()) ?? null;
  }

  resetMenu(): void {
    this.getFocusedItem()?.unfocus();
  }

  /** Focuses the first item that can be chosen, for those who use the keyboard. */
  focusFirstItem(): void {
    this.getItems().find(canBeChosen)?.setFocused(true);
  }

  private getItems(): MenuItem[] {
    return this.getChildren().filter((child) => child instanceof MenuItem);
  }

  private handleKey(event: KeyEvent): void {
    const { key, target } = event.getOriginalEvent();
    if (target !== this.element) {
      return;
    }
    const items = this.getItems().filter(canBeChosen);
    const focused = this.getFocusedItem();
    const index = focused ? items.indexOf(focused) : -1;
    const focus = (next: number) => items.at(next % items.length)?.setFocused(true);
    const actions: Record<string, () => unknown> = {
      ArrowDown: () => focus(index + 1),
      ArrowUp: () => focus(index < 0 ? -1 : index - 1),
      Home: () => focus(0),
      End: () => focus(-1),
      Enter: () => focused?.choose(),
      " ": () => focused?.choose(),
      ArrowRight: () => focused?.getSubMenu() && focused.choose(),
    };
    if (Object.hasOwn(actions, key)) {
      UiEvent.PREVENT_AND_STOP(event);
      actions[key]?.();
    }
  }
}

function canBeChosen(item: MenuItem): boolean {
  return item.isEnabled() && item.element.style.display !== "none";
}

/** The markup may name another kind of item. */
function getItemClass(element: Element): typeof MenuItem | undefined {
  return element.hasAttribute("data-nuvel-ui") ? undefined : MenuItem;
}

/** An entry of a menu. A list inside its content becomes its sub-menu. */
export class MenuItem extends Component {
  static {
    register(this, "nuvel.ui.MenuItem");
  }

  declare private label: Component;
  private readonly binding = new ActionBinding(this, (action) => this.showAction(action));
  private menu: Menu | null = null;
  private subMenu: PopupMenu | null = null;
  private subMenuTimer = 0;
  private focused = false;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const { element } = this;
    element.id ||= `item-${UUID.randomUUID()}`;
    element.setAttribute("role", "menuitem");
    this.onPointerDown().add(UiPointerEvent.PREVENT_AND_STOP_MOUSE);
    this.onPointerEnter().add(() => this.setFocused(true), this);
    this.onPointerLeave().add(this.handleLeave, this);
    clicksOf(this).add(this.choose, this);
    this.on("disable", this.unfocus, this);
    const list = this.label.element.querySelector<HTMLElement>("ul, ol");
    if (list) {
      this.setSubMenu(Component.fromElement(list, PopupMenu));
    }
    if (this.hasData("disabled")) {
      this.disable();
    }
    this.setAction(findAction(this));
  }

  protected override createElement(): HTMLElement {
    return document.createElement("li");
  }

  protected override initContainer(element: HTMLElement): HTMLElement {
    const label = document.createElement("div");
    label.append(...element.childNodes);
    element.append(label);
    this.label = new Component(label).addClass("itemLabel");
    return label;
  }

  getMenu(): Menu | null {
    return this.menu;
  }

  setMenu(menu: Menu | null): void {
    this.menu = menu;
  }

  setLabelText(text: string): this {
    return this.setText(text);
  }

  /** The item takes its text and state from the action and runs it when it is chosen. */
  setAction(action: Action | null): this {
    this.binding.setAction(action);
    return this;
  }

  protected showAction(action: Action): void {
    if (action.getName()) {
      this.setLabelText(action.getName());
    }
  }

  getSubMenu(): PopupMenu | null {
    return this.subMenu;
  }

  setSubMenu(menu: PopupMenu | null): this {
    this.subMenu
      ?.off("trigger", this.reportChoice, this)
      .off("keydown", this.handleSubMenuKey, this);
    this.subMenu = menu;
    // Its own layer would lie over this menu, whose layer serves both.
    menu?.getPopup().setAutoClose(false);
    menu?.on("trigger", this.reportChoice, this).on("keydown", this.handleSubMenuKey, this);
    this.element.ariaHasPopup = menu ? "menu" : null;
    return this.toggleClass("submenu", menu !== null);
  }

  openSubMenu(): void {
    window.clearTimeout(this.subMenuTimer);
    const { subMenu } = this;
    if (!subMenu || !this.isVisible()) {
      return;
    }
    const popup = subMenu.open(0, 0, this).getPopup();
    const left = this.getX(uiWindow);
    const fitsRight = left + this.getOuterWidth() + popup.getOuterWidth() <= uiWindow.getWidth();
    const fitsLeft = popup.getOuterWidth() <= left;
    placeBeside(popup, this, fitsLeft && !fitsRight ? Direction.WEST : Direction.EAST);
    // Its first item stands on the line of this one.
    const offset = (subMenu.getFirstChild() ?? popup).getY(popup);
    popup.setY(this.getY(uiDocument) - offset).updateLayout();
  }

  closeSubMenu(): void {
    window.clearTimeout(this.subMenuTimer);
    this.subMenu?.close();
  }

  isFocused(): boolean {
    return this.focused;
  }

  /** Only one item of a menu is focused, and never a disabled one. */
  setFocused(focused: boolean): this {
    if (focused === this.focused || (focused && this.isDisabled())) {
      return this;
    }
    if (focused) {
      this.menu?.getFocusedItem()?.unfocus();
      // The pointer events of the items themselves are cancelled, so no mouse events follow them.
      window.addEventListener("pointerdown", this.handlePress, true);
      if (this.subMenu) {
        this.subMenuTimer = window.setTimeout(() => this.openSubMenu(), SUB_MENU_DELAY);
      }
    } else {
      window.removeEventListener("pointerdown", this.handlePress, true);
      this.closeSubMenu();
    }
    this.focused = focused;
    this.menu?.element.setAttribute("aria-activedescendant", focused ? this.element.id : "");
    return this.toggleClass("focus", focused);
  }

  override focus(): this {
    return this.setFocused(true);
  }

  unfocus(): this {
    return this.setFocused(false);
  }

  /** As a tap does it: runs the action and tells of it, or opens the sub-menu. */
  choose(): void {
    if (this.isDisabled()) {
      return;
    }
    if (this.subMenu) {
      this.setFocused(true).openSubMenu();
      return;
    }
    this.binding.getAction()?.execute();
    if (!this.isDestroyed()) {
      this.trigger("trigger");
    }
  }

  override destroy(): void {
    this.unfocus();
    this.setAction(null);
    if (!this.subMenu?.isDestroyed()) {
      this.subMenu?.destroy();
    }
    super.destroy();
  }

  /** A way into the open sub-menu may lead over other items, which then take the focus. */
  private handleLeave(): void {
    if (!this.subMenu?.getPopup().isOpen()) {
      this.unfocus();
    }
  }

  private readonly handlePress = ({ target }: Event) => {
    if (this.isVisible() && !this.owns(target as Node)) {
      this.unfocus();
    }
  };

  private owns(node: Node): boolean {
    return (
      this.element.contains(node) ||
      (this.subMenu?.getPopup().element.contains(node) ?? false) ||
      (this.subMenu?.getFocusedItem()?.owns(node) ?? false)
    );
  }

  /** An open sub-menu lies elsewhere in the document, so its events do not rise to this menu. */
  private reportChoice(): void {
    this.menu?.triggerHandler("trigger");
  }

  private handleSubMenuKey(event: { readonly type: string; readonly key?: string }): void {
    if (event.key === "ArrowLeft") {
      this.closeSubMenu();
    }
  }
}

/** An item that can be checked. With an action it shows what that switches. */
export class MenuCheckItem extends MenuItem {
  static {
    register(this, "nuvel.ui.MenuCheckItem");
  }

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.element.setAttribute("role", "menuitemcheckbox");
    this.setChecked(this.isChecked());
  }

  isChecked(): boolean {
    return this.hasClass("checked");
  }

  setChecked(checked: boolean): this {
    this.element.ariaChecked = String(checked);
    return this.toggleClass("checked", checked);
  }

  protected override showAction(action: Action): void {
    super.showAction(action);
    this.setChecked(action.isDown());
  }
}

/** A menu is dismissed by Escape even when the layer of another menu closes it. */
class MenuPopup extends Popup {
  override isDismissible(): boolean {
    return true;
  }

  protected override takeFocus(): void {
    (this.element.firstElementChild as HTMLElement | null)?.focus({ preventScroll: true });
  }
}

/** A menu in a popup of its own. */
export class PopupMenu extends Menu {
  static {
    register(this, "nuvel.ui.PopupMenu");
  }

  private readonly popup = new MenuPopup().setAutoClose(true);

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const { popup, element } = this;
    this.onContextMenu().add(UiEvent.PREVENT_AND_STOP);
    popup.onContextMenu().add(UiEvent.PREVENT_AND_STOP);
    popup.onHide().add(this.resetMenu, this);
    popup.on("popupClose", () => this.onClose().trigger(null));
    if (element.isConnected) {
      element.after(popup.element);
    }
    popup.append(this);
    this.on("trigger", this.close, this);
  }

  onClose(): ListenerList<null> {
    return listOf(this, "onClose");
  }

  getPopup(): Popup {
    return this.popup;
  }

  /** Without a reference the place is one in the document. */
  open(x: number, y: number, relativeTo: Reference = uiDocument): this {
    this.popup.open().setXY(x, y, relativeTo).updateLayout();
    this.getFocusedItem()?.scrollIntoView();
    return this;
  }

  close(): this {
    this.popup.close();
    return this;
  }

  override destroy(): void {
    if (this.popup.isBeingDestroyed()) {
      super.destroy();
    } else {
      this.popup.destroy();
    }
  }
}
