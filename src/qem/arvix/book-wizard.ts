import { waitAtMost } from "@/nuvel/core/defer";
import type { Composition } from "../composition/model/composition";
import { getPageCounts } from "../composition/model/page-count";
import { ResourceKind } from "../records/design";
import { shrinkCoverTitle } from "./apply-arrangement";
import { Arranger, countInnerPages } from "./arranger";
import { PictureQuantity, Strategy, ThemePicture } from "./settings";

type Picture = nuvel.io.Picture;
type Package = qem.resources.Package;

/** Milliseconds. Each try to fit a title asks the server for an image. */
const LONGEST_WAIT_FOR_TITLE = 4000;

/** Collects the pictures, cover, theme and size of a book, and arranges it anew whenever they change. */
export class BookWizard {
  private readonly arranger = new Arranger(this);
  private composition: Composition | null = null;
  private pictures: readonly Picture[] = [];
  private coverPicture: Picture | null = null;
  private title = "";
  private themePictures: readonly ThemePicture[] = [];
  private theme: Package | null = null;
  private layouts: readonly qem.resources.PageLayout[] | null = null;
  /** Differs from the chosen theme while that loads, and after it has failed to. */
  private themeOfLayouts: Package | null = null;
  private failedTheme: Package | null = null;
  private layoutsPromise: Promise<unknown> | null = null;
  private strategy: Strategy = Strategy.AUTOMATIC;
  private pictureQuantity: PictureQuantity = PictureQuantity.FEW;
  private pageCount: number;
  private arranging: Promise<void> | null = null;
  /** Makes the title of the last arrangement smaller. */
  private fitting: Promise<void> | null = null;
  private due: "book" | "cover" | null = null;
  /** Whether the last arrangement of the pages has failed. */
  private isOutdated = false;
  private destroyed = false;

  constructor(private readonly compositionCartItem: qem.cart.CompositionCartItem) {
    this.pageCount = this.getPageCounts()[0] ?? 0;
    const former = compositionCartItem.getComposition() as Composition | null;
    compositionCartItem.createComposition().done((composition) => {
      // The shop may have chosen a theme, which can be a locked one.
      composition.setSelectedPackageUris(former?.getSelectedPackageUris() ?? []);
      this.composition ??= composition;
      this.pageCount ||= this.getPageCounts()[0];
      this.loadThemes();
      this.arrange();
    });
  }

  /** Chained layouts go over whole products, not single pages. */
  static getLayoutInfos(_composition: Composition | null, theme: Package) {
    const infos = theme.getResources(ResourceKind.PAGELAYOUT) as qem.resources.PageLayoutInfo[];
    return infos.filter((info) => !info.isChained());
  }

  onChangeThemePictures(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onChangeThemePictures");
  }

  onLoadingThemesStart(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onLoadingThemesStart");
  }

  /** Once for every start, also after a failure. */
  onLoadingThemesFinish(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onLoadingThemesFinish");
  }

  onChangeComposition(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onChangeComposition");
  }

  onArrangement(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onArrangement");
  }

  /** The design is still that of an earlier arrangement, or empty. */
  onArrangementFailed(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onArrangementFailed");
  }

  onDropPictures(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onDropPictures");
  }

  getCompositionCartItem(): qem.cart.CompositionCartItem {
    return this.compositionCartItem;
  }

  getComposition(): Composition | null {
    return this.composition;
  }

  getPictures(): readonly Picture[] {
    return this.pictures;
  }

  /** A picture that is taken out of the book leaves the cover too. */
  setPictures(pictures: readonly Picture[]): void {
    const isCover = (picture: Picture) => picture.getId() === this.coverPicture?.getId();
    if (this.pictures.some(isCover) && !pictures.some(isCover)) this.coverPicture = null;
    this.pictures = [...pictures];
    this.arrange();
  }

  getCoverPicture(): Picture | null {
    return this.coverPicture;
  }

  setCoverPicture(picture: Picture | null): void {
    this.coverPicture = picture;
    this.arrange();
  }

  getCoverTitle(): string {
    return this.title;
  }

  /** Only the cover changes: this is called for every key. */
  setCoverTitle(title: string): void {
    this.title = title;
    this.request("cover");
  }

  /** Of the book's pictures, those that found no place in it. */
  countMissingPictures(): number {
    const placed = new Set(this.composition?.getPictures().map((picture) => picture.getId()));
    return this.pictures.filter((picture) => !placed.has(picture.getId())).length;
  }

  getStrategy(): Strategy {
    return this.strategy;
  }

  getPictureQuantity(): PictureQuantity {
    return this.pictureQuantity;
  }

  getPageCount(): number {
    return this.pageCount;
  }

