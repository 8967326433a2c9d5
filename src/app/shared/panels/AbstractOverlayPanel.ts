import {
  Directive,
  EventEmitter,
  Input,
  inject,
  type OnChanges,
  type OnDestroy,
  Output,
  type SimpleChanges,
  signal,
} from "@angular/core";
import { type ClosablePanel, ClosablePanelService } from "../../services/ClosablePanelService";

/** What the panels that slide over a screen have in common: their state, and their place on the Escape stack. */
@Directive()
export abstract class AbstractOverlayPanel implements ClosablePanel, OnChanges, OnDestroy {
  @Input() isOpen: boolean | null | undefined = false;
  /** Escape closes it. */
  @Input() closablePanel = false;
  /** It stands beside the work, so that Back is for the screen. */
  @Input() isBesideWork = false;
  @Output() readonly onOpen = new EventEmitter<void>();
  /** Whether the changes are to be kept. */
  @Output() readonly onClose = new EventEmitter<boolean>();
  @Output() readonly afterOpen = new EventEmitter<void>();
  @Output() readonly afterClose = new EventEmitter<void>();
  @Output() readonly onDestroy = new EventEmitter<void>();

  readonly sparesFields = true;
  /** Also while it slides out. */
  protected readonly isOnScreen = signal(false);
  private readonly opened = signal(false);
  private readonly stack = inject(ClosablePanelService);

  get isOpened(): boolean {
    return this.opened();
  }

  /** Here, not in a setter: `closablePanel` may be bound after `isOpen`. */
  ngOnChanges({ isOpen }: SimpleChanges): void {
    if (!isOpen || Boolean(this.isOpen) === this.isOpened) return;
    if (!this.isOpen) {
      this.closeByInput();
      return;
    }
    this.opened.set(true);
    this.isOnScreen.set(true);
    this.onOpen.emit();
    if (this.closablePanel) this.stack.pushPanel(this);
  }

  ngOnDestroy(): void {
    this.stack.removePanel(this);
    this.onDestroy.emit();
  }

  end(by: nuvel.ui.LayerEnd): nuvel.ui.LayerAnswer {
    if (by === "back" && this.isBesideWork) return "passes";
    this.close();
    return "ended";
  }

  close(commitChanges = false): void {
    this.slideOut();
    this.onClose.emit(commitChanges);
  }

  /** Who has closed it this way needs no telling. */
  protected closeByInput(): void {
    this.slideOut();
  }

  protected handleSlideEnd(isIn: boolean): void {
    this.isOnScreen.set(isIn);
    (isIn ? this.afterOpen : this.afterClose).emit();
  }

  private slideOut(): void {
    this.opened.set(false);
    this.stack.removePanel(this);
  }
}
