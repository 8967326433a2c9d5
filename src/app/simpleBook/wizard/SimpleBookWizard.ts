import {
  Component,
  ElementRef,
  inject,
  type OnDestroy,
  type OnInit,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute, type RouterStateSnapshot } from "@angular/router";
import type { Composition } from "@/composer/composition/Composition";
import type { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { sleep } from "@/zirca/async";
import { Composer3Module } from "../../composer3/Composer3Module";
import { SimpleBookRoutes } from "../../composer3/core/Composer3Service";
import { BaseServices } from "../../composer3/services/BaseServices";
import { ViewPreviewService } from "../../composer3/viewPreview/ViewPreviewService";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { TrackingId } from "../../services/routing/TrackingId";
import { ScreenLockOrientation } from "../../services/routing/WorkflowService";
import { focusFirstHeading } from "../../utils/focusFirstHeading";
import { TimeLogger } from "../../utils/TimeLogger";
import { BookInvitation } from "../BookInvitation";
import { getProductParameters } from "../bookRoutes";
import { MAX_DENSITY, PhotosManagerComponent } from "../photosManager/PhotosManagerComponent";
import { PhotosManagerService } from "../photosManager/PhotosManagerService";
import { DEFAULT_DENSITY, SimpleBookService } from "../service/SimpleBookService";
import { TUTORIAL_KEYS, TutorialService } from "../tutorial/TutorialService";
import { relayoutCoverTitle, writeTitle } from "./coverTitle";
import { EditableBookTitle } from "./EditableBookTitle";

/** Milliseconds. */
const TOUR_DELAY = 1000;

/** Where a book begins: the user gives a title, pictures and a density, and sees the book that they make. */
@Component({
  selector: "simple-book-wizard",
  imports: [BookInvitation, Composer3Module, EditableBookTitle, PhotosManagerComponent],
  templateUrl: "./SimpleBookWizard.html",
  styleUrl: "./SimpleBookWizard.css",
})
export class SimpleBookWizard implements OnInit, OnDestroy {
  static readonly trackingPageName = TrackingId.TENZO_BOOK_WIZARD;

  protected readonly services = inject(BaseServices);
  protected readonly photos = inject(PhotosManagerService);
  private readonly books = inject(SimpleBookService);
  private readonly tutorial = inject(TutorialService);
  private readonly previews = inject(ViewPreviewService);
  private readonly route = inject(ActivatedRoute);
  private readonly isLargeLandscape$ = inject(CssUtilsService).isMediumLandscape$;

  private readonly titleHighlightElement = viewChild("title", { read: ElementRef });
  private readonly pictureManagerHighlightElement = viewChild("sidebar", { read: ElementRef });
  private readonly pictureManagerButtonHighlightElement = viewChild("photosButton", {
    read: ElementRef,
  });
  private readonly densitySlider = viewChild("densityControl", { read: ElementRef });

  readonly multiViewPageCount = 4;
  /** Pixels. */
  readonly defaultRenderSize = 768;
  protected readonly maxDensity = MAX_DENSITY;
  protected readonly isDesktop = toSignal(this.isLargeLandscape$, { requireSync: true });

  cartItem: CompositionCartItem | null = null;
  views: readonly View2D[] = [];
  viewMode: "multi" | "single" = "multi";
  currentIndex = 0;
  density = DEFAULT_DENSITY;
  coverAndSpineText = "";
  productName = "";
  coverDesignable = false;

  private isDestroyed = false;
  /** The customer has asked for pictures. */
  private hasBegun = false;
  private rebuilds: Promise<void> = Promise.resolve();
  private isRebuildWaiting = false;

  constructor() {
    this.isLargeLandscape$
      .pipe(takeUntilDestroyed())
      .subscribe((isLarge) => this.switchViewMode(isLarge ? "multi" : "single"));
    this.photos.onPicturesChanged$
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.updateCompositionWithPictureManager());
  }

  private get composition(): Composition | null {
    return this.services.composer3Service.compositionSnapshot;
  }

  ngOnInit(): void {
    const { loaderService, workflowService, composer3Service } = this.services;
    loaderService.showC3Loader();
    workflowService.lockScreen(ScreenLockOrientation.Unlocked);
    this.start()
      .catch((error) => {
        console.error("The book could not be started:", error);
        composer3Service.leaveFailedEditor(error);
      })
      .finally(() => loaderService.hideLoader());
  }

  private async start(): Promise<void> {
    const { composer3Service, cartItemService, router } = this.services;
    const timing = new TimeLogger("Wizard start", { disabled: true });
    const cartItem = composer3Service.getActiveCartItem();
    if (!cartItem) {
      const described = await cartItemService.getCartItemForActivatedRoute(this.route.snapshot);
      await router.navigate(["/simpleBook", getProductParameters(described)], { replaceUrl: true });
      return;
    }
    await composer3Service.setActiveCartItem(cartItem);
    timing.trace("project loaded");
    this.cartItem = cartItem;
    this.productName = cartItem.getProductName();
    this.coverDesignable = Boolean(this.composition?.getCoverPage());
    this.checkForTutorial();
    await this.updateCompositionWithPictureManager();
    // So far the customer has done nothing that could be lost.
    if (!this.hasPictures) (await cartItem.getProject()).resetLastModified();
    timing.printSummary();
  }

  ngOnDestroy(): void {
    this.isDestroyed = true;
    this.tutorial.endTutorial();
    this.services.confirmService.warnOfUnsavedWork(false);
    this.services.workflowService.setupDefaultScreenLock();
  }

  /** The router puts the URL back when the user stays. */
  async canDeactivate(
    _route: unknown,
    _state: unknown,
    next: RouterStateSnapshot,
  ): Promise<boolean> {
    const { composer3Service } = this.services;
    if (!this.cartItem || next.url.startsWith(SimpleBookRoutes.BOOK_EDITOR_URL)) return true;
    if (!(await composer3Service.checkProjectCanBeDeactivated())) return false;
    await composer3Service.setActiveCartItem(null);
    return true;
  }

  /** Going back from the editor must not lead here: the wizard would start another book. */
  protected async openEditor(): Promise<void> {
    await this.rebuilds;
    if (!this.cartItem) return;
    const address = [SimpleBookRoutes.BOOK_EDITOR_URL, getProductParameters(this.cartItem)];
    await this.services.router.navigate(address, { replaceUrl: true });
  }

  // The previews

  get currentPageRange(): number {
    return this.viewMode === "multi" ? this.multiViewPageCount : 1;
  }

  get currentRenderSize(): number {
    return this.defaultRenderSize * (this.viewMode === "multi" ? 1 : 2);
  }

  get gridColumnCount(): number {
    return Math.ceil(this.currentPageRange / 2);
  }

  get showPreviousButton(): boolean {
    return this.currentIndex > 0;
  }

  get showNextButton(): boolean {
    return this.currentIndex + this.currentPageRange < this.views.length;
  }

  protected get shownViews(): readonly View2D[] {
    return this.views.slice(this.currentIndex, this.currentIndex + this.currentPageRange);
  }

  switchViewMode(mode: "multi" | "single"): void {
    this.viewMode = mode;
    this.showView(this.currentIndex);
  }

  /** Together with the others of its group. */
  protected showView(index: number): void {
    this.currentIndex = index - (index % this.currentPageRange);
  }

  async updateViews(): Promise<void> {
    this.views = await this.services.composer3Service.getPreviewViews(this.cartItem);
    if (this.currentIndex >= this.views.length) this.showView(Math.max(0, this.views.length - 1));
  }

  // The book

  protected get hasPictures(): boolean {
    return this.photos.coverPictures.length + this.photos.pictures.length > 0;
  }

  protected get pageCount(): number {
    return this.cartItem ? this.books.getPageCountOptionValue(this.cartItem) : 0;
  }

  /** A customer who begins to add photos needs no more guidance. */
  async addPictures(): Promise<void> {
    const { loaderService } = this.services;
    this.hasBegun = true;
    if (this.tutorial.isTutorialNeeded(TUTORIAL_KEYS.PHOTOBOOK_WIZARD)) this.tutorial.endTutorial();
    try {
      const pictures = await this.books.getPicturesByDialog();
      if (pictures.length === 0) return;
      // The invitation that has asked for the first ones goes, and would take the focus along.
      if (!this.hasPictures) setTimeout(focusFirstHeading);
      this.photos.addPictures(pictures);
      await this.rebuilds;
      loaderService.showC3Loader();
      await this.previews.awaitViewPreviewLoading();
    } finally {
      loaderService.hideLoader();
    }
  }

  protected setDensity(density: number): void {
    this.density = density;
    this.updateCompositionWithPictureManager();
  }

  async setCoverAndSpineTexts(text: string): Promise<void> {
    this.coverAndSpineText = text;
    this.currentIndex = 0;
    this.cartItem?.setProjectName(text || this.cartItem.getProductName());
    if (this.composition) await writeTitle(this.composition, text);
  }

  /** One rebuild at a time; the one that waits serves all who ask meanwhile. */
  updateCompositionWithPictureManager(): Promise<void> {
    if (this.isRebuildWaiting) return this.rebuilds;
    this.isRebuildWaiting = true;
    this.rebuilds = this.rebuilds
      .then(() => {
        this.isRebuildWaiting = false;
        return this.rebuild();
      })
      .catch((error) => {
        console.error("The book could not be laid out:", error);
        this.services.uiToaster.showFailureToast(nuvel.message("app.tenzo.wizard.failed"));
      });
    return this.rebuilds;
  }

  private async rebuild(): Promise<void> {
    const { cartItem, composition, density } = this;
    if (!cartItem || !composition || this.isDestroyed) return;
    this.services.confirmService.warnOfUnsavedWork(this.hasPictures);
    const timing = new TimeLogger("Wizard rebuild", { disabled: true });
    this.services.loaderService.showC3Loader();
    composition.removeElements(composition.getPictureElements());
    composition.autoLayout();
    timing.trace("emptied");
    const coverPictures = [...this.photos.coverPictures];
    await this.books.addPicturesToComposition([...this.photos.pictures], cartItem, {
      coverPictures,
      density,
    });
    timing.trace("filled");
    // Another page count has made it another composition.
    if (this.composition) relayoutCoverTitle(this.composition);
    await this.updateViews();
    timing.printSummary();
  }

  /** The tour stays active, for the hint of the photos manager. */
  async checkForTutorial(): Promise<void> {
    const { tutorial } = this;
    if (!tutorial.isTutorialNeeded(TUTORIAL_KEYS.PHOTOBOOK_WIZARD)) return;
    await sleep(TOUR_DELAY);
    if (this.isDestroyed || this.hasBegun) return;
    const allowElementInteraction = this.isDesktop();
    const title = this.titleHighlightElement();
    const pictures = this.isDesktop()
      ? this.pictureManagerHighlightElement()
      : this.pictureManagerButtonHighlightElement();
    if (!title || !pictures) return;
    const text = (name: string) => nuvel.message(`app.tenzo.wizard.tutorial.${name}`);
    await tutorial.startTutorial(text("intro.title"), text("intro.message"));
    const steps = { title, density: this.densitySlider(), pictures };
    for (const [name, highlightedElement] of Object.entries(steps)) {
      if (!highlightedElement) continue;
      await tutorial.showTutorialForElement({
        highlightedElement,
        tutorialText: text(name),
        allowElementInteraction,
        isLast: name === "pictures",
      });
    }
    tutorial.setTutorialDone(TUTORIAL_KEYS.PHOTOBOOK_WIZARD);
  }
}
