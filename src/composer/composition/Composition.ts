import { Observable } from "rxjs";
import { HybridPicture } from "@/picture/HybridPicture";
import { getWrappedPicture, type Picture } from "@/picture/Picture";
import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { Dimension } from "@/zirca/math/Dimension";
import { type Pausable, type Signal, signal, whilePaused } from "@/zirca/Signal";
import type { URI } from "@/zirca/URI";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import { atomicOperation, isReplaying } from "@/zirca/undo/operation";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import { recordInsertAction, recordRemoveAction } from "@/zirca/undo/undoActions";
import { type AutomaticCompositionChange, convert } from "./conversion";
import type { PageLayoutGroup } from "./layout/PageLayoutGroup";
import { PageLayoutProvider, type PageLayoutProviderJSON } from "./layout/PageLayoutProvider";
import { checkIndex, findFirst, getItemAt, getStoredList, matchPairwise } from "./lists";
import type { Page } from "./Page";
import type { PageElement, PageElementClass } from "./PageElement";
import { PageElementOrder, PageGroup, type PageGroupJSON } from "./PageGroup";
import { PictureElement } from "./PictureElement";
import { getWorstPrintQuality, type PrintQuality, PrintQualityCache } from "./PrintQuality";
import { isBookType, type ProductType } from "./ProductType";
import * as pageOrder from "./pageOrder";
import {
  CoverType,
  DEFAULT_SPINE_ORIENTATION,
  type SpineOrientation,
} from "./simpleBookDefinition";
import { addSpineText } from "./spineText";
import { migrateStoredBook } from "./storedBooks";
import { TextElement } from "./TextElement";
import { type Validatable, ValidationCheck, type Validator } from "./Validator";

/** What holds for the whole product. Lengths are millimetres. */
interface ProductFacts {
  /** The pages of each spread form one surface. */
  readonly merged?: boolean;
  readonly spineSize?: number | null;
  readonly spineOrientation?: SpineOrientation;
  readonly coverType?: CoverType;
  /** Kept free inside each edge of the spine. */
  readonly innerSpineBleedSize?: number;
  /** Kept free on the cover beside the spine. */
  readonly outerSpineBleedSize?: number;
}

export interface CompositionOptions extends ProductFacts {
  readonly pageLayoutProviders?: readonly PageLayoutProvider[];
}

export interface CompositionJSON extends ProductFacts {
  readonly productType: ProductType;
  readonly pageGroups: readonly PageGroupJSON[];
  readonly pageLayoutProviders?: readonly PageLayoutProviderJSON[];
  readonly lastModified?: number | null;
}

export interface AddPageGroupEvent {
  readonly pageGroup: PageGroup;
  readonly index: number;
}

export interface RemovePageGroupEvent {
  readonly pageGroup: PageGroup;
  /** Where it stood. */
  readonly index: number;
}

type PageTest<Context> = (this: Context, page: Page, index: number, pages: Page[]) => boolean;

/**
 * One design: spreads (`PageGroup`) of pages (`Page`) with elements (`PageElement`). Changes travel
 * up from the elements to `onChange`, and the transaction manager is handed down to them. No
 * operation commits an undo step; that is for the editor to do.
 */
@expose("composer.Composition")
export class Composition extends AbstractTransactionable implements Validatable {
  @signal readonly onChange!: Signal<Composition>;
  @signal readonly onPicturesChange!: Signal<Composition>;
  @signal readonly onSelectedLayoutChange!: Signal<Composition>;
  @signal readonly onAddPageGroup!: Signal<AddPageGroupEvent>;
  @signal readonly onRemovePageGroup!: Signal<RemovePageGroupEvent>;
  @signal readonly onRearrangePageGroups!: Signal<Composition>;

  private readonly options: Required<CompositionOptions>;
  private readonly pageGroups: PageGroup[] = [];
  private lastModified = 0;
  private randomizer: () => number = Math.random;
  private readonly cachedPrintQualities = new PrintQualityCache((resolution) =>
    getWorstPrintQuality(this.pageGroups, resolution),
  );

  constructor(
    private readonly productType: ProductType,
    options: CompositionOptions = {},
  ) {
    super();
    this.options = {
      pageLayoutProviders: [...(options.pageLayoutProviders ?? [])],
      merged: options.merged ?? false,
      spineSize: options.spineSize ?? null,
      spineOrientation: options.spineOrientation ?? DEFAULT_SPINE_ORIENTATION,
      coverType: options.coverType ?? CoverType.DESIGNABLE,
      innerSpineBleedSize: options.innerSpineBleedSize ?? 0,
      outerSpineBleedSize: options.outerSpineBleedSize ?? 0,
    };
  }

