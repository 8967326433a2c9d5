import { DefaultDestroyable } from "@/zirca/DefaultDestroyable";
import { IllegalArgumentError, NotFoundError, UnsupportedOperationError } from "@/zirca/errors";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { Insets } from "@/zirca/math/Insets";
import { Point } from "@/zirca/math/Point";
import type { PointLike } from "@/zirca/math/PointLike";
import { Rectangle } from "@/zirca/math/Rectangle";
import { type Signal, signal } from "@/zirca/Signal";
import { Elements } from "./Elements";
import {
  type PinchEvent,
  PinchGesture,
  ResizeEvent,
  recognizeDoubleTaps,
  recognizeHolds,
  recognizeTaps,
  type TapEvent,
  WheelEvent,
} from "./gestures";
import {
  getElementBorderWidth,
  getElementMargin,
  getElementOffset,
  getElementOffsetParent,
  getElementPadding,
  getElementPixels,
  getElementPosition,
  getElementStyle,
  hideElement,
  isElementHidden,
  isElementShown,
  showElement,
  startMeasureElement,
  stopMeasureElement,
} from "./html";
import { PointerDownEvent, PointerMoveEvent } from "./PointerDownEvent";
import { isPointerAPISupported, PointerEvent } from "./PointerEvent";
import { SizeMonitor } from "./SizeMonitor";

/** What a position is relative to; by default the element's offset parent. */
export type PositionReference = "document" | "window" | Element | HTMLElement;

type ElementClass<T extends Element, E extends HTMLElement> = new (element: E) => T;

/** The newest wrapper of each element. */
const wrappers = new WeakMap<HTMLElement, Element>();

/**
 * One element of the document: its classes, tree, size, position and input. Lengths are CSS pixels; a
 * position is the corner of the margin box, as in the styles "left" and "top". The listeners behind a
 * signal exist only while somebody is connected to it.
 */
export class Element extends DefaultDestroyable {
  @signal(Element.prototype.initPointerDown) readonly onPointerDown!: Signal<PointerDownEvent>;
  @signal(Element.prototype.initPointerMove) readonly onPointerMove!: Signal<PointerMoveEvent>;
  @signal(Element.prototype.initTap) readonly onTap!: Signal<TapEvent>;
  /** Emits the second tap of a pair. */
  @signal(Element.prototype.initDoubleTap) readonly onDoubleTap!: Signal<TapEvent>;
  @signal(Element.prototype.initHold) readonly onHold!: Signal<PointerDownEvent>;
  @signal(Element.prototype.initResize) readonly onResize!: Signal<ResizeEvent>;
  @signal(Element.prototype.initWheel) readonly onWheel!: Signal<WheelEvent>;
  @signal(Element.prototype.initPinchStart) readonly onPinchStart!: Signal<PinchEvent>;
  @signal(Element.prototype.initContextMenu) readonly onContextMenu!: Signal<PointerEvent>;
  /** Emits when `show` changed something. */
  @signal readonly onShow!: Signal<this>;
  /** Emits when `hide` changed something. */
  @signal readonly onHide!: Signal<this>;

  protected readonly element: HTMLElement;
  private previousWidth: number;
  private previousHeight: number;

  constructor(element?: HTMLElement | null) {
    super();
    this.element = element ?? this.createElement();
    wrappers.set(this.element, this);
    this.previousWidth = this.element.offsetWidth;
    this.previousHeight = this.element.offsetHeight;
  }

  /** The wrapper of an element, reused as long as it is one of this class and not destroyed. */
  static from<T extends Element, E extends HTMLElement>(
    this: ElementClass<T, E>,
    element: E | null | undefined,
  ): T {
    if (!element) throw new IllegalArgumentError("No HTML element specified");
    const known = wrappers.get(element);
    return known instanceof this && !known.isDestroyed() ? known : new this(element);
  }

  static fromId<T extends Element>(
    this: ElementClass<T, never> & Pick<typeof Element, "from">,
    id: string,
  ): T {
    const element = document.getElementById(id);
    if (!element) throw new NotFoundError(`No element with id '${id}' found`);
    return this.from(element as never);
  }

