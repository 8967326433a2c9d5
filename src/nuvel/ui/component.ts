import jQuery from "jquery";
import { COMPONENT_KEY } from "../core/component-key";
import { queueFor } from "../core/defer";
import { AlreadyDestroyedError, IllegalArgumentError, NotFoundError } from "../core/errors";
import type { EventChannel } from "../core/event-channel";
import {
  forEachChild,
  getData,
  getDataset,
  getElementsByClassName,
  hasClass,
  setData,
  toggleClass,
} from "../core/html";
import { clearLists, ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { getObjectByName, register } from "../core/registry";
import { connectDataEvents } from "./data-events";
import { type ComponentClass, findElementClass } from "./element-classes";
import { ElementEventChannel } from "./element-event-channel";
import { type ContextMenu, InteractiveElement } from "./interactive-element";

/** Markup that asks for something that does not exist. */
export class IllegalDataArgumentError extends IllegalArgumentError {
  static {
    register(this, "nuvel.ui.IllegalDataArgumentError");
  }
}

type ElementSource = HTMLElement | string | null;

/**
 * The base of every widget of the older libraries. It wraps one element for good, is found again from it, reads
 * its options from the element's data attributes and knows the components around it and inside.
 *
 * The constructor calls `initElement` and `initContainer` before the fields of a subclass exist: a
 * field that these hooks set must be declared without a value.
 */
export class Component extends InteractiveElement {
  static {
    register(this, "nuvel.ui.Component");
  }

  /** The element that this component wraps. */
  readonly element: HTMLElement;
  /** Where children are put; the element itself unless the widget has an inner one. */
  readonly container: HTMLElement;
  /** The DOM library's wrapper of the element. */
  readonly $: JQuery<HTMLElement>;

  constructor(source?: ElementSource) {
    super();
    this.element = this.initElement(this.resolveElement(source));
    storeComponent(this.element, this);
    this.$ = jQuery(this.element);
    this.container = this.initContainer(this.element);
    this.setupClassNames();
    connectDataEvents(this);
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

  onShow(): ListenerList<null> {
    return listOf(this, "onShow");
  }

  onHide(): ListenerList<null> {
    return listOf(this, "onHide");
  }

  onDisabled(): ListenerList<null> {
    return listOf(this, "onDisabled");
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
    const { element } = this;
    this.toggleClass("disabled", disabled);
    // A button that was just pressed would drop the focus, and a screen reader begin anew at the top of the page.
    const keepsFocus = element === document.activeElement && element.matches("button");
    if (disabled && keepsFocus) {
      element.addEventListener("blur", () => this.markDisabled(this.isDisabled()), { once: true });
    }
    const isNative = "disabled" in element;
    if (isNative) element.disabled = disabled && !keepsFocus;
    if (disabled && (keepsFocus || !isNative)) element.setAttribute("aria-disabled", "true");
    else element.removeAttribute("aria-disabled");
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

  getOffsetParent(): Component {
    return Component.fromElement(this.element.offsetParent ?? document.body);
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

/** The component of an element or of the element with an id; null when there is no such element. */
export function get<C extends Component = Component>(
  source: Element | string | null | undefined,
  cls?: ComponentClass<C>,
): C | null {
  const element = typeof source === "string" ? document.getElementById(source) : source;
  return element ? Component.fromElement(element, cls) : null;
}
