import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";

export function getInnerPages(composition: Composition): Page[] {
  return composition.getPages().filter((page) => !page.isCover());
}
