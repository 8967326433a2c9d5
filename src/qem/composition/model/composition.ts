import { waitAtMost } from "@/nuvel/core/defer";
import type { OptionChoice } from "../../records/values";
import * as pictureChecks from "../checks/pictures";
import * as resourceChecks from "../checks/resources";
import type { Element } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import { Page, type PageRecord } from "../page/page";
import type { TextElement } from "../text/text-element";
import { applyFirstLayout } from "./first-layout";
import { CompositionPackages, loadPackage } from "./packages";
import * as pageCount from "./page-count";
import { readList, readNumber, readRecord } from "./stored-values";
import { View, type ViewRecord } from "./view";

type Picture = nuvel.io.Picture;

/** Milliseconds. A design can be ordered though the server draws no texts. */
const LONGEST_WAIT_FOR_TEXTS = 15_000;

export interface CompositionRecord {
  readonly id: string;
  readonly views: readonly ViewRecord[];
  readonly pages: readonly PageRecord[];
  readonly spineSize?: number | null;
  readonly selectedPackageUris?: readonly string[];
}

/**
 * A design of the older editor: pages in the order of the product, and the views that show them. Lengths are
 * millimetres and angles radians. What changes the page count resolves with the composition to go on with.
 */
export class Composition extends nuvel.Object {
  private readonly validator = new nuvel.validation.Validator();
  private readonly pagesById = new Map<string, Page>();
  private cartItem: qem.cart.CompositionCartItem | null = null;
  private packages: CompositionPackages | null = null;
  private loadingPackages: Promise<CompositionPackages> | null = null;
  private picturesUpdateDepth = 0;
  private hasPendingPicturesChange = false;
  private isUpdating = false;

  constructor(
    private readonly id: string,
    private readonly views: readonly View[],
    private readonly pages: readonly Page[],
    private readonly spineSize: number | null = null,
    private selectedPackageUris: readonly string[] = [],
  ) {
    super();
    for (const page of new Set(pages)) {
      this.pagesById.set(page.getId(), page);
      page.setComposition(this);
      page.onChanged().add(() => this.handlePageChange(page));
    }
    for (const view of views) {
      view.setComposition(this);
      for (const viewPage of view.getViewPages()) this.getPageById(viewPage.getPageId());
    }
    this.validator.onChanged().add(() => this.trigger("validationChanged"));
  }

  static fromObject(record: CompositionRecord): Composition {
    const { id, views, pages, spineSize, selectedPackageUris } = readRecord("composition", record);
    const read = Page.fromObjects(pages);
    // A page that two views show may be listed twice.
    const pagesById = new Map(read.map((page) => [page.getId(), page]));
    return new Composition(
      String(id),
      readList("views", views, View),
      read.map((page) => pagesById.get(page.getId())!),
      spineSize == null ? null : readNumber("spine size", spineSize),
      Array.from(selectedPackageUris ?? [], String),
    );
  }

  onPicturesChanged(): nuvel.ListenerList<Composition> {
    return nuvel.listOf(this, "onPicturesChanged");
  }

  onViewChanged(): nuvel.ListenerList<View> {
    return nuvel.listOf(this, "onViewChanged");
  }

  onElementRemoved(): nuvel.ListenerList<Element> {
    return nuvel.listOf(this, "onElementRemoved");
  }

  private handlePageChange(page: Page): void {
    for (const view of this.views) {
      if (view.getViewPages().some((viewPage) => viewPage.getPageId() === page.getId())) {
        this.onViewChanged().trigger(view.change());
      }
    }
    this.change();
  }

  triggerPicturesChanged(): void {
    this.hasPendingPicturesChange = this.picturesUpdateDepth > 0;
    if (!this.hasPendingPicturesChange) this.onPicturesChanged().trigger(this);
  }

  beginPicturesUpdate(): void {
    this.picturesUpdateDepth++;
  }

  endPicturesUpdate(): void {
    this.picturesUpdateDepth--;
    if (this.hasPendingPicturesChange) this.triggerPicturesChanged();
  }

  /** Makes many changes with one validation and one notice of changed pictures at their end. */
  update<T>(change: () => T): T {
    if (this.isUpdating) return change();
    this.isUpdating = true;
    this.validator.setBlocked(true);
    this.beginPicturesUpdate();
    try {
      return change();
    } finally {
      this.isUpdating = false;
      this.validator.validate(true).setBlocked(false);
      this.endPicturesUpdate();
    }
  }

  getId(): string {
    return this.id;
  }

  getValidator(): nuvel.validation.Validator {
    return this.validator;
  }

