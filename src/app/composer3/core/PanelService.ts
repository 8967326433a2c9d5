import { Injectable, inject } from "@angular/core";
import {
  type KeyHandler,
  KeyInterceptorService,
} from "../../services/keyboard/KeyInterceptorService";

export interface StackedPanel {
  readonly isOpen: boolean;
  close(): void;
}

/** The open panels of the newer editors, so that Escape closes the last one before the editor sees the key. */
@Injectable({ providedIn: "root" })
export class PanelService implements KeyHandler {
  private readonly panels: StackedPanel[] = [];
  /** While true, the service closes nothing. */
  blocked = false;

  constructor() {
    inject(KeyInterceptorService).register(this, 2);
  }

  pushPanel(panel: StackedPanel): void {
    this.panels.push(panel);
  }

  popPanel(): StackedPanel | null {
    return this.panels.pop() ?? null;
  }

  removePanel(panel: StackedPanel): boolean {
    const index = this.panels.indexOf(panel);
    if (index >= 0) this.panels.splice(index, 1);
    return index >= 0;
  }

  /** Drops panels that are closed already, down to the one that it closes. */
  closeLastPanel(): StackedPanel | null {
    if (this.blocked) return null;
    let last: StackedPanel | null = null;
    while (this.panels.length > 0 && !last?.isOpen) last = this.popPanel();
    if (last?.isOpen) last.close();
    return last;
  }

  handleKey(event: KeyboardEvent): boolean {
    return event.key === "Escape" && this.closeLastPanel() !== null;
  }

  hasOpenPanels(): boolean {
    return this.panels.some((panel) => panel.isOpen);
  }
}
