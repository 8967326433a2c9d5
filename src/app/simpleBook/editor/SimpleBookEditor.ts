import {
  ChangeDetectorRef,
  Component,
  type ElementRef,
  inject,
  NgZone,
  signal,
  viewChild,
  viewChildren,
} from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { BehaviorSubject, distinctUntilChanged, merge, Subscription } from "rxjs";
import { type Page, PageRestriction } from "@/composer/composition/Page";
import type { PictureElement } from "@/composer/composition/PictureElement";
import { ProductType } from "@/composer/composition/ProductType";
import { ValidationCheck, type Validator } from "@/composer/composition/Validator";
import { AutoLayoutProvider } from "@/composer/layoutProviders/AutoLayoutProvider";
import { View2D } from "@/composer/model/View2D";
import { HorizontalAlignment, VerticalAlignment } from "@/composer/screen/AlignToViewDirective";
import type { Picture } from "@/picture/Picture";
import type { DragDropDirective } from "@/vrx-ui/drag/DragDropDirective";
import type { ReorderInfo } from "@/vrx-ui/reorder/reorderInfo";
import { TOAST_DURATION } from "@/vrx-ui/toast/ToastConfig";
import { sleep } from "@/zirca/async";
import type { Point } from "@/zirca/math/Point";
import { ignoreGlue } from "@/zirca/undo/operation";
import { Element } from "@/zirca-ui/Element";
import { waitForFrame } from "@/zirca-ui/waitForFrame";
import { BackgroundsService } from "../../composer3/backgrounds/BackgroundsService";
import { BaseComposer3Editor } from "../../composer3/base/BaseComposer3Editor";
import {
  createEmptyPlacesQuestion,
  getPageOf,
  type OrderQuestion,
} from "../../composer3/base/orderQuestions";
import { Composer3Module } from "../../composer3/Composer3Module";
import { requireCartItem } from "../../composer3/core/Composer3Service";
import { PictureManagerService } from "../../composer3/pictureManager/PictureManagerService";
import { baseEditorStyles } from "../../composer3/subTemplates/baseEditorStyles";
import { chromeStyles } from "../../composer3/subTemplates/editorChrome";
import { elementWarningPopover } from "../../composer3/subTemplates/elementWarningPopover";
import { loadAllSubTemplates } from "../../composer3/subTemplates/subTemplates";
import { ListItemSizeConfiguration } from "../../composer3/viewPreview/ListItemSizeConfiguration";
import { ViewPreview } from "../../composer3/viewPreview/ViewPreview";
import { drawFirstPreview, getSpreadPreviewSize } from "../../project/firstPreview";
import { TrackingId } from "../../services/routing/TrackingId";
import { getInnerPages } from "../service/bookPages";
import { SimpleBookService } from "../service/SimpleBookService";
import { focusModeZoomThreshold } from "../settings";
import { findPageInOverview, makeRoom, placePictureOnPage } from "./pictureDrops";
import { RearrangeGrid } from "./rearrange/RearrangeGrid";
import { SimpleBookViewModel } from "./rearrange/SimpleBookViewModel";
import { simpleBookTemplate } from "./simpleBookTemplate";
import { ViewPreviewDragHandler } from "./ViewPreviewDragHandler";

const ORDER_CHECKS = [
  ValidationCheck.EmptyPage,
  ValidationCheck.WithoutPictures,
  ValidationCheck.EmptyText,
  ValidationCheck.EmptyPicture,
  ValidationCheck.BadPictureQuality,
  ValidationCheck.TextOutsidePage,
];

/** Milliseconds. */
const LABEL_DELAY = 300;
const POLLING_INTERVAL = 100;
/** The margins of a spread in the overview, in pixels. */
const SPREAD_MARGINS = 32;

/** The editor of photo books: an overview of all spreads, one open spread, or the pages being rearranged. */
@Component({
  selector: "simple-book-editor",
  imports: [Composer3Module, RearrangeGrid],
  template: loadAllSubTemplates() + elementWarningPopover + simpleBookTemplate,
  styles: [baseEditorStyles, chromeStyles],
  styleUrls: ["./spreads.css", "./SimpleBookEditor.css"],
  host: { "[attr.aria-busy]": "!isCanvasUsed()" },
})
export class SimpleBookEditor extends BaseComposer3Editor {
  static readonly trackingPageName = TrackingId.TENZO_SIMPLE_BOOK_EDITOR;