  /** Brings the record of an older book up to date, in place. */
  static correctJSON(json: CompositionJSON): void {
    migrateStoredBook(json);
  }

  /** URLs in the record may be relative to `baseURI`. */
  static fromJSON(json: CompositionJSON, baseURI?: URI | string | null): Composition {
    Composition.correctJSON(json);
    const providers = json.pageLayoutProviders?.map((one) => PageLayoutProvider.fromJSON(one));
    const groups = getStoredList(json.pageGroups, "pageGroups");
    const composition = new Composition(json.productType, {
      ...json,
      pageLayoutProviders: providers,
    }).addPageGroups(groups.map((group) => PageGroup.fromJSON(group, baseURI)));
    composition.mergePictures();
    composition.normalizePictureReferences();
    composition.lastModified = json.lastModified ?? 0;
    return composition;
  }

  toJSON(): CompositionJSON {
    const { pageLayoutProviders: providers, merged, spineSize, spineOrientation } = this.options;
    const { coverType, innerSpineBleedSize, outerSpineBleedSize } = this.options;
    return {
      productType: this.productType,
      pageGroups: this.pageGroups.map((group) => group.toJSON()),
      ...(providers.length > 0 && { pageLayoutProviders: providers.map((one) => one.toJSON()) }),
      ...(merged && { merged }),
      // Also 0: a book without the key is read as an older one.
      ...(spineSize !== null && { spineSize }),
      ...(spineOrientation !== DEFAULT_SPINE_ORIENTATION && { spineOrientation }),
      ...(coverType !== CoverType.DESIGNABLE && { coverType }),
      ...(innerSpineBleedSize !== 0 && { innerSpineBleedSize }),
      ...(outerSpineBleedSize !== 0 && { outerSpineBleedSize }),
      lastModified: this.lastModified,
    };
  }

  /** `deep` copies the pictures too. The copy has no transaction manager. */
  clone(deep = false): Composition {
    const copy = new Composition(this.productType, this.options);
    copy.addPageGroups(this.pageGroups.map((group) => group.clone(deep)));
    copy.normalizePictureReferences();
    copy.lastModified = this.lastModified;
    return copy;
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    for (const group of this.pageGroups) group.setTransactionManager(manager);
  }

  // The product

  getProductType(): ProductType {
    return this.productType;
  }

  isMerged(): boolean {
    return this.options.merged;
  }

  getCoverType(): CoverType {
    return this.options.coverType;
  }

  getSpineSize(): number | null {
    return this.options.spineSize;
  }

  getSpineOrientation(): SpineOrientation {
    return this.options.spineOrientation;
  }

  getInnerSpineBleedSize(): number {
    return this.options.innerSpineBleedSize;
  }

  getOuterSpineBleedSize(): number {
    return this.options.outerSpineBleedSize;
  }

  /** Whether the first page group is a book's cover. */
  hasCoverSpread(): boolean {
    return isBookType(this.productType) && this.getCoverType() === CoverType.DESIGNABLE;
  }

  getCoverPage(): Page | null {
    const [first] = this.pageGroups;
    return first?.isCover() ? first.getPage() : null;
  }

  /** Of a product without a cover, the size of the first page. */
  getFrontCoverSize(): Dimension {
    const cover = this.getCoverPage();
    if (cover === null) return this.getPages()[0]?.getSize() ?? Dimension.EMPTY;
    return new Dimension((cover.getWidth() - (this.getSpineSize() ?? 0)) / 2, cover.getHeight());
  }

  getSpineText(): TextElement | null {
    const texts = this.getCoverPage()?.getTextElements();
    return texts?.find((text) => text.isSpineText()) ?? null;
  }

  /** Returns the spine text that is there, or else a new one. */
  addSpineText(): TextElement {
    return addSpineText(this);
  }

  /** Whether the last page stays the last when the number of pages changes. */
  hasFixedLastPage(): boolean {
    const endsWithSinglePage = this.pageGroups.at(-1)?.getNumPages() === 1;
    return this.isMerged() && isBookType(this.productType) && endsWithSinglePage;
  }

