import { DefaultDestroyable } from "@/zirca/DefaultDestroyable";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { Insets } from "@/zirca/math/Insets";
import { Point } from "@/zirca/math/Point";
import type { PointLike } from "@/zirca/math/PointLike";
import { Rectangle } from "@/zirca/math/Rectangle";
import {
  getElementBorderWidth,
  getElementMargin,
  getElementOffset,
  getElementOffsetParent,
  getElementPadding,
  getElementPixels,
  getElementPosition,
  getElementStyle,
  startMeasureElement,
  stopMeasureElement,
} from "./html";

/** What a position is relative to; by default the element's offset parent. */
export type PositionReference = "document" | "window" | ElementBox | HTMLElement;

/**
 * How large an element is, where it is and how far it is scrolled. Lengths are CSS pixels; a position
 * is the corner of the margin box, as in the styles "left" and "top".
 */
export abstract class ElementBox extends DefaultDestroyable {
  protected abstract readonly element: HTMLElement;

  override valueOf(): HTMLElement {
    return this.element;
  }

  /** Whether the children's positions are relative to this element. */
  isOffsetParent(): boolean {
    const child = this.element.firstElementChild as HTMLElement | null;
    return child
      ? child.offsetParent === this.element
      : ["relative", "absolute", "fixed"].includes(getElementStyle(this.element, "position"));
  }

  isBorderBoxSizing(): boolean {
    const { element } = this;
    const sizing =
      getElementStyle(element, "box-sizing") || getElementStyle(element, "-moz-box-sizing");
    return sizing === "border-box";
  }

  getPadding(): Insets {
    return getElementPadding(this.element);
  }

  getMargin(): Insets {
    return getElementMargin(this.element);
  }

  getBorderWidth(): Insets {
    return getElementBorderWidth(this.element);
  }

  /** Of the content, without padding, border and margin. */
  getSize(): Dimension {
    return this.measure(() => {
      const { offsetWidth, offsetHeight } = this.element;
      const isLaidOut = offsetWidth > 0 && offsetHeight > 0;
      const width = isLaidOut ? offsetWidth : getElementPixels(this.element, "width");
      const height = isLaidOut ? offsetHeight : getElementPixels(this.element, "height");
      if (!isLaidOut && !this.isBorderBoxSizing()) {
        return new Dimension(Math.max(0, width), Math.max(0, height));
      }
      const frame = this.getFrame();
      return new Dimension(
        Math.max(0, width - frame.getHorizontal()),
        Math.max(0, height - frame.getVertical()),
      );
    });
  }

  getWidth(): number {
    return this.getSize().getWidth();
  }

  getHeight(): number {
    return this.getSize().getHeight();
  }

  /** With padding, border and margin. */
  getOuterSize(): Dimension {
    return new Dimension(this.getOuterWidth(), this.getOuterHeight());
  }

  getOuterWidth(): number {
    return this.measure(() => {
      const inner = this.element.offsetWidth || this.getFramedSize("width");
      return Math.max(0, inner + this.getMargin().getHorizontal());
    });
  }

  getOuterHeight(): number {
    return this.measure(() => {
      const inner = this.element.offsetHeight || this.getFramedSize("height");
      return Math.max(0, inner + this.getMargin().getVertical());
    });
  }

  /** Sets the content size, by a size or two numbers; null leaves it to the style sheets. */
  setSize(size: DimensionLike | null): this;
  setSize(width: number | null, height: number | null): this;
  setSize(size: DimensionLike | number | null, height: number | null = null): this {
    return isSize(size)
      ? this.setWidth(size.getWidth()).setHeight(size.getHeight())
      : this.setWidth(size).setHeight(height);
  }

  setWidth(width: number | null): this {
    const frame = width !== null && this.isBorderBoxSizing() ? this.getFrame().getHorizontal() : 0;
    this.element.style.width = width === null ? "" : `${width + frame}px`;
    return this;
  }

  setHeight(height: number | null): this {
    const frame = height !== null && this.isBorderBoxSizing() ? this.getFrame().getVertical() : 0;
    this.element.style.height = height === null ? "" : `${height + frame}px`;
    return this;
  }

  setOuterSize(size: DimensionLike | null): this;
  setOuterSize(width: number | null, height: number | null): this;
  setOuterSize(size: DimensionLike | number | null, height: number | null = null): this {
    return isSize(size)
      ? this.setOuterWidth(size.getWidth()).setOuterHeight(size.getHeight())
      : this.setOuterWidth(size).setOuterHeight(height);
  }

  setOuterWidth(width: number | null): this {
    if (width === null) return this.setWidth(null);
    const around = this.getMargin().getHorizontal() + this.getFrame().getHorizontal();
    return this.setWidth(Math.max(0, width - around));
  }