  protected override readonly activatedRoute = inject(ActivatedRoute);
  private readonly books = inject(SimpleBookService);
  private readonly backgrounds = inject(BackgroundsService);
  private readonly pictureManager = inject(PictureManagerService);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly zone = inject(NgZone);

  private readonly viewList = viewChild.required<ElementRef<HTMLElement>>("viewList");
  private readonly spreads = viewChildren<ElementRef<HTMLElement>>("spread");
  private readonly viewPreviews = viewChildren(ViewPreview);
  private readonly rearrangeGrid = viewChild(RearrangeGrid);

  readonly confirmLeaveMessage = nuvel.message("app.simpleBook.confirmLeave");
  override readonly hasOffers = false;
  readonly showOverview$ = new BehaviorSubject(true);
  readonly isOverviewShown = toSignal(this.showOverview$, { requireSync: true });
  /** Those that only an open spread has. They come and go a frame behind it: building them takes as long. */
  protected readonly areSpreadToolsShown = signal(false);
  readonly listItemSizeCfg = new ListItemSizeConfiguration({
    listItemPreferredSize: 350,
    listItemMaxSize: 512,
  });
  protected readonly previewSize = getSpreadPreviewSize();
  /** False until the spreads are on the screen: the canvas behind them takes longer than they do. */
  protected readonly isCanvasUsed = signal(false);
  protected readonly labelSide = VerticalAlignment.TOP;

  model: SimpleBookViewModel | null = null;
  viewDragHandler?: ViewPreviewDragHandler;
  canAddMorePictures = true;
  compositionHasAutoLayoutProvider = false;
  disabledTooltip = nuvel.message("app.simpleBook.addPictures.disabled.tooltip");
  listItemWidth = 350;
  listItemHeight = 175;
  viewPreviewsInitialLoadingDone = false;
  _editMode = false;
  /** However it ends, it keeps the new order, as its own button does. */
  private readonly rearranging: nuvel.ui.Layer = {
    sparesFields: true,
    end: () => {
      this.setEditMode(false);
      return "ended";
    },
  };
  /** Follows the edit mode, whose bar comes first. */
  isGridShown = false;
  rearrangeProcessing = false;
  doAutoSelectPageInView = true;
  previousViewIndex = -1;
  /** The place in its spread of the page that was selected last. */
  private selectedPlace = 0;
  readonly pageCountInfo = {
    label: "",
    horizontalAlign: HorizontalAlignment.CENTER as HorizontalAlignment,
    hidden: false,
    displayTimer: undefined as number | undefined,
  };

  protected overviewScrollTop = 0;
  private modelEvents = new Subscription();

  get views(): readonly View2D[] {
    return this.model?.views ?? [];
  }

  protected override get pageName(): string {
    return this.isOverviewShown() ? "" : this.pageCountInfo.label;
  }

  protected connectEvents(): void {
    // Its photos then travel while the screen is being built.
    this.listen(this.onCartItemSet$, drawFirstPreview);
    this.listen(this.onCartItemOptionChange$, () => this.updateAddMorePicturesButton());
    this.listen(this.onPageSelectionChange$, () => this.onPageSelectionChange());
    this.listen(this.onPicturesChange$, () => this.pictureManager.syncWithComposition());
    // In the wizard, a button of the same name puts them into the book.
    this.listen(this.pictureManager.onPicturesAdded$, () =>
      this.tell("app.simpleBook.picturesListed.toast"),
    );
    this.listen(this.onTextElementTap$, (element) => this.handleSelectionChange(element));
    this.listen(this.onPictureElementTap$, (element) => this.handleSelectionChange(element));
    this.listen(this.onStickerElementTap$, () => this.openStickerControls());
    // From the start: the canvas opens the cover behind the overview, and would fetch its photos large.
    this.listen(this.onSetView$, () => this.onSetView());
    this.listen(this.onCoverContentRemoved$, () => this.tell("app.simpleBook.coverRemoved.toast"));
  }