  /** Null for products without a spine. */
  getSpineSize(): number | null {
    return this.spineSize;
  }

  hasCartItem(): boolean {
    return this.getCartItem() !== null;
  }

  getCartItem(): qem.cart.CompositionCartItem | null {
    return this.cartItem?.isDestroyed() ? null : this.cartItem;
  }

  requireCartItem(): qem.cart.CompositionCartItem {
    const item = this.getCartItem();
    if (!item) throw new nuvel.IllegalStateError("The composition belongs to no cart item");
    return item;
  }

  /** Called by the item. Problems depend on its product. */
  setCartItem(cartItem: qem.cart.CompositionCartItem | null): void {
    this.cartItem = cartItem;
    this.validator.validate(true);
  }

  isCalendar(): boolean {
    return this.getCartItem()?.getProduct().isCalendar() ?? false;
  }

  countViews(): number {
    return this.views.length;
  }

  getView(index: number): View {
    const view = this.views[index];
    if (!view) throw new nuvel.IllegalArgumentError(`There is no view ${index}`);
    return view;
  }

  getViews(): readonly View[] {
    return this.views;
  }

  getLastView(): View {
    return this.getView(this.views.length - 1);
  }

  /** The largest width and the largest height of all views. */
  getMaxViewSize(): nuvel.Dimension {
    return nuvel.Dimension.max(nuvel.Dimension.EMPTY, ...this.views.map((view) => view.getSize()));
  }

  getPages(): readonly Page[] {
    return this.pages;
  }

  getPageCount(): number {
    return this.pages.length;
  }

  getPageById(id: string): Page {
    const page = this.pagesById.get(id);
    if (!page) throw new nuvel.IllegalArgumentError(`The composition has no page ${id}`);
    return page;
  }

  hasCover(): boolean {
    return this.views[0]?.isCover() ?? false;
  }

  hasEditableCover(): boolean {
    return this.hasCover() && this.pages[0].isApplyLayoutAllowed();
  }

  /** Whether facing pages are designed as one. */
  isMerged(): boolean {
    return this.pages.some((page) => page.isMerged());
  }

  /** Whether the other has the same pages in the same sizes. */
  isCompatibleTo(other: Composition): boolean {
    const getSizes = ({ pages }: Composition) => pages.map((page) => page.getSize());
    return nuvel.equals(getSizes(this), getSizes(other));
  }

  getPictureElements(): PictureElement[] {
    return [...this.pagesById.values()].flatMap((page) => page.getPictureElements());
  }

  getEmptyPictureElements(): PictureElement[] {
    return this.getPictureElements().filter((element) => element.isEmpty());
  }

  getTextElements(): TextElement[] {
    return [...this.pagesById.values()].flatMap((page) => page.getTextElements());
  }

  /** As often as they are shown. */
  getPictures(): Picture[] {
    return this.getPictureElements().flatMap((element) => element.getPicture() ?? []);
  }

  getRemotePictures(): Picture[] {
    return this.getPictures().filter((picture) => !picture.isLocal());
  }

  /** The elements keep their croppings. */
  replacePicture(oldPicture: Picture, newPicture: Picture): void {
    for (const element of this.getPictureElements()) {
      if (element.getPicture() === oldPicture) element.setPicture(newPicture, true);
    }
  }

  replacePictureId(oldId: string, newPicture: Picture): void {
    const picture = qem.io.HybridPicture.wrap(newPicture);
    for (const element of this.getPictureElements()) {
      if (element.getPicture()?.getId() === oldId) element.setPicture(picture, true);
    }
  }

  /** Copies the content of another composition's pages, which stay as they are. */
  fillPages(sources: readonly Page[], takeOver: boolean): this {
    const fill = (page: Page, source: Page) =>
      takeOver ? page.takeOver(source) : page.fill(source, false);
    this.update(() => {
      let count = Math.min(this.pages.length, sources.length);
      if (count > 0 && this.getLastView().isLastInner()) {
        const [page, source] = [this.getLastView().getPage(0), sources[sources.length - 1]];
        if (page.getSize().equals(source.getSize())) {
          fill(page, source);
          count--;
        }
        count = Math.min(count, this.pages.length - 1);
      }
      for (let i = 0; i < count; i++) fill(this.pages[i], sources[i]);
    });
    return this;
  }

  getSelectedPackageUris(): readonly string[] {
    return this.selectedPackageUris;
  }

  /** Once the packages are loaded, they are chosen through `selectPackage`. */
  setSelectedPackageUris(uris: readonly string[]): void {
    this.selectedPackageUris = uris;
  }

