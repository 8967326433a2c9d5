import jQuery from "jquery";
import { COMPONENT_KEY } from "../core/component-key";
import { queueFor } from "../core/defer";
import { AlreadyDestroyedError, IllegalArgumentError, NotFoundError } from "../core/errors";
import type { EventChannel } from "../core/event-channel";
import { Dimension, type Insets, Point, type Rectangle } from "../core/geometry";
import {
  forEachChild,
  getData,
  getDataset,
  getElementsByClassName,
  getSizes,
  hasClass,
  setData,
  toggleClass,
} from "../core/html";
import { clearLists, ListenerList, listOf } from "../core/listener-list";
import { toInt } from "../core/math";
import { NuvelObject } from "../core/object";
import { getObjectByName, register } from "../core/registry";
import { type ComponentClass, findElementClass } from "./element-classes";
import { ElementEventChannel } from "./element-events";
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
import {
  type DragEvent,
  type PinchEvent,
  type PointerDownEvent,
  PointerEnterEvent,
  PointerLeaveEvent,
  PointerMoveEvent,
  type TapEvent,
  Event as UiEvent,
  WheelEvent as UiWheelEvent,
} from "./events";
import {
  detectDoubleTap,
  detectDrag,
  detectHold,
  detectTap,
  type PinchContext,
  PinchGesture,
  type Release,
} from "./gestures";
import type { PositionReference } from "./page";
import { installPointer, installPointerDown, listen } from "./pointer-input";
import { sizeMonitor } from "./size-monitor";

/** Markup that asks for something that does not exist. */
export class IllegalDataArgumentError extends IllegalArgumentError {
  static {
    register(this, "nuvel.ui.IllegalDataArgumentError");
  }
}

/** What opens on a secondary click or a long press. */
export interface ContextMenu {
  open(x: number, y: number): unknown;
}

type EventClass<E> = new (component: Component, event: never) => E;
type ElementSource = HTMLElement | string | null;

const release = (handle: Release) => handle();

/**
 * The base of every widget of the older libraries. It wraps one element for good and is found again
 * from it, reads its options from the element's data attributes, and tells of events through lists
 * that listen to the document only while somebody listens to them. Sizes and positions are pixels.
 *
 * The constructor calls `initElement` and `initContainer` before the fields of a subclass exist: a
 * field that these hooks set must be declared without a value.
 */
export class Component extends NuvelObject implements PositionReference {
  static {
    register(this, "nuvel.ui.Component");
  }

  /** The element that this component wraps. */
  readonly element: HTMLElement;
  /** Where children are put; the element itself unless the widget has an inner one. */
  readonly container: HTMLElement;
  /** The DOM library's wrapper of the element. */
  readonly $: JQuery<HTMLElement>;
  preventDefault = false;
  private contextMenu: ContextMenu | null = null;
  private lastSize = "";

  constructor(source?: ElementSource) {
    super();
    this.element = this.initElement(this.resolveElement(source));
    storeComponent(this.element, this);
    this.$ = jQuery(this.element);
    this.container = this.initContainer(this.element);
    this.setupClassNames();
    this.connectDataEvents();
    const contextMenu = this.hasData("contextMenu") && get(this.getData("contextMenu"));
    if (contextMenu) {
      this.setContextMenu(contextMenu as unknown as ContextMenu);
    }
    if (this.hasData("preventDefault")) {
      this.setPreventDefault(this.getData("preventDefault") === "true");
    }
  }

  private resolveElement(source?: ElementSource): HTMLElement {
    if (typeof source !== "string") {
      return source ?? this.createElement();
    }
    const element = document.getElementById(source);
    if (!element) {
      throw new NotFoundError(`No element with ID ${source} found`);
    }
    return element;
  }

  protected createElement(): HTMLElement {
    return document.createElement("div");
  }

  /** May put another element in the place of the given one. */
  protected initElement(element: HTMLElement): HTMLElement {
    return element;
  }

  protected initContainer(element: HTMLElement): HTMLElement {
    return element;
  }

  /** The style sheet knows widgets by one class name for each class of the inheritance chain. */
  private setupClassNames(): void {
    for (let cls = this.constructor; cls !== NuvelObject; cls = Object.getPrototypeOf(cls)) {
      if (Object.hasOwn(cls, "displayName")) {
        const { displayName } = cls as unknown as { displayName: string };
        this.element.classList.add(displayName.toLowerCase().replaceAll(".", "-"));
      }
    }
  }

