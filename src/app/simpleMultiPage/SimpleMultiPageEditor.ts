import { Component, ElementRef, inject, signal, viewChild, viewChildren } from "@angular/core";
import { ActivatedRoute } from "@angular/router";
import { BehaviorSubject, delay, EMPTY, merge, switchMap } from "rxjs";
import type { PictureElement } from "@/composer/composition/PictureElement";
import type { View } from "@/composer/model/View";
import { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { sleep } from "@/zirca/async";
import type { TransactionMarker } from "@/zirca/undo/Transaction";
import { Element } from "@/zirca-ui/Element";
import { BaseComposer3Editor } from "../composer3/base/BaseComposer3Editor";
import { createEmptyPlacesQuestion, type OrderQuestion } from "../composer3/base/orderQuestions";
import { Composer3Module } from "../composer3/Composer3Module";
import { baseEditorStyles } from "../composer3/subTemplates/baseEditorStyles";
import { chromeStyles } from "../composer3/subTemplates/editorChrome";
import { elementWarningPopover } from "../composer3/subTemplates/elementWarningPopover";
import { loadAllSubTemplates } from "../composer3/subTemplates/subTemplates";
import { ListItemSizeConfiguration } from "../composer3/viewPreview/ListItemSizeConfiguration";
import { ViewPreview } from "../composer3/viewPreview/ViewPreview";
import { TrackingId } from "../services/routing/TrackingId";
import {
  addMissingPlaces,
  itemCountOptionName,
  SimpleMultiPageService,
} from "./SimpleMultiPageService";
import { simpleMultiPageStyles, simpleMultiPageTemplate } from "./simpleMultiPageTemplate";

/** A scroll bar that comes and goes with the size of the items must not keep them changing. */
const MAX_SIZING_PASSES = 3;

/** The editor of sets such as cards: an overview of all filled items, from which one at a time is opened. */
@Component({
  selector: "simple-multi-page-editor",
  imports: [Composer3Module],
  template: loadAllSubTemplates() + elementWarningPopover + simpleMultiPageTemplate,
  styles: [baseEditorStyles, chromeStyles, simpleMultiPageStyles],
})
export class SimpleMultiPageEditor extends BaseComposer3Editor {
  static readonly trackingPageName = TrackingId.TENZO_SIMPLE_MULTI_PAGE_EDITOR;

  protected override readonly activatedRoute = inject(ActivatedRoute);
  private readonly simpleMultiPageService = inject(SimpleMultiPageService);
  private readonly viewList = viewChild.required<ElementRef<HTMLElement>>("viewList");
  private readonly viewPreviews = viewChildren(ViewPreview);
  private listItemSizeCfg?: ListItemSizeConfiguration;

  readonly confirmLeaveMessage = nuvel.message("app.multiPageSimple.confirmLeave");
  override framesEnabled = false;
  readonly showOverview$ = new BehaviorSubject(true);
  /** The preview views that are not empty. */
  readonly views = signal<readonly View2D[]>([]);
  /** No place is free, and the set can't grow. */
  readonly itemLimitReached = signal(false);
  readonly listItemWidth = signal(175);
  readonly listItemHeight = signal(175);
  listSelectionActive = false;

  get viewIndex(): number {
    return this.composerEditor?.getViewIndex() ?? -1;
  }

  get viewCount(): number {
    return this.composerEditor?.getViewCount() ?? 0;
  }

  protected override get pageName(): string {
    if (this.showOverview$.value) return "";
    return nuvel.message("app.multiPageSimple.item", this.viewIndex + 1, this.viewCount);
  }

  protected connectEvents(): void {
    this.listen(merge(this.onCartItemSet$, this.onCartItemOptionChange$), () =>
      this.updateOverview(),
    );
    // An option may bring more cards.
    const compositions$ = this.project$.pipe(
      switchMap((project) => project?.observeComposition() ?? EMPTY),
    );
    this.listen(compositions$, addMissingPlaces);
    this.listen(merge(this.onPictureElementTap$, this.onTextElementTap$), (element) =>
      this.handleSelectionChange(element),
    );
  }

  protected onInit(): void {
    const { composer3Ui: frame } = this;
    const isSmall = frame.isSmallLandscape$.value || frame.isSmallPortrait$.value;
    this.listItemSizeCfg = new ListItemSizeConfiguration({
      listItemPreferredSize: isSmall ? 175 : 235,
      listItemMaxSize: 350,
      minColumns: 2,
    });
    const resizes = Element.from(this.viewList().nativeElement).onResize.subscribe(() =>
      this.updateListItemSize(true),
    );
    this.onDestroy$.subscribe(() => resizes.unsubscribe());

    this.listen(this.onTransactionManagerChange$, () => this.updateOverview());
    this.leadBackTo(this.showOverview$);
    this.listen(this.showOverview$, (isOverview) => this.handleShowOverview(isOverview));
    // The canvas is still busy with the view when it reports it.
    this.listen(this.onSetView$.pipe(delay(0)), () =>
      this.onSetView(this.composerEditor?.getView()),
    );
    this.listen(frame.onMobilePanelClose$, (confirmed) => {
      const isLayouts = this.activeUIPanel?.identifier === "layoutSwitcher";
      if (confirmed && isLayouts && this.showOverview$.value && this.canUndo()) {
        this.showUndoToast("app.multiPageSimple.overview.layoutAction.toast");
      }
    });
    this.listen(frame.onPanelOpen$, ({ identifier }) => {
      const picture = identifier === "croppingEditor" && this.getWorkflowPictureElement();
      if (picture) this.composerEditor?.setSelectedElement(picture);
    });
    this.manageElementEditHandle();
    this.disablePageSelection();
    if (this.composerConfig) this.composerConfig.lockedSelectionFrame = true;

    this.resetTransactionStack();
    this.updateOverview();
  }

  // The overview and the single item

  setShowOverviewMode(isOverview: boolean): void {
    if (isOverview !== this.showOverview$.value) this.showOverview$.next(isOverview);
  }

  openView(preview: View2D): void {
    const editor = this.composerEditor;
    if (!editor || this.isMobilePanelOpen$.value) return;
    const [page] = preview.getPages();
    const view = editor
      .getViews()
      .find((each) => each instanceof View2D && each.getPages().includes(page));
    this.setShowOverviewMode(false);
    this.withoutUndo(() => editor.setView(view ?? null));
  }

  turnTo(viewIndex: number): void {
    this.composerEditor?.setViewIndex(viewIndex);
  }

  /** Without a view on the canvas, layouts and backgrounds go to all items. */
  private handleShowOverview(isOverview: boolean): void {
    this.listSelectionActive = false;
    if (!this.activeUIPanel?.stayOpenWhenSwitchingViews) this.closeOpenPanels();
    if (!isOverview) return;
    this.composerEditor?.setSelectedElement(null);
    this.withoutUndo(() => this.unsetView());
    this.updateListItemSize();
  }

  private onSetView(view: View | null | undefined): void {
    if (!view) return;
    // A changed option or an undo step has made the canvas show something behind the overview.
    if (this.showOverview$.value) this.withoutUndo(() => this.unsetView());
    // Nobody can select a page here, and the backgrounds need one.
    else if (view instanceof View2D && !this.composerPreviewMode) {
      this.composerEditor?.setSelectedPage(view.getPages()[0]);
    }
  }

  /** Undo turns back to the item that it changes, but neither enters nor leaves the overview. */
  private withoutUndo(switchView: () => void): void {
    this.transactionManager?.setIgnoreGlue(true);
    try {
      switchView();
    } finally {
      this.transactionManager?.setIgnoreGlue(false);
    }
  }

  private getWorkflowPictureElement(): PictureElement | undefined {
    return this.singleSelectedPictureElement ?? this.targetPage?.getPictureElements()[0];
  }

  private async updateOverview(): Promise<void> {
    await Promise.all([this.updateViewListItems(), this.updateAddMorePicturesButton()]);
  }

  async updateViewListItems(): Promise<void> {
    const item = this.cartItem$.value;
    if (!item) return;
    this.views.set(await this.simpleMultiPageService.getFilledViews(item));
    this.updateListItemSize();
  }

  async updateAddMorePicturesButton(): Promise<void> {
    const item = this.cartItem$.value;
    if (!item) return;
    const { composer3Service } = this.services;
    const emptyCount = await composer3Service.getEmptyPicturesCount(item);
    const itemCountSteps = composer3Service.getSortedValidItemCounts(item, itemCountOptionName);
    const itemCount = this.simpleMultiPageService.getItemCount(item);
    const isLargest = !itemCountSteps.some((step) => step > itemCount);
    this.itemLimitReached.set(emptyCount === 0 && isLargest);
  }

  async updateListItemSize(isResize = false): Promise<void> {
    for (let pass = 1; pass <= MAX_SIZING_PASSES; pass++) {
      // The list is drawn meanwhile.
      await sleep();
      if (this.isDestroyed || !this.showOverview$.value) return;
      const sizes = this.listItemSizeCfg;
      const list = Element.from(this.viewList().nativeElement);
      const item = list.querySelector("ui-selection-list-item");
      const [preview] = this.viewPreviews();
      if (!sizes || !item || !preview || list.getWidth() === 0) return;

      const hasScrollBar =
        pass === MAX_SIZING_PASSES || sizes.getCurrentScrollBarVisibility(list, isResize);
      this.listItemWidth.set(sizes.getListItemSize(list, hasScrollBar, item));
      this.listItemHeight.set(await sizes.getListItemHeight(preview, item));
      if (sizes.getCurrentScrollBarVisibility(list) === hasScrollBar) return;
    }
  }

  // Adding and deleting

  async addMorePictures(): Promise<void> {
    const item = this.cartItem$.value;
    const service = this.simpleMultiPageService;
    if (!item || this.itemLimitReached() || service.processAddedPictures$.value) return;
    if ((await service.addPictures(item)) === 0) return;
    this.setShowOverviewMode(true);
    await this.updateViewListItems();
    await sleep();
    const list = this.viewList().nativeElement;
    list.scrollTo({ top: list.scrollHeight });
  }

  /** The indices are positions in `views`. */
  async deleteView(indices: readonly number[]): Promise<void> {
    const item = this.cartItem$.value;
    const history = this.transactionManager;
    if (!item || !history || indices.length === 0) return;
    this.services.loaderService.showC3Loader();
    try {
      await sleep();
      const marker = history.mark();
      await this.simpleMultiPageService.clearViewsAndMoveToEnd(item, indices);
      // Before the toast opens, which closes with the next change of the history.
      history.commit();
      const message = nuvel.message(
        "app.multiPageSimple.overview.deleteAction.toast",
        indices.length,
      );
      this.offerUndo(message, () => this.undoDelete(marker));
      await this.updateViewListItems();
    } finally {
      this.services.loaderService.hideLoader();
    }
  }

  undoDelete(marker: TransactionMarker): void {
    if (this.isDestroyed) return;
    this.transactionManager?.rollback(marker);
    this.updateOverview();
  }

  // Ordering

  /** An offer before the order may have brought more cards. Whoever goes back wants to fill them. */
  override async askOrderQuestions(item: CompositionCartItem): Promise<boolean> {
    addMissingPlaces((await item.getProject()).getComposition());
    this.commit();
    const isAccepted = await super.askOrderQuestions(item);
    const current = this.cartItem$.value;
    // Taking over the item itself would end the undo history.
    if (item !== current && !isAccepted) await current?.setOptions(item.getOptions());
    return isAccepted;
  }

  protected override getOrderQuestions(): readonly OrderQuestion[] {
    const { composer3Service } = this.services;
    const quality: OrderQuestion = {
      checks: ["BadPictureQuality"],
      ask: (validator) => {
        this.setShowOverviewMode(true);
        this.scrollFirstBadItemIntoView();
        return composer3Service.openTroubleshooter(validator, true);
      },
    };
    const msgKey = "app.multiPageSimple.emptyPagesDialog.message";
    return [createEmptyPlacesQuestion(composer3Service, msgKey), quality];
  }

  private async scrollFirstBadItemIntoView(): Promise<void> {
    await sleep();
    const index = this.viewPreviews().findIndex((each) => each.warningIndicatorData.length > 0);
    const items = this.viewList().nativeElement.querySelectorAll("ui-selection-list-item");
    items[index]?.scrollIntoView({ block: "nearest" });
  }
}
