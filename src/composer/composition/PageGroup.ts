/*
 * Joins an ordered list of pages into one object that answers for them: questions go to the pages
 * and the answers are merged, and the pages' signals come out again as signals of the group. A
 * page enters through insertPage and leaves through removePage, which keep its owner, transaction
 * manager, listeners, the caches and the undo record in step. Bounds and stacking order are worked
 * out on first use and kept until they are invalidated; print qualities are kept until the next
 * change(). That method stamps the group as modified and emits onChange, for the group's own edits
 * as for those of its pages. A group can exist without a composition, but getComposition and what
 * relies on it then throw.
 */
import type { Picture } from "@/picture/Picture";
import { IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import type { Dimension } from "@/zirca/math/Dimension";
import type { Direction } from "@/zirca/math/Direction";
import { Insets } from "@/zirca/math/Insets";
import { Rectangle } from "@/zirca/math/Rectangle";
import { type Signal, signal, whilePaused } from "@/zirca/Signal";
import type { URI } from "@/zirca/URI";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import { atomicOperation, changeAtOnce, isReplaying } from "@/zirca/undo/operation";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import {
  recordChangePropertyAction,
  recordInsertAction,
  recordRemoveAction,
} from "@/zirca/undo/undoActions";
import { Background, type BackgroundJSON } from "./background/Background";
import type { Composition } from "./Composition";
import { CompositionChangeEvent, CompositionChangeVisibility, createChangeStamp } from "./changes";
import { StickerElement } from "./design/StickerElement";
import type { PageLayout } from "./layout/PageLayout";
import type { PageLayoutGroup } from "./layout/PageLayoutGroup";
import { type CreateLayoutOptions, createLayoutOf } from "./layout/pageLayouting";
import {
  checkIndex,
  findFirst,
  findRunEnd,
  getItemAt,
  getStoredList,
  matchPairwise,
} from "./lists";
import { canMirrorPageGroup, type MirrorOrientation, mirrorPageGroup } from "./mirroring";
import { Page, type PageJSON } from "./Page";
import type { PageElement, PageElementClass } from "./PageElement";
import { PictureElement } from "./PictureElement";
import {
  getWorstPrintQuality,
  isBadQuality,
  type PrintQuality,
  PrintQualityCache,
} from "./PrintQuality";
import type { SnapAngle } from "./snap/SnapAngle";
import type { SnapLine } from "./snap/SnapLine";
import type { SnapElements } from "./snap/SnapProperty";
import type { SnapSize } from "./snap/SnapSize";
import { dropDuplicates, translateLines } from "./snap/snapValues";
import { bringToFront, filterByKind, sendToBack, sortByOrder } from "./stacking";
import { TextElement } from "./TextElement";
import { PAGE_CHECKS, type Validatable, type ValidationCheck, type Validator } from "./Validator";

/**
 * BACK_TO_FRONT is served from the cached stack, while LEFT_TO_RIGHT is sorted anew by absolute x
 * on each call.
 */
export const PageElementOrder = {
  BACK_TO_FRONT: "backToFront",
  LEFT_TO_RIGHT: "leftToRight",
} as const;
export type PageElementOrder = (typeof PageElementOrder)[keyof typeof PageElementOrder];

export interface PageGroupJSON {
  readonly pages: readonly PageJSON[];
  /**
   * Left out when the group has no background; a missing value and null are read alike.
   */
  readonly background?: BackgroundJSON | null;
  /**
   * Written only when true, so a missing value means false.
   */
  readonly innerPages?: boolean;
}

export interface AddPageEvent {
  readonly page: Page;
  /**
   * The position the page has after the insertion.
   */
  readonly index: number;
}

export interface RemovePageEvent {
  readonly page: Page;
  /** Where it stood. */
  readonly index: number;
}

/**
 * NONE still counts as a modification, but leaves the stamp of the last visible one as it was.
 */
const { NONE, PAGE, VIEW } = CompositionChangeVisibility;

/**
 * A spread: pages that are shown together in one coordinate system, in millimetres, and may share a
 * background. Views show page groups, and their elements are stacked across all the pages.
 */
@expose("composer.PageGroup")
export class PageGroup extends AbstractTransactionable implements Validatable {
  @signal readonly onBackgroundChange!: Signal<Background | null>;
  /** Also for every change of a page. */
  @signal readonly onChange!: Signal<CompositionChangeEvent<PageGroup>>;
  /**
   * Carries the group alone, so a listener has to read the pictures again to learn what changed.
   * Adding or removing a page emits it too, even if that page holds no picture.
   */
  @signal readonly onPicturesChange!: Signal<PageGroup>;
  @signal readonly onSelectedLayoutChange!: Signal<PageGroup>;
  @signal readonly onAddPage!: Signal<AddPageEvent>;
  @signal readonly onRemovePage!: Signal<RemovePageEvent>;
  /** Also when a page gains or loses an element. */
  @signal readonly onElementsOrderChange!: Signal<PageGroup>;

  /**
   * The order matters: indexes refer to it, and the first page decides whether the spread counts
   * as laid out as a whole.
   */
  private readonly pages: Page[] = [];
  private background: Background | null = null;
  private composition: Composition | null = null;
  /**
   * The pages that pauseLayouting has paused, or null while no pause is running. Keeping the set
   * lets resumeLayouting resume just those pages, even if others have joined since.
   */
  private pauseLayoutingPages: Set<Page> | null = null;
  /**
   * Null means that getBounds has to work it out again.
   */
  private bounds: Rectangle | null = null;
  /**
   * Null means that getStack has to sort again.
   */
  private stack: readonly PageElement[] | null = null;
  private lastModified = createChangeStamp();
  /**
   * Starts out equal to lastModified and falls behind it when a change with visibility NONE comes
   * in.
   */
  private lastVisiblyModified = this.lastModified;
  /**
   * The callback reads the pages at the time of the request, so an entry goes stale when a page
   * changes; change() clears them.
   */
  private readonly cachedPrintQualities = new PrintQualityCache((resolution) =>
    getWorstPrintQuality(this.pages, resolution),
  );

  /** The bounds of a book's inner spreads end with their pages; all others reach to the origin. */
  constructor(private readonly innerPages = false) {
    super();
  }

  /** URLs in the record may be relative to `baseURI`. */
  static fromJSON(json: PageGroupJSON, baseURI?: URI | string | null): PageGroup {
    // The pages are complete before they join, so nothing that happens while they are read reaches
    // the group.
    const pages = getStoredList(json.pages, "pages").map((page) => Page.fromJSON(page, baseURI));
    return new PageGroup(json.innerPages)
      .addPages(pages)
      .setBackground(json.background ? Background.fromJSON(json.background, baseURI) : null);
  }

  toJSON(): PageGroupJSON {
    return {
      pages: this.pages.map((page) => page.toJSON()),
      ...(this.background && { background: this.background.toJSON() }),
      ...(this.innerPages && { innerPages: true }),
    };
  }

  /** `deep` copies the pictures too. With `keepPageIds`, each copied page can be traced back. */
  clone(deep = false, keepPageIds = false): PageGroup {
    // The new group is in no composition, so adding the pages marks them as not merged; setMerged
    // afterwards carries over the state of this group. The background is handed on as the same
    // object, even for a deep copy.
    return new PageGroup(this.innerPages)
      .addPages(this.pages.map((page) => page.cloneWithoutPageGroup(deep, keepPageIds)))
      .setMerged(this.isMerged())
      .setBackground(this.background);
  }

  cloneEmpty(innerPages = false): PageGroup {
    // The background is not taken along, and the flag defaults to false instead of following this
    // group, so a caller who wants to keep it has to pass it.
    return new PageGroup(innerPages).addPages(this.pages.map((page) => page.cloneEmpty()));
  }

  isInnerPages(): boolean {
    return this.innerPages;
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    // Pages that join later get the manager in insertPage.
    for (const page of this.pages) page.setTransactionManager(manager);
  }

  // Where the group stands

  /** For the composition alone to call. */
  setComposition(composition: Composition | null): void {
    // To move to another composition, the group has to be released with null first.
    if (composition !== null && this.composition !== null) {
      throw new IllegalStateError("Page group is already in a composition");
    }
    this.composition = composition;
  }

  getComposition(): Composition {
    if (this.composition === null)
      throw new IllegalStateError("Page group is not in a composition");
    return this.composition;
  }

  isInComposition(): boolean {
    return this.composition !== null;
  }

  getIndexInComposition(): number {
    // Throws outside a composition, as getComposition does.
    return this.getComposition().getPageGroupIndex(this);
  }

  isCover(): boolean {
    const { composition } = this;
    // Without a composition this compares undefined with the group and gives false, so the next
    // line never reaches the missing composition.
    const isFirst = composition?.getPageGroups()[0] === this;
    return isFirst && composition.hasCoverSpread() && this.pages.length > 0;
  }

  /**
   * With `moveUp`, the following groups of the same size move up, and the empty group that fills
   * their last place is returned.
   */
  remove(moveUp = false): PageGroup | null {
    const composition = this.getComposition();
    let filler: PageGroup | null = null;
    if (moveUp) {
      const groups = composition.getPageGroups();
      // Used as an exclusive end, so the last group of the run stands at end - 1. If groups 1 to 3
      // have the same size and group 1 is removed, end is 4: the filler is modelled on group 3 and
      // inserted at 4, and after the removal it stands at 3.
      const end = findRunEnd(groups, this.getIndexInComposition());
      // Without the flag, a spread with only a right page would come back twice as wide.
      filler = groups[end - 1].cloneEmpty(groups[end - 1].innerPages);
      composition.insertPageGroup(filler, end);
    }
    // Has to come after the insertion, because removing first would shift the following groups and
    // make `end` one too high.
    composition.removePageGroup(this);
    return filler;
  }

  /** Whether its pages form one surface. */
  isMerged(): boolean {
    // A single page is never merged, whatever the composition says, and neither is a group outside
    // a composition.
    return this.pages.length > 1 && (this.composition?.isMerged() ?? false);
  }

  setMerged(merged: boolean): this {
    // Only passes the state to the pages. What isMerged answers still depends on the composition.
    for (const page of this.pages) page.setMerged(merged && this.pages.length > 1);
    return this;
  }

  // Changes

  change(visibility: CompositionChangeVisibility = PAGE): void {
    // Both stamps are set and the cached qualities dropped before the signal goes out, so that
    // listeners already find the new state.
    this.lastModified = createChangeStamp();
    if (visibility !== NONE) this.lastVisiblyModified = this.lastModified;
    this.cachedPrintQualities.clear();
    this.onChange.emit(new CompositionChangeEvent(this, visibility));
  }

  getLastModified(): number {
    return this.lastModified;
  }

  getLastVisiblyModified(): number {
    return this.lastVisiblyModified;
  }

  private pageChange(event: CompositionChangeEvent): void {
    // Only the visibility is taken over; the event is issued anew with the group as its source.
    this.change(event.getVisibility());
  }

  private picturesChange(): void {
    this.onPicturesChange.emit(this);
  }

  private selectedLayoutChange(): void {
    this.onSelectedLayoutChange.emit(this);
  }

  private orderChange(): void {
    // Does not touch the cached stack, which has to be dropped through invalidateStacking.
    this.onElementsOrderChange.emit(this);
  }

  // Pages

  addPage(page: Page): this {
    return this.insertPage(page, this.pages.length);
  }

  addPages(pages: readonly Page[]): this {
    changeAtOnce(this, () => {
      // Each page is appended through insertPage, so the given order is kept.
      for (const page of pages) this.addPage(page);
    });
    return this;
  }

  /** At an index, or before a page of the group. */
  insertPage(page: Page, reference: Page | number): this {
    // A reference page from outside the group gives -1 here, which is no valid position.
    const index = typeof reference === "number" ? reference : this.getPageIndex(reference);
    // One more than the number of pages, because an index equal to that number appends: with 2
    // pages, 0, 1 and 2 are valid. Checked before the page is touched.
    checkIndex(index, this.pages.length + 1);
    page.setPageGroup(this);
    page.setTransactionManager(this.getTransactionManager());
    this.listenTo(page, "connect");
    this.pages.splice(index, 0, page);
    // Both caches go before any signal is emitted, so that a listener asking for bounds or stack
    // gets the new page included.
    this.invalidateBounds();
    this.invalidateStacking();
    // Before what follows from it, so that this is undone while the page still has its manager.
    recordInsertAction(this, this.insertPage, this.removePage, page, index);

    // The page is already in the list, so isMerged counts it: the second page of a group in a
    // merged composition is marked as merged. During undo or redo the state is left alone.
    if (!isReplaying(this)) page.setMerged(this.isMerged());
    this.onAddPage.emit({ page, index });
    // Such a page knows which group of layouts it belongs to but has none chosen yet, so one is
    // picked now that it is part of the spread.
    if (page.getLayoutGroupId() !== null && page.getLayoutId() === null) page.autoLayout();
    this.picturesChange();
    this.change(VIEW);
    return this;
  }

  removePage(page: Page): this {
    const index = this.getPageIndex(page);
    if (index < 0) throw new IllegalStateError("Page not found in group");

    // A page that leaves during a pause is resumed at once and dropped from the set, so
    // resumeLayouting will not resume it a second time. One that joined after the pause began is
    // not in the set and is left alone.
    if (this.pauseLayoutingPages?.delete(page)) page.resumeLayouting();
    // Done before the page is detached, so that signals it emits on the way out no longer reach
    // the group.
    this.listenTo(page, "disconnect");
    page.setPageGroup(null);
    page.setTransactionManager(null);
    this.pages.splice(index, 1);
    this.invalidateBounds();
    this.invalidateStacking();
    // The index is recorded so that undo can put the page back where it stood.
    recordRemoveAction(this, this.removePage, this.insertPage, this.addPage, page, index);

    this.onRemovePage.emit({ page, index });
    this.picturesChange();
    this.change(VIEW);
    return this;
  }

  private listenTo(page: Page, action: "connect" | "disconnect"): void {
    // Connecting and disconnecting share this one list, so that a signal added here is also
    // released when the page leaves. The method and `this` have to be the same in both cases to
    // match.
    page.onChange[action](this.pageChange, this);
    page.onPicturesChange[action](this.picturesChange, this);
    page.onSelectedLayoutChange[action](this.selectedLayoutChange, this);
    page.onAddElement[action](this.orderChange, this);
    page.onRemoveElement[action](this.orderChange, this);
  }

  getPages(): Page[] {
    // A copy, so callers may change the list, or add and remove pages while walking it.
    return [...this.pages];
  }

  getNumPages(): number {
    return this.pages.length;
  }

  getPageIndex(page: Page): number {
    // Gives -1 for a page that is not in the group.
    return this.pages.indexOf(page);
  }

  getPage(index = 0): Page {
    return getItemAt(this.pages, index);
  }

  /** A point on the edge between two pages belongs to the earlier. */
  getPageAt(x: number, y: number): Page | null {
    return this.pages.find((page) => page.getBounds().contains(x, y)) ?? null;
  }

  getPageById(id: string): Page | null {
    return this.pages.find((page) => page.getId() === id) ?? null;
  }

  getFilledPages(): Page[] {
    return this.pages.filter((page) => !page.isEmpty());
  }

  getEmptyPages(): Page[] {
    return this.pages.filter((page) => page.isEmpty());
  }

  isCompatibleTo(other: PageGroup): boolean {
    // Pages are compared by position, so the same pages in another order may not match.
    return matchPairwise(this.pages, other.pages, (page, its) => page.isCompatibleTo(its));
  }

  /** The group's own background stays. */
  clear(): this {
    // Only onChange is paused. change() still runs for the pages' changes and keeps stamps and
    // cached qualities current.
    whilePaused([this.onChange], () => {
      for (const page of this.pages) page.clear();
    });
    return this;
  }

  setRestrictions(restrictions: readonly string[]): this {
    for (const page of this.pages) page.setRestrictions(restrictions);
    return this;
  }

  isLocked(): boolean {
    // Also true for a group without pages.
    return this.pages.every((page) => page.isLocked());
  }

  // Elements

  /** Page by page, in list order. */
  getElements(): PageElement[] {
    return this.pages.flatMap((page) => page.getElements());
  }

  /** All elements from back to front, without a copy: for walks that run often. */
  getStack(): readonly PageElement[] {
    // Callers share this array and must not alter it.
    this.stack ??= sortByOrder(this.getElements());
    return this.stack;
  }

  /** For pages to call when their elements, or the order of those, have changed. */
  invalidateStacking(): void {
    // The old array is dropped, not emptied, so a walk that is under way goes on over the list it
    // began with.
    this.stack = null;
  }

  /** Back to front by default, like all the lists below. */
  getPageElements<Element extends PageElement = PageElement>(
    type?: PageElementClass<Element> | null,
    sorting: PageElementOrder = PageElementOrder.BACK_TO_FRONT,
  ): Element[] {
    if (sorting === PageElementOrder.BACK_TO_FRONT) return filterByKind(this.getStack(), type);
    // flatMap builds a new array, so sorting in place leaves the pages' lists alone. The sort is
    // stable: elements with the same x stay in page order.
    return this.pages
      .flatMap((page) => page.getPageElements(type))
      .sort((a, b) => a.getAbsoluteX() - b.getAbsoluteX());
  }

  getFirstElement(): PageElement | null {
    // The backmost element, or null if there are none.
    return this.getStack()[0] ?? null;
  }

  getLastElement(): PageElement | null {
    // The frontmost element, or null if there are none.
    return this.getStack().at(-1) ?? null;
  }

  getEmptyPageElements(): PageElement[] {
    return this.getStack().filter((element) => element.isEmpty());
  }

  getFilledPageElements(): PageElement[] {
    return this.getStack().filter((element) => !element.isEmpty());
  }

  getPictureElements(): PictureElement[] {
    return this.getPageElements(PictureElement);
  }

  getStickerElements(): StickerElement[] {
    return this.getPageElements(StickerElement);
  }

  getTextElements(): TextElement[] {
    return this.getPageElements(TextElement);
  }

  getEmptyPictureElements(): PictureElement[] {
    return this.getPictureElements().filter((element) => element.isEmpty());
  }

  getEmptyTextElements(): TextElement[] {
    return this.getTextElements().filter((element) => element.isEmpty());
  }

  /** A picture that is used twice is listed twice. */
  getPictures(): Picture[] {
    // The empty array makes flatMap skip elements without a picture: A, none, A gives A, A.
    return this.getPictureElements().flatMap((element) => element.getPicture() ?? []);
  }

  getPictureById(id: string): Picture | null {
    return findFirst(this.pages, (page) => page.getPictureById(id));
  }

  getElementById(id: string): PageElement | null {
    return findFirst(this.pages, (page) => page.getElementById(id));
  }

  bringToFront(element: PageElement): this {
    // Calls the imported function, not this method. It gets the stack of the whole spread, so the
    // element is ordered against those of the other pages too.
    bringToFront(element, this.getStack());
    this.orderChange();
    return this;
  }

  sendToBack(element: PageElement): this {
    sendToBack(element, this.getStack());
    this.orderChange();
    return this;
  }

  isAtFront(element: PageElement): boolean {
    // Judged against the stack of all pages, not just that of the element's own page.
    return element.getTopMostElement(this.getStack()) === element;
  }

  isAtBack(element: PageElement): boolean {
    return element.getBottomMostElement(this.getStack()) === element;
  }

  // The background

  getBackground(): Background | null {
    return this.background;
  }

  setBackground(background: Background | null): this {
    const previous = this.background;
    // Compares by identity: setting the same object again records and emits nothing, while an
    // equal but different object counts as a change.
    if (background === previous) return this;
    this.background = background;
    recordChangePropertyAction(this, this.setBackground, previous, background);
    // Listeners to the background may cause further changes, so onChange stays paused until they
    // have run.
    whilePaused([this.onChange], () => {
      this.onBackgroundChange.emit(background);
      this.change(VIEW);
    });
    return this;
  }

  // Geometry

  getBounds(): Rectangle {
    if (this.bounds === null) {
      const areas = this.pages.map((page) => page.getBounds());
      // The empty rectangle stands at the origin and pulls the union there. A lone page 200 wide
      // at x = 200 gives bounds from 0 to 400, but from 200 to 400 when innerPages is set.
      this.bounds = unite(this.innerPages ? areas : [Rectangle.EMPTY, ...areas]);
    }
    return this.bounds;
  }

  /** For pages to call when their bounds have changed. */
  invalidateBounds(): void {
    this.bounds = null;
  }

  /** What is left after trimming; never widened to the origin. */
  getNetBounds(): Rectangle {
    // A page gives its net bounds in its own coordinates, so they are moved by its position before
    // they are united.
    return unite(this.pages.map((page) => page.getNetBounds().translate(page.getPosition())));
  }

  getSize(): Dimension {
    // Taken from getBounds, so for groups other than inner spreads it includes any gap between the
    // origin and the first page.
    return this.getBounds().getSize();
  }

  getWidth(): number {
    return this.getBounds().getWidth();
  }

  getHeight(): number {
    return this.getBounds().getHeight();
  }

  /** The largest of each side. */
  getBleedSize(): Insets {
    // Sides are compared separately: 3 left and 0 right on one page, 0 left and 3 right on the
    // other, give 3 on both.
    return Insets.max(...this.pages.map((page) => page.getBleedSize()));
  }

  // Layouts

  setLayoutId(id: string | null): this {
    for (const page of this.pages) page.setLayoutId(id);
    return this;
  }

  setLayoutGroupId(id: string | null): this {
    for (const page of this.pages) page.setLayoutGroupId(id);
    return this;
  }

  /** For a page that leaves a layout over the whole spread, so that the others follow. */
  setLayoutGroup(layoutGroup: PageLayoutGroup | null, exceptPage: Page | null = null): this {
    for (const page of this.pages) {
      if (page !== exceptPage) page.setLayoutGroup(layoutGroup, false, true);
    }
    return this;
  }

  setPageLayoutGroup(layoutGroup: PageLayoutGroup | null): this {
    // Unlike setLayoutGroup, this spares no page and leaves the further arguments at the defaults
    // of the page's method.
    for (const page of this.pages) page.setLayoutGroup(layoutGroup);
    return this;
  }

  autoLayout(exceptPage: Page | null = null, randomize = false): this {
    for (const page of this.pages) {
      if (page !== exceptPage) page.autoLayout(false, randomize);
    }
    return this;
  }

  reapplyAutoLayout(): this {
    // When one layout spans the spread, applying it from the first page covers the others; going
    // through each page would repeat the work.
    const pages = this.isMultipageLayouted() ? this.pages.slice(0, 1) : this.pages;
    for (const page of pages) page.reapplyAutoLayout();
    return this;
  }

  setAutoLayouting(autoLayouting: boolean): this {
    for (const page of this.pages) page.setAutoLayouting(autoLayouting, true);
    return this;
  }

  isMultipageLayouted(): boolean {
    // The first page speaks for the spread; a group without pages gives false.
    return this.pages[0]?.isMultipageLayouted() ?? false;
  }

  /** Pages that join meanwhile are not paused. */
  pauseLayouting(): void {
    if (this.pauseLayoutingPages !== null) {
      throw new IllegalStateError("pauseLayouting of page groups cannot be nested");
    }
    // A copy of the current list, so that later additions do not enter it.
    this.pauseLayoutingPages = new Set(this.pages);
    for (const page of this.pages) page.pauseLayouting();
  }

  resumeLayouting(): void {
    if (this.pauseLayoutingPages === null) {
      throw new IllegalStateError(
        "resumeLayouting was called on page group without a preceding pauseLayouting",
      );
    }
    // Pages removed during the pause have already left the set, so each page still in it is
    // resumed once.
    for (const page of this.pauseLayoutingPages) page.resumeLayouting();
    // Allows the next pauseLayouting, which throws as long as a set is present.
    this.pauseLayoutingPages = null;
  }

  createLayout(options: CreateLayoutOptions = {}): PageLayout {
    return createLayoutOf(this, options);
  }

  // Mirroring

  /** Elements cross over to the other page, and the pages' backgrounds with them. */
  mirror(orientation: MirrorOrientation): this {
    // The pause of onChange encloses that of the layouting, so changes caused by resuming still
    // fall within it.
    whilePaused([this.onChange], () => {
      // Stands before the try on purpose: if a pause is already running, this throws, and the
      // finally block must not end a pause that belongs to someone else.
      this.pauseLayouting();
      try {
        atomicOperation(this, () => mirrorPageGroup(this, orientation));
      } finally {
        // Runs even if mirroring fails; otherwise the pages would stay paused and the next
        // pauseLayouting would throw.
        this.resumeLayouting();
      }
    });
    return this;
  }

  /** Whether mirroring is allowed and would show. */
  canBeMirrored(orientation: MirrorOrientation): boolean {
    return canMirrorPageGroup(this, orientation);
  }

  // Snapping

  /** In the group's coordinates, shifted by the offset. */
  getSnapLines(
    ignoreElements: SnapElements = null,
    includePage = true,
    pageMargin = 0,
    offsetX = 0,
    offsetY = 0,
  ): SnapLine[] {
    // Duplicates can only be found after the shift. The right edge of a page 200 wide at x = 0 and
    // the left edge of its neighbour at x = 200 differ in page coordinates, 200 and 0, but both
    // lie at 200 in the group.
    return dropDuplicates(
      this.pages.flatMap((page) =>
        translateLines(
          page.getSnapLines(ignoreElements, includePage, pageMargin),
          page.getX() + offsetX,
          page.getY() + offsetY,
        ),
      ),
    );
  }

  getSnapSizes(
    forElement: PageElement,
    resizeAnchor: Direction,
    ignoreElements: readonly PageElement[] = [],
  ): SnapSize[] {
    // Sizes do not depend on where a page stands, so nothing is shifted here, nor for the angles
    // below.
    return dropDuplicates(
      this.pages.flatMap((page) => page.getSnapSizes(forElement, resizeAnchor, ignoreElements)),
    );
  }

  getSnapAngles(ignoreElements: SnapElements = [], includeAbsolute = false): SnapAngle[] {
    return dropDuplicates(
      this.pages.flatMap((page) => page.getSnapAngles(ignoreElements, includeAbsolute)),
    );
  }

  // Checks

  /** The resolution is in pixels per millimetre. */
  getPrintQuality(printResolution: number): PrintQuality {
    // Worked out once for each resolution and kept until change() clears the cache.
    return this.cachedPrintQualities.get(printResolution);
  }

  getBadQualityPageElements(printResolution: number): PageElement[] {
    return this.getStack().filter((element) => isBadQuality(element, printResolution));
  }

  isUsingExternalResources(): boolean {
    // The background may be null, which the optional call counts as not using any.
    return [this.background, ...this.pages].some((part) => part?.isUsingExternalResources());
  }

  getValidationChecks(): readonly ValidationCheck[] {
    return PAGE_CHECKS;
  }

  validate(validator: Validator): Validator {
    // The same validator passes through the pages in order and gathers their results; the group
    // adds none of its own.
    for (const page of this.pages) page.validate(validator);
    return validator;
  }
}

function unite(areas: readonly Rectangle[]): Rectangle {
  // The empty case needs its own answer because reduce without a start value throws on an empty
  // array. Rectangle.EMPTY is no start value here, as it would stretch the net bounds and those of
  // inner spreads to the origin.
  return areas.length === 0 ? Rectangle.EMPTY : areas.reduce((all, area) => all.getUnion(area));
}
