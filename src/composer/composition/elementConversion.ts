import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Page } from "./Page";
import type { PageElement } from "./PageElement";
import { PictureElement } from "./PictureElement";
import { sortByOrder } from "./stacking";
import { TextElement } from "./TextElement";

/** Who places the elements of a page: a layout, the customer in its stead, or the customer where there are no layouts. */
type Arrangement = "laidOut" | "byHand" | "free";

interface Past {
  /**
   * The element in the designs of earlier options, one for each format and arrangement, the customer's own first. Nobody
   * edits those any more: an undo that brings one back takes away all that came of it.
   */
  readonly formers: readonly PageElement[];
  /** The one of them that it was copied from. */
  readonly former: PageElement;
  /** What the options have made of the element. When it looks different, the customer has changed it since. */
  readonly result?: string;
}

const pasts = new WeakMap<PageElement, Past>();

/** The element as it was before the options changed. */
export const getFormer = (element: PageElement) => pasts.get(element)?.former;

interface Conversion {
  readonly element: PageElement;
  /** The same element on the page that it comes back from. */
  readonly former: PageElement;
  readonly copy: PageElement;
}

/**
 * Copies the elements of a page for the one that replaces it under other options. Each comes back as it was under these
 * before, or else as the customer has made it. The origin is the page whose layout they then follow.
 */
export function convertElements(
  page: Page,
  target: Page,
): { readonly copies: readonly PageElement[]; readonly origin: Page } {
  const arrangement = getArrangement(target, page.isAutoLayouting());
  const conversions = page.getElements().map((element) => {
    const formers = recall(element);
    const former = findFormer(formers, target, arrangement) ?? element;
    const copy = placeLike(element, former);
    scaleToPage(copy, former.getPage(), target);
    pasts.set(copy, { formers, former });
    return { element, former, copy };
  });
  restack(conversions, arrangement === getArrangement(page));
  release(conversions, page, target);
  return { copies: conversions.map(({ copy }) => copy), origin: findOrigin(page, conversions) };
}

function findFormer(
  formers: readonly PageElement[],
  target: Page,
  arrangement: Arrangement,
): PageElement | undefined {
  const alike = formers.filter((each) => getArrangement(each.getPage()) === arrangement);
  return alike.find((each) => each.getPage().getSize().equals(target.getSize())) ?? alike[0];
}

/** The orders of one page say nothing about the elements of another. */
function restack(conversions: readonly Conversion[], isSameArrangement: boolean): void {
  const pages = new Set(conversions.map(({ former }) => former.getPage()));
  if (pages.size <= 1) return;
  if (isSameArrangement) {
    for (const { element, copy } of conversions) copy.setOrder(element.getOrder());
    return;
  }
  // What goes back to its place must not hide what the customer has added or changed.
  const changed = conversions.filter(
    ({ element, former }) => former === element && !element.isEmpty(),
  );
  let order = Math.max(...conversions.map(({ copy }) => copy.getEffectiveOrder()));
  for (const copy of sortByOrder(changed.map((one) => one.copy))) copy.setOrder(++order);
}

/**
 * Without layouts, options fix the photo that lies lowest, over all panels. One that they had fixed before and that no longer
 * lies there would hide it, and could never be removed.
 */
function release(conversions: readonly Conversion[], page: Page, target: Page): void {
  const isFree = (each: Page) => getArrangement(each) === "free";
  const photos = conversions.filter(({ copy }) => copy instanceof PictureElement);
  const [lowest] = sortByOrder(photos.map(({ copy }) => copy));
  for (const { element, former, copy } of photos) {
    const wasFixed = former.isLocked() && isFree(former.getPage());
    if (!wasFixed || (isFree(target) && copy === lowest)) continue;
    copy.clearRestrictions().setRotatedRectangle(element.getRotatedRectangle());
    scaleToPage(copy, page, target);
  }
}