  /** A product without a choice has just the pages that it has. */
  getPageCounts(): number[] {
    const counts = this.getCompositionCartItemPageCounts();
    if (counts.length > 0 || !this.composition) return counts;
    return [countInnerPages(this.composition)];
  }

  getCompositionCartItemPageCounts(): number[] {
    return getPageCounts(this.compositionCartItem);
  }

  setStrategyAutomatic(): void {
    this.strategy = Strategy.AUTOMATIC;
    this.arrange();
  }

  setStrategyPictureQuantity(quantity: PictureQuantity): void {
    this.strategy = Strategy.PICTURE_COUNT;
    this.pictureQuantity = quantity;
    this.arrange();
  }

  setStrategyPageCount(pageCount: number): void {
    this.strategy = Strategy.PAGE_COUNT;
    this.pageCount = pageCount;
    this.arrange();
  }

  getThemePictures(): readonly ThemePicture[] {
    return this.themePictures;
  }

  getTheme(): Package | null {
    return this.theme;
  }

  loadThemes(): void {
    const { composition } = this;
    composition?.loadPackages().done((packages) => {
      if (composition !== this.composition || this.destroyed) return;
      const themes = packages
        .getOptionalPackages()
        .filter((theme) => BookWizard.getLayoutInfos(composition, theme).length > 0);
      this.theme = themes.length === 1 ? themes[0] : (this.theme ?? packages.getSelectedPackage());
      this.themePictures = themes.map((theme) => new ThemePicture(theme));
      this.onChangeThemePictures().trigger(null);
    });
  }

  setTheme(theme: Package): void {
    this.theme = theme;
    this.failedTheme = null;
    this.onLoadingThemesStart().trigger(null);
    const infos = BookWizard.getLayoutInfos(this.composition, theme);
    const loading: Promise<void> = Promise.all(infos.map((info) => info.loadResource()))
      .then((layouts) => {
        if (loading !== this.layoutsPromise) return;
        this.layouts = layouts;
        this.themeOfLayouts = theme;
        this.arrange();
      })
      .finally(() => {
        if (loading === this.layoutsPromise) {
          this.layoutsPromise = null;
          if (this.themeOfLayouts !== theme) this.failedTheme = theme;
        }
        this.onLoadingThemesFinish().trigger(null);
      });
    this.layoutsPromise = loading;
    loading.done();
  }

  hasThemeFailed(): boolean {
    return this.failedTheme !== null;
  }

  /** Loads the chosen theme again if that has failed: where it is locked, the user can't choose it anew. */
  retryTheme(): void {
    if (this.failedTheme) this.setTheme(this.failedTheme);
  }

  arrange(): void {
    this.request("book");
  }

  /** One arrangement runs at a time; all requests made meanwhile lead to one more. */
  private request(part: "book" | "cover"): void {
    if (!this.layouts || !this.composition) return;
    if (this.due !== "book") this.due = part;
    if (this.arranging) return;
    this.arranging = Promise.resolve()
      .then(() => this.runArrangement())
      .finally(() => {
        this.arranging = null;
        if (this.due) this.request(this.due);
      });
    this.arranging.done();
  }

  private async runArrangement(): Promise<void> {
    const { layouts, due } = this;
    this.due = null;
    if (!layouts || this.destroyed) return;
    if (due === "book" || this.isOutdated) await this.arrangePages(layouts);
    this.arranger.arrangeCover(layouts);
    if (this.due) return;
    this.announce();
    // The preview shows the cover as it will be printed.
    if (this.composition?.hasCover()) this.fitting = shrinkCoverTitle(this.composition);
  }

  private async arrangePages(layouts: readonly qem.resources.PageLayout[]): Promise<void> {
    const { themeOfLayouts: theme } = this;
    this.isOutdated = true;
    try {
      this.composition = await this.arranger.arrange(layouts);
      this.isOutdated = false;
    } catch (error) {
      if (!this.due && !this.destroyed) this.onArrangementFailed().trigger(null);
      throw error;
    }
    this.composition.setSelectedPackageUris(theme ? [theme.getUri()] : []);
  }

  private announce(): void {
    if (this.destroyed) return;
    this.onChangeComposition().trigger(null);
    this.onArrangement().trigger(null);
  }

  /**
   * Resolves when no theme loads, no arrangement runs and the title fits: only then may the cart item be saved or
   * edited.
   */
  async whenArranged(): Promise<void> {
    while (this.layoutsPromise || this.arranging)
      await Promise.allSettled([this.layoutsPromise, this.arranging]);
    if (this.fitting) await waitAtMost(this.fitting, LONGEST_WAIT_FOR_TITLE);
  }

  destroy(): void {
    this.destroyed = true;
  }

  isDestroyed(): boolean {
    return this.destroyed;
  }
}
