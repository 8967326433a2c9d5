import type { Page } from "@/composer/composition/Page";
import type { PictureElement } from "@/composer/composition/PictureElement";
import type { Picture } from "@/picture/Picture";

/** What it costs, in the unit of `rate`, that a page has one item more or fewer than the average. */
const UNEVENNESS = 0.03;

interface Deal {
  /** Where each page's share ends. */
  readonly ends: readonly number[];
  readonly cost: number;
}

/**
 * Deals the items out in order to at most this many pages. Each border between two pages may lie one item beside
 * its even place, where that gives shares which `rate` finds cheaper.
 */
export function dealOut<Item>(
  items: readonly Item[],
  pageCount: number,
  rate: (share: readonly Item[]) => number,
): Item[][] {
  const length = Math.min(pageCount, items.length);
  const average = items.length / length;
  const extend = ({ ends, cost }: Deal, end: number): Deal => {
    const share = items.slice(ends.at(-1) ?? 0, end);
    const unevenness = UNEVENNESS * (share.length - average) ** 2;
    const added = share.length > 0 ? rate(share) + unevenness : Infinity;
    return { ends: [...ends, end], cost: cost + added };
  };

  // The cheapest deal for each place at which the pages so far may end.
  let deals: Deal[] = [{ ends: [], cost: 0 }];
  for (let page = 1; page <= length; page++) {
    const even = Math.floor((page * items.length) / length);
    const ends = page === length ? [even] : [even, even - 1, even + 1];
    deals = ends.map((end) =>
      deals.map((deal) => extend(deal, end)).reduce((a, b) => (b.cost < a.cost ? b : a)),
    );
  }
  const [{ ends }] = deals;
  return ends.map((end, index) => items.slice(ends[index - 1] ?? 0, end));
}

/** Fills the pages in order, with shares that their layouts have to crop little. */
export function fillPages(pages: readonly Page[], pictures: readonly Picture[]): void {
  if (pages.length === 0) return;
  const shapes = getSlotShapes(pages[0]);
  const shares = dealOut(pictures, pages.length, (share) => rateCropping(share, shapes));
  for (const [index, share] of shares.entries()) {
    layOut(pages[index], share);
    turnToReadingOrder(pages[index], share);
  }
}

export function layOut(page: Page, pictures: readonly Picture[]): void {
  page.addPictures(pictures);
  if (page.getLayoutGroupId() === null) page.autoLayout();
}

/** For each layout without text, the aspect ratios of its slots in ascending order. */
function getSlotShapes(page: Page): number[][] {
  const layouts = page.getLayoutGroups()[0]?.getLayouts() ?? [];
  const pageRatio = page.getWidth() / page.getHeight();
  return layouts
    .filter((layout) => layout.getTextElementLayouts().length === 0)
    .map((layout) =>
      layout
        .getPictureElementLayouts()
        .map((slot) => (pageRatio * slot.getWidth()) / slot.getHeight())
        .sort((a, b) => a - b),
    );
}

/** The lost parts are squared: one picture cut in half is worse than several that lose a strip. */
function rateCropping(pictures: readonly Picture[], shapes: readonly number[][]): number {
  const ratios = pictures.map((one) => one.getWidth() / one.getHeight()).sort((a, b) => a - b);
  const getLoss = (a: number, b: number) => 1 - Math.min(a, b) / Math.max(a, b);
  const costs = shapes
    .filter((slots) => slots.length === ratios.length)
    .map((slots) => slots.reduce((sum, slot, i) => sum + getLoss(slot, ratios[i]) ** 2, 0));
  return Math.min(ratios.length, ...costs);
}

/** A layout places pictures by their shapes. Of its mirror images, this takes the one that reads best. */
function turnToReadingOrder(page: Page, pictures: readonly Picture[]): void {
  const elements = pictures.flatMap(
    (picture) =>
      page.getPictureElements().find((one) => one.getPicture()?.getId() === picture.getId()) ?? [],
  );
  const countMisplaced = (right: number, down: number) => {
    const isBefore = (a: PictureElement, b: PictureElement) => {
      const sharesRow = Math.abs(a.getY() - b.getY()) < (a.getHeight() + b.getHeight()) / 2 - 1;
      return sharesRow ? right * (b.getX() - a.getX()) > 0 : down * (b.getY() - a.getY()) > 0;
    };
    return elements.flatMap((a, i) => elements.slice(i + 1).filter((b) => !isBefore(a, b))).length;
  };
  // Rows and columns decide about different pairs, so each direction can be settled by itself.
  const asItIs = countMisplaced(1, 1);
  const [across, upsideDown] = [countMisplaced(-1, 1), countMisplaced(1, -1)];
  if (across < asItIs) page.mirror("horizontal");
  if (upsideDown < asItIs) page.mirror("vertical");
}