  protected onInit(): void {
    const frame = this.composer3Ui;
    if (this.composerConfig) this.composerConfig.lockedSelectionFrame = true;
    this.pictureManager.syncWithComposition();

    const { onResize } = Element.from(this.viewList().nativeElement);
    const resizing = onResize.subscribe(() => this.zone.run(() => this.updateListItemSize()));
    this.onDestroy$.subscribe(() => resizing.unsubscribe());
    this.leadBackTo(this.showOverview$);
    this.listen(this.showOverview$.pipe(distinctUntilChanged()), (isShown) =>
      this.handleShowOverview(isShown),
    );
    // A conversion that a phone's panel hasn't committed yet replaces the pages too.
    this.listen(
      merge(this.onTransactionManagerChange$, this.services.composer3Service.composition),
      () => this._editMode || this.updateViewListItems(),
    );
    this.listen(frame.isPortrait$, (isPortrait) => this.handleOrientation(isPortrait));
    this.listen(frame.onMobilePanelClose$, (confirmed) => {
      const isLayout = this.activeUIPanel?.identifier === "layoutSwitcher";
      if (confirmed && isLayout && this.isOverviewShown()) this.showLayoutUndoToast();
    });
    this.viewDragHandler = new ViewPreviewDragHandler(this, frame.isTouchDevice$.value);
    // The finger that has picked up a page began on the overview, which the browser would scroll with it.
    const holdStill = (event: TouchEvent) => this._editMode && event.preventDefault();
    this.zone.runOutsideAngular(() =>
      this.viewList().nativeElement.addEventListener("touchmove", holdStill, { passive: false }),
    );
    this.manageElementEditHandle();
  }

  protected override onDestroy(): void {
    nuvel.ui.layers.remove(this.rearranging);
    this.modelEvents.unsubscribe();
    clearTimeout(this.pageCountInfo.displayTimer);
  }

  private redraw(): void {
    if (!this.isDestroyed) this.changes.detectChanges();
  }

  private tell(messageKey: string): void {
    this.services.uiToaster.showSimpleMessageToast(nuvel.message(messageKey), TOAST_DURATION.LONG);
  }

  showLayoutUndoToast(): void {
    this.showUndoToast("app.simpleBook.layoutChanged.toast");
  }

  // The overview

  protected override async showDesign(): Promise<void> {
    const providers = this.project$.value?.getComposition().getPageLayoutProviders() ?? [];
    this.compositionHasAutoLayoutProvider = providers.some(
      (provider) => provider instanceof AutoLayoutProvider,
    );
    if (this.compositionHasAutoLayoutProvider) {
      this.disabledTooltip = nuvel.message("app.advancedBook.addPictures.disabled.tooltip");
    }
    await Promise.all([this.collectSpreads(), this.updateAddMorePicturesButton()]);
    // The canvas will open the cover first, and the tools must not change when it does.
    this.handleComposerViewChange(this.views[0]);
    this.services.loaderService.hideLoader();
    await waitForFrame();
    this.isCanvasUsed.set(true);
  }

  setShowOverviewMode(isShown: boolean): void {
    this.showOverview$.next(isShown);
  }

  private async removeSpreadTools(): Promise<void> {
    await waitForFrame();
    if (this.isOverviewShown()) this.areSpreadToolsShown.set(false);
  }

  private handleShowOverview(isShown: boolean): void {
    if (!this.activeUIPanel?.stayOpenWhenSwitchingViews) this.closeOpenPanels();
    if (!isShown) return;
    this.removeSpreadTools();
    const lastOpen = this.previousViewIndex;
    this.closeSpread();
    this.updateAddMorePicturesButton();
    this.redraw();
    this.updateListItemSize();
    this.scrollToSpread(lastOpen);
  }

  /** Unrecorded: it would be a step of its own, and end what can be redone. */
  private closeSpread(): void {
    ignoreGlue(this, () => this.unsetView());
    this.previousViewIndex = -1;
  }

  private scrollToSpread(index: number): void {
    this.spreads()[index]?.nativeElement.scrollIntoView({ block: "nearest", inline: "center" });
  }

