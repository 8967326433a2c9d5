import type { ClipartElement } from "../elements/clipart-element";
import { Element, type ElementRecord, ElementType } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import type { SvgImageElement } from "../elements/svg-image-element";
import type { Composition } from "../model/composition";
import { Operation, Permissions, type PermissionsRecord } from "../model/permissions";
import { readList } from "../model/stored-values";
import type { TextElement } from "../text/text-element";
import type { Page } from "./page";

export interface LayerRecord {
  readonly permissions?: PermissionsRecord;
  readonly elements: readonly ElementRecord[];
}

export interface ElementsByType {
  picture: PictureElement;
  text: TextElement;
  clipart: ClipartElement;
  svg: SvgImageElement;
}

/** The operation that guards adding each kind of element. */
export const addOperations: Readonly<Record<ElementType, Operation>> = {
  [ElementType.PICTURE]: Operation.ADD_PICTURES,
  [ElementType.TEXT]: Operation.ADD_TEXTS,
  [ElementType.CLIPART]: Operation.ADD_CLIPARTS,
  [ElementType.SVG]: Operation.ADD_STATIC_SVG,
};

/** Elements from bottom to top, and which kinds may join them. */
export class Layer extends nuvel.Object {
  static {
    nuvel.register(this, "qem.composition.Layer");
  }

  private readonly elements: Element[] = [];
  private page: Page | null = null;

  constructor(
    private permissions = new Permissions(),
    elements: readonly Element[] = [],
  ) {
    super();
    for (const element of [...elements]) this.appendElement(element);
  }

  static fromObject({ permissions, elements }: LayerRecord): Layer {
    return new Layer(Permissions.fromObject(permissions), readList("elements", elements, Element));
  }

  getPermissions(): Permissions {
    return this.permissions;
  }

  setPermissions(permissions: Permissions): void {
    this.permissions = permissions;
  }

  allowsElementType(type: ElementType): boolean {
    return Object.hasOwn(addOperations, type) && this.permissions.isAllowed(addOperations[type]);
  }

  getPage(): Page | null {
    return this.page;
  }

  setPage(page: Page | null): void {
    this.page = page;
    for (const element of this.elements) element.setLayer(this);
  }

  getComposition(): Composition | null {
    return this.page?.getComposition() ?? null;
  }

  /** The layer's own list: copy it before adding or removing elements. */
  getElements(): readonly Element[] {
    return this.elements;
  }

  getElement(index: number): Element {
    return this.elements[index];
  }

  countElements(): number {
    return this.elements.length;
  }

  indexOfElement(element: Element): number {
    return this.elements.indexOf(element);
  }

  hasElement(element: Element): boolean {
    return element.getLayer() === this;
  }

  /** The callback may remove elements. */
  forEachElement(callback: (element: Element, index: number) => void, context?: unknown): void {
    [...this.elements].forEach(callback, context);
  }

  getElementsByType<Type extends ElementType>(type: Type): ElementsByType[Type][] {
    return this.elements.filter((element) => element.getType() === type) as ElementsByType[Type][];
  }

  appendElement<E extends Element>(element: E): E {
    return this.insertElement(element, this.elements.length);
  }

  insertElement<E extends Element>(element: E, before: Element | number): E {
    if (element === before) return element;
    let index = this.toIndex(before, this.elements.length);
    if (this.hasElement(element)) {
      // It stays on the page, and so in the editor's selection.
      const oldIndex = this.indexOfElement(element);
      if (oldIndex < index) index--;
      this.elements.splice(oldIndex, 1);
      this.elements.splice(index, 0, element);
      this.change();
      return element;
    }
    element.remove();
    this.elements.splice(index, 0, element);
    element.onChanged().add(this.change, this);
    element.setLayer(this);
    this.announce(element);
    return element;
  }

  removeElement(elementOrIndex: Element | number): Element {
    const [element] = this.elements.splice(
      this.toIndex(elementOrIndex, this.elements.length - 1),
      1,
    );
    element.onChanged().remove(this.change, this);
    element.setLayer(null);
    this.announce(element);
    this.getComposition()?.onElementRemoved().trigger(element);
    return element;
  }

  private announce(element: Element): void {
    this.change();
    if (element.getType() === ElementType.PICTURE && !element.isEmpty()) {
      this.getComposition()?.triggerPicturesChanged();
    }
  }

  private toIndex(place: Element | number, last: number): number {
    const index = typeof place === "number" ? place : this.indexOfElement(place);
    if (index < 0 || index > last) throw new nuvel.IllegalArgumentError("Index is out of range");
    return index;
  }

  /** Returns a function that brings these very elements back, in their present order and state. */
  remember(): () => void {
    const elements = [...this.elements];
    const states = elements.map((element) => element.remember());
    return () => {
      this.forEachElement((element) => elements.includes(element) || element.remove());
      elements.forEach((element, i) => {
        if (this.elements[i] !== element) this.insertElement(element, i);
        states[i]();
      });
    };
  }

  clone(): Layer {
    const elements = this.elements.map((element) => element.clone());
    return new Layer(this.permissions.clone(), elements);
  }

  toObject(): LayerRecord {
    const elements = this.elements.map((element) => element.toObject());
    return { permissions: this.permissions.toObject(), elements };
  }
}