  async loadPackages(): Promise<CompositionPackages> {
    if (this.packages) return this.packages;
    const item = this.getCartItem();
    if (!item) return new CompositionPackages([], [], this);
    this.loadingPackages ??= this.createPackages(item).finally(() => {
      this.loadingPackages = null;
    });
    return this.loadingPackages;
  }

  private async createPackages(item: qem.cart.CompositionCartItem): Promise<CompositionPackages> {
    const settings = (await item.loadProductDefinition()).getPackageSettings();
    // They came with the definition, unless the connection failed then.
    const all = await Promise.all(settings.map((each) => loadPackage(each.getUri())));
    const getPackages = (areFixed: boolean) =>
      all.flatMap((each, i) => (each && settings[i].isAlwaysIncluded() === areFixed ? each : []));
    this.packages = new CompositionPackages(getPackages(true), getPackages(false), this);
    return this.packages;
  }

  /** Empty until the packages are loaded. */
  getOptionalPackages(): readonly qem.resources.Package[] {
    return this.packages?.getOptionalPackages() ?? [];
  }

  getSelectedPackage(): qem.resources.Package | null {
    return this.packages?.getSelectedPackage() ?? null;
  }

  async applyFirstLayout(): Promise<Composition> {
    await applyFirstLayout(this);
    return this;
  }

  isIncreasePageCountAllowed(): boolean {
    const item = this.getCartItem();
    return item !== null && pageCount.getLargerPageCount(item) !== undefined;
  }

  /** Only products with a choice of page counts have views to spare. */
  isRemoveViewAllowed(): boolean {
    const item = this.getCartItem();
    return item !== null && pageCount.getPageCounts(item).length > 1;
  }

  increasePageCount(): Promise<Composition> {
    return pageCount.increasePageCount(this);
  }

  /** Empties the view at the index by moving the content from there one view towards the end. */
  insertView(index: number): Promise<Composition> {
    return pageCount.insertView(this, index);
  }

  removeView(index: number): Promise<Composition> {
    return pageCount.removeView(this, index);
  }

  /** When it fails, the cart item has its former options and composition. */
  changeOptions(options: OptionChoice): Promise<Composition> {
    return pageCount.changeOptions(this, options);
  }

  /**
   * Checks that the pictures are still there, and resolves whether any element has an error. With the texts it also finds out
   * which of them are cut off, also on pages that nobody has seen.
   */
  async validatePictures(withTexts = false): Promise<boolean> {
    await Promise.all([
      this.validateServerPictures(),
      this.validatePlUploadPictures(),
      withTexts && this.validateTexts(),
    ]);
    return this.getPages().some((page) => page.getElements().some((each) => each.getError()));
  }

  private async validateTexts(): Promise<void> {
    const texts = this.getTextElements().map((text) => text.findOverflow());
    await waitAtMost(Promise.all(texts), LONGEST_WAIT_FOR_TEXTS);
  }

  /** Resolves whether an element has lost its picture. */
  validateServerPictures(): Promise<boolean> {
    return pictureChecks.validateServerPictures(this);
  }

  /** Resolves whether a chosen file is no longer there. */
  validatePlUploadPictures(): Promise<boolean> {
    return pictureChecks.validateUploaderPictures(this);
  }

  /** Marks the elements that show one of them, emptied unless it is the device's; returns whether there were any. */
  updateUnloadablePictureElements(ids: readonly string[]): boolean {
    return pictureChecks.removePictures(this, ids);
  }

  /** Of the pictures and text images that the device keeps. */
  getLocalPictureIds(): string[] {
    return pictureChecks.getLocalPictureIds(this);
  }

  /** Rejects when the server can't tell. */
  areResourcesMissing(): Promise<boolean> {
    return resourceChecks.areResourcesMissing(this);
  }

  async removeMissingResources(): Promise<Composition> {
    await resourceChecks.removeMissingResources(this);
    return this;
  }

  /** The copy knows the same cart item, which goes on holding this composition. */
  clone(): Composition {
    const copies = new Map([...this.pagesById].map(([id, page]) => [id, page.clone()]));
    const copy = new Composition(
      this.id,
      this.views.map((view) => view.clone()),
      this.pages.map((page) => copies.get(page.getId())!),
      this.spineSize,
      this.selectedPackageUris,
    );
    copy.setCartItem(this.getCartItem());
    return copy;
  }

  toObject(): CompositionRecord {
    return {
      id: this.id,
      views: this.views.map((view) => view.toObject()),
      pages: this.pages.map((page) => page.toObject()),
      spineSize: this.spineSize,
      selectedPackageUris: this.selectedPackageUris,
    };
  }
}