  async updateViewListItems(): Promise<void> {
    await this.collectSpreads();
    this.updatePageCountInfo(true);
    await this.viewPreviewsLoadingFinished();
    this.viewPreviewsInitialLoadingDone = true;
  }

  private async collectSpreads(): Promise<void> {
    const cartItem = this.cartItem$.value;
    const views = await this.services.composer3Service.getPreviewViews(cartItem);
    const composition = this.project$.value?.getComposition();
    if (!cartItem || !composition) return;
    this.setModel(new SimpleBookViewModel(composition, [...views], this.listItemSizeCfg));
    this.updateListItemSize();
  }

  private setModel(model: SimpleBookViewModel): void {
    this.model = model;
    this.modelEvents.unsubscribe();
    this.modelEvents = merge(model.onDeletePages$, model.onMovePages$).subscribe(() => {
      if (model.mergedProduct) return;
      this.backgrounds.handlePageRearrange(model.reorderInfo as ReorderInfo<Page>);
    });
  }

  async viewPreviewsLoadingFinished(): Promise<void> {
    do await sleep(POLLING_INTERVAL);
    while (this.viewPreviews().some((preview) => preview.isLoading));
  }

  /** The list always has its scroll bar and the spreads their proportions, so one measurement is enough. */
  updateListItemSize(): void {
    const view = this.views.at(-1);
    if (this.isDestroyed || !this.isOverviewShown() || !view) return;
    const width = this.viewList().nativeElement.clientWidth;
    if (width === 0) return;
    this.listItemWidth = this.listItemSizeCfg.calculateBestItemSize(width, SPREAD_MARGINS);
    this.listItemHeight = (this.listItemWidth * view.getHeight()) / view.getWidth();
  }

  protected reportAddedPages(count: number): void {
    this.books.showUpgradeNotification(count, requireCartItem(this.cartItem$.value).getPrice());
  }

  // One spread

  async handleClickOnViewInOverviewMode(
    index: number,
    tap: { readonly clientX: number },
  ): Promise<void> {
    if (this.isMobilePanelOpen$.value || this._editMode) return;
    // Before the overview shrinks to the strip.
    const preview = this.spreads()[index].nativeElement.getBoundingClientRect();
    if (this.isOverviewShown()) {
      this.setShowOverviewMode(false);
      this.redraw();
      this.scrollToSpread(index);
      // The strip comes first: the canvas takes longer, and fades in later anyway.
      await waitForFrame();
      if (this.isOverviewShown() || this.isDestroyed) return;
    }
    this.zone.run(() => this.openSpread(index, tap, preview));
  }

  private openSpread(index: number, tap: { readonly clientX: number }, preview: DOMRect): void {
    this.doAutoSelectPageInView = false;
    try {
      this.areSpreadToolsShown.set(true);
      ignoreGlue(this, () => {
        this.composerEditor?.setViewIndex(index);
        this.redraw();
        this.selectAndZoomClickedPage(this.views[index], tap, preview);
      });
      this.scrollToSpread(index);
    } finally {
      this.doAutoSelectPageInView = true;
    }
  }

  selectAndZoomClickedPage(
    view: View2D,
    tap: { readonly clientX: number },
    preview: DOMRect,
  ): void {
    const editor = this.composerEditor;
    const pages = view.getPages();
    const page = tap.clientX < preview.left + preview.width / 2 ? pages[0] : pages.at(-1);
    if (!editor || !page) return;
    if (this.composer3Ui.isPortrait()) {
      if (pages.length > 1) editor.zoomToPage(page, true);
      else this.resetComposerZoom();
    }
    editor.setSelectedPage(page);
    this.updatePageCountInfo();
  }

  private async onSetView(): Promise<void> {
    const index = this.getCurrentViewIndex();
    if (this.isOverviewShown()) {
      // A conversion or an undo has opened a spread behind the overview, and must end first.
      await Promise.resolve();
      if (index >= 0 && this.isOverviewShown() && !this.isDestroyed) this.closeSpread();
      return;
    }
    if (index < 0) return;
    if (!this.activeUIPanel?.stayOpenWhenSwitchingViews && index !== this.previousViewIndex) {
      if (this.activeUIPanel?.identifier !== "optionsSelector") this.closeOpenPanels();
    }
    this.autoSelectPageInView();
    this.updatePageCountInfo();
    // The same spread in another format, where the open page lies elsewhere.
    if (index === this.previousViewIndex && this.composer3Ui.isPortrait()) this.zoomSelectedPage();
    this.previousViewIndex = index;
    this.scrollToSpread(index);
  }

