import { Injectable } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import { PanelStack } from "./PanelStack";

export interface ClosablePanel extends nuvel.ui.Layer {
  readonly isOpened: boolean;
  /** Without `commit` the panel's changes are dropped. */
  close(commit: boolean): void;
}

/** Those of the open layers that are shared panels. */
@Injectable({ providedIn: "root" })
export class ClosablePanelService extends PanelStack<ClosablePanel> {
  readonly onPanelOpen$ = new BehaviorSubject(false);

  get hasOpenPanel(): boolean {
    return this.panels.some(this.isOpen);
  }

  hasOpenPanels(): boolean {
    return this.panels.length > 0;
  }

  override pushPanel(panel: ClosablePanel): void {
    super.pushPanel(panel);
    this.onPanelOpen$.next(true);
  }

  override removePanel(panel: ClosablePanel): boolean {
    const isRemoved = super.removePanel(panel);
    if (isRemoved && !this.hasOpenPanels()) this.onPanelOpen$.next(false);
    return isRemoved;
  }

  closeAllPanels(): void {
    if (this.blocked) return;
    for (let panel = this.popPanel(); panel; panel = this.popPanel()) {
      if (panel.isOpened) panel.close(false);
    }
    this.onPanelOpen$.next(false);
  }

  protected isOpen(panel: ClosablePanel): boolean {
    return panel.isOpened;
  }
}
