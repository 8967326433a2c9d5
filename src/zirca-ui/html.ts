import { Insets } from "@/zirca/math/Insets";
import { Point } from "@/zirca/math/Point";

/**
 * The inline value of a property, or else the computed one, which is in pixels. Inline values in em or
 * percent don't count.
 */
export function getElementStyle(element: HTMLElement, styleName: string): string {
  const inline = element.style.getPropertyValue(styleName);
  if (inline && !inline.includes("em") && !inline.includes("%")) return inline;
  return getComputedStyle(element).getPropertyValue(styleName);
}

/** The whole pixels of a property; 0 where it has none. */
export function getElementPixels(element: HTMLElement, styleName: string): number {
  return toPixels(getElementStyle(element, styleName));
}

function toPixels(text: string): number {
  return Number.parseInt(text, 10) || 0;
}

export function getElementPadding(element: HTMLElement): Insets {
  return getElementSizes(element, "padding");
}

export function getElementMargin(element: HTMLElement): Insets {
  return getElementSizes(element, "margin");
}

export function getElementBorderWidth(element: HTMLElement): Insets {
  return getElementSizes(element, "border-width");
}

const SIDES = ["top", "right", "bottom", "left"];

function getElementSizes(
  element: HTMLElement,
  style: "padding" | "margin" | "border-width",
): Insets {
  const shorthand = getElementStyle(element, style);
  // An element outside the document has no computed style, and here only what stands inline.
  const sizes = shorthand
    ? shorthand.split(" ").map(toPixels)
    : SIDES.map((side) =>
        getElementPixels(
          element,
          style === "border-width" ? `border-${side}-width` : `${style}-${side}`,
        ),
      );
  if (sizes.length > 4) return Insets.NONE;
  const [top, right = top, bottom = top, left = right] = sizes;
  return new Insets(top, right, bottom, left);
}

export function isElementInDocument(element: Node, doc: Document = document): boolean {
  return doc.contains(element);
}

/** Where an element was before it was measured. */
export interface MeasuringToken {
  readonly element: HTMLElement;
  readonly parent: Node | null;
  readonly nextSibling: Node | null;
}

/** Puts an element that is not in the document into it, since only there it has a size. */
export function startMeasureElement(element: HTMLElement): MeasuringToken | null {
  if (isElementInDocument(element)) return null;
  const token = { element, parent: element.parentNode, nextSibling: element.nextSibling };
  document.body.append(element);
  return token;
}

export function stopMeasureElement(token: MeasuringToken | null): void {
  if (token === null) return;
  if (token.parent) token.parent.insertBefore(token.element, token.nextSibling);
  else token.element.remove();
}

/** The top left corner of the border box in the document. */
export function getElementOffset(element: HTMLElement): Point {
  const { ownerDocument } = element;
  const view = ownerDocument.defaultView;
  if (!view || !isElementInDocument(element, ownerDocument)) return Point.ORIGIN;

  const bounds = element.getBoundingClientRect();
  const root = ownerDocument.documentElement;
  return new Point(
    bounds.left + view.scrollX - root.clientLeft,
    bounds.top + view.scrollY - root.clientTop,
  );
}

export function getElementNodeName(element: Node): string {
  return element.nodeName.toLowerCase();
}

/** The nearest ancestor that positions the element. */
export function getElementOffsetParent(element: HTMLElement): HTMLElement {
  let parent = element.offsetParent as HTMLElement | null;
  while (parent && getElementStyle(parent, "position") === "static") {
    parent = parent.offsetParent as HTMLElement | null;
  }
  return parent ?? element.ownerDocument.documentElement;
}

/** The values that the element's "left" and "top" styles would take. */
export function getElementPosition(element: HTMLElement): Point {
  const margin = getElementMargin(element);
  if (getElementStyle(element, "position") === "fixed") {
    const bounds = element.getBoundingClientRect();
    return new Point(bounds.left - margin.getLeft(), bounds.top - margin.getTop());
  }
  const parent = getElementOffsetParent(element);
  const origin = getElementNodeName(parent) === "html" ? Point.ORIGIN : getElementOffset(parent);
  const border = getElementBorderWidth(parent);
  return getElementOffset(element)
    .sub(origin)
    .translate(-border.getLeft() - margin.getLeft(), -border.getTop() - margin.getTop());
}

/** By the element's own style; an ancestor may still hide it. */
export function isElementShown(element: HTMLElement): boolean {
  return getElementStyle(element, "display") !== "none";
}

export function isElementHidden(element: HTMLElement): boolean {
  return !isElementShown(element);
}

/** The inline display values that `hideElement` took away. */
const originalDisplayStyle = new WeakMap<HTMLElement, string>();

/** Returns whether anything was changed. */
export function hideElement(element: HTMLElement): boolean {
  if (isElementHidden(element)) return false;

  if (element.style.display) {
    originalDisplayStyle.set(element, element.style.display);
    element.style.display = "";
    // It may have been all that showed the element.
    if (isElementHidden(element)) return true;
  }
  element.style.display = "none";
  return true;
}

/** Returns whether anything was changed. */
export function showElement(element: HTMLElement): boolean {
  if (isElementShown(element)) return false;

  const original = originalDisplayStyle.get(element);
  if (original !== undefined) {
    element.style.display = original;
    originalDisplayStyle.delete(element);
    return true;
  }
  if (element.style.display) {
    element.style.display = "";
    if (isElementShown(element)) return true;
  }
  element.style.display = getDefaultDisplay(element.tagName);
  return true;
}

const defaultDisplayCache = new Map([
  ["div", "block"],
  ["span", "inline"],
]);

/** Off screen, to read the display values that tags have without any class or inline style. */
let cachedSandboxDiv: HTMLElement | null = null;

function getDefaultDisplay(tagName: string): string {
  const known = defaultDisplayCache.get(tagName);
  if (known) return known;

  const element = document.createElement(tagName);
  getSandboxDiv().append(element);
  const display = getElementStyle(element, "display");
  element.remove();
  defaultDisplayCache.set(tagName, display);
  return display;
}

function getSandboxDiv(): HTMLElement {
  if (cachedSandboxDiv === null) {
    cachedSandboxDiv = document.createElement("div");
    cachedSandboxDiv.style.cssText =
      "overflow: hidden; position: absolute; width: 1px; height: 1px; left: -1000px; top: -1000px";
  }
  const parent = document.body ?? document.documentElement;
  if (cachedSandboxDiv.parentNode !== parent) parent.append(cachedSandboxDiv);
  return cachedSandboxDiv;
}