  override valueOf(): HTMLElement {
    return this.element;
  }

  getStyle(): CSSStyleDeclaration {
    return this.element.style;
  }

  getId(): string {
    return this.element.id;
  }

  setId(id: string): this {
    this.element.id = id;
    return this;
  }

  querySelectorAll(selector: string): Elements {
    return Elements.fromNodeList(this.element.querySelectorAll(selector));
  }

  querySelector(selector: string): Element | null {
    return wrapFirst(this.element.querySelectorAll(selector));
  }

  getElementsByClassName(name: string): Elements {
    return Elements.fromNodeList(this.element.getElementsByClassName(name));
  }

  getElementByClassName(name: string): Element | null {
    return wrapFirst(this.element.getElementsByClassName(name));
  }

  getElementsByTagName(name: string): Elements {
    return Elements.fromNodeList(this.element.getElementsByTagName(name));
  }

  getElementByTagName(name: string): Element | null {
    return wrapFirst(this.element.getElementsByTagName(name));
  }

  getChildren(): Elements {
    return Elements.fromNodeList(this.element.children);
  }

  hasClass(name: string): boolean {
    const { className } = this.element;
    return className !== "" && (className === name || padClasses(className).includes(` ${name} `));
  }

  addClass(name: string): this {
    if (this.element.className === "") this.element.className = name;
    else if (!this.hasClass(name)) this.element.className += ` ${name}`;
    return this;
  }

  /** Leaves the attribute as it is written when the class is not there. */
  removeClass(name: string): this {
    if (!this.hasClass(name)) return this;
    let classes = padClasses(this.element.className);
    // One pass misses every other one of a row, as they share a blank.
    while (classes.includes(` ${name} `)) classes = classes.replaceAll(` ${name} `, " ");
    this.element.className = classes.slice(1, -1);
    return this;
  }

  toggleClass(name: string, state?: boolean | null): this {
    return (state ?? !this.hasClass(name)) ? this.addClass(name) : this.removeClass(name);
  }

  /** Takes the element out of the document. */
  remove(): this {
    this.element.remove();
    return this;
  }

  append(...items: readonly (Element | Node)[]): this {
    this.element.append(...items.map((item) => item.valueOf() as Node));
    return this;
  }

  /** Removes all that is inside. */
  clear(): this {
    this.element.replaceChildren();
    return this;
  }

  setText(text: string): this {
    this.element.replaceChildren(text);
    return this;
  }

  /** Puts the body of an HTML document in the place of what is inside. */
  async load(file: string): Promise<this> {
    const elements = await Elements.fromFile(file);
    return this.clear().append(...elements);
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
    if (!reference) return getElementPosition(this.element);

    const position = getDocumentPosition(this.element);
    if (reference === "document") return position;
    if (reference === "window") {
      const view = this.element.ownerDocument.defaultView;
      return view ? position.translate(-view.scrollX, -view.scrollY) : Point.ORIGIN;
    }
    return position.sub(
      reference instanceof Element
        ? reference.getPosition("document")
        : getDocumentPosition(reference),
    );
  }

  getX(reference?: PositionReference | null): number {
    return this.getPosition(reference).getX();
  }

  getY(reference?: PositionReference | null): number {
    return this.getPosition(reference).getY();
  }

