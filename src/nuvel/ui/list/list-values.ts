interface Entry<V> {
  readonly id: unknown;
  value: V;
  index: number;
  selected: boolean;
}

/** The values of a list, each once by its id, and which of them are selected. */
export class ListValues<V> {
  private entries: Entry<V>[] = [];
  private readonly byId = new Map<unknown, Entry<V>>();
  private selectedCount = 0;
  /** Selected last. */
  private primary: Entry<V> | null = null;
  /** Where a range begins that is selected with the shift key. */
  private anchor: Entry<V> | null = null;
  /** Reached by key or selected last. */
  private current: Entry<V> | null = null;

  constructor(private readonly ids: { getId(value: V): unknown }) {}

  getCount(): number {
    return this.entries.length;
  }

  getValues(): V[] {
    return this.entries.map(({ value }) => value);
  }

  getValue(index: number): V | undefined {
    return this.entries[index]?.value;
  }

  /** −1 for a value that is not there. */
  getIndex(value: V): number {
    return this.byId.get(this.ids.getId(value))?.index ?? -1;
  }

  /** The values that are not there yet, each once. */
  getNew(values: Iterable<V>): V[] {
    const found = new Map<unknown, V>();
    for (const value of values) {
      const id = this.ids.getId(value);
      if (!this.byId.has(id) && !found.has(id)) {
        found.set(id, value);
      }
    }
    return [...found.values()];
  }

  /** They must be new. */
  insert(index: number, values: readonly V[]): void {
    const added = values.map((value) => {
      const entry = { id: this.ids.getId(value), value, index: 0, selected: false };
      this.byId.set(entry.id, entry);
      return entry;
    });
    const following = this.entries.slice(index);
    this.entries.length = index;
    for (const entry of [...added, ...following]) {
      entry.index = this.entries.push(entry) - 1;
    }
  }

  /** Puts a value in the place of the one with its id. */
  replace(value: V): number {
    const entry = this.byId.get(this.ids.getId(value));
    if (entry) {
      entry.value = value;
    }
    return entry?.index ?? -1;
  }

  /** The removed values from the last to the first. Indices outside of the list are skipped. */
  remove(indices: Iterable<number>): V[] {
    const doomed = new Set(indices);
    const removed = this.entries.filter(({ index }) => doomed.has(index));
    const { current } = this;
    if (current && doomed.has(current.index)) {
      const isLeft = ({ index }: Entry<V>) => !doomed.has(index);
      const next = this.entries.find((entry) => entry.index > current.index && isLeft(entry));
      this.current = next ?? this.entries.findLast(isLeft) ?? null;
    }
    for (const entry of removed) {
      this.setSelected(entry.index, false);
      this.byId.delete(entry.id);
      this.anchor = this.anchor === entry ? null : this.anchor;
    }
    this.entries = this.entries.filter(({ index }) => !doomed.has(index));
    this.renumber();
    return removed.reverse().map(({ value }) => value);
  }

  sort(comparer: (a: V, b: V) => number): void {
    this.entries.sort((a, b) => comparer(a.value, b.value));
    this.renumber();
  }

  private renumber(): void {
    this.entries.forEach((entry, index) => {
      entry.index = index;
    });
  }

  getSelectedCount(): number {
    return this.selectedCount;
  }

  isSelected(index: number): boolean {
    return this.entries[index]?.selected ?? false;
  }

  /** Returns whether that changed anything. */
  setSelected(index: number, selected: boolean): boolean {
    const entry = this.entries[index];
    if (!entry || entry.selected === selected) {
      return false;
    }
    entry.selected = selected;
    this.selectedCount += selected ? 1 : -1;
    if (selected) {
      this.primary = entry;
      this.current = entry;
    } else if (this.primary === entry) {
      this.primary = this.entries.findLast((other) => other.selected) ?? null;
    }
    return true;
  }

  getSelectedIndices(): number[] {
    return this.entries.filter(({ selected }) => selected).map(({ index }) => index);
  }

  getPrimaryIndex(): number {
    return this.primary?.index ?? -1;
  }

  /** The value must be selected. */
  setPrimaryIndex(index: number): void {
    this.primary = this.entries[index] ?? null;
    this.current = this.primary;
  }

  /** Where keys go on from: the first value as long as nobody has chosen another. */
  getCurrentIndex(): number {
    return this.current?.index ?? Math.min(0, this.entries.length - 1);
  }

  setCurrentIndex(index: number): void {
    this.current = this.entries[index] ?? null;
  }

  getAnchorIndex(): number {
    return this.anchor?.index ?? -1;
  }

  setAnchorIndex(index: number): void {
    this.anchor = this.entries[index] ?? null;
  }
}
