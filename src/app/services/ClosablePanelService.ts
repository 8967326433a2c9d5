import { Injectable } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import { type KeyHandler, KeyInterceptorService } from "./keyboard/KeyInterceptorService";
import { PanelList } from "./PanelList";

export interface ClosablePanel extends nuvel.ui.Layer {
  readonly isOpened: boolean;
  /** Without `commit` the panel's changes are dropped. */
  close(commit: boolean): void;
}

/** Those of the open layers that are shared panels. */
@Injectable({ providedIn: "root" })
export class ClosablePanelService implements KeyHandler {
  private readonly panels = new PanelList<ClosablePanel>((panel) => panel.isOpened);
  /** While true, the service closes nothing. */
  blocked = false;
  readonly onPanelOpen$ = new BehaviorSubject(false);

  constructor(keys: KeyInterceptorService) {
    keys.register(this, 2);
  }

  get hasOpenPanel(): boolean {
    return this.panels.hasOpen;
  }

  hasOpenPanels(): boolean {
    return this.panels.length > 0;
  }

  pushPanel(panel: ClosablePanel): void {
    this.panels.push(panel);
    this.onPanelOpen$.next(true);
  }

  popPanel(): ClosablePanel | undefined {
    if (this.panels.length === 1) this.onPanelOpen$.next(false);
    return this.panels.pop();
  }

  removePanel(panel: ClosablePanel): boolean {
    const isRemoved = this.panels.remove(panel);
    if (isRemoved && this.panels.length === 0) this.onPanelOpen$.next(false);
    return isRemoved;
  }

  closeLastPanel(): ClosablePanel | undefined {
    if (this.blocked) return undefined;
    const last = this.panels.closeLast();
    if (this.panels.length === 0) this.onPanelOpen$.next(false);
    return last;
  }

  closeAllPanels(): void {
    if (this.blocked) return;
    for (let panel = this.panels.pop(); panel; panel = this.panels.pop()) {
      if (panel.isOpened) panel.close(false);
    }
    this.onPanelOpen$.next(false);
  }

  handleKey(event: KeyboardEvent): boolean {
    return event.key === "Escape" && !this.blocked && nuvel.ui.layers.end("escape");
  }
}
