import { Directive, EventEmitter, Input, type OnDestroy, Output, signal } from "@angular/core";
import type { PanelStack } from "../../services/PanelStack";

/** What ends a panel: its own buttons, or whatever ends a layer. */
export type PanelEnd = "accept" | "cancel" | nuvel.ui.LayerEnd;

/** The life of a panel that slides over a screen: it opens, closes as confirmed or not, and reports each step. */
@Directive()
export abstract class AbstractPanel implements nuvel.ui.Layer, OnDestroy {
  /** Escape closes it. */
  @Input() closablePanel = false;
  /** It stands beside the work: Back is for the screen, and the panel stays for as long as that does. */
  @Input() isBesideWork = false;
  /** Whether what was done in it counts, and `onClose` says that it was confirmed. */
  @Input() keepsWork = (by: PanelEnd): boolean => by === "accept";
  @Output() readonly onOpen = new EventEmitter<void>();
  @Output() readonly afterOpen = new EventEmitter<void>();
  /** True when the user has confirmed. */
  @Output() readonly onClose = new EventEmitter<boolean>();
  @Output() readonly afterClose = new EventEmitter<void>();
  @Output() readonly onDestroy = new EventEmitter<void>();

  readonly sparesFields = true;
  /** Also while it slides out. */
  protected readonly isOnScreen = signal(false);
  private readonly opened = signal(false);
  /** The open panels of its kind. */
  protected abstract readonly stack: Pick<PanelStack<this>, "pushPanel" | "removePanel">;

  get isOpened(): boolean {
    return this.opened();
  }

  ngOnDestroy(): void {
    this.leave();
    this.onDestroy.emit();
  }

  end(by: nuvel.ui.LayerEnd): nuvel.ui.LayerAnswer {
    if (by !== "escape" && this.isBesideWork) return "passes";
    this.endBy(by);
    return "ended";
  }

  endBy(reason: PanelEnd): void {
    this.closePanel(this.keepsWork(reason));
  }

  close(confirm = false): void {
    this.endBy(confirm ? "accept" : "cancel");
  }

  openPanel(): void {
    this.opened.set(true);
    this.isOnScreen.set(true);
    this.onOpen.emit();
    if (this.closablePanel) this.stack.pushPanel(this);
  }

  closePanel(confirm: boolean): void {
    this.opened.set(false);
    this.onClose.emit(confirm);
    this.stack.removePanel(this);
  }

  /** Without a word to its owner. */
  protected leave(): void {
    this.opened.set(false);
    this.stack.removePanel(this);
  }

  protected onPanelAnimationDone(hasEntered: boolean): void {
    this.isOnScreen.set(hasEntered);
    (hasEntered ? this.afterOpen : this.afterClose).emit();
  }
}
