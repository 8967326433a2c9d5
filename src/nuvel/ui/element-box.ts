import { Dimension, type Insets, Point, type Rectangle } from "../core/geometry";
import { getSizes } from "../core/html";
import { type ListenerList, listOf } from "../core/listener-list";
import { toInt } from "../core/math";
import { NuvelObject } from "../core/object";
import {
  type Axis,
  getContentLimit,
  getElementOrigin,
  getMaxScroll,
  getOffsetOrigin,
  getOuterLimit,
  getReferenceOrigin,
  type Reference,
  setContentLength,
  setOuterLength,
} from "./element-geometry";
import { type Release, release } from "./listen";
import type { PositionReference } from "./page";
import { sizeMonitor } from "./size-monitor";

/** Where an element lies, how large it is and how far it is scrolled. All lengths are pixels. */
export abstract class ElementBox extends NuvelObject implements PositionReference {
  abstract readonly element: HTMLElement;
  abstract readonly $: JQuery<HTMLElement>;
  private lastSize = "";

  /** Triggered by `setXY`. */
  onMoved(): ListenerList<this> {
    return listOf(this, "onMoved");
  }

  /** The size monitor found another size. */
  onResize(): ListenerList<null> {
    return listOf(this, "onResize", this.initResize, release);
  }

  protected initResize(): Release {
    this.lastSize = this.measure();
    sizeMonitor.watchComponent(this);
    return () => sizeMonitor.unwatchComponent(this);
  }

  /** Called by the size monitor while somebody listens to `onResize`. */
  checkResize(): void {
    const size = this.measure();
    if (size !== this.lastSize) {
      this.lastSize = size;
      this.onResize().trigger(null);
    }
  }

  private measure(): string {
    const { offsetWidth, offsetHeight, clientWidth, clientHeight } = this.element;
    return `${offsetWidth} ${offsetHeight} ${clientWidth} ${clientHeight}`;
  }

  getX(reference?: Reference | null): number {
    return this.getPosition(reference).getX();
  }

  getY(reference?: Reference | null): number {
    return this.getPosition(reference).getY();
  }

  /** The corner of the margin box. Without a reference it is the position that `setXY` takes. */
  getPosition(reference?: Reference | null): Point {
    const origin = reference ? getReferenceOrigin(reference) : getOffsetOrigin(this.element);
    return this.getOrigin().sub(origin);
  }

  getOrigin(): Point {
    return getElementOrigin(this.element);
  }

  /** Places the element at whole pixels; with a reference, at a point relative to that. */
  setXY(x: number, y: number, reference?: Reference | null): this {
    let position = new Point(x, y);
    if (reference) {
      const origin = getOffsetOrigin(this.element);
      position = position.add(getReferenceOrigin(reference)).sub(origin);
    }
    const { style } = this.element;
    if (getComputedStyle(this.element).position === "fixed") {
      position = position.sub(new Point(window.scrollX, window.scrollY));
    }
    style.left = `${toInt(position.getX())}px`;
    style.top = `${toInt(position.getY())}px`;
    this.onMoved().trigger(this);
    return this;
  }

  setX(x: number): this {
    return this.setXY(x, this.getY());
  }

  setY(y: number): this {
    return this.setXY(this.getX(), y);
  }

  setPosition(position: Point): this {
    return this.setXY(position.getX(), position.getY());
  }

  /** The content box, also of an element that is hidden. */
  getWidth(): number {
    return this.$.width() ?? 0;
  }

  getHeight(): number {
    return this.$.height() ?? 0;
  }

  getSize(): Dimension {
    return new Dimension(this.getWidth(), this.getHeight());
  }

  /** Null removes the explicit size, here and below. */
  setWidth(width: number | null): this {
    return this.setLength("width", width);
  }

  setHeight(height: number | null): this {
    return this.setLength("height", height);
  }

  setSize(width: number | null, height: number | null): this {
    return this.setWidth(width).setHeight(height);
  }

  setMinWidth(width: number | null): this {
    return this.setLength("width", width, "min");
  }

  setMaxWidth(width: number | null): this {
    return this.setLength("width", width, "max");
  }