  /** Whether both have the same pages in size and bleed. */
  isCompatibleTo({ pageGroups }: Composition): boolean {
    return matchPairwise(this.pageGroups, pageGroups, (group, its) => group.isCompatibleTo(its));
  }

  /** Called on a freshly built composition, with the one that the user has designed so far. */
  convertTo(composition: Composition): AutomaticCompositionChange[] {
    return convert(this, composition);
  }

  // Changes

  change(): void {
    this.lastModified = Date.now();
    this.cachedPrintQualities.clear();
    this.onChange.emit(this);
  }

  picturesChange(): void {
    this.onPicturesChange.emit(this);
  }

  selectedLayoutChange(): void {
    this.onSelectedLayoutChange.emit(this);
  }

  /** In milliseconds since 1970; 0 for a design that is untouched. */
  getLastModified(): number {
    return this.lastModified;
  }

  resetLastModified(): void {
    this.lastModified = 0;
  }

  /** Emits at once, and after every change. */
  observeContent(): Observable<Composition> {
    return new Observable((subscriber) => {
      const subscription = this.onChange.subscribe(subscriber);
      subscriber.next(this);
      return subscription;
    });
  }

  /** Listeners hear of the whole operation once; when it fails, what it changed is undone. */
  private restructure<Result>(operation: () => Result, ...otherSignals: Pausable[]): Result {
    const { onChange, onPicturesChange, onSelectedLayoutChange } = this;
    return whilePaused([onChange, onPicturesChange, onSelectedLayoutChange, ...otherSignals], () =>
      atomicOperation(this, operation),
    );
  }

  // Page groups

  /** The list itself, not a copy. */
  getPageGroups(): readonly PageGroup[] {
    return this.pageGroups;
  }

  getPageGroup(index: number): PageGroup {
    return getItemAt(this.pageGroups, index);
  }

  getPageGroupIndex(pageGroup: PageGroup): number {
    return this.pageGroups.indexOf(pageGroup);
  }

  addPageGroup(pageGroup: PageGroup): this {
    return this.insertPageGroup(pageGroup, this.pageGroups.length);
  }

  addPageGroups(pageGroups: readonly PageGroup[]): this {
    this.restructure(() => {
      for (const group of pageGroups) this.addPageGroup(group);
    });
    return this;
  }

  insertPageGroup(pageGroup: PageGroup, index: number): this {
    checkIndex(index, this.pageGroups.length + 1);
    pageGroup.setComposition(this);
    pageGroup.setTransactionManager(this.getTransactionManager());
    this.pageGroups.splice(index, 0, pageGroup);
    recordInsertAction(this, this.insertPageGroup, this.removePageGroup, pageGroup, index);
    if (!isReplaying(this)) pageGroup.setMerged(this.isMerged());
    this.listenTo(pageGroup, "connect");

    this.onAddPageGroup.emit({ pageGroup, index });
    this.picturesChange();
    this.change();
    return this;
  }

  removePageGroup(pageGroup: PageGroup): this {
    const index = this.getPageGroupIndex(pageGroup);
    if (index < 0) throw new IllegalStateError("PageGroup not found in group");

    this.listenTo(pageGroup, "disconnect");
    pageGroup.setComposition(null);
    pageGroup.setTransactionManager(null);
    this.pageGroups.splice(index, 1);
    const { removePageGroup, insertPageGroup, addPageGroup } = this;
    recordRemoveAction(this, removePageGroup, insertPageGroup, addPageGroup, pageGroup, index);

    this.onRemovePageGroup.emit({ pageGroup, index });
    this.picturesChange();
    this.change();
    return this;
  }

  private listenTo(pageGroup: PageGroup, action: "connect" | "disconnect"): void {
    pageGroup.onChange[action](this.change, this);
    pageGroup.onPicturesChange[action](this.picturesChange, this);
    pageGroup.onSelectedLayoutChange[action](this.selectedLayoutChange, this);
  }

  /** Puts the groups into a new order. The composition is empty for a moment, also on undo. */
  replacePageGroups(newPageGroups: readonly PageGroup[]): void {
    pageOrder.replacePageGroups(this, newPageGroups);
  }

