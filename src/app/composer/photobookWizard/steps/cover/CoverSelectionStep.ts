import { component, inject, input } from "../../../../utils/bridge/marks";
import type { ComposerService } from "../../../ComposerService";
import { listenInScope } from "../../listenInScope";
import type { WizardService } from "../../service/WizardService";
import { PictureListStep } from "../PictureListStep";

/** Takes the title of the book and one of its pictures for the cover. The engine keeps both. */
@component({ templateUrl: "CoverSelectionStep.ng.html" })
@inject("$scope", "$element", "WizardService", "ComposerService")
export class CoverSelectionStep extends PictureListStep {
  @input() active = false;

  coverSelectionList?: qem.media.PictureList;
  coverPicturesCount = 0;
  private bookTitle?: nuvel.ui.TextField;
  private isRefilling = false;
  private readonly wizard: qem.arvix.BookWizard;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    wizards: WizardService,
    private readonly composer: ComposerService,
  ) {
    super();
    this.wizard = wizards.wizard;
  }

  $onInit(): void {
    const [listElement] = this.element.find(".bookCover");
    if (listElement) {
      const list = this.adopt(new qem.arvix.BookCoverPictureList(listElement));
      this.coverSelectionList = list;
      list.setSelectionMode(nuvel.ui.SelectionMode.SINGLE);
      listenInScope(this.scope, list.onSelectionChanged(), () => this.handleSelection(list));
      this.updateCoverSelectionList();
    }
    const [titleElement] = this.element.find(".bookTitle");
    if (titleElement) {
      this.bookTitle = new nuvel.ui.TextField(titleElement);
      this.bookTitle.onChanged().add((title) => this.wizard.setCoverTitle(title));
    }
  }

  $onChanges({ active }: angular.IOnChangesObject): void {
    if (active?.currentValue) this.updateCoverSelectionList();
  }

  override $onDestroy(): void {
    this.bookTitle?.destroy();
    super.$onDestroy();
  }

  blurInput(): void {
    this.bookTitle?.element.blur();
  }

  updateCoverSelectionList(): void {
    const list = this.coverSelectionList;
    if (!list) return;
    const cover = this.wizard.getCoverPicture();
    // The list reports no cover and then the old one, and each report would arrange the book anew.
    this.isRefilling = true;
    list.setValues(this.wizard.getPictures());
    list.setSelectedValues(cover ? [cover] : []);
    this.isRefilling = false;
    this.coverPicturesCount = list.getSelectionCount();
  }

  private handleSelection(list: qem.media.PictureList): void {
    if (this.isRefilling) return;
    this.wizard.setCoverPicture(list.getSelectedValue());
    this.composer.setProductChanged(true);
    this.coverPicturesCount = list.getSelectionCount();
  }
}
