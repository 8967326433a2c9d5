/*
 * Records how a run's pictures are shared out, as a list of entries that each pair a count with a
 * page type. Entries have no setters, so a count is changed by putting another entry in its place.
 */
import { sum } from "../sequences/layout-type-sequence";
import type { PageType } from "../sequences/page-types";

export class PageEntry {
  constructor(
    private readonly pictureCount: number,
    private readonly pageType: PageType,
  ) {}

  getPictureCount(): number {
    return this.pictureCount;
  }

  getPageType(): PageType {
    return this.pageType;
  }
}

/** How many pictures each page of a run carries. Empty pages have no entry. */
export class Distribution {
  readonly entries: PageEntry[] = [];

  addData(entry: PageEntry): void {
    this.entries.push(entry);
  }

  getCount(): number {
    return this.entries.length;
  }

  getData(index: number): PageEntry {
    return this.entries[index];
  }

  setData(index: number, entry: PageEntry): void {
    this.entries[index] = entry;
  }

  getTotalPictureCount(): number {
    return sum(this.entries, (entry) => entry.getPictureCount());
  }

  /**
   * Order matters: the same entries in another order are unequal. The lengths are compared before
   * isSame runs, so it never reads past the end of the other list.
   */
  equals({ entries }: Distribution): boolean {
    const isSame = (entry: PageEntry, i: number) =>
      entry.getPictureCount() === entries[i].getPictureCount() &&
      entry.getPageType().equals(entries[i].getPageType());
    return entries.length === this.entries.length && this.entries.every(isSame);
  }
}
