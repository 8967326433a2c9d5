import { Component, inject } from "@angular/core";
import { ActivatedRoute } from "@angular/router";
import { BaseComposer3Editor } from "../composer3/base/BaseComposer3Editor";
import { Composer3Module } from "../composer3/Composer3Module";
import { baseEditorStyles } from "../composer3/subTemplates/baseEditorStyles";
import { chromeStyles } from "../composer3/subTemplates/editorChrome";
import { elementWarningPopover } from "../composer3/subTemplates/elementWarningPopover";
import { loadAllSubTemplates } from "../composer3/subTemplates/subTemplates";
import { TrackingId } from "../services/routing/TrackingId";
import { simpleProductsTemplate } from "./simpleProductsTemplate";

/** The editor of products with a single page, such as mugs and puzzles. */
@Component({
  selector: "simple-products-editor",
  imports: [Composer3Module],
  template: loadAllSubTemplates() + elementWarningPopover + simpleProductsTemplate,
  styles: [baseEditorStyles, chromeStyles],
})
export class SimpleProductsEditor extends BaseComposer3Editor {
  static readonly trackingPageName = TrackingId.TENZO_SIMPLE_PRODUCTS_EDITOR;

  protected override readonly activatedRoute = inject(ActivatedRoute);
  readonly confirmLeaveMessage = nuvel.message("app.simpleProducts.confirmLeave");

  protected connectEvents(): void {
    this.listen(this.onTextElementTap$, (element) => this.handleSelectionChange(element));
    this.listen(this.onPictureElementTap$, (element) => this.handleSelectionChange(element));
  }

  protected onInit(): void {
    this.initPage();
    this.manageElementEditHandle();
  }

  initPage(): void {
    const [page] = this.project$.value?.getComposition().getPages() ?? [];
    if (page) {
      if (page.getPictureElements().length === 0) page.addPictureElement();
      this.composerEditor?.setSelectedPage(page);
    }
    this.resetTransactionStack();
    this.disablePageSelection();
  }
}