  /**
   * Turning forward leads to the left page, turning back to the right one. An option or an undo step may bring the same
   * spread with other pages, of which none is selected.
   */
  autoSelectPageInView(): void {
    const view = this.composerEditor?.getView();
    if (!this.doAutoSelectPageInView || this.composer3Ui.isPortrait()) return;
    if (!(view instanceof View2D)) return;
    const turned = this.getCurrentViewIndex() - this.previousViewIndex;
    const place = turned === 0 ? this.selectedPlace : turned > 0 ? 0 : -1;
    const page = view.getPages().at(place);
    if (page) this.composerEditor?.setSelectedPage(page);
  }

  getCurrentViewIndex(): number {
    return this.composerEditor?.getViewIndex() ?? -1;
  }

  private onPageSelectionChange(): void {
    const editor = this.composerEditor;
    const page = editor?.getSelectedPage();
    if (editor && page) this.selectedPlace = editor.getViewPages().indexOf(page);
    this.deselectElementsInFocusMode();
    this.updatePageCountInfo();
  }

  /** What is selected on the other page is out of sight while one page fills the screen. */
  private deselectElementsInFocusMode(): void {
    const editor = this.composerEditor;
    const page = editor?.getSelectedPage();
    if (!editor || !page || editor.getZoom() < focusModeZoomThreshold) return;
    const selected = editor.getSelectedElements();
    const inSight = selected.filter((element) => element.isInPage() && element.getPage() === page);
    if (inSight.length < selected.length) editor.setSelectedElements(inSight);
  }

  private async handleOrientation(isPortrait: boolean): Promise<void> {
    if (!isPortrait) {
      this.enablePageSelection();
      this.resetComposerZoom();
      return;
    }
    this.disablePageSelection();
    if (this.isOverviewShown()) return;
    await sleep();
    if (!this.isDestroyed) this.zoomSelectedPage();
  }

  zoomSelectedPage(): void {
    const editor = this.composerEditor;
    const page = this.targetPage;
    if (editor && page) {
      ignoreGlue(this, () => {
        editor.setZoom(editor.getIdealPageZoom());
        editor.zoomToPage(page, true);
        editor.setSelectedPage(page);
      });
    }
    this.updatePageCountInfo(true);
  }

  resetComposerZoom(): void {
    ignoreGlue(this, () => this.composerEditor?.setZoom(1));
    this.updatePageCountInfo(true);
  }

  /** Zoomed in, the label waits for the page to have slid into place. */
  updatePageCountInfo(skipSetToHidden = false): void {
    const { composerEditor: editor, model, targetPage: page, pageCountInfo: info } = this;
    const index = this.getCurrentViewIndex();
    if (!editor || !model?.views[index] || model.composition !== editor.getComposition()) return;
    const isCover = model.isViewWithCover(index);
    if (isCover || !page || editor.getZoom() <= 1) {
      const label = model.getPageLabelForView(index);
      info.horizontalAlign = HorizontalAlignment.CENTER;
      info.label = isCover ? label : nuvel.message("app.simpleBook.pageCount", label);
      return;
    }
    info.label = nuvel.message("app.simpleBook.pageCount", model.getPageNumber(page));
    info.horizontalAlign =
      page.getX() === 0 ? HorizontalAlignment.ONE_QUARTER : HorizontalAlignment.THREE_QUARTERS;
    if (!skipSetToHidden) info.hidden = true;
    clearTimeout(info.displayTimer);
    info.displayTimer = window.setTimeout(() => {
      info.hidden = false;
      info.displayTimer = undefined;
    }, LABEL_DELAY);
  }

  /** A sticker has no panel, so that of the element selected before must go. */
  private openStickerControls(): void {
    this.closePictureEditorPanels();
    this.closeTextEditorPanels();
  }

