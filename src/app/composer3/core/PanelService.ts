import { Injectable, inject } from "@angular/core";
import {
  type KeyHandler,
  KeyInterceptorService,
} from "../../services/keyboard/KeyInterceptorService";
import { PanelList } from "../../services/PanelList";

export interface StackedPanel extends nuvel.ui.Layer {
  readonly isOpen: boolean;
  close(): void;
}

/** Those of the open layers that are panels of the newer editors. Escape is theirs before the editor sees the key. */
@Injectable({ providedIn: "root" })
export class PanelService implements KeyHandler {
  private readonly panels = new PanelList<StackedPanel>((panel) => panel.isOpen);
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
    return this.panels.remove(panel);
  }

  closeLastPanel(): StackedPanel | null {
    return (!this.blocked && this.panels.closeLast()) || null;
  }

  handleKey(event: KeyboardEvent): boolean {
    return event.key === "Escape" && !this.blocked && nuvel.ui.layers.end("escape");
  }

  hasOpenPanels(): boolean {
    return this.panels.hasOpen;
  }
}