  setMaxHeight(height: number | null): this {
    return this.setLength("height", height, "max");
  }

  private setLength(axis: Axis, length: number | null, limit?: "min" | "max"): this {
    setContentLength(this.element, axis, length, limit);
    return this;
  }

  /** The margin box: content, padding, border and margin. */
  getOuterWidth(): number {
    return this.$.outerWidth(true) ?? 0;
  }

  getOuterHeight(): number {
    return this.$.outerHeight(true) ?? 0;
  }

  getOuterSize(): Dimension {
    return new Dimension(this.getOuterWidth(), this.getOuterHeight());
  }

  setOuterWidth(width: number | null): this {
    setOuterLength(this.element, "width", width);
    return this;
  }

  setOuterHeight(height: number | null): this {
    setOuterLength(this.element, "height", height);
    return this;
  }

  getMinHeight(): number {
    return getContentLimit(this.element, "height", "min");
  }

  getMinOuterWidth(): number {
    return getOuterLimit(this.element, "width", "min");
  }

  /** Infinity without a maximum. */
  getMaxOuterWidth(): number {
    return getOuterLimit(this.element, "width", "max");
  }

  getMinOuterHeight(): number {
    return getOuterLimit(this.element, "height", "min");
  }

  getMaxOuterHeight(): number {
    return getOuterLimit(this.element, "height", "max");
  }

  setBoundValues(x: number, y: number, width: number, height: number): this {
    return this.setXY(x, y).setSize(width, height);
  }

  setOuterBoundValues(x: number, y: number, width: number, height: number): this {
    return this.setXY(x, y).setOuterWidth(width).setOuterHeight(height);
  }

  /** Null removes the explicit position and size. */
  setOuterBounds(bounds: Rectangle | null): this {
    if (bounds) {
      return this.setOuterBoundValues(
        bounds.getX(),
        bounds.getY(),
        bounds.getWidth(),
        bounds.getHeight(),
      );
    }
    this.element.style.left = "";
    this.element.style.top = "";
    return this.setSize(null, null);
  }

  getMargin(): Insets {
    return getSizes(this.element, "margin");
  }

  getPadding(): Insets {
    return getSizes(this.element, "padding");
  }

  getBorderWidth(): Insets {
    return getSizes(this.element, "border-width");
  }

  /** Makes `left` and `top` of the descendants count from here. */
  makeOffsetParent(): this {
    if (this.$.css("position") === "static") {
      this.element.style.position = "relative";
    }
    return this;
  }

  getScrollX(): number {
    return this.element.scrollLeft;
  }

  getScrollY(): number {
    return this.element.scrollTop;
  }

  setScrollX(x: number): this {
    this.element.scrollLeft = x;
    return this;
  }

  setScrollY(y: number): this {
    this.element.scrollTop = y;
    return this;
  }

  /** How far the content can be scrolled. */
  getMaxScrollX(): number {
    return getMaxScroll(this.element, "width");
  }

  getMaxScrollY(): number {
    return getMaxScroll(this.element, "height");
  }

  scrollIntoView(): this {
    this.element.scrollIntoView({ block: "nearest", inline: "nearest" });
    return this;
  }

  /** Scrolls as little as needed; the top left corner wins when the rectangle is too large. */
  scrollRectIntoView(rectangle: Rectangle): this {
    const { clientWidth, clientHeight } = this.element;
    const scroll = (offset: number, visible: number, start: number, length: number) =>
      Math.min(start, Math.max(offset, start + length - visible));
    this.setScrollY(
      scroll(this.getScrollY(), clientHeight, rectangle.getY(), rectangle.getHeight()),
    );
    return this.setScrollX(
      scroll(this.getScrollX(), clientWidth, rectangle.getX(), rectangle.getWidth()),
    );
  }

  /** The width of the vertical scroll bar and the height of the horizontal one. */
  getScrollBarSizes(): Dimension {
    const { offsetWidth, offsetHeight, clientWidth, clientHeight } = this.element;
    const border = this.getBorderWidth();
    return new Dimension(
      Math.max(0, offsetWidth - border.getHorizontal() - clientWidth),
      Math.max(0, offsetHeight - border.getVertical() - clientHeight),
    );
  }
}
