import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { clamp, normalizeRadians, round, toDegrees, toRadians } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { Point } from "@/zirca/math/Point";
import type { PointLike } from "@/zirca/math/PointLike";
import type { RectangleLike } from "@/zirca/math/RectangleLike";
import { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import { equals } from "@/zirca/object";
import { type Signal, signal } from "@/zirca/Signal";
import { changeAtOnce } from "@/zirca/undo/operation";
import { recordChangePropertyAction, type Setter } from "@/zirca/undo/undoActions";
import { createTimeUUID } from "@/zirca/uuid";
import type { Composition } from "./Composition";
import { CompositionChangeEvent, CompositionChangeVisibility, createChangeStamp } from "./changes";
import type { PageElementLayout, PageElementLayoutArgs } from "./layout/PageElementLayout";
import type { Page } from "./Page";
import type { PageGroup } from "./PageGroup";
import { PrintQuality, PrintQualityCache } from "./PrintQuality";
import { Restrictable } from "./Restrictable";
import type { Validatable, ValidationCheck, Validator } from "./Validator";
import type { PageView, PageViewArea } from "./views";

/** The operations that restrictions can forbid for every kind of element. */
export const PageElementOperation = {
  REMOVE: "remove",
  MOVE: "move",
  RESIZE: "resize",
  ROTATE: "rotate",
  CHANGE_OPACITY: "change-opacity",
  CHANGE_ORDER: "change-order",
} as const;
export type PageElementOperation = (typeof PageElementOperation)[keyof typeof PageElementOperation];

/** The way in which an editor may resize an element. */
export const ResizeRestriction = { NONE: 0, KEEP_ASPECT_RATIO: 1, ONLY_HORIZONTAL: 2 } as const;
export type ResizeRestriction = (typeof ResizeRestriction)[keyof typeof ResizeRestriction];

export interface PageElementArgs {
  readonly width: number;
  readonly height: number;
  readonly x?: number | null;
  readonly y?: number | null;
  readonly id?: string | null;
}

export interface PageElementJSON extends PageElementArgs {
  /** In degrees. */
  readonly rotation?: number | null;
  readonly opacity?: number | null;
  readonly restrictions?: readonly string[] | null;
  readonly mirrored?: boolean | null;
  readonly clipToPage?: boolean | null;
  readonly order?: number | null;
  /** Written by the kinds. */
  readonly type?: string;
}

/** A class of elements, by which lists of elements are filtered. */
export type PageElementClass<Element extends PageElement = PageElement> = abstract new (
  ...args: never
) => Element;

const { REMOVE, MOVE, RESIZE, ROTATE, CHANGE_ORDER } = PageElementOperation;

/**
 * Something that stands on a page: a picture, a text or a sticker. Its position is its centre,
 * measured from the page's top left corner; "absolute" means in the page group. Lengths are
 * millimetres and angles radians.
 *
 * Changes are recorded for undo while the element is in a design with a transaction manager. The
 * setters refuse only what could not be stored; the size limits are advice for editors.
 */
export abstract class PageElement extends Restrictable implements Validatable {
  @signal readonly onChange!: Signal<CompositionChangeEvent<PageElement>>;
  /** The page has removed the element. */
  @signal readonly onRemove!: Signal<PageElement>;
  /** The element's page has left its page group. */
  @signal readonly onPageRemove!: Signal<PageElement>;
  @signal readonly onMove!: Signal<PageElement>;

  protected abstract readonly additionalSupportedRestrictions: readonly string[];

  private readonly id: string;
  private x: number;
  private y: number;
  private width: number;
  private height: number;
  private rotation = 0;
  private opacity = 1;
  private mirrored = false;
  private clipToPage = false;
  private order: number | null = null;
  private page: Page | null = null;
  private unmaximizedRectangle: RotatedRectangle | null = null;
  private allSupportedRestrictions: readonly string[] | null = null;
  private lastModified = createChangeStamp();
  private lastVisiblyModified = this.lastModified;
  private readonly cachedPrintQualities = new PrintQualityCache((resolution) =>
    this.calculatePrintQuality(resolution),
  );

  constructor({ width, height, x, y, id }: PageElementArgs) {
    super();
    this.id = id ?? createTimeUUID();
    this.width = checkLength("width", width);
    this.height = checkLength("height", height);
    this.x = checkNumber("X position", x ?? 0);
    this.y = checkNumber("Y position", y ?? 0);
  }

  /** Reads the keys that the constructor has not read. */
  static fromBaseJSON<Element extends PageElement>(
    element: Element,
    json: PageElementJSON,
  ): Element {
    if (json.opacity != null) element.setOpacity(json.opacity);
    if (json.rotation != null) element.setRotation(toRadians(json.rotation));
    if (json.restrictions != null) element.setRestrictions(json.restrictions);
    if (json.mirrored != null) element.setMirrored(json.mirrored);
    if (json.clipToPage != null) element.setClipToPage(json.clipToPage);
    if (json.order != null) element.setOrder(json.order);
    return element;
  }

  toJSON(): PageElementJSON {
    const { id, x, y, width, height, rotation, opacity, order } = this;
    const restrictions = this.getRestrictions();
    return {
      id,
      x,
      y,
      width,
      height,
      ...(rotation !== 0 && { rotation: toDegrees(rotation) }),
      ...(opacity !== 1 && { opacity }),
      ...(restrictions.length > 0 && { restrictions: [...restrictions] }),
      ...(this.mirrored && { mirrored: true }),
      ...(this.clipToPage && { clipToPage: true }),
      ...(order !== null && { order }),
    };
  }

  /** The copy stands on no page, and has the same id unless `refreshId` is set. */
  abstract clone(deep?: boolean, refreshId?: boolean): PageElement;

  /** The constructor's arguments for a copy. */
  getArgs(refreshId = false): PageElementArgs {
    const { width, height, x, y } = this;
    return { width, height, x, y, id: refreshId ? createTimeUUID() : this.id };
  }

  /** Completes a copy that was made from `getArgs`. Each kind adds its content and restrictions. */
  protected createClone<Element extends PageElement>(element: Element): Element {
    return element
      .setRotation(this.rotation)
      .setOpacity(this.opacity)
      .setMirrored(this.mirrored)
      .setOrder(this.order)
      .setClipToPage(this.clipToPage);
  }

  getId(): string {
    return this.id;
  }

  // Where the element stands

  /** For the page alone to call. */
  setPage(page: Page | null): void {
    if (page !== null && this.page !== null) {
      throw new IllegalStateError("Element is already in a page");
    }
    this.page?.onRemove.disconnect(this.handlePageRemove, this);
    this.page = page;
    page?.onRemove.connect(this.handlePageRemove, this);
  }

  private handlePageRemove(): void {
    this.onPageRemove.emit(this);
  }

  getPage(): Page {
    if (this.page === null) throw new IllegalStateError("Element is not in a page");
    return this.page;
  }

  isOnPage(): boolean {
    return this.page !== null;
  }

  isInPage(): boolean {
    return this.isOnPage();
  }

  getPageGroup(): PageGroup {
    return this.getPage().getPageGroup();
  }

  isInPageGroup(): boolean {
    return this.page?.isInPageGroup() ?? false;
  }

  getComposition(): Composition {
    return this.getPage().getComposition();
  }

  isInComposition(): boolean {
    return this.page?.isInComposition() ?? false;
  }

  remove(): void {
    this.getPage().removeElement(this);
  }

  // Changes

  /** Announces all changes of the operation as one. When it fails, what it changed is undone. */
  atomic<Result>(operation: () => Result): Result {
    return changeAtOnce(this, operation);
  }

  move(): void {
    this.onMove.emit(this);
  }

  change(visibility: CompositionChangeVisibility = CompositionChangeVisibility.PAGE): void {
    this.lastModified = createChangeStamp();
    if (visibility === CompositionChangeVisibility.PAGE) {
      this.lastVisiblyModified = this.lastModified;
    }
    this.cachedPrintQualities.clear();
    this.onChange.emit(new CompositionChangeEvent(this, visibility));
  }

  getLastModified(): number {
    return this.lastModified;
  }

  getLastVisiblyModified(): number {
    return this.lastVisiblyModified;
  }

  /** Records a change unless the values are the same; returns whether they differ. */
  protected record<Value>(setter: Setter<this, Value>, previous: Value, value: Value): boolean {
    if (value === previous) return false;
    recordChangePropertyAction(this, setter, previous, value);
    return true;
  }

  /** Editors call this when the user changes the element by hand, which ends the automatic layout of its page. */
  manuallyEdited(): this {
    return this;
  }

  // Position

  getX(): number {
    return this.x;
  }

  setX(x: number): this {
    if (!this.record(this.setX, this.x, checkNumber("X position", x))) return this;
    this.x = x;
    this.move();
    this.change();
    return this;
  }

  getY(): number {
    return this.y;
  }

  setY(y: number): this {
    if (!this.record(this.setY, this.y, checkNumber("Y position", y))) return this;
    this.y = y;
    this.move();
    this.change();
    return this;
  }

  getPosition(): Point {
    return new Point(this.x, this.y);
  }

  setPosition(...args: [point: PointLike] | [x: number, y: number]): this {
    const [x, y] = args.length === 1 ? [args[0].getX(), args[0].getY()] : args;
    return this.atomic(() => this.setX(x).setY(y));
  }

  moveBy(...args: [offset: PointLike] | [dx: number, dy: number]): this {
    const [dx, dy] = args.length === 1 ? [args[0].getX(), args[0].getY()] : args;
    return this.setPosition(this.x + dx, this.y + dy);
  }

  getAbsoluteX(): number {
    return this.x + (this.page?.getX() ?? 0);
  }

  getAbsoluteY(): number {
    return this.y + (this.page?.getY() ?? 0);
  }

  getAbsolutePosition(): Point {
    return new Point(this.getAbsoluteX(), this.getAbsoluteY());
  }

  /** The element goes to the page that lies there. */
  setAbsolutePosition(point: PointLike): this {
    const { page } = this;
    if (page === null) return this.setPosition(point);
    this.setX(point.getX() - page.getX()).setY(point.getY() - page.getY());
    this.correctPage();
    return this;
  }

  /** Brings the centre back onto the page; returns whether it lay outside. */
  correctPosition(): boolean {
    const page = this.getPage();
    const x = clamp(this.x, 0, page.getWidth());
    const y = clamp(this.y, 0, page.getHeight());
    if (x === this.x && y === this.y) return false;
    this.setPosition(x, y);
    return true;
  }

  /** Hands the element to the page of its spread that lies under its centre, and returns that page. */
  correctPage(): Page {
    const source = this.getPage();
    const target = source.getPageAt(this.x, this.y);
    if (target === source) return source;

    // Taken first: the automatic layout of the other page may move or remove what it receives.
    const x = this.x - target.getX() + source.getX();
    const y = this.y - target.getY() + source.getY();
    this.atomic(() => {
      source.removeElement(this);
      target.addElement(this);
      if (this.page === target) this.setPosition(x, y);
    });
    return this.page ?? target;
  }

  // Size and rotation

  getWidth(): number {
    return this.width;
  }

  setWidth(width: number): this {
    if (!this.record(this.setWidth, this.width, checkLength("width", width))) return this;
    this.width = width;
    this.change();
    return this;
  }

  getHeight(): number {
    return this.height;
  }

  setHeight(height: number): this {
    if (!this.record(this.setHeight, this.height, checkLength("height", height))) return this;
    this.height = height;
    this.change();
    return this;
  }

  getSize(): Dimension {
    return new Dimension(this.width, this.height);
  }

  setSize(...args: [size: DimensionLike] | [width: number, height: number]): this {
    const [width, height] = args.length === 1 ? [args[0].getWidth(), args[0].getHeight()] : args;
    return this.atomic(() => this.setWidth(width).setHeight(height));
  }

  /** Fits the size to the element's content, for kinds that have such a rule. */
  correctSize(): void {}

  /** The rectangle's x and y are taken as the centre. */
  setRectangle(
    ...args: [rectangle: RectangleLike] | [x: number, y: number, width: number, height: number]
  ): this {
    const [x, y, width, height] =
      args.length === 1
        ? [args[0].getX(), args[0].getY(), args[0].getWidth(), args[0].getHeight()]
        : args;
    return this.atomic(() => this.setPosition(x, y).setSize(width, height));
  }

  /** In [0, 2π). */
  getRotation(): number {
    return this.rotation;
  }

  setRotation(rotation: number): this {
    // Normalising changes the last bits even of an angle in range, which undo must give back exactly.
    const isInRange = checkNumber("rotation", rotation) > 0 && rotation < 2 * Math.PI;
    const angle = isInRange ? rotation : normalizeRadians(rotation);
    if (!this.record(this.setRotation, this.rotation, angle)) return this;
    this.rotation = angle;
    this.change();
    return this;
  }

  getRotatedRectangle(): RotatedRectangle {
    return new RotatedRectangle(this.x, this.y, this.width, this.height, this.rotation);
  }

  getAbsoluteRotatedRectangle(): RotatedRectangle {
    const { width, height, rotation } = this;
    return new RotatedRectangle(this.getAbsoluteX(), this.getAbsoluteY(), width, height, rotation);
  }

  setRotatedRectangle(rectangle: RotatedRectangle): this {
    const x = checkNumber("X position", rectangle.getX());
    const y = checkNumber("Y position", rectangle.getY());
    const width = checkLength("width", rectangle.getWidth());
    const height = checkLength("height", rectangle.getHeight());
    const rotation = checkNumber("rotation", rectangle.getRotation());

    // Value by value: records of one setter merge across those of others, so a record of the whole
    // rectangle between two moves would be undone out of turn.
    const [hasMovedX, hasMovedY, ...others] = [
      this.record(this.setX, this.x, x),
      this.record(this.setY, this.y, y),
      this.record(this.setWidth, this.width, width),
      this.record(this.setHeight, this.height, height),
      this.record(this.setRotation, this.rotation, rotation),
    ];
    this.x = x;
    this.y = y;
    this.width = width;
    this.height = height;
    this.rotation = rotation;
    const hasMoved = hasMovedX || hasMovedY;
    if (hasMoved) this.move();
    if (hasMoved || others.includes(true)) this.change();
    return this;
  }

  // Size limits

  getDefaultMinSize(): number {
    return this.page === null ? 0 : Math.min(5, this.page.getSize().min() / 40);
  }

  getDefaultMaxSize(): number {
    return this.page === null ? Number.MAX_VALUE : 2 * this.page.getSize().max();
  }

  getMinWidth(_height?: number): number {
    return this.getDefaultMinSize();
  }

  getMinHeight(_width?: number): number {
    return this.getDefaultMinSize();
  }

  getMaxWidth(_height?: number): number {
    return this.getDefaultMaxSize();
  }

  getMaxHeight(_width?: number): number {
    return this.getDefaultMaxSize();
  }

  getValidWidth(width: number, height: number): number {
    return clamp(width, this.getMinWidth(height), this.getMaxWidth(height));
  }

  getValidHeight(width: number, height: number): number {
    return clamp(height, this.getMinHeight(width), this.getMaxHeight(width));
  }

  getResizeRestriction(): ResizeRestriction {
    return ResizeRestriction.NONE;
  }

  /** The factors for the element's width and height when those of its page change by the given ones. */
  getConversionScale(scaleX: number, scaleY: number): Point {
    // The further it is turned, the more its width runs along the page's height. Changing back undoes it.
    const turned = Math.sin(this.rotation) ** 2;
    const upright = 1 - turned;
    return new Point(scaleX ** upright * scaleY ** turned, scaleX ** turned * scaleY ** upright);
  }

  // Maximizing

  isMaximizable(): boolean {
    return true;
  }

  isMaximized(): boolean {
    const page = this.getPage();
    return [
      this.width - page.getWidth(),
      this.height - page.getHeight(),
      this.x - page.getWidth() / 2,
      this.y - page.getHeight() / 2,
      this.rotation,
    ].every((difference) => round(difference, 3) === 0);
  }

  maximize(): this {
    const wholePage = this.getCenteredRectangle(1);
    return this.setUnmaximizedRectangle(this.getRotatedRectangle()).setRotatedRectangle(wholePage);
  }

  unmaximize(): this {
    return this.setRotatedRectangle(this.getUnmaximizedRectangle()).setUnmaximizedRectangle(null);
  }

  getUnmaximizedRectangle(): RotatedRectangle {
    return this.unmaximizedRectangle ?? this.getCenteredRectangle(0.5);
  }

  /** Undoable, but neither announced nor stored. */
  setUnmaximizedRectangle(rectangle: RotatedRectangle | null): this {
    if (equals(rectangle, this.unmaximizedRectangle)) return this;
    this.record(this.setUnmaximizedRectangle, this.unmaximizedRectangle, rectangle);
    this.unmaximizedRectangle = rectangle;
    return this;
  }

  private getCenteredRectangle(shareOfPage: number): RotatedRectangle {
    const size = this.getPage().getSize();
    const center = new Point(size.getWidth() / 2, size.getHeight() / 2);
    return new RotatedRectangle(center, size.scale(shareOfPage));
  }

  // Look

  getOpacity(): number {
    return this.opacity;
  }

  setOpacity(opacity: number): this {
    if (checkNumber("opacity", opacity) < 0 || opacity > 1) throw invalid("opacity", opacity);
    if (!this.record(this.setOpacity, this.opacity, opacity)) return this;
    this.opacity = opacity;
    this.change();
    return this;
  }

  isMirrored(): boolean {
    return this.mirrored;
  }

  setMirrored(mirrored: boolean): this {
    if (!this.record(this.setMirrored, this.mirrored, mirrored)) return this;
    this.mirrored = mirrored;
    this.change();
    return this;
  }

  isClipToPage(): boolean {
    return this.clipToPage;
  }

  setClipToPage(clipToPage: boolean): this {
    if (!this.record(this.setClipToPage, this.clipToPage, clipToPage)) return this;
    this.clipToPage = clipToPage;
    this.change();
    return this;
  }

  /** Only elements of merged pages can reach over the other pages of their spread. */
  isEffectiveClipToPage(): boolean {
    return this.clipToPage || (this.page !== null && !this.page.isMerged());
  }

  // Stacking

  getOrder(): number | null {
    return this.order;
  }

  getEffectiveOrder(): number {
    return this.order ?? 0;
  }

  setOrder(order: number | null): this {
    if (!this.record(this.setOrder, this.order, order)) return this;
    this.order = order;
    this.page?.invalidateStacking();
    this.change();
    return this;
  }

  bringToFront(): this {
    this.page?.getSurface().bringToFront(this);
    return this;
  }

  sendToBack(): this {
    this.page?.getSurface().sendToBack(this);
    return this;
  }

  isAtFront(): boolean {
    return this.page?.getSurface().isAtFront(this) ?? true;
  }

  isAtBack(): boolean {
    return this.page?.getSurface().isAtBack(this) ?? true;
  }

  /**
   * What stops the element on its way to the front of a list that runs from back to front: the
   * nearest element whose order is locked, the element itself when it can't move at all, or null.
   */
  getTopMostElement(elements: readonly PageElement[]): PageElement | null {
    const index = elements.indexOf(this);
    const above = elements.slice(index + 1);
    if (index < 0 || above.length === 0 || isBarrier(this) || isBarrier(above[0])) return this;
    return above.find(isBarrier) ?? null;
  }

  /** As `getTopMostElement`, towards the back. */
  getBottomMostElement(elements: readonly PageElement[]): PageElement | null {
    return this.getTopMostElement(elements.toReversed());
  }

  /** The element behind this one in the spread. */
  getPreviousElement(): PageElement | null {
    return this.getNeighbour(-1);
  }

  getNextElement(): PageElement | null {
    return this.getNeighbour(1);
  }

  private getNeighbour(step: number): PageElement | null {
    const elements = this.getPageGroup().getPageElements();
    return elements[elements.indexOf(this) + step] ?? null;
  }

  // Restrictions

  getAllSupportedRestrictions(): readonly string[] {
    this.allSupportedRestrictions ??= [
      ...Object.values(PageElementOperation),
      ...this.additionalSupportedRestrictions,
    ];
    return this.allSupportedRestrictions;
  }

  override isRestrictionSupported(operation: string): boolean {
    return this.getAllSupportedRestrictions().includes(operation);
  }

  isLocked(): boolean {
    return [REMOVE, MOVE, RESIZE, ROTATE].every((operation) => this.isRestricted(operation));
  }

  // Views

  /** From the element's own coordinates, which start at its centre and turn with it, to the view's. */
  getViewTransform(viewArea: PageViewArea): MutableAffineTransform {
    const page = this.getPage();
    return new MutableAffineTransform()
      .set(page.getViewTransform(viewArea))
      .translate(this.x - page.getWidth() / 2, this.y - page.getHeight() / 2)
      .rotate(this.rotation);
  }

  /** Null when the view doesn't show the element. */
  getViewPosition(view: PageView): Point | null {
    const area = view.getMainPageGroupArea(this);
    return area ? Point.ORIGIN.transform(this.getViewTransform(area)) : null;
  }

  getViewRectangle(view: PageView): RotatedRectangle | null {
    const position = this.getViewPosition(view);
    return position && new RotatedRectangle(position, this.getSize(), this.rotation);
  }

  // Layouts

  /** Whether adding or removing the element makes its page lay itself out again. */
  isAutoLayouted(): boolean {
    return false;
  }

  /** Whether it is a placeholder that waits for a picture or a text. */
  isEmpty(): boolean {
    return false;
  }

  abstract createLayout(forPageGroup?: boolean): PageElementLayout;

  /** The element as a slot, in fractions of the whole page or page group with its bleed. */
  createLayoutArgs(forPageGroup = false): PageElementLayoutArgs {
    const target = forPageGroup ? this.getPageGroup() : this.getPage();
    const { x, y } = forPageGroup ? this.getAbsolutePosition() : this.getPosition();
    return {
      width: this.width / target.getWidth(),
      height: this.height / target.getHeight(),
      x: x / target.getWidth(),
      y: y / target.getHeight(),
      rotation: this.rotation,
      opacity: this.opacity,
      mirrored: this.mirrored,
      order: this.order,
      restrictions: [...this.getRestrictions()],
    };
  }

  // Checks

  /** The resolution is in pixels per millimetre. */
  getPrintQuality(printResolution: number): PrintQuality {
    return this.cachedPrintQualities.get(printResolution);
  }

  calculatePrintQuality(_printResolution: number): PrintQuality {
    return PrintQuality.GOOD;
  }

  /** Whether drawing the element needs files that only a server has. */
  isUsingExternalResources(): boolean {
    return false;
  }

  getValidationChecks(): readonly ValidationCheck[] {
    return [];
  }

  validate(validator: Validator): Validator {
    return validator;
  }
}

function isBarrier(element: PageElement): boolean {
  return element.isRestricted(CHANGE_ORDER);
}

function invalid(name: string, value: unknown): IllegalArgumentError {
  return new IllegalArgumentError(`Invalid ${name}: ${value}`);
}

/** JSON has no infinite numbers: a design that held one would never open again. */
function checkNumber(name: string, value: number): number {
  if (!Number.isFinite(value)) throw invalid(name, value);
  return value;
}

function checkLength(name: string, value: number): number {
  if (checkNumber(name, value) <= 0) throw invalid(name, value);
  return value;
}
