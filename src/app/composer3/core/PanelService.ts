import { Injectable } from "@angular/core";
import { PanelStack } from "../../services/PanelStack";

export interface StackedPanel extends nuvel.ui.Layer {
  readonly isOpen: boolean;
  close(): void;
}

/** Those of the open layers that are panels of the newer editors. */
@Injectable({ providedIn: "root" })
export class PanelService extends PanelStack<StackedPanel> {
  hasOpenPanels(): boolean {
    return this.panels.some(this.isOpen);
  }

  protected isOpen(panel: StackedPanel): boolean {
    return panel.isOpen;
  }
}
