import type { CompositionJSON } from "./Composition";
import type { PageJSON } from "./Page";
import { isBookType } from "./ProductType";
import { CoverType } from "./simpleBookDefinition";

/**
 * Books were once stored without a spine size, with the front cover as a page of its own to the
 * right of the spine. Such a record gets one cover page across back, spine and front, in place.
 */
export function migrateStoredBook(json: CompositionJSON): void {
  if (!isBookType(json.productType) || json.spineSize != null) return;

  if (json.coverType !== undefined && !Object.values(CoverType).includes(json.coverType)) {
    Object.assign(json, { coverType: CoverType.DESIGNABLE });
  }
  // With any other cover the first group is an inner spread.
  if ((json.coverType ?? CoverType.DESIGNABLE) !== CoverType.DESIGNABLE) return;

  const group = json.pageGroups?.[0];
  const pages = group?.pages ?? [];
  const front = pages.at(-1);
  const offset = front?.x ?? 0;
  const isOldCover = pages.length === 2 || (pages.length === 1 && offset > 0);
  if (front === undefined || !isOldCover) return;

  const spineSize = offset - front.width;
  const back: PageJSON = pages.length === 2 ? pages[0] : { ...front, x: 0, elements: null };
  const moved = front.elements?.map((element) => ({ ...element, x: (element.x ?? 0) + offset }));
  const { elements: ofBack, ...rest } = back;
  const elements = [...(ofBack ?? []), ...(moved ?? [])];
  const cover = {
    ...rest,
    width: back.width + front.width + spineSize,
    ...(elements.length > 0 && { elements }),
  };
  Object.assign(group, { pages: [cover] });
  Object.assign(json, { spineSize });
}
