import { Injectable } from "@angular/core";
import { type KeyHandler, KeyInterceptorService } from "./keyboard/KeyInterceptorService";

type Closable = nuvel.ui.Layer & { close(commit: boolean): void };

/** The panels of one kind among the page's open layers, the last on top. Escape is theirs before the editor sees the key. */
@Injectable()
export abstract class PanelStack<Panel extends Closable> implements KeyHandler {
  private readonly members = new WeakSet<nuvel.ui.Layer>();
  /** While true, the service closes nothing. */
  blocked = false;

  constructor(keys: KeyInterceptorService) {
    keys.register(this, 2);
  }

  protected abstract isOpen(panel: Panel): boolean;

  protected get panels(): readonly Panel[] {
    return nuvel.ui.layers.getLayers().filter((each): each is Panel => this.members.has(each));
  }

  pushPanel(panel: Panel): void {
    this.members.add(panel);
    nuvel.ui.layers.add(panel);
  }

  popPanel(): Panel | null {
    const last = this.panels.at(-1) ?? null;
    if (last) this.removePanel(last);
    return last;
  }

  removePanel(panel: Panel): boolean {
    const isThere = nuvel.ui.layers.has(panel);
    nuvel.ui.layers.remove(panel);
    return isThere;
  }

  /** Drops panels that are closed already, down to the one that it closes. */
  closeLastPanel(): Panel | null {
    if (this.blocked) return null;
    const last = this.popPanel();
    if (last && !this.isOpen(last)) return this.closeLastPanel() ?? last;
    last?.close(false);
    return last;
  }

  handleKey(event: KeyboardEvent): boolean {
    return event.key === "Escape" && !this.blocked && nuvel.ui.layers.end("escape");
  }
}