/** An earlier page only when all that its layout placed comes back from it, and nothing else is to be placed. */
function findOrigin(page: Page, conversions: readonly Conversion[]): Page {
  const placed = conversions.map(({ former }) => former).filter((each) => each.isAutoLayouted());
  const [origin, ...others] = new Set(placed.map((each) => each.getPage()));
  const isWhole =
    others.length === 0 &&
    origin?.getElements().filter((each) => each.isAutoLayouted()).length === placed.length;
  // The facing page, which shares such a layout, may not go back.
  return isWhole && !page.isMultipageLayouted() ? origin : page;
}

/** Comes after all that new options do to a design by themselves. */
export function rememberResults(elements: readonly PageElement[]): void {
  for (const element of elements) {
    const past = pasts.get(element);
    if (past) pasts.set(element, { ...past, result: describe(element) });
  }
}

function getArrangement(page: Page, isAutomatic = page.isAutoLayouting()): Arrangement {
  const hasLayouts =
    page.isInComposition() && page.getComposition().getPageLayoutProviders().length > 0;
  if (!hasLayouts) return "free";
  return isAutomatic ? "laidOut" : "byHand";
}

/** The former ones, with the element itself as that of its page's format and arrangement. */
function recall(element: PageElement): readonly PageElement[] {
  const page = element.getPage();
  const past = pasts.get(element);
  // A layout over the whole spread may have handed it to the facing page, where its position meant another place.
  const formers = (past?.result === describe(element) ? past.formers : []).filter(
    (each) => each.getPage().getIndexInPageGroup() === page.getIndexInPageGroup(),
  );
  const index = formers.findIndex(
    (each) =>
      each.getPage().getSize().equals(page.getSize()) &&
      getArrangement(each.getPage()) === getArrangement(page),
  );
  return index < 0 ? [...formers, element] : formers.with(index, element);
}

/** A copy with the element's picture in the place of the former one. */
function placeLike(element: PageElement, former: PageElement): PageElement {
  // Layouts also decide how large its letters are, and how it grows.
  if (element instanceof TextElement) return former.clone();
  const copy = element.clone();
  if (copy instanceof PictureElement) copy.setFrame(getFrame(former));
  return copy
    .setRotatedRectangle(former.getRotatedRectangle())
    .setOrder(former.getOrder())
    .setRestrictions(former.getRestrictions());
}

const getFrame = (element: PageElement) =>
  element instanceof PictureElement ? element.getFrame() : null;

/** What customers change of all that a former one would replace, and the layout that comes back with it. */
function describe(element: PageElement): string {
  return JSON.stringify([
    getArrangement(element.getPage()),
    element.getPage().getLayoutId(),
    element.getRotatedRectangle(),
    element.getOrder(),
    element instanceof TextElement && element,
    getFrame(element)?.getId(),
  ]);
}

/** Moves an element from one page's size to that of another. */
export function scaleToPage(element: PageElement, source: Page, target: Page): void {
  const [from, to] = [source.getSize(), target.getSize()];
  if (from.equals(to)) return;
  const scaleX = to.getWidth() / from.getWidth();
  const scaleY = to.getHeight() / from.getHeight();
  const scale = element.getConversionScale(scaleX, scaleY);
  const box = element.getRotatedRectangle().getBoundingBox();
  element
    .setSize(element.getWidth() * scale.x, element.getHeight() * scale.y)
    .setPosition(element.getX() * scaleX, element.getY() * scaleY);

  // Slanted ones and those of one shape don't scale with the page, and could reach past its edges.
  const scalesWithPage = scale.x === scaleX && scale.y === scaleY;
  if (!scalesWithPage && new Rectangle(Point.ORIGIN, from).containsRectangle(box)) {
    const page = new Rectangle(Point.ORIGIN, to);
    element.setRotatedRectangle(element.getRotatedRectangle().fitInto(page));
  }
  if (element instanceof TextElement) element.shrinkToFit();
}
