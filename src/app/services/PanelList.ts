/** The panels of one kind among the page's open layers, the last on top. */
export class PanelList<Panel extends nuvel.ui.Layer> implements Iterable<Panel> {
  private readonly members = new WeakSet<nuvel.ui.Layer>();

  get length(): number {
    return this.toArray().length;
  }

  [Symbol.iterator](): Iterator<Panel> {
    return this.toArray()[Symbol.iterator]();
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

  private toArray(): readonly Panel[] {
    return nuvel.ui.layers.getLayers().filter((each): each is Panel => this.members.has(each));
  }
}
