type Closable = nuvel.ui.Layer & { close(commit: boolean): void };

/** The panels of one kind among the page's open layers, the last on top. */
export class PanelList<Panel extends Closable> {
  private readonly members = new WeakSet<nuvel.ui.Layer>();

  constructor(private readonly isOpen: (panel: Panel) => boolean) {}

  get length(): number {
    return this.toArray().length;
  }

  get hasOpen(): boolean {
    return this.toArray().some(this.isOpen);
  }

  push(panel: Panel): void {
    this.members.add(panel);
    nuvel.ui.layers.add(panel);
  }

  remove(panel: Panel): boolean {
    const isOpen = nuvel.ui.layers.has(panel);
    nuvel.ui.layers.remove(panel);
    return isOpen;
  }

  pop(): Panel | undefined {
    const last = this.toArray().at(-1);
    if (last) this.remove(last);
    return last;
  }

  /** Drops panels that are closed already, down to the one that it closes. */
  closeLast(): Panel | undefined {
    const last = this.pop();
    if (last && !this.isOpen(last)) return this.closeLast() ?? last;
    last?.close(false);
    return last;
  }

  private toArray(): readonly Panel[] {
    return nuvel.ui.layers.getLayers().filter((each): each is Panel => this.members.has(each));
  }
}