  setOuterHeight(height: number | null): this {
    if (height === null) return this.setHeight(null);
    const around = this.getMargin().getVertical() + this.getFrame().getVertical();
    return this.setHeight(Math.max(0, height - around));
  }

  getBounds(reference?: PositionReference | null): Rectangle {
    return new Rectangle(this.getPosition(reference), this.getSize());
  }

  getPosition(reference?: PositionReference | null): Point {
    return reference ? getPositionFrom(reference, this.element) : getElementPosition(this.element);
  }

  getX(reference?: PositionReference | null): number {
    return this.getPosition(reference).getX();
  }

  getY(reference?: PositionReference | null): number {
    return this.getPosition(reference).getY();
  }

  /** Null leaves the position to the style sheets. */
  setPosition(position: PointLike | null, reference?: PositionReference | null): this {
    if (position) return this.setXY(position.getX(), position.getY(), reference);
    this.element.style.left = "";
    this.element.style.top = "";
    return this;
  }

  setX(x: number, reference?: PositionReference | null): this {
    return this.setXY(x, this.getY(reference), reference);
  }

  setY(y: number, reference?: PositionReference | null): this {
    return this.setXY(this.getX(reference), y, reference);
  }

  setXY(x: number, y: number, reference?: PositionReference | null): this {
    const position = new Point(x, y);
    const { style } = this.element;
    const { x: left, y: top } = reference ? position.sub(this.getOrigin(reference)) : position;
    style.left = `${left}px`;
    style.top = `${top}px`;
    return this;
  }

  getScrollX(): number {
    return this.element.scrollLeft;
  }

  getScrollY(): number {
    return this.element.scrollTop;
  }

  getScrollPosition(): Point {
    return new Point(this.getScrollX(), this.getScrollY());
  }

  setScrollX(x: number): this {
    this.element.scrollLeft = x;
    return this;
  }

  setScrollY(y: number): this {
    this.element.scrollTop = y;
    return this;
  }

  setScrollPosition(position: PointLike): this;
  setScrollPosition(x: number, y: number): this;
  setScrollPosition(position: PointLike | number, y?: number): this {
    return typeof position === "number"
      ? this.setScrollX(position).setScrollY(y!)
      : this.setScrollX(position.getX()).setScrollY(position.getY());
  }

  getMaxScrollX(): number {
    const visible = this.getWidth() + this.getPadding().getHorizontal();
    return Math.max(0, this.element.scrollWidth - visible);
  }

  getMaxScrollY(): number {
    const visible = this.getHeight() + this.getPadding().getVertical();
    return Math.max(0, this.element.scrollHeight - visible);
  }

  /** Runs in the document, since only there an element has a size. */
  private measure<T>(read: () => T): T {
    const token = startMeasureElement(this.element);
    try {
      return read();
    } finally {
      stopMeasureElement(token);
    }
  }

  /** Border and padding. */
  private getFrame(): Insets {
    return this.getBorderWidth().add(this.getPadding());
  }

  /** The styled size with border and padding, for an element that is not laid out. */
  private getFramedSize(side: "width" | "height"): number {
    const size = getElementPixels(this.element, side);
    if (this.isBorderBoxSizing()) return size;
    const frame = this.getFrame();
    return size + (side === "width" ? frame.getHorizontal() : frame.getVertical());
  }

  /** Where the styles "left" and "top" count from, relative to the reference. */
  private getOrigin(reference: PositionReference): Point {
    const parent = getElementOffsetParent(this.element);
    const { body, defaultView } = this.element.ownerDocument;
    let origin = getPositionFrom(reference, parent);
    if (parent !== body) {
      const margin = getElementMargin(parent);
      const border = getElementBorderWidth(parent);
      origin = origin.translate(
        margin.getLeft() + border.getLeft(),
        margin.getTop() + border.getTop(),
      );
    }
    const isFixed = getElementStyle(this.element, "position") === "fixed";
    return isFixed && defaultView
      ? origin.translate(defaultView.scrollX, defaultView.scrollY)
      : origin;
  }
}

function isSize(value: DimensionLike | number | null): value is DimensionLike {
  return typeof value === "object" && value !== null;
}

function getPositionFrom(reference: PositionReference, element: HTMLElement): Point {
  const position = getDocumentPosition(element);
  if (reference === "document") return position;
  if (reference === "window") {
    const view = element.ownerDocument.defaultView;
    return view ? position.translate(-view.scrollX, -view.scrollY) : Point.ORIGIN;
  }
  return position.sub(getDocumentPosition(reference.valueOf() as HTMLElement));
}

function getDocumentPosition(element: HTMLElement): Point {
  const margin = getElementMargin(element);
  return getElementOffset(element).translate(-margin.getLeft(), -margin.getTop());
}