  /** `data-on-tap="app.open"` calls that global function on taps. */
  private connectDataEvents(): void {
    for (const [key, functionName] of Object.entries(this.getDataset())) {
      if (!/^on[A-Z]/.test(key) || !functionName) {
        continue;
      }
      const handler = (...args: unknown[]) => {
        const handle = findGlobal(functionName);
        if (typeof handle === "function") {
          handle.apply(this, args);
        }
      };
      const accessor = (this as unknown as Record<string, unknown>)[key];
      const list = typeof accessor === "function" ? accessor.call(this) : null;
      if (list instanceof ListenerList) {
        list.add(handler);
      } else {
        this.on(key.charAt(2).toLowerCase() + key.slice(3), handler);
      }
    }
  }

  protected override createEventChannel(): EventChannel {
    return new ElementEventChannel(this.element);
  }

  getElement(): HTMLElement {
    return this.element;
  }

  getContainerElement(): HTMLElement {
    return this.container;
  }

  getId(): string {
    return this.element.id;
  }

  setId(id: string): this {
    this.element.id = id;
    return this;
  }

  getData(key: string): string | undefined;
  getData<D>(key: string, defaultValue: D): string | D;
  getData(key: string, defaultValue?: unknown): unknown {
    return getData(this.element, key) ?? defaultValue;
  }

  hasData(key: string): boolean {
    return getData(this.element, key) !== undefined;
  }

  /** Null removes the entry. */
  setData(key: string, value: unknown): this {
    setData(this.element, key, value);
    return this;
  }

  getDataset(): Record<string, string | undefined> {
    return getDataset(this.element);
  }

  addClass(name: string): this {
    toggleClass(this.element, name, true);
    return this;
  }

  removeClass(name: string): this {
    toggleClass(this.element, name, false);
    return this;
  }

  toggleClass(name: string, on?: boolean): this {
    toggleClass(this.element, name, on);
    return this;
  }

  hasClass(name: string): boolean {
    return hasClass(this.element, name);
  }

  setText(text: string): this {
    this.container.textContent = text;
    return this;
  }

  /** The markup must be the application's own. */
  setHTML(html: string): this {
    this.container.innerHTML = html;
    return this;
  }

  setToolTip(text: string | null): this {
    this.element.title = text ?? "";
    return this;
  }

  setCursor(cursor: string | null): this {
    this.element.style.cursor = cursor ?? "";
    return this;
  }

  append(child: Component): this {
    return this.place(child, () => this.container.append(child.element));
  }

  prepend(child: Component): this {
    return this.place(child, () => this.container.prepend(child.element));
  }

  /** Puts the other component right after this one. */
  after(component: Component): this {
    return this.place(component, () => this.element.after(component.element));
  }

  /** Puts the other component right before this one. */
  before(component: Component): this {
    return this.place(component, () => this.element.before(component.element));
  }

  /** Puts this component right before the other one. */
  insertBefore(component: Component): this {
    component.before(this);
    return this;
  }

  /** Takes the element out of the document; the component can be put back. */
  remove(): this {
    return this.place(this, () => this.element.remove());
  }

  /** Destroys the children and empties the container. */
  empty(): this {
    destroyBelow(this.container);
    this.container.replaceChildren();
    this.onChildrenModified().trigger(null);
    return this;
  }

  private place(child: Component, move: () => void): this {
    const oldParent = findOwner(child.element);
    move();
    const newParent = findOwner(child.element);
    if (oldParent !== newParent) {
      oldParent?.onChildRemoved().trigger(child);
      newParent?.onChildInserted().trigger(child);
      oldParent?.onChildrenModified().trigger(child);
    }
    newParent?.onChildrenModified().trigger(child);
    return this;
  }

  getParent(): Component | null {
    const { parentElement } = this.element;
    return parentElement && Component.fromElement(parentElement);
  }

  setParent(parent: Component | null): this {
    if (parent) {
      parent.append(this);
      return this;
    }
    return this.remove();
  }

  getChildren(): Component[] {
    return Component.fromElements(this.container.children);
  }

