import { IllegalArgumentError, NotFoundError, UnsupportedOperationError } from "@/zirca/errors";
import { type Signal, signal } from "@/zirca/Signal";
import { ElementBox } from "./ElementBox";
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
  getElementOffsetParent,
  hideElement,
  isElementHidden,
  isElementShown,
  showElement,
} from "./html";
import { PointerDownEvent, PointerMoveEvent } from "./PointerDownEvent";
import { isPointerAPISupported, PointerEvent } from "./PointerEvent";
import { SizeMonitor } from "./SizeMonitor";

type ElementClass<T extends Element, E extends HTMLElement> = new (element: E) => T;

/** The newest wrapper of each element. */
const wrappers = new WeakMap<HTMLElement, Element>();

/**
 * One element of the document: its box, its classes, what is inside it and its input. The listeners
 * behind a signal exist only while somebody is connected to it.
 */
export class Element extends ElementBox {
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

  getOffsetParent(): Element {
    return Element.from(getElementOffsetParent(this.element));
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