  /**
   * Groups that the list lacks are deleted, and empty ones fill in before its last
   * `endFixedItemsLength` entries. Returns the number of deleted pages.
   */
  rearrangePageGroups(rearrangedPageGroups: readonly PageGroup[], endFixedItemsLength = 0): number {
    const deleted = this.restructure(
      () => pageOrder.rearrangePageGroups(this, rearrangedPageGroups, endFixedItemsLength),
      this.onAddPageGroup,
      this.onRemovePageGroup,
    );
    this.onRearrangePageGroups.emit(this);
    return deleted;
  }

  // Pages. No operation here changes their number or the sequence of their sizes.

  getPages(): Page[] {
    return this.pageGroups.flatMap((group) => group.getPages());
  }

  getNumPages(): number {
    return this.pageGroups.reduce((count, group) => count + group.getNumPages(), 0);
  }

  getPage(indexOrPage: Page | number): Page {
    if (typeof indexOrPage === "number") return getItemAt(this.getPages(), indexOrPage);
    if (indexOrPage.getComposition() !== this) {
      throw new IllegalArgumentError("Page is not part of this composition");
    }
    return indexOrPage;
  }

  getPageIndex(page: Page): number {
    return this.getPages().indexOf(page);
  }

  getPageById(id: string): Page | null {
    return findFirst(this.pageGroups, (group) => group.getPageById(id));
  }

  findPage<Context>(callback: PageTest<Context>, thisArg?: Context): Page | undefined {
    return this.getPages().find(callback, thisArg);
  }

  findLastPage<Context>(callback: PageTest<Context>, thisArg?: Context): Page | undefined {
    return this.getPages().findLast(callback, thisArg);
  }

  getFilledPages(): Page[] {
    return this.pageGroups.flatMap((group) => group.getFilledPages());
  }

  getEmptyPages(): Page[] {
    return this.pageGroups.flatMap((group) => group.getEmptyPages());
  }

  /** The following pages of its size move up. Returns the empty page that fills their last place. */
  removePage(indexOrPage: Page | number): Page {
    return pageOrder.removePage(this, this.getPage(indexOrPage));
  }

  insertEmptyPage(indexOrReference: Page | number): Page {
    return this.insertPage(this.getPage(indexOrReference).cloneEmpty(), indexOrReference);
  }

  /** The reference and the following pages of its size move on, and the last of them is pushed out. */
  insertPage(newPage: Page, indexOrReference: Page | number): Page {
    pageOrder.insertPage(this, newPage, this.getPage(indexOrReference));
    return newPage;
  }

  movePage(source: Page | number, target: Page | number): void {
    pageOrder.movePage(this, this.getPage(source), this.getPage(target));
  }

  /** Lists for each place the page that goes there, or its present index. */
  replacePages(pagesOrIndices: readonly (Page | number)[]): void {
    pageOrder.replacePages(this, pagesOrIndices);
  }

  /**
   * The list may hold copies with the ids of the pages. Pages that it lacks are deleted, and empty
   * ones fill in before its last `endFixedItemsLength` entries. Returns the number of deleted pages.
   */
  rearrangePages(rearrangedPages: readonly Page[], endFixedItemsLength = 0): number {
    const deleted = this.getNumPages() - rearrangedPages.length;
    this.restructure(() => pageOrder.rearrangePages(this, rearrangedPages, endFixedItemsLength));
    return deleted;
  }

  /** The pages that the copies stand for, which take over their backgrounds. */
  getPagesForComposerRearrange(
    rearrangedPages: readonly Page[],
    compositionPages: readonly Page[],
  ): Page[] {
    return pageOrder.findOriginals(rearrangedPages, compositionPages);
  }

  isLocked(): boolean {
    return this.pageGroups.every((group) => group.isLocked());
  }

  isLockedWithSingleElement(): boolean {
    const counts = [this.pageGroups.length, this.getNumPages(), this.getPageElements().length];
    return counts.every((count) => count === 1) && this.isLocked();
  }

  // Elements

  /** Group by group, and within each from back to front by default. */
  getPageElements<Element extends PageElement = PageElement>(
    type?: PageElementClass<Element> | null,
    sorting?: PageElementOrder,
  ): Element[] {
    return this.pageGroups.flatMap((group) => group.getPageElements(type, sorting));
  }

  getEmptyPageElements(): PageElement[] {
    return this.pageGroups.flatMap((group) => group.getEmptyPageElements());
  }

  getPictureElements(sorting?: PageElementOrder): PictureElement[] {
    return this.getPageElements(PictureElement, sorting);
  }