  getFirstChild(): Component | null {
    return get(this.container.firstElementChild);
  }

  getNextSibling(): Component | null {
    return get(this.element.nextElementSibling);
  }

  /** The first child of that tag and class; null stands for any. */
  getChild(tagName: string | null, className?: string | null): Component | null {
    const found = [...this.container.children].find(
      (child) =>
        (!tagName || child.tagName.toLowerCase() === tagName.toLowerCase()) &&
        (!className || hasClass(child, className)),
    );
    return get(found ?? null);
  }

  getOrCreateChild(tagName: string, className: string): Component {
    const existing = this.getChild(tagName, className);
    if (existing) {
      return existing;
    }
    const element = document.createElement(tagName);
    toggleClass(element, className, true);
    const child = Component.fromElement(element);
    this.append(child);
    return child;
  }

  getOrCreateChildByClassName(className: string, tagName = "div"): Component {
    const [existing] = getElementsByClassName(this.container, className, true);
    return existing ? Component.fromElement(existing) : this.getOrCreateChild(tagName, className);
  }

  bringToFront(): this {
    const { parentElement } = this.element;
    // Moving an element interrupts its animations and takes its focus.
    if (parentElement && parentElement.lastElementChild !== this.element) {
      this.place(this, () => parentElement.append(this.element));
    }
    return this;
  }

  isEmpty(): boolean {
    return this.container.childElementCount === 0;
  }

  show(): this {
    this.$.show();
    this.onShow().trigger(null);
    return this;
  }

  hide(): this {
    this.$.hide();
    this.onHide().trigger(null);
    return this;
  }

  setShown(shown: boolean): this {
    if (shown === (this.$.css("display") !== "none")) {
      return this;
    }
    return shown ? this.show() : this.hide();
  }

  /** Whether the element takes up room on the page. */
  isVisible(): boolean {
    return this.element.getClientRects().length > 0;
  }

  enable(): this {
    return this.markDisabled(false);
  }

  disable(): this {
    this.markDisabled(true);
    this.triggerHandler("disable");
    this.onDisabled().trigger(null);
    return this;
  }

  setEnabled(enabled: boolean): this {
    return enabled ? this.enable() : this.disable();
  }

  private markDisabled(disabled: boolean): this {
    this.toggleClass("disabled", disabled);
    if ("disabled" in this.element) {
      this.element.disabled = disabled;
    } else if (disabled) {
      this.element.setAttribute("aria-disabled", "true");
    } else {
      this.element.removeAttribute("aria-disabled");
    }
    return this;
  }

  isEnabled(): boolean {
    return !this.isDisabled();
  }

  isDisabled(): boolean {
    return this.hasClass("disabled") || this.element.matches(":disabled");
  }

  focus(): this {
    this.element.focus();
    return this;
  }

  blur(): this {
    this.element.blur();
    return this;
  }

  /** Asks for a drawing pass; all requests until then lead to one. */
  redraw(delay = 0): this {
    queueFor(delay, this.draw, this);
    return this;
  }

  /** Components that draw themselves do it here. */
  protected draw(): void {}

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

