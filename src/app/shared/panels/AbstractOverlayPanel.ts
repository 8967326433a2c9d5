import { Directive, Input, inject, type OnChanges, type SimpleChanges } from "@angular/core";
import { type ClosablePanel, ClosablePanelService } from "../../services/ClosablePanelService";
import { AbstractPanel } from "./AbstractPanel";

/** A panel of any screen. */
@Directive()
export abstract class AbstractOverlayPanel
  extends AbstractPanel
  implements ClosablePanel, OnChanges
{
  @Input() isOpen: boolean | null | undefined = false;
  protected readonly stack = inject(ClosablePanelService);

  /** Here, not in a setter: `closablePanel` may be bound after `isOpen`. */
  ngOnChanges({ isOpen }: SimpleChanges): void {
    if (!isOpen || Boolean(this.isOpen) === this.isOpened) return;
    if (this.isOpen) this.openPanel();
    else this.closeByInput();
  }

  /** The owner, who has closed it this way, needs no telling. */
  protected closeByInput(): void {
    this.leave();
  }
}
