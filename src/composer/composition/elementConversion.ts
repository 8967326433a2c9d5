import type { TextDocument } from "@/duvane/text/TextDocument";
import type { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import type { Frame } from "./frame/Frame";
import type { Page } from "./Page";
import type { PageElement } from "./PageElement";
import { PictureElement } from "./PictureElement";
import { TextElement } from "./TextElement";

/** What an element was like before a change of format, or what the product did to it then. */
interface Origin {
  readonly pageSize: Dimension;
  readonly rectangle: RotatedRectangle;
  readonly order: number | null;
  readonly document: TextDocument | null;
  readonly frame: Frame | null;
  /** What the change has made of it. */
  readonly result?: string;
  readonly resultingOrder?: number | null;
  /** Holds only until the customer arranges the page by hand: the element's place is then part of the arrangement. */
  readonly isLayouted?: boolean;
}

/**
 * Of elements that another format has moved or shrunk, so that going back restores them. It holds for as long as the
 * customer hasn't changed the element.
 */
const origins = new WeakMap<PageElement, Origin>();

/** A copy of another page's element, scaled from that page's size to the given page's. */
export function convertElement(element: PageElement, page: Page): PageElement {
  const copy = element.clone();
  const size = page.getSize();
  const isReleased = hasLayouts(element.getPage()) && !hasLayouts(page);
  if (size.equals(element.getPage().getSize()) && !isReleased) {
    const known = origins.get(element);
    if (known) origins.set(copy, known);
    return copy;
  }

  const known = findOrigin(element);
  // In another format a layout keeps each element in its present slot, but letters may grow back.
  const isInSlot = known.isLayouted && hasLayouts(page);
  const origin: Origin = isInSlot ? { ...getOrigin(element), document: known.document } : known;
  if (copy instanceof PictureElement) copy.setFrame(origin.frame);
  copy.setRotatedRectangle(origin.rectangle);
  const isRestacked = origin.resultingOrder === element.getOrder();
  if (isReleased || isRestacked) copy.setOrder(origin.order);
  if (copy instanceof TextElement) copy.internalSetDocument(origin.document?.clone() ?? null);
  if (!size.equals(origin.pageSize)) {
    scaleToPage(copy, origin.pageSize, size);
    origins.set(copy, { ...known, result: describe(copy) });
  }
  return copy;
}

/**
 * What a layout or a product does by itself is no change of the customer's: once it is over, elements go back to their
 * places.
 */
export function keepOrigins(elements: readonly PageElement[], change: () => void): void {
  const kept = elements.map(
    (element) => [element, findOrigin(element), describe(element), element.getOrder()] as const,
  );
  change();
  for (const [element, origin, former, formerOrder] of kept) {
    const [result, resultingOrder] = [describe(element), element.getOrder()];
    if (result === former && resultingOrder === formerOrder) continue;
    const isLayouted = hasLayouts(element.getPage());
    origins.set(element, { ...origin, result, resultingOrder, isLayouted });
  }
}

const hasLayouts = (page: Page) =>
  page.isInComposition() && page.getComposition().getPageLayoutProviders().length > 0;

function findOrigin(element: PageElement): Origin {
  const known = origins.get(element);
  const isKept = !known?.isLayouted || element.getPage().isAutoLayouting();
  return isKept && known?.result === describe(element) ? known : getOrigin(element);
}

function getOrigin(element: PageElement): Origin {
  return {
    pageSize: element.getPage().getSize(),
    rectangle: element.getRotatedRectangle(),
    order: element.getOrder(),
    // The element itself may go on being edited.
    document: getDocument(element)?.clone() ?? null,
    frame: getFrame(element),
  };
}

function getDocument(element: PageElement): TextDocument | null {
  return element instanceof TextElement ? element.getDocument() : null;
}

function getFrame(element: PageElement): Frame | null {
  return element instanceof PictureElement ? element.getFrame() : null;
}

function describe(element: PageElement): string {
  const frame = getFrame(element)?.getId();
  return JSON.stringify([element.getRotatedRectangle(), getDocument(element), frame]);
}

function scaleToPage(element: PageElement, from: Dimension, to: Dimension): void {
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