  getOffsetParent(): Component {
    return Component.fromElement(this.element.offsetParent ?? document.body);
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

  /** Whether pointers that go down here are cancelled: no scrolling, selecting or native dragging. */
  setPreventDefault(flag: boolean): this {
    if (flag !== this.preventDefault) {
      this.preventDefault = flag;
      if (flag) {
        this.onPointerDown().add(UiEvent.PREVENT_AND_STOP);
      } else {
        this.onPointerDown().remove(UiEvent.PREVENT_AND_STOP);
      }
      this.element.style.touchAction = flag ? "none" : "";
    }
    return this;
  }

  setContextMenu(menu: ContextMenu | null): this {
    this.onContextMenu().remove(this.openContextMenu, this);
    this.contextMenu = menu;
    if (menu) {
      this.onContextMenu().add(this.openContextMenu, this);
    }
    return this;
  }

  private openContextMenu(event: UiEvent<MouseEvent>): void {
    UiEvent.PREVENT_AND_STOP(event);
    const { pageX, pageY } = event.getOriginalEvent();
    this.contextMenu?.open(pageX, pageY);
  }

  onPointerDown(): ListenerList<PointerDownEvent> {
    return listOf(this, "onPointerDown", this.initPointerDown, release);
  }

  protected initPointerDown(list: ListenerList<PointerDownEvent>): Release {
    return installPointerDown(this, list);
  }

  /** Pointers that move over the element, whether down or not. */
  onPointerMove(): ListenerList<PointerMoveEvent> {
    return listOf(this, "onPointerMove", this.initPointerMove, release);
  }

  protected initPointerMove(list: ListenerList<PointerMoveEvent>): Release {
    return installPointer(
      this,
      "move",
      (event, touch) => new PointerMoveEvent(this, event, null, touch),
      list,
    );
  }

  onPointerEnter(): ListenerList<PointerEnterEvent> {
    return listOf(this, "onPointerEnter", this.initPointerEnter, release);
  }

  protected initPointerEnter(list: ListenerList<PointerEnterEvent>): Release {
    return installPointer(
      this,
      "enter",
      (event, touch) => new PointerEnterEvent(this, event, touch),
      list,
    );
  }

  onPointerLeave(): ListenerList<PointerLeaveEvent> {
    return listOf(this, "onPointerLeave", this.initPointerLeave, release);
  }

  protected initPointerLeave(list: ListenerList<PointerLeaveEvent>): Release {
    return installPointer(
      this,
      "leave",
      (event, touch) => new PointerLeaveEvent(this, event, touch),
      list,
    );
  }

  onTap(): ListenerList<TapEvent> {
    return listOf(this, "onTap", this.initTap, release);
  }

  protected initTap(list: ListenerList<TapEvent>): Release {
    return detectTap(this, (tap) => list.trigger(tap));
  }

  onDoubleTap(): ListenerList<TapEvent> {
    return listOf(this, "onDoubleTap", this.initDoubleTap, release);
  }

  protected initDoubleTap(list: ListenerList<TapEvent>): Release {
    return detectDoubleTap(this, (tap) => list.trigger(tap));
  }

  onHold(): ListenerList<PointerDownEvent> {
    return listOf(this, "onHold", this.initHold, release);
  }

  protected initHold(list: ListenerList<PointerDownEvent>): Release {
    return detectHold(this, (down) => list.trigger(down));
  }

  onDragDetect(): ListenerList<DragEvent> {
    return listOf(this, "onDragDetect", this.initDragDetect, release);
  }

  protected initDragDetect(list: ListenerList<DragEvent>): Release {
    return detectDrag(this, (drag) => list.trigger(drag));
  }

  onPinchStart(): ListenerList<PinchEvent<PinchContext>> {
    return listOf(this, "onPinchStart", this.initPinch, release);
  }

  protected initPinch(list: ListenerList<PinchEvent<PinchContext>>): Release {
    const gesture = new PinchGesture(this, (pinch) => list.trigger(pinch));
    return () => gesture.detach();
  }

  onWheel(): ListenerList<UiWheelEvent> {
    return domList(this, "onWheel", "wheel", UiWheelEvent);
  }

  /** A drag asks here whether it may be dropped; components without a listener are no targets. */
  onDragOver(): ListenerList<DragEvent> {
    return listOf(this, "onDragOver");
  }

  onDragEnter(): ListenerList<DragEvent> {
    return listOf(this, "onDragEnter");
  }

  onDragLeave(): ListenerList<DragEvent> {
    return listOf(this, "onDragLeave");
  }

  onDragDrop(): ListenerList<DragEvent> {
    return listOf(this, "onDragDrop");
  }

  onScroll(): ListenerList<UiEvent> {
    return domList(this, "onScroll", "scroll", UiEvent);
  }

  onContextMenu(): ListenerList<UiEvent<MouseEvent>> {
    return domList(this, "onContextMenu", "contextmenu", UiEvent<MouseEvent>);
  }

  onFocus(): ListenerList<UiEvent<FocusEvent>> {
    return domList(this, "onFocus", "focus", UiEvent<FocusEvent>);
  }

  onBlur(): ListenerList<UiEvent<FocusEvent>> {
    return domList(this, "onBlur", "blur", UiEvent<FocusEvent>);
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

  onMoved(): ListenerList<Component> {
    return listOf(this, "onMoved");
  }

  onShow(): ListenerList<null> {
    return listOf(this, "onShow");
  }

  onHide(): ListenerList<null> {
    return listOf(this, "onHide");
  }

  onDisabled(): ListenerList<null> {
    return listOf(this, "onDisabled");
  }

  onChildInserted(): ListenerList<Component> {
    return listOf(this, "onChildInserted");
  }

  onChildRemoved(): ListenerList<Component> {
    return listOf(this, "onChildRemoved");
  }

  /** Children came, went or changed places. */
  onChildrenModified(): ListenerList<Component | null> {
    return listOf(this, "onChildrenModified");
  }

  override destroy(): void {
    clearLists(this, "onDestroyed");
    destroyBelow(this.element);
    storeComponent(this.element, null);
    super.destroy();
  }

  static isComponent(element: Element | null | undefined): boolean {
    return getStored(element) instanceof Component;
  }

  /** The element's component; one is made when it has none, of the given class or as its markup says. */
  static fromElement<C extends Component = Component>(
    element: Element,
    cls?: ComponentClass<C>,
  ): C {
    const stored = getStored(element);
    if (stored) {
      return stored as C;
    }
    if (stored === null) {
      throw new AlreadyDestroyedError("The component of the element has been destroyed");
    }
    const componentClass = cls ?? findClass(element) ?? Component;
    return new componentClass(element as HTMLElement) as C;
  }

  static fromElements<C extends Component = Component>(
    elements: ArrayLike<Element>,
    cls?: ComponentClass<C>,
  ): C[] {
    return Array.from(elements, (element) => Component.fromElement(element, cls));
  }
}

/** Absent when the element never had a component, null when that is destroyed. */
function getStored(element: Element | null | undefined): Component | null | undefined {
  return (element as { [COMPONENT_KEY]?: Component | null } | null | undefined)?.[COMPONENT_KEY];
}

function storeComponent(element: Element, component: Component | null): void {
  (element as { [COMPONENT_KEY]?: Component | null })[COMPONENT_KEY] = component;
}

function findClass(element: Element): ComponentClass | undefined {
  const name = element.getAttribute("data-nuvel-ui");
  if (name === null) {
    return findElementClass(element);
  }
  const cls = getObjectByName(name);
  if (cls !== Component && !(cls?.prototype instanceof Component)) {
    throw new IllegalDataArgumentError(`Component class not found: ${name}`);
  }
  return cls as unknown as ComponentClass;
}

/** The component in whose container an element lies. */
function findOwner(element: Element): Component | null {
  const holder = element.parentElement;
  for (let ancestor = holder; ancestor; ancestor = ancestor.parentElement) {
    const component = getStored(ancestor);
    if (component) {
      return component.getContainerElement() === holder ? component : null;
    }
  }
  return null;
}

/** Each component destroys those inside it. */
function destroyBelow(element: Element): void {
  forEachChild(element, (child) => {
    const component = getStored(child);
    component?.destroy();
    return !component;
  });
}

/** What a dotted name leads to from the global root. It is looked up, never evaluated. */
function findGlobal(name: string): unknown {
  return name
    .split(".")
    .reduce<unknown>(
      (holder, segment) => (holder as Record<string, unknown> | null | undefined)?.[segment],
      globalThis,
    );
}

/** The component of an element or of the element with an id; null when there is no such element. */
export function get<C extends Component = Component>(
  source: Element | string | null | undefined,
  cls?: ComponentClass<C>,
): C | null {
  const element = typeof source === "string" ? document.getElementById(source) : source;
  return element ? Component.fromElement(element, cls) : null;
}

function domList<E>(
  component: Component,
  listName: string,
  eventName: string,
  eventClass: EventClass<E>,
  onContainer = false,
): ListenerList<E> {
  return listOf<E, Component, Release>(
    component,
    listName,
    function (list) {
      const target = onContainer ? this.container : this.element;
      return listen(target, eventName, (event) => {
        list.trigger(new eventClass(this, event as never));
      });
    },
    release,
  );
}

/** An accessor for the events of one name on the element, or on its container. */
export function createDOMListenerList<E = UiEvent>(
  listName: string,
  eventName: string,
  eventClass: EventClass<E> = UiEvent as unknown as EventClass<E>,
  onContainer = false,
): (this: Component) => ListenerList<E> {
  return function accessor() {
    return domList(this, listName, eventName, eventClass, onContainer);
  };
}
