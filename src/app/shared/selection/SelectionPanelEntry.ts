/** One choice of a selection panel. */
export class SelectionPanelEntry {
  constructor(
    readonly title: string,
    /** May be replaced at any time, as when prices change. */
    public subTitle: string,
    readonly id: string,
    readonly imageUrl?: string | null,
    readonly description?: string | null,
  ) {}

  get hasImage(): boolean {
    return Boolean(this.imageUrl);
  }
}

/** The panel that a row lies in, as the row knows it. */
export abstract class SelectionPanelOwner {
  abstract selectItem(item: SelectionPanelEntry): void;
  abstract isSelectedItem(item: SelectionPanelEntry): boolean;
}
