import { register } from "../../core/registry";
import { isMessagePresent, message } from "../../core/text/messages";
import { UUID } from "../../core/uuid";
import { Component } from "../component";
import type { PointerDownEvent } from "../events/pointer-down-event";
import { UiEvent } from "../events/ui-event";
import { Button } from "../form/button";
import { uiWindow } from "../page";
import { Popup } from "./popup";

const SIZE_SETTERS = {
  width: "setWidth",
  height: "setHeight",
  outerWidth: "setOuterWidth",
  outerHeight: "setOuterHeight",
} as const;

/**
 * A popup with a title bar, content, a row of buttons and a close button. Its first heading is the title
 * bar and its first block the content; what is missing is made.
 *
 * A dialog that asks for something overrides `open` to keep the function for OK to itself, and
 * `handleOkClick` to call it: the callback of the base runs at every close.
 */
export class Dialog extends Popup {
  static {
    register(this, "nuvel.ui.Dialog");
  }

  declare private titleBar: Component;
  declare private content: Component;
  private buttonRow: Component | null = null;
  private readonly closeButton = new Button().addClass("close-button");
  private draggable = false;
  private centered = false;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.element.setAttribute("role", "dialog");
    this.titleBar.element.id ||= `title-${UUID.randomUUID()}`;
    this.element.setAttribute("aria-labelledby", this.titleBar.element.id);
    if (isMessagePresent("nuvel.ui.button.cancel")) {
      this.closeButton.element.ariaLabel = message("nuvel.ui.button.cancel");
    }
    this.element.append(this.closeButton.element);
    this.closeButton.onPointerDown().add(UiEvent.PREVENT_AND_STOP);
    this.closeButton.onTrigger().add(this.dismiss, this);
    this.titleBar.onPointerDown().add(this.startMove, this);
    for (const [key, setter] of Object.entries(SIZE_SETTERS)) {
      if (this.hasData(key)) {
        this[setter](Number(this.getData(key)));
      }
    }
    this.setDraggable(this.getData("draggable", "true").toLowerCase() === "true");
    this.setClosable(this.getData("closable", "false").toLowerCase() === "true");
    this.setCentered(true);
  }

  protected override initElement(element: HTMLElement): HTMLElement {
    let title = element.querySelector("h1");
    if (!title) {
      title = document.createElement("h1");
      element.prepend(title);
    }
    let content = element.querySelector("div");
    if (!content) {
      content = document.createElement("div");
      title.after(content);
    }
    this.titleBar = Component.fromElement(title).addClass("title-bar");
    this.content = Component.fromElement(content).addClass("content");
    return element;
  }

  protected override initContainer(): HTMLElement {
    return this.content.element;
  }

  getTitleBar(): Component {
    return this.titleBar;
  }

  getContent(): Component {
    return this.content;
  }

  getCloseButton(): Button {
    return this.closeButton;
  }

  setTitle(title: string): this {
    this.titleBar.setText(title);
    return this;
  }

  /** Adds a button to the row below the content. The first one, or one of the class "main", stands out. */
  addButton(label: string): Button {
    this.buttonRow ??= new Component().addClass("buttons");
    this.content.element.after(this.buttonRow.element);
    const button = new Button().setText(label);
    this.buttonRow.append(button);
    return button;
  }

  override setModal(modal: boolean): this {
    this.element.ariaModal = String(modal);
    return super.setModal(modal);
  }

  /** Whether there is a close button. */
  setClosable(closable: boolean): this {
    return this.toggleClass("closable", closable);
  }

  /** Whether the title bar moves the dialog. */
  setDraggable(draggable: boolean): this {
    this.draggable = draggable;
    return this.toggleClass("draggable", draggable);
  }

  /** Whether the dialog stays in the middle of the window. Moving it ends that. */
  setCentered(centered: boolean): this {
    this.centered = centered;
    return this.resize();
  }

  resize(): this {
    this.updateLayout();
    return this;
  }

  override updateLayout(): void {
    if (!this.isOpen()) {
      return;
    }
    if (this.centered) {
      const x = (uiWindow.getWidth() - this.getOuterWidth()) / 2;
      const y = (uiWindow.getHeight() - this.getOuterHeight()) / 2;
      this.setXY(Math.max(0, x), Math.max(0, y), uiWindow);
    } else {
      this.moveIntoWindow();
    }
  }

  /** The answer is yes. */
  handleOkClick(): void {
    this.close();
  }

  /** The user backs out: by a button, the close button, Escape or a tap beside the dialog. */
  handleCancelClick(): void {
    this.close();
  }

  override dismiss(): void {
    this.handleCancelClick();
  }

  override isDismissible(): boolean {
    return this.hasClass("closable") || super.isDismissible();
  }

  private startMove(down: PointerDownEvent): void {
    if (!this.draggable || down.getButton() !== 0) {
      return;
    }
    const start = this.getPosition(uiWindow);
    down.onPointerMove().add((move) => {
      const { x, y } = move.getDelta();
      this.centered = false;
      this.setXY(start.getX() + x, start.getY() + y, uiWindow);
      this.moveIntoWindow();
    }, this);
  }
}