  // Rearranging

  async setEditMode(enabled: boolean): Promise<void> {
    if (enabled) {
      this.enterEditMode();
      // With many pages, the grid takes longer than a press may.
      await waitForFrame();
      if (this._editMode && !this.rearrangeProcessing) this.beginRearranging();
      return;
    }
    if (this.rearrangeProcessing) return;
    const grid = this.rearrangeGrid();
    // First, since only the spreads in sight are drawn and waited for.
    this.viewList().nativeElement.scrollTop = grid?.getCurrentScrollTop() ?? 0;
    grid?.freeze();
    try {
      this.pendingEdit = this.closeRearrangeMode();
      await this.pendingEdit;
    } finally {
      this._editMode = this.isGridShown = false;
      nuvel.ui.layers.remove(this.rearranging);
    }
  }

  private enterEditMode(): void {
    if (this._editMode) return;
    this.closeOpenPanels();
    this.setShowOverviewMode(true);
    this._editMode = true;
    nuvel.ui.layers.add(this.rearranging);
    this.redraw();
  }

  beginRearranging(): void {
    if (this.isGridShown || this.isDestroyed) return;
    this.zone.run(() => {
      this.enterEditMode();
      this.overviewScrollTop = this.viewList().nativeElement.scrollTop;
      this.isGridShown = true;
      this.redraw();
    });
  }

  /** The new order and the smaller page count are one undo step. */
  async closeRearrangeMode(): Promise<void> {
    const { loaderService } = this.services;
    loaderService.showC3Loader();
    this.rearrangeProcessing = true;
    let deletedPages = 0;
    const result = this.model?.onCompositionUpdated$.subscribe((count) => {
      deletedPages = count;
    });
    try {
      // The overview notices which spreads are in sight.
      await waitForFrame();
      await this.model?.updateComposition();
      await this.adjustPageCountToFittingStep(deletedPages);
    } finally {
      result?.unsubscribe();
      this.commit();
      await this.updateViewListItems().finally(() => {
        this.rearrangeProcessing = false;
        loaderService.hideLoader();
      });
    }
  }

  async adjustPageCountToFittingStep(deletedPages: number): Promise<void> {
    const cartItem = this.cartItem$.value;
    const composition = this.project$.value?.getComposition();
    if (deletedPages <= 0 || !cartItem || !composition) return;
    const count = getInnerPages(composition).length - deletedPages;
    await this.books.setPageCountToNeeded(cartItem, count, false);
    this.updateAddMorePicturesButton();
  }

  getDraggableElementForDraggingInitiatedInView(
    previewIndex: number,
    preview: DOMRect,
    start: { readonly x: number },
  ): DragDropDirective | undefined {
    const index = this.model?.getDraggableIndex(previewIndex, preview, start) ?? -1;
    return this.rearrangeGrid()?.draggables()[index];
  }

  /** While pages are rearranged, the keys must not reach the book or its history. */
  override handleKey(event: KeyboardEvent): boolean {
    if (!this._editMode) return super.handleKey(event);
    const key = event.ctrlKey || event.metaKey ? event.key.toLowerCase() : "";
    const history = this.model?.rearrangeTransactionManager;
    if (!history || this.rearrangeProcessing || (key !== "z" && key !== "y")) return false;
    const isRedo = key === "y" || event.shiftKey;
    this.zone.run(() => {
      if (isRedo && history.canRedo()) history.redo();
      else if (!isRedo && history.canUndo()) history.undo();
    });
    return true;
  }

  // Pictures

  async updateAddMorePicturesButton(): Promise<void> {
    const cartItem = this.cartItem$.value;
    if (cartItem) this.canAddMorePictures = await this.books.canAddMorePictures(cartItem);
  }

  async addMorePictures(): Promise<void> {
    const cartItem = this.cartItem$.value;
    if (!cartItem || !this.canAddMorePictures || this.books.processAddedPictures$.value) return;
    const [first] = await this.books.addPictures(cartItem);
    this.updateAddMorePicturesButton();
    await this.updateViewListItems();
    const showsFirst = (view: View2D) =>
      view.getPages().some((page) => page.getPictureById(first.getId()));
    if (first) this.scrollToSpread(this.views.findLastIndex(showsFirst));
  }

