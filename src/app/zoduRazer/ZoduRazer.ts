/*
 * Runs the wall decor editor on top of the shared composer editor. Setting up a page makes sure
 * that the first page has a picture, selects it, and clears the undo stack. From then on
 * composition changes lead to lockFirstPicture, which decides what the user may do with that
 * picture. Whether one or several pictures are taken steers the tap handling, the picture chooser
 * and the automatic selection. A newly set cart item runs the setup again.
 */
import { Component, inject, signal } from "@angular/core";
import { ActivatedRoute } from "@angular/router";
import { delay, filter, merge } from "rxjs";
import type { PictureElement } from "@/composer/composition/PictureElement";
import { BaseComposer3Editor } from "../composer3/base/BaseComposer3Editor";
import type { OrderQuestion } from "../composer3/base/orderQuestions";
import { Composer3Module } from "../composer3/Composer3Module";
import { baseEditorStyles } from "../composer3/subTemplates/baseEditorStyles";
import { chromeStyles } from "../composer3/subTemplates/editorChrome";
import { elementWarningPopover } from "../composer3/subTemplates/elementWarningPopover";
import { loadAllSubTemplates } from "../composer3/subTemplates/subTemplates";
import { TrackingId } from "../services/routing/TrackingId";
import { lockFirstPicture } from "./pictureLock";
import { zoduRazerTemplate } from "./zoduRazerTemplate";

/** The editor of wall decor: one picture that fills the product, or a collage where the retailer allows it. */
@Component({
  selector: "zodu-razer",
  imports: [Composer3Module],
  template: loadAllSubTemplates() + elementWarningPopover + zoduRazerTemplate,
  styles: [baseEditorStyles, chromeStyles],
})
export class ZoduRazer extends BaseComposer3Editor {
  static readonly trackingPageName = TrackingId.TENZO_WALL_DECOR_EDITOR;

  protected override readonly activatedRoute = inject(ActivatedRoute);
  readonly confirmLeaveMessage = nuvel.message("app.zoduRazer.confirmLeave");
  readonly mainContentBackgroundImageUrl = this.services.urlResolver.resolve(
    "images/zodurazer/bgpattern.png",
  );
  /**
   * Read once, at construction, through the inherited services, so the base class must have set
   * those before these fields are initialised.
   */
  readonly isCollage = this.isToggleOn("multipleElementsPerPageAllowed");
  /**
   * Goes to true at the first pinch, and nothing in this class sets it back. The template hands it
   * to the pinch overlay.
   */
  readonly userHasPinched = signal(false);

  /** Also outside collage mode a product's own layouts may have several places. */
  get takesSeveralPictures(): boolean {
    return this.isCollage || this.pageHasLayouts;
  }

  /**
   * Looked up afresh on each use, since the project or its elements may have been replaced.
   * Undefined without a project or without a picture.
   */
  private get firstPictureElement(): PictureElement | undefined {
    return this.project$.value?.getComposition().getPictureElements()[0];
  }

  /**
   * Taps matter here only where several pictures are possible; with a single one,
   * keepPictureSelected looks after the selection.
   */
  protected connectEvents(): void {
    this.listen(this.onComposerConfigInitialize$, () => this.disablePageSelection());
    this.listen(merge(this.onPictureElementTap$, this.onTextElementTap$), () => {
      if (this.takesSeveralPictures) this.handleSelectionChange();
    });
  }

  protected onInit(): void {
    this.initPage();
    // Subscribed after initPage, which therefore applies the lock by itself instead of counting on
    // this listener.
    this.listen(this.onCompositionChange$, () => this.handleFirstPictureElement());
    this.manageElementEditHandle();
    // This subscription is made without listen, so it has to be ended by hand on destroy.
    const pinches = this.composerEditor?.onPinchStart.subscribe(() =>
      this.userHasPinched.set(true),
    );
    this.onDestroy$.subscribe(() => pinches?.unsubscribe());

    // Each waits a turn, in which the canvas finishes what it is doing or takes the other design.
    const changes$ = merge(
      this.onProductOptionChange$,
      this.onSetView$,
      this.onElementSelectionChange$,
    );
    this.listen(changes$.pipe(delay(0)), () => this.keepPictureSelected());
    // The filter stands behind the delay, so addToCartStarted is read a turn after the item was
    // set. Once adding to the cart has begun, the page is not set up again, which would also clear
    // the undo stack.
    const editedItems$ = this.onCartItemSet$.pipe(
      delay(0),
      filter(() => !this.addToCartStarted),
    );
    this.listen(editedItems$, () => this.initPage());
  }

  initPage(): void {
    const project = this.project$.value;
    // Must be read before the steps below, because adding or locking a picture can count as a
    // modification. A design that starts at 0 goes back to 0 at the end, while one that was
    // already edited keeps its time. Without a project this is false.
    const isUntouched = project?.getLastModified() === 0;
    const [page] = project?.getComposition().getPages() ?? [];
    if (page) {
      const picture = this.firstPictureElement ?? page.addPictureElement();
      this.handleFirstPictureElement();
      this.composerEditor?.setSelectedPage(page);
      this.composerEditor?.setSelectedElement(picture);
    }
    // Keeps the user from undoing the preparation, such as the picture that was just added.
    this.resetTransactionStack();
    // The preparation is nothing that the user would want to be asked about when leaving.
    if (isUntouched) project.resetLastModified();
  }

  handleFirstPictureElement(): void {
    const project = this.project$.value;
    // Undo and redo bring back the restrictions that were recorded with the edit.
    if (project && !this.transactionManager?.isProcessing())
      lockFirstPicture(project, this.isCollage);
  }

  /**
   * With a single picture the first one is changed whatever is selected; it may be undefined when
   * the page has none.
   */
  choosePictures(): Promise<void> {
    return this.takesSeveralPictures
      ? this.addPictureElementsToTargetPage()
      : this.changePicture(this.firstPictureElement);
  }

  /**
   * Adds its question after the inherited ones. The dialog opens only when ask is called, not when
   * the list is built.
   */
  protected override getOrderQuestions(): readonly OrderQuestion[] {
    const questions = super.getOrderQuestions();
    if (!this.isToggleOn("bleedPartiallyCoveredWarning")) return questions;
    const ask = () => this.services.composer3Service.askInDialog("bleed-partially-covered-dialog");
    return [...questions, { checks: ["BleedPartiallyCovered"], ask }];
  }

  /** With a single picture the tools always mean that one. */
  private keepPictureSelected(): void {
    const editor = this.composerEditor;
    const picture = this.firstPictureElement;
    if (!editor || !picture || this.takesSeveralPictures || this.composerPreviewMode) return;
    // An existing selection is left alone, so this only fills a gap.
    if (!editor.getSelectedElement()) editor.setSelectedElement(picture);
  }

  /**
   * A toggle that the branding leaves out counts as off.
   */
  private isToggleOn(name: string): boolean {
    return this.services.brandingService.getBrandingValue<boolean>(
      ["featureToggles", "zoduRazer", name],
      false,
    );
  }
}
