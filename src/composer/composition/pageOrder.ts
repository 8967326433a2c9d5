import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import type { Insets } from "@/zirca/math/Insets";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { Composition } from "./Composition";
import { checkIndex, findRunEnd } from "./lists";
import type { Page } from "./Page";
import type { PageGroup } from "./PageGroup";

// A product has a fixed row of places, and pages move between them. A run is a row of places of one
// size: what is inserted pushes the run's last page out, and what is removed pulls an empty one in.

/** What a page takes over from the place to which it moves. */
interface Place {
  readonly bounds: Rectangle;
  readonly bleed: Insets;
  readonly merged: boolean;
}

/** Returns the empty page that fills the last place of the run. */
export function removePage(composition: Composition, page: Page): Page {
  const places = composition.getPages();
  const order = [...places];
  const filler = takeOut(order, places, places.indexOf(page));
  arrange(composition, order, filler);
  return filler;
}

export function insertPage(composition: Composition, page: Page, reference: Page): void {
  if (page.isInPageGroup()) throw new IllegalStateError("Page is already in a group");
  const places = composition.getPages();
  const order = [...places];
  putIn(order, places, places.indexOf(reference), page);
  arrange(composition, order, page);
}

export function movePage(composition: Composition, page: Page, target: Page): void {
  const places = composition.getPages();
  const order = [...places];
  const filler = takeOut(order, places, places.indexOf(page));
  putIn(order, places, places.indexOf(target), page);
  arrange(composition, order, page, filler);
}

function takeOut(order: Page[], places: readonly Page[], index: number): Page {
  const last = findRunEnd(places, index) - 1;
  const filler = order[last].cloneEmpty();
  order.splice(index, 1);
  order.splice(last, 0, filler);
  return filler;
}

function putIn(order: Page[], places: readonly Page[], index: number, page: Page): void {
  order.splice(findRunEnd(places, index) - 1, 1);
  order.splice(index, 0, page);
}

/**
 * Puts the pages on the composition's places, in this order; those not listed leave. Of the
 * newcomers, those without a layout or with another size are laid out when all stand in place: a
 * layout over a spread must not meet a page that is on its way out.
 */
function arrange(composition: Composition, order: readonly Page[], ...newcomers: Page[]): void {
  const before = composition.getPages();
  const places: Place[] = before.map((page) => ({
    bounds: page.getBounds(),
    bleed: page.getBleedSize(),
    merged: page.isMerged(),
  }));
  const needingLayout = newcomers.filter((page) => {
    const place = places[order.indexOf(page)];
    if (place === undefined || page.getLayoutGroupId() === null) return false;
    return page.getLayoutId() === null || !page.getSize().equals(place.bounds.getSize());
  });

  let start = 0;
  const spreads = composition.getPageGroups().map((group) => {
    const first = start;
    start += group.getNumPages();
    return { group, pages: order.slice(first, start), places: places.slice(first, start) };
  });
  for (const spread of spreads) fillSpread(spread.group, spread.pages, spread.places);
  for (const page of before) {
    if (!order.includes(page)) page.remove();
  }
  for (const page of needingLayout) page.autoLayout();
}

/** A page that can stay in its group stays, so that editors keep what is selected on it. */
function fillSpread(group: PageGroup, pages: readonly Page[], places: readonly Place[]): void {
  for (const [index, page] of pages.entries()) {
    page.withoutLayouting(() => {
      const staying = group.getPages().filter((one) => pages.includes(one));
      if (staying[index] !== page) {
        if (page.isInPageGroup()) page.remove();
        group.insertPage(page, index === 0 ? 0 : group.getPageIndex(pages[index - 1]) + 1);
      }
      const { bounds, bleed, merged } = places[index];
      page.setBleedSize(bleed).setBounds(bounds).setMerged(merged);
    });
  }
}

/** Whether the indexes are another order of as many items; fails when they are no order at all. */
function isNewOrder(indexes: readonly number[]): boolean {
  const seen = new Set<number>();
  for (const index of indexes) {
    checkIndex(index, indexes.length);
    if (seen.has(index)) throw new IllegalArgumentError(`Duplicate index: ${index}`);
    seen.add(index);
  }
  return indexes.some((index, position) => index !== position);
}

export function replacePages(composition: Composition, order: readonly (Page | number)[]): void {
  const pages = composition.getPages();
  if (order.length !== pages.length) {
    throw new IllegalArgumentError("Wrong number of indices specified");
  }
  const indexes = order.map((entry) => (typeof entry === "number" ? entry : pages.indexOf(entry)));
  if (!isNewOrder(indexes)) return;
  arrange(
    composition,
    indexes.map((index) => pages[index]),
  );
}

export function replacePageGroups(composition: Composition, order: readonly PageGroup[]): void {
  const groups = [...composition.getPageGroups()];
  if (order.length !== groups.length) {
    throw new IllegalArgumentError("Wrong number of items specified");
  }
  // Its own index, which fails for a group outside any composition; -1 for that of another.
  const indexes = order.map((group) =>
    group.getComposition() === composition ? group.getIndexInComposition() : -1,
  );
  if (!isNewOrder(indexes)) return;
  for (const group of groups) group.remove();
  for (const index of indexes) composition.addPageGroup(groups[index]);
}

/** The user rearranges copies that have the ids of the real pages, and whose backgrounds count. */
export function findOriginals(copies: readonly Page[], originals: readonly Page[]): Page[] {
  return copies.map((copy) => {
    const original = originals.find((page) => page.getId() === copy.getId());
    if (original === undefined) return copy;
    original.setBackground(copy.getBackground());
    if (copy.isInPageGroup()) {
      original.getPageGroup().setBackground(copy.getPageGroup().getBackground());
    }
    return original;
  });
}

/** Pages that the list lacks are deleted; empty ones fill in before its fixed end. */
export function rearrangePages(
  composition: Composition,
  rearranged: readonly Page[],
  fixedAtEnd: number,
): void {
  const kept = new Set(rearranged.map((page) => page.getId()));
  const isDeleted = (page: Page) => !kept.has(page.getId());
  for (const page of composition.getPages().filter(isDeleted).reverse()) page.remove(true);

  const pages = composition.getPages();
  const fillers = pages.filter(isDeleted);
  const order = rearranged.toSpliced(rearranged.length - fixedAtEnd, 0, ...fillers);
  replacePages(composition, findOriginals(order, pages));
}

/** As for pages; returns how many pages the deleted groups had. */
export function rearrangePageGroups(
  composition: Composition,
  rearranged: readonly PageGroup[],
  fixedAtEnd: number,
): number {
  const findUnlisted = () =>
    composition.getPageGroups().filter((group) => !rearranged.includes(group));
  const deleted = findUnlisted();
  for (const group of deleted.toReversed()) group.remove(true);

  const fillers = findUnlisted();
  replacePageGroups(
    composition,
    rearranged.toSpliced(rearranged.length - fixedAtEnd, 0, ...fillers),
  );
  return deleted.reduce((count, group) => count + group.getNumPages(), 0);
}
