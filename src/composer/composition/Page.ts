import type { DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import type { Picture } from "@/picture/Picture";
import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";

import type { Dimension } from "@/zirca/math/Dimension";
import type { Direction } from "@/zirca/math/Direction";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import { type Signal, signal, whilePaused } from "@/zirca/Signal";
import type { URI } from "@/zirca/URI";
import { changeAtOnce } from "@/zirca/undo/operation";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import {
  recordChangePropertyAction,
  recordInsertAction,
  recordRemoveAction,
} from "@/zirca/undo/undoActions";
import { createTimeUUID } from "@/zirca/uuid";
import { Background, type BackgroundJSON } from "./background/Background";
import type { Composition } from "./Composition";
import { CompositionChangeEvent, CompositionChangeVisibility, createChangeStamp } from "./changes";
import type { Sticker } from "./design/Sticker";
import { isStickerElementJSON, StickerElement } from "./design/StickerElement";
import { getDesignImages } from "./images";
import type { PageLayout } from "./layout/PageLayout";
import type { PageLayoutGroup } from "./layout/PageLayoutGroup";
import { type CreateLayoutOptions, createLayoutOf, PageLayouting } from "./layout/pageLayouting";
import { checkIndex, findFirst } from "./lists";
import type { MirrorDescriptor, MirrorOrientation } from "./mirroring";
import * as mirroring from "./mirroring";
import type { PageElement, PageElementClass, PageElementJSON } from "./PageElement";
import type { PageGroup } from "./PageGroup";
import { isPictureElementJSON, PictureElement } from "./PictureElement";
import {
  getWorstPrintQuality,
  isBadQuality,
  type PrintQuality,
  PrintQualityCache,
} from "./PrintQuality";
import { isBleedPartiallyCovered, isReallyEmpty, isSeenOn, validatePage } from "./pageChecks";
import * as placement from "./placement";
import { Restrictable } from "./Restrictable";
import type { SnapAngle } from "./snap/SnapAngle";
import type { SnapLine } from "./snap/SnapLine";
import type { SnapElements } from "./snap/SnapProperty";
import type { SnapSize } from "./snap/SnapSize";
import { getSnapAngles, getSnapLines, getSnapSizes } from "./snap/snapValues";
import { bringToFront, filterByKind, sendToBack, sortByOrder } from "./stacking";
import { isTextElementJSON, TextElement } from "./TextElement";
import { PAGE_CHECKS, type Validatable, type ValidationCheck, type Validator } from "./Validator";
import type { PageView, PageViewArea } from "./views";

export const PageRestriction = {
  ADD_PICTURES: "add-pictures",
  ADD_STICKERS: "add-stickers",
  ADD_TEXTS: "add-texts",
} as const;
export type PageRestriction = (typeof PageRestriction)[keyof typeof PageRestriction];

export interface PageOptions {
  /** The top left corner in the page group. */
  readonly x?: number | null;
  readonly y?: number | null;
  readonly bleedSize?: Insets | number | null;
  readonly id?: string;
}

export interface PageJSON {
  readonly width: number;
  readonly height: number;
  readonly elements?: readonly PageElementJSON[] | null;
  readonly background?: BackgroundJSON | null;
  readonly merged?: boolean | null;
  readonly x?: number | null;
  readonly y?: number | null;
  readonly restrictions?: readonly string[] | null;
  readonly layoutGroupId?: string | null;
  readonly layoutId?: string | null;
  readonly layoutMirroredVertically?: boolean | null;
  readonly layoutMirroredHorizontally?: boolean | null;
  readonly bleedSize?: Partial<InsetsJSON> | number | null;
  readonly autoLayouting?: boolean | null;
}

export interface AddElementEvent {
  readonly element: PageElement;
  readonly index: number;
}

export interface RemoveElementEvent {
  readonly element: PageElement;
  /** Where it stood. */
  readonly index: number;
}

const { PAGE, VIEW } = CompositionChangeVisibility;
const IMAGE_TYPE = "image/webp+jpeg";

/**
 * One printable surface: a rectangle in its page group, in millimetres, whose bleed is trimmed off
 * after printing. Its own coordinates start at its top left corner, bleed included.
 *
 * The page keeps its elements in a list, which is the order of storing; they are drawn in the order
 * of their order values. The rules for placing, laying out, mirroring, snapping and checking stand
 * in the files beside this one.
 */
@expose("composer.Page")
export class Page extends Restrictable implements Validatable {
  /** Also for every change of an element, and of the page group's background. */
  @signal readonly onChange!: Signal<CompositionChangeEvent<Page>>;
  @signal readonly onPicturesChange!: Signal<Page>;
  @signal readonly onSelectedLayoutChange!: Signal<Page>;
  @signal readonly onBackgroundChange!: Signal<Background | null>;
  @signal readonly onAddElement!: Signal<AddElementEvent>;
  @signal readonly onRemoveElement!: Signal<RemoveElementEvent>;
  @signal readonly onBoundsChange!: Signal<Rectangle>;
  /** The page has left its page group. */
  @signal readonly onRemove!: Signal<Page>;
  @signal readonly onElementsOrderChange!: Signal<Page>;
  @signal readonly onLayoutMirror!: Signal<Page>;

  private readonly id: string;
  private bounds: Rectangle;
  private bleedSize: Insets;
  /** Replaced on every change, so that whoever walks the list may remove elements. */
  private elements: readonly PageElement[] = [];
  private stack: readonly PageElement[] | null = null;
  private background: Background | null = null;
  private pageGroup: PageGroup | null = null;
  private merged = false;
  private readonly layouting = new PageLayouting(this);
  private lastModified = createChangeStamp();
  private lastVisiblyModified = this.lastModified;
  private viewTransforms = new WeakMap<PageViewArea, ImmutableAffineTransform>();
  private readonly cachedPrintQualities = new PrintQualityCache((resolution) =>
    getWorstPrintQuality(this.elements, resolution),
  );

  constructor(width: number, height: number, { x, y, bleedSize, id }: PageOptions = {}) {
    super();
    checkSide("width", width);
    checkSide("height", height);
    this.id = id ?? createTimeUUID();
    this.bounds = new Rectangle(x ?? 0, y ?? 0, width, height);
    this.bleedSize = bleedSize instanceof Insets ? bleedSize : new Insets(bleedSize ?? 0);
  }

  /** URLs in the record may be relative to `baseURI`. */
  static fromJSON(json: PageJSON, baseURI?: URI | string | null): Page {
    const { x, y } = json;
    const bleedSize = Insets.fromJSON(json.bleedSize ?? 0);
    const page = new Page(json.width, json.height, { x, y, bleedSize });
    page.addElements(json.elements?.map((element) => readElement(element, baseURI)) ?? []);
    if (json.background) page.setBackground(Background.fromJSON(json.background, baseURI));
    page.setMerged(json.merged === true).setRestrictions(json.restrictions ?? []);
    page.layouting.assign({
      layoutGroupId: json.layoutGroupId ?? null,
      layoutId: json.layoutId ?? null,
      layoutMirroredVertically: json.layoutMirroredVertically ?? false,
      layoutMirroredHorizontally: json.layoutMirroredHorizontally ?? false,
      autoLayouting: json.autoLayouting ?? true,
    });
    return page;
  }

  toJSON(): PageJSON {
    const { elements, background, bleedSize } = this;
    const { x, y, width, height } = this.bounds.toJSON();
    const restrictions = this.getRestrictions();
    const { layoutGroupId, layoutId, layoutMirroredVertically, layoutMirroredHorizontally } =
      this.layouting.state;
    return {
      width,
      height,
      ...(elements.length > 0 && { elements: elements.map((element) => element.toJSON()) }),
      ...(background && { background: background.toJSON() }),
      ...(this.merged && { merged: true }),
      ...(x !== 0 && { x }),
      ...(y !== 0 && { y }),
      ...(restrictions.length > 0 && { restrictions: [...restrictions] }),
      ...(layoutGroupId !== null && { layoutGroupId }),
      ...(layoutId !== null && { layoutId }),
      ...(layoutMirroredVertically && { layoutMirroredVertically }),
      ...(layoutMirroredHorizontally && { layoutMirroredHorizontally }),
      ...(!bleedSize.isEmpty() && { bleedSize: bleedSize.toJSON() }),
      ...(!this.isAutoLayouting() && { autoLayouting: false }),
    };
  }

  /** Not stored: a page that is read has a new one. */
  getId(): string {
    return this.id;
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    for (const element of this.elements) element.setTransactionManager(manager);
  }

  // Where the page stands

  /** For the page group alone to call. */
  setPageGroup(pageGroup: PageGroup | null): void {
    if (pageGroup !== null && this.pageGroup !== null) {
      throw new IllegalStateError("Page is already in a group");
    }
    if (pageGroup === this.pageGroup) return;
    this.pageGroup?.onBackgroundChange.disconnect(this.handlePageGroupBackgroundChange, this);
    this.pageGroup = pageGroup;
    if (pageGroup === null) this.onRemove.emit(this);
    else pageGroup.onBackgroundChange.connect(this.handlePageGroupBackgroundChange, this);
  }

  getPageGroup(): PageGroup {
    if (this.pageGroup === null) throw new IllegalStateError("Page is not in a group");
    return this.pageGroup;
  }

  isInPageGroup(): boolean {
    return this.pageGroup !== null;
  }

  getComposition(): Composition {
    return this.getPageGroup().getComposition();
  }

  isInComposition(): boolean {
    return this.pageGroup?.isInComposition() ?? false;
  }

  getIndexInComposition(): number {
    return this.getComposition().getPageIndex(this);
  }

  getIndexInPageGroup(): number {
    return this.getPageGroup().getPageIndex(this);
  }

  isLastPageInPageGroup(): boolean {
    return this.getIndexInPageGroup() === this.getPageGroup().getNumPages() - 1;
  }

  /** A page group has this method too, and returns its first page. */
  getPage(): this {
    return this;
  }

  /** The page of the spread under a point in this page's coordinates; where none is, this one. */
  getPageAt(x: number, y: number): Page {
    return this.getPageGroup().getPageAt(x + this.getX(), y + this.getY()) ?? this;
  }

  /** A cover page holds back cover, spine and front cover side by side. */
  isCover(): boolean {
    return this.pageGroup?.isCover() ?? false;
  }

  /** Whether the pages of the spread form one surface. */
  isMerged(): boolean {
    return this.merged;
  }

  setMerged(merged: boolean): this {
    if (merged === this.merged) return this;
    this.merged = merged;
    recordChangePropertyAction(this, this.setMerged, !merged, merged);
    this.change();
    return this;
  }

  /**
   * With `moveUp`, the following pages of the same size move up, and the empty page that fills their
   * last place is returned.
   */
  remove(moveUp = false): Page | null {
    if (moveUp) return this.getComposition().removePage(this);
    this.getPageGroup().removePage(this);
    return null;
  }

  getRandomizer(): () => number {
    return this.isInComposition() ? this.getComposition().getRandomizer() : Math.random;
  }

  random(): number {
    return this.getRandomizer()();
  }

  // Changes

  change(visibility: CompositionChangeVisibility = PAGE): void {
    this.lastModified = createChangeStamp();
    if (visibility === PAGE) this.lastVisiblyModified = this.lastModified;
    this.cachedPrintQualities.clear();
    this.onChange.emit(new CompositionChangeEvent(this, visibility));
  }

  getLastModified(): number {
    return this.lastModified;
  }

  getLastVisiblyModified(): number {
    return this.lastVisiblyModified;
  }

  private elementChange(event: CompositionChangeEvent): void {
    this.change(event.getVisibility());
  }

  private handlePageGroupBackgroundChange(): void {
    this.change();
  }

  picturesChange(): void {
    this.onPicturesChange.emit(this);
  }

  selectedLayoutChange(): void {
    this.onSelectedLayoutChange.emit(this);
  }

  orderChange(): void {
    this.onElementsOrderChange.emit(this);
  }

  // Geometry

  /** In the page group's coordinates. */
  getBounds(): Rectangle {
    return this.bounds;
  }

  setBounds(bounds: Rectangle): this {
    const previous = this.bounds;
    if (bounds.equals(previous)) return this;

    this.bounds = bounds;
    this.viewTransforms = new WeakMap();
    this.pageGroup?.invalidateBounds();
    recordChangePropertyAction(this, this.setBounds, previous, bounds);
    const isResized = !bounds.getSize().equals(previous.getSize());
    if (isResized) this.followLayoutGroup();
    this.onBoundsChange.emit(bounds);
    this.change(isResized ? PAGE : VIEW);
    return this;
  }

  getPosition(): Point {
    return this.bounds.getPosition();
  }

  getX(): number {
    return this.bounds.getX();
  }

  getY(): number {
    return this.bounds.getY();
  }

  getSize(): Dimension {
    return this.bounds.getSize();
  }

  getWidth(): number {
    return this.bounds.getWidth();
  }

  getHeight(): number {
    return this.bounds.getHeight();
  }

  getAspectRatio(): number {
    return this.bounds.getAspectRatio();
  }

  getBleedSize(): Insets {
    return this.bleedSize;
  }

  /** The bleed belongs to a place in the product, so it changes when the page changes places. */
  setBleedSize(bleedSize: Insets): this {
    const previous = this.bleedSize;
    if (bleedSize.equals(previous)) return this;
    this.bleedSize = bleedSize;
    recordChangePropertyAction(this, this.setBleedSize, previous, bleedSize);
    this.change();
    return this;
  }

  /** What is left after trimming, in the page's coordinates; of a cover only the front. */
  getNetBounds(): Rectangle {
    const bleed = this.bleedSize;
    const left = this.isCover()
      ? this.getWidth() -
        this.getEffectiveSize().getWidth() +
        this.getComposition().getOuterSpineBleedSize()
      : bleed.getLeft();
    const width = this.getWidth() - left - bleed.getRight();
    return new Rectangle(left, bleed.getTop(), width, this.getHeight() - bleed.getVertical());
  }

  /** Of a cover only the front. */
  getEffectiveSize(): Dimension {
    return this.isCover() ? this.getComposition().getFrontCoverSize() : this.getSize();
  }

  getEffectiveCenter(): Point {
    const size = this.getEffectiveSize();
    return new Point(this.getWidth() - size.getWidth() / 2, size.getHeight() / 2);
  }

  isCompatibleTo(page: Page): boolean {
    return this.getSize().equals(page.getSize()) && this.bleedSize.equals(page.bleedSize);
  }

  // Views

  /** From coordinates that start at the page's centre to those of the area's view. */
  getViewTransform(viewArea: PageViewArea): ImmutableAffineTransform {
    let transform = this.viewTransforms.get(viewArea);
    if (transform === undefined) {
      transform = new ImmutableAffineTransform(
        new MutableAffineTransform()
          .set(viewArea.getViewTransformWithSourceArea())
          .translate(this.getX() + this.getWidth() / 2, this.getY() + this.getHeight() / 2),
      );
      this.viewTransforms.set(viewArea, transform);
    }
    return transform;
  }

  /** The top left corner; null when the view doesn't show the page. */
  getViewPosition(view: PageView): Point | null {
    const area = view.getMainPageGroupArea(this);
    const corner = new Point(-this.getWidth() / 2, -this.getHeight() / 2);
    return area ? corner.transform(this.getViewTransform(area)) : null;
  }

  getViewRectangle(view: PageView): Rectangle | null {
    const position = this.getViewPosition(view);
    return position && new Rectangle(position, this.getSize());
  }

  // Images

  /** The size is that of the longer side, in pixels. */
  async createImage(size = 256, imageCache?: ImageCache): Promise<HTMLImageElement> {
    const options = { type: IMAGE_TYPE, size, imageCache, noImageBitmap: true };
    return (await getDesignImages().loadPage(this, options)) as HTMLImageElement;
  }

  /** Sooner there than an image element, but only good for drawing. */
  async createImageBitmapLike(size = 256, imageCache?: ImageCache): Promise<DrawableImage> {
    return getDesignImages().loadPage(this, { type: IMAGE_TYPE, size, imageCache });
  }

  // The background

  /** Without one of its own, the page shows that of its group. */
  getBackground(): Background | null {
    return this.background;
  }

  setBackground(background: Background | null): this {
    const previous = this.background;
    if (background === previous) return this;
    this.background = background;
    recordChangePropertyAction(this, this.setBackground, previous, background);
    this.onBackgroundChange.emit(background);
    this.change();
    return this;
  }

  // The element list

  addElement(element: PageElement): this {
    return this.insertElement(element, this.elements.length);
  }

  /** The automatic layout that follows may move the element, or remove it again. */
  insertElement(element: PageElement, index: number): this {
    checkIndex(index, this.elements.length + 1);
    element.setPage(this);
    element.setTransactionManager(this.getTransactionManager());
    element.onChange.connect(this.elementChange, this);
    this.elements = this.elements.toSpliced(index, 0, element);
    this.invalidateStacking();
    recordInsertAction(this, this.insertElement, this.removeElement, element, index);

    const isPicture = element instanceof PictureElement;
    if (isPicture) {
      element.onSetPicture.connect(this.picturesChange, this);
      this.picturesChange();
    }
    this.onAddElement.emit({ element, index });
    if (element.isAutoLayouted()) this.followLayoutGroup();
    if (isPicture) element.normalizePictureReference();
    this.change();
    return this;
  }

  removeElement(element: PageElement): this {
    const index = this.elements.indexOf(element);
    if (index < 0) throw new IllegalStateError("Element not found in page");

    element.onChange.disconnect(this.elementChange, this);
    element.setPage(null);
    element.setTransactionManager(null);
    this.elements = this.elements.toSpliced(index, 1);
    this.invalidateStacking();
    recordRemoveAction(
      this,
      this.removeElement,
      this.insertElement,
      this.addElement,
      element,
      index,
    );

    if (element instanceof PictureElement) {
      element.onSetPicture.disconnect(this.picturesChange, this);
      this.picturesChange();
    }
    element.onRemove.emit(element);
    this.onRemoveElement.emit({ element, index });
    if (element.isAutoLayouted()) this.followLayoutGroup(true);
    this.change();
    return this;
  }

  /** The automatic layout runs after each of them. */
  addElements(elements: readonly PageElement[]): this {
    changeAtOnce(this, () => {
      for (const element of elements) this.addElement(element);
    });
    return this;
  }

  /** Skips elements of other pages. The automatic layout doesn't run. */
  removeElements(elements: readonly PageElement[] = this.elements): this {
    this.withoutLayouting(() =>
      changeAtOnce(this, () => {
        for (const element of elements.toReversed()) {
          if (this.elements.includes(element)) this.removeElement(element);
        }
      }),
    );
    return this;
  }

  setElements(elements: readonly PageElement[]): this {
    return whilePaused([this.onChange, this.layouting], () =>
      this.removeElements().addElements(elements),
    );
  }

  /** The layout group stays, and its automatic layout may put new placeholders on the page. */
  clear(): this {
    return whilePaused([this.onChange], () => {
      for (const element of this.elements.toReversed()) {
        if (this.elements.includes(element)) this.removeElement(element);
      }
      return this.setBackground(null).setLayoutId(null);
    });
  }

  /** In list order. */
  getElements(): readonly PageElement[] {
    return this.elements;
  }

  getFirstElement(): PageElement | null {
    return this.elements[0] ?? null;
  }

  getLastElement(): PageElement | null {
    return this.elements.at(-1) ?? null;
  }

  getElementById(id: string): PageElement | null {
    return this.elements.find((element) => element.getId() === id) ?? null;
  }

  /** Back to front, like all the lists below. */
  getPageElements<Element extends PageElement = PageElement>(
    kind?: PageElementClass<Element> | null,
  ): Element[] {
    this.stack ??= sortByOrder(this.elements);
    return filterByKind(this.stack, kind);
  }

  getPictureElements(): PictureElement[] {
    return this.getPageElements(PictureElement);
  }

  getTextElements(): TextElement[] {
    return this.getPageElements(TextElement);
  }

  getStickerElements(): StickerElement[] {
    return this.getPageElements(StickerElement);
  }

  getEmptyPageElements(): PageElement[] {
    return this.getPageElements().filter((element) => element.isEmpty());
  }

  getEmptyPictureElements(): PictureElement[] {
    return filterByKind(this.getEmptyPageElements(), PictureElement);
  }

  getEmptyTextElements(): TextElement[] {
    return filterByKind(this.getEmptyPageElements(), TextElement);
  }

  getPictures(): Picture[] {
    return this.getPictureElements().flatMap((element) => element.getPicture() ?? []);
  }

  getPictureById(id: string): Picture | null {
    const elements = filterByKind(this.elements, PictureElement);
    return findFirst(elements, (element) => element.getPictureById(id));
  }

  /** Whether there is nothing on the page but placeholders. */
  isEmpty(): boolean {
    return this.elements.every((element) => element.isEmpty());
  }

  // Restrictions

  isAddElementAllowed(element: PageElement): boolean {
    if (element instanceof PictureElement) return this.isAllowed(PageRestriction.ADD_PICTURES);
    if (element instanceof TextElement) return this.isAllowed(PageRestriction.ADD_TEXTS);
    return element instanceof StickerElement && this.isAllowed(PageRestriction.ADD_STICKERS);
  }

  isLocked(): boolean {
    return (
      this.isRestricted(PageRestriction.ADD_PICTURES) &&
      this.isRestricted(PageRestriction.ADD_TEXTS) &&
      this.elements.every((element) => element.isLocked())
    );
  }

  // New elements

  /** Where the automatic layout has put a placeholder of its own in the new one's stead, that one. */
  addPictureElement(id?: string): PictureElement {
    const isFirst = this.getPictureElements().length === 0;
    const element = this.addOnTop(placement.createPictureElement(this, id));
    // It fills the page, and must not hide what is there.
    if (isFirst) this.sendToPageBack([element]);
    if (this.elements.includes(element)) return element;
    return this.getEmptyPictureElements().at(-1) ?? element;
  }

  /** Fills a placeholder where there is one, which may lie on another page of the spread. */
  addPicture(picture: Picture): PictureElement {
    return this.addPictures([picture])[0];
  }

  addPictures(pictures: readonly Picture[]): PictureElement[] {
    const elements = this.withoutLayouting(() =>
      pictures.map((picture) =>
        (placement.findPlaceholder(this) ?? this.addPictureElement()).setPicture(picture),
      ),
    );
    if (elements.length > 0) this.followLayoutGroup();
    return elements;
  }

  addTextElement(id?: string): TextElement {
    return this.addOnTop(placement.createTextElement(this, id));
  }

  addStickerElement(sticker: Sticker, id?: string): StickerElement {
    return this.addOnTop(placement.createStickerElement(this, sticker, id));
  }

  /** Also of photos that have to stay where they are, which `bringToFront` doesn't pass. */
  addOnTop<Element extends PageElement>(element: Element): Element {
    this.addElement(element.setOrder(this.getNewElementOrder()));
    return element;
  }

  /** Below all else but the facing page's photos that reach over: those would hide them. */
  sendToPageBack(elements: readonly PageElement[]): void {
    const facing = this.getSurface()
      .getPageElements()
      .filter((element) => element.getPage() !== this);
    const topPhoto = facing.findLastIndex(
      (element) => element instanceof PictureElement && isSeenOn(element, this),
    );
    const below = [...facing.slice(0, topPhoto + 1), ...elements];
    for (const element of below.reverse()) element.sendToBack();
  }

  /** The order that puts an element on top of the spread; null when the list order does that. */
  getNewElementOrder(): number | null {
    const top = this.pageGroup?.getLastElement() ?? null;
    if (top === null) return null;
    // Without an order, the elements of later pages lie in front.
    const isInFront =
      top.getOrder() !== null || top.getPage().getIndexInPageGroup() > this.getIndexInPageGroup();
    return isInFront ? top.getEffectiveOrder() + 1 : null;
  }

  /** Near the given point, by default the centre, where no element would be hidden exactly. */
  getFreePosition(
    x: number | null = null,
    y: number | null = null,
    width = 0,
    height = 0,
    stepX = 5,
    stepY = stepX,
  ): Point {
    const center = this.getEffectiveCenter();
    const start = new Point(x ?? center.x, y ?? center.y);
    const isFree = (atX: number, atY: number) => this.isPointFree(atX, atY, width, height);
    const found = placement.findFreePosition(this, start, new Point(stepX, stepY), isFree);
    return found ?? this.getRandomPosition();
  }

  getRandomPosition(): Point {
    return new Point(this.random() * this.getWidth(), this.random() * this.getHeight());
  }

  isPositionInBounds(x: number, y: number): boolean {
    return x >= 0 && x < this.getWidth() && y >= 0 && y < this.getHeight();
  }

  /** Whether no element has exactly this centre and, where a size is given, exactly that size. */
  isPointFree(x: number, y: number, width = 0, height = 0): boolean {
    const isAnySize = width <= 0 && height <= 0;
    return !this.elements.some(
      (element) =>
        element.getX() === x &&
        element.getY() === y &&
        (isAnySize || (element.getWidth() === width && element.getHeight() === height)),
    );
  }

  // Layouts

  /** What the composition's providers offer for this page. */
  getLayoutGroups(): PageLayoutGroup[] {
    return this.isInComposition() ? this.getComposition().getPageLayoutGroups(this) : [];
  }

  getLayoutGroupId(): string | null {
    return this.layouting.state.layoutGroupId;
  }

  setLayoutGroupId(layoutGroupId: string | null): this {
    this.layouting.setGroupId(layoutGroupId);
    return this;
  }

  /** Null also when the stored id is no longer offered. */
  getLayoutGroup(): PageLayoutGroup | null {
    const id = this.getLayoutGroupId();
    if (id === null) return null;
    return this.getLayoutGroups().find((group) => group.getId() === id) ?? null;
  }

  /** Makes the page follow the group, and applies its best layout. */
  setLayoutGroup(
    layoutGroup: PageLayoutGroup | null,
    preventNewElements = false,
    preventPropagation = false,
    randomize = false,
  ): this {
    this.withoutLayouting(() => {
      if (!preventPropagation) this.layouting.takeSpreadAlong(layoutGroup);
      this.setLayoutGroupId(layoutGroup?.getId() ?? null);
      if (layoutGroup) this.applyLayoutGroup(layoutGroup, preventNewElements, randomize);
    });
    return this;
  }

  applyLayoutGroup(
    layoutGroup: PageLayoutGroup,
    preventNewElements = false,
    randomize = false,
  ): void {
    this.layouting.chooseLayout(layoutGroup, preventNewElements, randomize).apply(this);
  }

  getLayoutId(): string | null {
    return this.layouting.state.layoutId;
  }

  /** Another layout is not mirrored. */
  setLayoutId(layoutId: string | null): this {
    this.layouting.setLayoutId(layoutId);
    return this;
  }

  getLayout(): PageLayout | null {
    const id = this.getLayoutId();
    const layouts = id === null ? undefined : this.getLayoutGroup()?.getLayouts();
    return layouts?.find((layout) => layout.getId() === id) ?? null;
  }

  isMultipageLayouted(): boolean {
    return this.getLayoutId() !== null && (this.getLayoutGroup()?.isMultipage() ?? false);
  }

  isLayoutMirrored(orientation: MirrorOrientation): boolean {
    return this.layouting.isMirrored(orientation);
  }

  /** Only an automatic layout can count as mirrored. */
  setLayoutMirrored(orientation: MirrorOrientation, mirrored: boolean): this {
    this.layouting.setMirrored(orientation, mirrored);
    return this;
  }

  isLayoutMirroredVertically(): boolean {
    return this.isLayoutMirrored("vertical");
  }

  setLayoutMirroredVertically(mirrored: boolean): this {
    return this.setLayoutMirrored("vertical", mirrored);
  }

  isLayoutMirroredHorizontally(): boolean {
    return this.isLayoutMirrored("horizontal");
  }

  setLayoutMirroredHorizontally(mirrored: boolean): this {
    return this.setLayoutMirrored("horizontal", mirrored);
  }

  isAutoLayouting(): boolean {
    return this.layouting.state.autoLayouting;
  }

  /** Switching it off forgets the layout; switching it on moves nothing by itself. */
  setAutoLayouting(autoLayouting: boolean, omitPropagation = false): this {
    if (!omitPropagation && this.isMultipageLayouted()) {
      this.getPageGroup().setAutoLayouting(autoLayouting);
    } else {
      this.layouting.setAutomatic(autoLayouting);
    }
    return this;
  }

  /** Chooses a layout group and applies it, unless layouting is off or paused or an undo is running. */
  autoLayout(preventNewElements = false, randomize = false): this {
    this.layouting.autoLayout(preventNewElements, randomize);
    return this;
  }

  private followLayoutGroup(preventNewElements = false): void {
    if (this.getLayoutGroupId() !== null) this.autoLayout(preventNewElements);
  }

  /** Applies the present layout again, or the one closest to the page's arrangement. */
  reapplyAutoLayout(): this {
    this.layouting.reapply();
    return this;
  }

  /** Pauses nest. */
  pauseLayouting(): void {
    this.layouting.pause();
  }

  resumeLayouting(): void {
    this.layouting.resume();
  }

  withoutLayouting<Result>(operation: () => Result): Result {
    return whilePaused([this.layouting], operation);
  }

  createLayout(options: CreateLayoutOptions = {}): PageLayout {
    return createLayoutOf(this, options);
  }

  // Mirroring

  static elementsCanBeMirrored(
    descriptors: readonly MirrorDescriptor[],
    orientation: MirrorOrientation,
    axis: number,
  ): boolean {
    return mirroring.canMirrorElements(descriptors, orientation, axis);
  }

  getNetPageMirroringAxis(orientation: MirrorOrientation): number {
    return mirroring.getNetPageAxis(this, orientation);
  }

  /** Mirrors the arrangement, not the pictures. */
  mirror(
    orientation: MirrorOrientation,
    axis = this.getNetPageMirroringAxis(orientation),
    fixElementsForBleed = true,
  ): this {
    mirroring.mirrorElements(this, orientation, axis, fixElementsForBleed);
    if (!this.isAutoLayouting()) return this;
    return this.setLayoutMirrored(orientation, !this.isLayoutMirrored(orientation));
  }

  /** Whether mirroring is allowed and would show. */
  canBeMirrored(orientation: MirrorOrientation): boolean {
    return mirroring.canMirrorPage(this, orientation);
  }

  pageElementsCanBeMirrored(orientation: MirrorOrientation, axis: number): boolean {
    const descriptors = this.elements.map((element) => mirroring.toMirrorDescriptor(element));
    return Page.elementsCanBeMirrored(descriptors, orientation, axis);
  }

  allPictureElementsContainedWithinNetPage(): boolean {
    return mirroring.arePicturesWithinNetPage(this);
  }

  // Stacking

  /** What its elements are stacked in: its spread, where the pages of that form one surface. */
  getSurface(): Page | PageGroup {
    return this.pageGroup?.isMerged() ? this.pageGroup : this;
  }

  /** For elements to call when their order has changed. */
  invalidateStacking(): void {
    this.stack = null;
    this.pageGroup?.invalidateStacking();
  }

  bringToFront(element: PageElement): this {
    bringToFront(element, this.getPageElements());
    this.orderChange();
    return this;
  }

  sendToBack(element: PageElement): this {
    sendToBack(element, this.getPageElements());
    this.orderChange();
    return this;
  }

  /** Whether the element is as far in front as it may go. */
  isAtFront(element: PageElement): boolean {
    return element.getTopMostElement(this.getPageElements()) === element;
  }

  isAtBack(element: PageElement): boolean {
    return element.getBottomMostElement(this.getPageElements()) === element;
  }

  // Snapping

  getSnapLines(
    ignoreElements: SnapElements = null,
    includePage = true,
    pageMargin = 0,
  ): SnapLine[] {
    return getSnapLines(this, ignoreElements, includePage, pageMargin);
  }

  /** The lines of the whole spread in this page's coordinates. */
  getPageGroupSnapLines(
    ignoreElements: SnapElements = null,
    includePage = true,
    pageMargin = 0,
  ): SnapLine[] {
    const { x, y } = this.getPosition();
    return this.getPageGroup().getSnapLines(ignoreElements, includePage, pageMargin, -x, -y);
  }

  getSnapSizes(
    forElement: PageElement,
    resizeDirection: Direction,
    ignoreElements: readonly PageElement[] = [],
  ): SnapSize[] {
    return getSnapSizes(this, forElement, resizeDirection, ignoreElements);
  }

  getSnapAngles(ignoreElements: SnapElements = [], includeAbsolute = false): SnapAngle[] {
    return getSnapAngles(this, ignoreElements, includeAbsolute);
  }

  // Checks

  /** The resolution is in pixels per millimetre. */
  getPrintQuality(printResolution: number): PrintQuality {
    return this.cachedPrintQualities.get(printResolution);
  }

  getBadQualityPageElements(printResolution: number): PageElement[] {
    return this.getPageElements().filter((element) => isBadQuality(element, printResolution));
  }

  isUsingExternalResources(): boolean {
    return [this.background, ...this.elements].some((part) => part?.isUsingExternalResources());
  }

  getValidationChecks(): readonly ValidationCheck[] {
    return PAGE_CHECKS;
  }

  validate(validator: Validator): Validator {
    validatePage(this, validator);
    return validator;
  }

  /** Whether the page is empty and shows nothing of its neighbours either. */
  isPageReallyEmpty(): boolean {
    return isReallyEmpty(this);
  }

  isBleedPartiallyCovered(): boolean {
    return isBleedPartiallyCovered(this);
  }

  // Copies

  /** The page's place, restrictions and layout group, without content. */
  cloneEmpty(id?: string): Page {
    const { x, y, width, height } = this.bounds.toJSON();
    const { layoutGroupId, autoLayouting } = this.layouting.state;
    const copy = new Page(width, height, { x, y, bleedSize: this.bleedSize, id });
    copy.layouting.assign({ layoutGroupId, autoLayouting });
    return copy.setMerged(this.merged).setRestrictions(this.getRestrictions());
  }

  /** `deep` copies the pictures too. The elements keep their ids, the page only with `keepId`. */
  cloneWithoutPageGroup(deep = false, keepId = false): Page {
    const copy = this.cloneEmpty(keepId ? this.id : undefined);
    copy.layouting.assign(this.layouting.state);
    return copy
      .setElements(this.elements.map((element) => element.clone(deep)))
      .setBackground(this.background);
  }

  /** The copy stands in a copy of the page's spread, outside any composition. */
  clone(deep = false): Page {
    if (this.pageGroup === null) return this.cloneWithoutPageGroup(deep);
    return this.pageGroup.clone(deep).getPage(this.getIndexInPageGroup());
  }

  /** A copy of another page's element, scaled from that page's size to this one's. */
  convertElement(element: PageElement): PageElement {
    const copy = element.clone();
    const [from, to] = [element.getPage().getSize(), this.getSize()];
    if (from.equals(to)) return copy;
    const scaleX = to.getWidth() / from.getWidth();
    const scaleY = to.getHeight() / from.getHeight();
    const scale = element.getConversionScale(scaleX, scaleY);
    if (copy instanceof TextElement) {
      // Letters grow with their place. A layout's places leave out the bleed.
      const hasLayout = element.getPage().getLayout() !== null;
      const [before, after] = [element.getPage(), this].map((page) =>
        (hasLayout ? page.getNetBounds() : page).getSize().min(),
      );
      copy.scaleFontSize(after / before);
    }
    copy
      .setSize(element.getWidth() * scale.x, element.getHeight() * scale.y)
      .setPosition(element.getX() * scaleX, element.getY() * scaleY);

    // Slanted ones and those of one shape don't scale with the page, and could reach past its edges.
    const scalesWithPage = scale.x === scaleX && scale.y === scaleY;
    const box = element.getRotatedRectangle().getBoundingBox();
    if (!scalesWithPage && new Rectangle(Point.ORIGIN, from).containsRectangle(box)) {
      const page = new Rectangle(Point.ORIGIN, to);
      copy.setRotatedRectangle(copy.getRotatedRectangle().fitInto(page));
    }
    return copy;
  }

  /** Replaces the content by that of a page of another product format. */
  convertTo(page: Page): this {
    const groupBackground = page.getPageGroup().getBackground();
    return whilePaused([this.onChange], () => {
      this.setLayoutGroupId(null).clear();
      this.addElements(page.elements.map((element) => this.convertElement(element)));
      this.setBackground(page.background).setRestrictions(page.getRestrictions());
      if (groupBackground) this.getPageGroup().setBackground(groupBackground);
      this.layouting.assign(page.layouting.state);

      const group = this.isAutoLayouting() ? this.getLayoutGroup() : null;
      if (group === null) return this;
      // A layout over the whole spread waits until all its pages have their content.
      const isDue = !group.isMultipage() || this.isLastPageInPageGroup();
      return isDue ? this.reapplyAutoLayout() : this;
    });
  }
}

function checkSide(name: string, length: number): void {
  if (!(Number.isFinite(length) && length > 0)) {
    throw new IllegalArgumentError(`Page ${name} must be greater than 0 but is ${length}`);
  }
}

function readElement(json: PageElementJSON, baseURI?: URI | string | null): PageElement {
  if (isPictureElementJSON(json)) return PictureElement.fromJSON(json, baseURI);
  if (isTextElementJSON(json)) return TextElement.fromJSON(json);
  if (isStickerElementJSON(json)) return StickerElement.fromJSON(json, baseURI);
  throw new IllegalArgumentError(`Unknown page element type: ${json.type}`);
}
