import { Point } from "../core/geometry";
import type { PositionReference } from "./page";

/** What a position is measured against: a component, the document, the window or a plain element. */
export type Reference = PositionReference | Element;

export type Axis = "width" | "height";

const SIDES = { width: ["left", "right"], height: ["top", "bottom"] } as const;

function sum(style: CSSStyleDeclaration, properties: readonly string[]): number {
  return properties.reduce(
    (total, property) => total + (Number.parseFloat(style.getPropertyValue(property)) || 0),
    0,
  );
}

/** Padding and border along an axis. */
function getFrame(style: CSSStyleDeclaration, axis: Axis): number {
  const [start, end] = SIDES[axis];
  const paddings = [`padding-${start}`, `padding-${end}`];
  return sum(style, [...paddings, `border-${start}-width`, `border-${end}-width`]);
}

function getMargins(style: CSSStyleDeclaration, axis: Axis): number {
  return sum(
    style,
    SIDES[axis].map((side) => `margin-${side}`),
  );
}

/** What the style value of a length holds beside the content. */
function getStyledFrame(style: CSSStyleDeclaration, axis: Axis): number {
  return style.boxSizing === "border-box" ? getFrame(style, axis) : 0;
}

type Limit = "min" | "max";

/** The length of the content box, or its limit; null removes it. */
export function setContentLength(
  element: HTMLElement,
  axis: Axis,
  length: number | null,
  limit?: Limit,
): void {
  const property = limit ? `${limit}-${axis}` : axis;
  if (length === null) {
    element.style.removeProperty(property);
  } else {
    const value = Math.max(0, length) + getStyledFrame(getComputedStyle(element), axis);
    element.style.setProperty(property, `${value}px`);
  }
}

/** The length of the margin box; null removes it. */
export function setOuterLength(element: HTMLElement, axis: Axis, length: number | null): void {
  const style = getComputedStyle(element);
  const extra = length === null ? 0 : getMargins(style, axis) + getFrame(style, axis);
  setContentLength(element, axis, length === null ? null : length - extra);
}

/** The limit of the content box: 0 or Infinity when the style sets none. */
export function getContentLimit(element: HTMLElement, axis: Axis, limit: Limit): number {
  const style = getComputedStyle(element);
  const text = style.getPropertyValue(`${limit}-${axis}`);
  const value = Number.parseFloat(text);
  if (Number.isNaN(value)) {
    return limit === "max" ? Number.POSITIVE_INFINITY : 0;
  }
  const parent = element.offsetParent ?? document.documentElement;
  const parentLength = axis === "width" ? parent.clientWidth : parent.clientHeight;
  const length = text.endsWith("%") ? (value / 100) * parentLength : value;
  return Math.max(0, length - getStyledFrame(style, axis));
}

export function getOuterLimit(element: HTMLElement, axis: Axis, limit: Limit): number {
  const style = getComputedStyle(element);
  return getContentLimit(element, axis, limit) + getFrame(style, axis) + getMargins(style, axis);
}

/** The corner of an element's margin box in document coordinates. */
export function getElementOrigin(element: Element): Point {
  const { left, top } = element.getBoundingClientRect();
  const style = getComputedStyle(element);
  return new Point(
    left + window.scrollX - (Number.parseFloat(style.marginLeft) || 0),
    top + window.scrollY - (Number.parseFloat(style.marginTop) || 0),
  );
}

export function getReferenceOrigin(reference: Reference): Point {
  return "getOrigin" in reference ? reference.getOrigin() : getElementOrigin(reference);
}

/** Where `left` and `top` of an element count from, in document coordinates. */
export function getOffsetOrigin(element: HTMLElement): Point {
  const parent = element.offsetParent;
  if (!parent || parent === document.body) {
    return Point.ORIGIN;
  }
  const { left, top } = parent.getBoundingClientRect();
  return new Point(
    left + window.scrollX + parent.clientLeft - parent.scrollLeft,
    top + window.scrollY + parent.clientTop - parent.scrollTop,
  );
}

/** How far an element can be scrolled; 0 when its content only sticks out. */
export function getMaxScroll(element: Element, axis: Axis): number {
  const style = getComputedStyle(element);
  const overflow = axis === "width" ? style.overflowX : style.overflowY;
  const rest =
    axis === "width"
      ? element.scrollWidth - element.clientWidth
      : element.scrollHeight - element.clientHeight;
  return overflow === "visible" || overflow === "clip" ? 0 : Math.max(0, rest);
}