  override addPictureElementsToTargetPage(): Promise<void> {
    const isOpen = this.targetPage?.isAllowed(PageRestriction.ADD_PICTURES) ?? false;
    return super.addPictureElementsToTargetPage(isOpen);
  }

  /** Nothing may end up on top of the photo that the page has already. */
  protected override placePictures(page: Page, pictures: readonly Picture[]): PictureElement[] {
    if (makeRoom(page)) return super.placePictures(page, pictures);
    const editor = this.composerEditor;
    return pictures.flatMap(
      (picture) => (editor && placePictureOnPage(editor, picture, page)) ?? [],
    );
  }

  protected async placePicture(picture: Picture, position?: Point | null): Promise<void> {
    // With many photos the page's layout takes longer than a press may.
    await waitForFrame();
    if (!this.isDestroyed) this.zone.run(() => this.placePictureNow(picture, position));
  }

  private placePictureNow(picture: Picture, position?: Point | null): void {
    const isUnaimed = !position && this.isOverviewShown();
    const page = isUnaimed ? this.findFreePage() : this.getPageAtPosition(position);
    if (page) this.addPictureToPage(picture, page, position);
    if (!isUnaimed) return;
    if (page) this.scrollToSpread(this.views.findIndex((view) => view.getPages().includes(page)));
    else this.services.uiToaster.showFailureToast(nuvel.message("app.simpleBook.noFreePage.toast"));
  }

  /** The overview has no page that a double click could mean, so it takes the first that lacks a picture. */
  private findFreePage(): Page | undefined {
    const pages = this.project$.value?.getComposition().getPages();
    return pages?.find(
      (page) => this.books.isEmptyPage(page) || page.getEmptyPictureElements().length > 0,
    );
  }

  addPictureToPage(picture: Picture, page: Page, position?: Point | null): void {
    const editor = this.composerEditor;
    const element = editor && placePictureOnPage(editor, picture, page, position);
    if (!element) return;
    if (!this.isOverviewShown()) editor.setSelectedElement(element);
    this.commitOnDesktop();
  }

  getPageAtPosition(position?: Point | null): Page | null {
    const editor = this.composerEditor;
    const composition = editor?.getComposition();
    if (!editor || !composition) return null;
    if (!position) return editor.getTargetPage();
    if (this.isOverviewShown()) {
      return findPageInOverview(this.viewList().nativeElement, composition, position);
    }
    const isAtPosition = (page: Page) => editor.getPageBounds(page, "window").contains(position);
    return editor.getViewPages().find(isAtPosition) ?? null;
  }

  // Ordering

  protected override getOrderQuestions(): readonly OrderQuestion[] {
    const troubleshooting = this.askInOverview({
      checks: ORDER_CHECKS,
      ask: (validator) => this.openTroubleshooter(validator, true),
    });
    const productType = this.project$.value?.getComposition().getProductType();
    if (productType !== ProductType.SIMPLEBOOK) return [troubleshooting];
    const msgKey = "app.simpleBook.emptyPagesDialog.message";
    const emptyPlaces = createEmptyPlacesQuestion(this.services.composer3Service, msgKey);
    return [this.askInOverview(emptyPlaces), troubleshooting];
  }

  /** With the first page that the question is about in sight. */
  private askInOverview({ checks, ask }: OrderQuestion): OrderQuestion {
    return {
      checks,
      ask: async (validator) => {
        const scroll = () => setTimeout(() => this.scrollFirstBadItemIntoView(validator));
        this.setShowOverviewMode(true);
        scroll();
        const isAccepted = await ask(validator);
        // The closed question has given the focus back to the page that was open, and the list has scrolled there.
        scroll();
        return isAccepted;
      },
    };
  }

  private scrollFirstBadItemIntoView(validator: Validator): void {
    const badPages = new Set(validator.getFailures().map(({ source }) => getPageOf(source)));
    const isBad = (view: View2D) => view.getPages().some((page) => badPages.has(page));
    if (!this.isDestroyed) this.scrollToSpread(this.views.findIndex(isBad));
  }
}
