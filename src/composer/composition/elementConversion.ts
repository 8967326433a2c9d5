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
  /** What it was like when a layout had it last, for when an option brings the layouts back. */
  readonly slot?: Origin;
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
  const [hadLayouts, getsLayouts] = [hasLayouts(element.getPage()), hasLayouts(page)];
  if (size.equals(element.getPage().getSize()) && hadLayouts === getsLayouts) {
    const known = origins.get(element);
    if (known) origins.set(copy, known);
    return copy;
  }

  const known = findOrigin(element);
  const present = getOrigin(element);
  // Letters that another format has made smaller may grow back.
  const document = known.slot?.document ?? present.document;
  const slot: Origin | undefined = hadLayouts ? { ...present, document } : known.slot;
  const isInSlot = getsLayouts && slot !== undefined && (known.isLayouted || !hadLayouts);
  const origin = isInSlot ? slot : known;
  if (copy instanceof PictureElement) copy.setFrame(origin.frame);
  copy.setRotatedRectangle(origin.rectangle);
  copy.setOrder(origin.order);
  if (copy instanceof TextElement) copy.internalSetDocument(origin.document?.clone() ?? null);
  if (!size.equals(origin.pageSize)) scaleToPage(copy, origin.pageSize, size);
  const [result, resultingOrder] = [describe(copy), copy.getOrder()];
  origins.set(copy, { ...known, result, resultingOrder, isLayouted: isInSlot, slot });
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
  if (!isKept || known?.result !== describe(element)) return getOrigin(element);
  // Layouts stack what they place side by side in an order of their own.
  const hasOrder = known.isLayouted || known.resultingOrder === element.getOrder();
  return hasOrder ? known : { ...known, order: element.getOrder() };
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