  /** By default in the order in which a reader meets them. */
  getEmptyPictureElements(
    sorting: PageElementOrder = PageElementOrder.LEFT_TO_RIGHT,
  ): PictureElement[] {
    return this.getPictureElements(sorting).filter((element) => element.isEmpty());
  }

  getTextElements(): TextElement[] {
    return this.getPageElements(TextElement);
  }

  getEmptyTextElements(): TextElement[] {
    return this.pageGroups.flatMap((group) => group.getEmptyTextElements());
  }

  getOverflowTextElements(): TextElement[] {
    return this.getTextElements().filter((element) => element.isOverflow());
  }

  getElementById(id: string): PageElement | null {
    return findFirst(this.pageGroups, (group) => group.getElementById(id));
  }

  removeElements(elements: readonly PageElement[] = this.getPageElements()): void {
    for (const page of this.getPages()) page.removeElements(elements);
  }

  // Pictures

  /** Each picture in use once; of one that wraps another, the wrapped one. */
  getPictures(): Picture[] {
    return [...new Set(this.getPlacedPictures().map(getWrappedPicture))];
  }

  private getPlacedPictures(): Picture[] {
    return this.pageGroups.flatMap((group) => group.getPictures());
  }

  getPictureById(id: string): Picture | null {
    return findFirst(this.pageGroups, (group) => group.getPictureById(id));
  }

  /** Makes all elements that show one picture share one object, a hybrid one where there is one. */
  mergePictures(): void {
    const pictures = new Set(this.getPlacedPictures());
    const chosen = new Map<string, Picture>();
    for (const picture of pictures) {
      const id = picture.getId();
      if (!chosen.has(id) || picture instanceof HybridPicture) chosen.set(id, picture);
    }
    for (const picture of pictures) {
      const shared = chosen.get(picture.getId())!;
      if (shared !== picture) picture.replace(shared);
    }
  }

  normalizePictureReferences(): void {
    for (const element of this.getPictureElements()) element.normalizePictureReference();
  }

  // Layouts

  getPageLayoutProviders(): PageLayoutProvider[] {
    return [...this.options.pageLayoutProviders];
  }

  /** What the providers offer for a page, by default the first. */
  getPageLayoutGroups(page: Page | null = null): PageLayoutGroup[] {
    const groups: PageLayoutGroup[] = [];
    const subject = page ?? this.pageGroups[0]?.getPages()[0];
    if (subject === undefined) return groups;
    for (const provider of this.options.pageLayoutProviders) {
      provider.getPageLayoutGroups(subject, groups);
    }
    return groups;
  }

  setPageLayoutGroup(layoutGroup: PageLayoutGroup | null): void {
    for (const group of this.pageGroups) group.setPageLayoutGroup(layoutGroup);
  }

  /** The id that all pages share, or null. */
  getPageLayoutGroupId(): string | null {
    const ids = new Set(this.getPages().map((page) => page.getLayoutGroupId()));
    return ids.size === 1 ? [...ids][0] : null;
  }

  autoLayout(randomize = false): void {
    for (const group of this.pageGroups) group.autoLayout(null, randomize);
  }

  reapplyAutoLayout(): void {
    for (const group of this.pageGroups) group.reapplyAutoLayout();
  }

  /** The one source of numbers in [0, 1) for all placing and laying out in this design. */
  getRandomizer(): () => number {
    return this.randomizer;
  }

  setRandomizer(randomizer: () => number): void {
    this.randomizer = randomizer;
  }

  random(): number {
    return this.randomizer();
  }

  // Checks

  /** The resolution is in pixels per millimetre. */
  getPrintQuality(printResolution: number): PrintQuality {
    return this.cachedPrintQualities.get(printResolution);
  }

  getBadQualityPageElements(printResolution: number): PageElement[] {
    return this.pageGroups.flatMap((group) => group.getBadQualityPageElements(printResolution));
  }

  isUsingExternalResources(): boolean {
    return this.pageGroups.some((group) => group.isUsingExternalResources());
  }

  getValidationChecks(): readonly ValidationCheck[] {
    return [ValidationCheck.NoPicturesInComposition];
  }

  validate(validator: Validator): Validator {
    const check = ValidationCheck.NoPicturesInComposition;
    const isAsked = validator.resolveValidationChecks(this).includes(check);
    if (isAsked && this.getPlacedPictures().length === 0) validator.addFailure(check, this);
    for (const group of this.pageGroups) group.validate(validator);
    return validator;
  }
}
