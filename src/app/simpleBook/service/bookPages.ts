import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";

export function getInnerPages(composition: Composition): Page[] {
  return composition.getPages().filter((page) => !page.isCover());
}

/**
 * Deals the items out in order to at most so many pages. Where they don't come out even, the fuller pages
 * are scattered among the others.
 */
export function spreadEvenly<Item>(items: readonly Item[], pageCount: number): Item[][] {
  const length = Math.min(pageCount, items.length);
  const startOf = (index: number) => Math.floor((index * items.length) / length);
  return Array.from({ length }, (_, index) => items.slice(startOf(index), startOf(index + 1)));
}