  getOffsetParent(): Element {
    return Element.from(getElementOffsetParent(this.element));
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

  /** Null leaves the cursor to the style sheets. */
  setCursor(cursor: string | null): this {
    this.element.style.cursor = cursor ?? "";
    return this;
  }

  getCursor(): string {
    return this.element.style.cursor;
  }

  /** By the element's own style; an ancestor may still hide it. */
  isShown(): boolean {
    return isElementShown(this.element);
  }

  isHidden(): boolean {
    return isElementHidden(this.element);
  }

  show(): this {
    if (showElement(this.element)) this.onShow.emit(this);
    return this;
  }

  hide(): this {
    if (hideElement(this.element)) this.onHide.emit(this);
    return this;
  }

  /** Emits `onResize` when the size differs from the one seen last. */
  checkResize(): void {
    const { offsetWidth, offsetHeight } = this.element;
    const widthDelta = offsetWidth - this.previousWidth;
    const heightDelta = offsetHeight - this.previousHeight;
    if (widthDelta === 0 && heightDelta === 0) return;
    this.previousWidth = offsetWidth;
    this.previousHeight = offsetHeight;
    this.onResize.emit(new ResizeEvent(this, widthDelta, heightDelta));
  }

  /** Takes the element out of the document as well. */
  override destroy(): void {
    this.remove();
    super.destroy();
  }

  /** Makes the element of a wrapper that is given none. */
  protected createElement(): HTMLElement {
    throw new UnsupportedOperationError("Can't create a new element of this type");
  }

  private initPointerDown(downs: Signal<PointerDownEvent>): () => void {
    if (isPointerAPISupported()) {
      return this.listen("pointerdown", (event) => {
        downs.emit(PointerDownEvent.fromPointerEvent(this, event));
      });
    }
    const stopMouse = this.listen("mousedown", (event) => {
      const down = PointerDownEvent.fromMouseEvent(this, event);
      if (down) downs.emit(down);
    });
    const stopTouch = this.listen("touchstart", (event) => {
      for (const touch of event.changedTouches) {
        downs.emit(PointerDownEvent.fromTouchEvent(this, event, touch));
      }
    });
    return () => {
      stopMouse();
      stopTouch();
    };
  }

  private initPointerMove(moves: Signal<PointerMoveEvent>): () => void {
    return this.listen(isPointerAPISupported() ? "pointermove" : "mousemove", (event) => {
      moves.emit(new PointerMoveEvent(this, event));
    });
  }

  private initContextMenu(events: Signal<PointerEvent>): () => void {
    return this.listen("contextmenu", (event) => void events.emit(new PointerEvent(this, event)));
  }

  private initTap(taps: Signal<TapEvent>): () => void {
    return recognizeTaps(this, taps);
  }

  private initDoubleTap(doubleTaps: Signal<TapEvent>): () => void {
    return recognizeDoubleTaps(this.onTap, doubleTaps);
  }

  private initHold(holds: Signal<PointerDownEvent>): () => void {
    return recognizeHolds(this, holds);
  }

  private initPinchStart(): () => void {
    const gesture = new PinchGesture(this);
    return () => gesture.destroy();
  }

  private initResize(): () => void {
    const monitor = SizeMonitor.getInstance();
    monitor.watch(this);
    return () => monitor.unwatch(this);
  }

  private initWheel(wheels: Signal<WheelEvent>): () => void {
    // Not passive, so that handlers can keep the page from scrolling.
    return this.listen("wheel", (event) => void wheels.emit(new WheelEvent(this, event)), {
      passive: false,
    });
  }

  private listen<Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
    options?: AddEventListenerOptions,
  ): () => void {
    const { element } = this;
    element.addEventListener(type, listener, options);
    return () => element.removeEventListener(type, listener, options);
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
    const parent = this.getOffsetParent();
    let origin = parent.getPosition(reference);
    const { body, defaultView } = this.element.ownerDocument;
    if (parent.element !== body) {
      const margin = parent.getMargin();
      const border = parent.getBorderWidth();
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

function wrapFirst(nodes: Iterable<Node>): Element | null {
  for (const node of nodes) {
    if (node instanceof HTMLElement) return Element.from(node);
  }
  return null;
}

/** With a blank on each side of every class. */
function padClasses(className: string): string {
  return ` ${className.replace(/[\t\r\n\f]/g, " ")} `;
}

function isSize(value: DimensionLike | number | null): value is DimensionLike {
  return typeof value === "object" && value !== null;
}

function getDocumentPosition(element: HTMLElement): Point {
  const margin = getElementMargin(element);
  return getElementOffset(element).translate(-margin.getLeft(), -margin.getTop());
}
