import { clamp } from "../../core/math";
import { register } from "../../core/registry";
import { Component } from "../component";
import { UiEvent } from "../events/ui-event";
import { uiDocument, uiWindow } from "../page";
import { holdsWork, type Layer, type LayerAnswer, type LayerEnd, layers } from "./layers";
import { tabStaysIn } from "./tab-stops";

const listOpenPopups = () => layers.getLayers().filter((layer) => layer instanceof Popup);
const hasModalPopup = () => listOpenPopups().some((popup) => popup.isModal());

/** Called when the last modal popup closes. */
const waiting: (() => void)[] = [];

/**
 * What floats above the page. While it is open its element is a child of the body, above layers of its
 * own that dim the page (`setModal`) or close the popup when they are tapped (`setAutoClose`). It takes
 * the focus and gives it back.
 */
export class Popup extends Component implements Layer {
  static {
    register(this, "nuvel.ui.Popup");
  }

  /** Resolves when no modal popup is open any more. */
  static async whenNoneIsModal(): Promise<void> {
    if (hasModalPopup()) await new Promise<void>((resolve) => waiting.push(resolve));
  }

  private modal = false;
  private autoClose = false;
  private opened = false;
  private destroying = false;
  /** Whether a press has begun on it, or beside it, since it opened. */
  private pressed = false;
  private modalLayer: Component | null = null;
  private autoCloseLayer: Component | null = null;
  private closeCallback: (() => unknown) | null = null;
  private removeOnClose = false;
  /** What gets the focus when the popup closes. */
  private opener: HTMLElement | null = null;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.element.style.display = "none";
    if (!this.element.hasAttribute("tabindex")) {
      this.element.tabIndex = -1;
    }
    this.element.addEventListener("keydown", (event) => this.leaveByTab(event));
    this.element.addEventListener("pointerdown", this.notePress, true);
    this.element.addEventListener("click", (event) => this.dropForeignClick(event), true);
  }

  isOpen(): boolean {
    return this.opened;
  }

  isModal(): boolean {
    return this.modal;
  }

  setModal(modal: boolean): this {
    this.modal = modal;
    return this.updateLayers();
  }

  setAutoClose(autoClose: boolean): this {
    this.autoClose = autoClose;
    return this.updateLayers();
  }

  /** From now on until it is opened again, a tap beside the popup does not close it. */
  disableAutoCloseLayer(): this {
    this.autoCloseLayer?.element.remove();
    return this;
  }

  /** The callback runs at this and every later close, until another is given. */
  open(callback?: (() => unknown) | null): this {
    if (this.opened) {
      return this;
    }
    this.opened = true;
    this.pressed = false;
    this.opener = document.activeElement as HTMLElement | null;
    uiWindow.hideHeavyElements();
    this.removeOnClose = !this.element.isConnected;
    document.body.append(this.element);
    this.updateLayers();
    this.closeCallback = callback ?? this.closeCallback;
    this.show();
    this.updateLayout();
    this.onResize().add(this.updateLayout, this);
    uiWindow.on("resize", this.updateLayout, this);
    uiDocument.on("scroll", this.updateLayout, this);
    layers.add(this);
    this.takeFocus();
    return this.triggerHandler("popupOpen");
  }

  close(): this {
    if (!this.opened) {
      return this;
    }
    this.opened = false;
    layers.remove(this);
    if (!hasModalPopup()) for (const proceed of waiting.splice(0)) proceed();
    this.onResize().remove(this.updateLayout, this);
    uiWindow.off("resize", this.updateLayout, this);
    uiDocument.off("scroll", this.updateLayout, this);
    const hasFocus = this.element.contains(document.activeElement);
    this.$.hide();
    this.updateLayers();
    uiWindow.unhideHeavyElements();
    if (this.removeOnClose) {
      this.element.remove();
    }
    this.returnFocus(hasFocus);
    // Whoever hears of it may destroy the popup.
    const { closeCallback } = this;
    this.onHide().trigger(null);
    closeCallback?.();
    return this.isDestroyed() ? this : this.triggerHandler("popupClose");
  }

  /** The user wants it gone without choosing anything. */
  dismiss(): void {
    this.close();
  }

  /** Whether Escape and Back close it. */
  isDismissible(): boolean {
    return this.closesByTap();
  }

  getModalElement(): HTMLElement | null {
    return this.modal ? this.element : null;
  }

  end(by: LayerEnd): LayerAnswer {
    if (!this.isEndedBy(by)) return this.modal ? "stays" : "passes";
    this.backOut(by);
    // One that is for one use is destroyed by now.
    return layers.has(this) ? "stays" : "ended";
  }

  private async backOut(by: LayerEnd): Promise<void> {
    const mayLose = by === "leave" || by === "quit" || !holdsWork(this.element);
    const whenClosed = () => new Promise((resolve) => this.onHide().addOnce(resolve));
    if (mayLose || (await layers.mayLoseWork(whenClosed()))) this.dismiss();
  }

  private isEndedBy(by: LayerEnd): boolean {
    switch (by) {
      case "escape":
      case "back":
        return this.isDismissible();
      case "leave":
        // One that stands in a template goes with that.
        return this.removeOnClose && this.isDismissible();
      case "quit":
        // Whoever stays goes on with a dialog, but has done with a menu.
        return !this.modal && this.closesByTap();
    }
  }

  /** The mouse reaches nothing else while it is open, and at the end of the page it has no neighbours. */
  private leaveByTab(event: KeyboardEvent): void {
    if (event.key !== "Tab" || this.modal || !this.closesByTap()) return;
    if (tabStaysIn(this.element, event)) return;
    this.dismiss();
    // The opener has the focus again, from which the browser goes on; going back ends there.
    if (event.shiftKey) event.preventDefault();
  }

  private closesByTap(): boolean {
    return this.autoCloseLayer?.element.isConnected ?? false;
  }

  /** Runs whenever the popup, the window or the scroll position has changed. */
  updateLayout(): void {
    this.moveIntoWindow();
  }

  protected moveIntoWindow(): void {
    const position = this.getPosition(uiWindow);
    const x = clamp(position.getX(), 0, Math.max(0, uiWindow.getWidth() - this.getOuterWidth()));
    const y = clamp(position.getY(), 0, Math.max(0, uiWindow.getHeight() - this.getOuterHeight()));
    if (x !== position.getX() || y !== position.getY()) {
      this.setXY(x, y, uiWindow);
    }
  }

  protected takeFocus(): void {
    if (!this.element.contains(document.activeElement)) {
      this.element.focus({ preventScroll: true });
    }
  }

  private returnFocus(hasFocus: boolean): void {
    const { element, opener } = this;
    if (hasFocus) {
      opener?.focus({ preventScroll: true });
    }
    // A menu item opens a dialog and the menu closes: the dialog gives the focus to the menu's opener.
    for (const popup of listOpenPopups()) {
      if (element.contains(popup.opener)) {
        popup.opener = opener;
      }
    }
  }

  isBeingDestroyed(): boolean {
    return this.destroying;
  }

  override destroy(): void {
    if (this.destroying) {
      return;
    }
    this.destroying = true;
    this.close();
    this.modalLayer?.destroy();
    this.autoCloseLayer?.destroy();
    super.destroy();
  }

  /** The layer that closes the popup lies above the one that dims the page. */
  private updateLayers(): this {
    if (this.opened && this.modal) {
      this.modalLayer ??= createLayer("nuvel-ui-modal-layer");
      // Put there once more, it would fade in once more.
      if (!this.modalLayer.element.isConnected) this.element.before(this.modalLayer.element);
    } else {
      this.modalLayer?.element.remove();
    }
    if (this.opened && this.autoClose) {
      this.autoCloseLayer ??= this.createAutoCloseLayer();
      this.element.before(this.autoCloseLayer.element);
    } else {
      this.autoCloseLayer?.element.remove();
    }
    return this;
  }

  private readonly notePress = (): void => {
    this.pressed = true;
  };

  /**
   * A finger's click comes when it is lifted, and meets whatever lies there by then: that of a finger which has opened
   * the popup by holding would choose from it. Keys click without a press.
   */
  private dropForeignClick(event: MouseEvent): void {
    if (this.pressed || event.detail === 0) return;
    event.preventDefault();
    event.stopPropagation();
  }

  private createAutoCloseLayer(): Component {
    const layer = createLayer("nuvel-ui-auto-close-layer");
    layer.onContextMenu().add(UiEvent.PREVENT_AND_STOP);
    layer.onPointerDown().add(this.notePress, this);
    // Until the click of the same tap, which would otherwise meet what lies behind.
    return layer.on("click", () => this.pressed && this.end("escape"), this);
  }
}

function createLayer(className: string): Component {
  const layer = new Component().addClass(className).setPreventDefault(true);
  layer.onWheel().add(UiEvent.PREVENT_AND_STOP);
  return layer;
}
