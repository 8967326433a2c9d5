import { component } from "../../utils/bridge/marks";
import { AbstractResourcePanel } from "./AbstractResourcePanel";

/** In pixels: a layout's frames need more room than a clipart. */
const IMAGE_SIZE = 160;

/** The page layouts, with a filter by their number of pictures, and the exchange of the user's own. */
@component({ controllerAs: "panel", templateUrl: "ResourcePanel.ng.html" })
export class LayoutPanel extends AbstractResourcePanel<qem.composer.LayoutList> {
  readonly type = "Layout";
  readonly action = "applyLayout";
  readonly hasLayoutTools = true;
  readonly normalColor = "#b1b4bc";
  readonly highlightColor = this.vrxApp.getBrandingValue(["colors", "secondary-color"], "#3fa6fa");
  readonly sliderLabel = nuvel.message("app.editor.pictureSlider.label");
  sliderValues: readonly string[] = [];
  /** 0 stands for all counts. */
  sliderIndex = 0;

  onPictureCountRangeIndexChanged(index: number): void {
    this.sliderIndex = index;
    this.list?.setCurrentPictureCountRangeIndex(index);
  }

  protected createResourceList(element: HTMLElement): qem.composer.LayoutList {
    const list = new qem.composer.LayoutList(element);
    list.setImageSize(IMAGE_SIZE);
    list.onGroupingChange().add(({ ranges, index }) => {
      this.sliderValues = ranges;
      this.sliderIndex = index;
      this.scope.$applyAsync();
    });
    return list;
  }

  /** The entries have the page's shape: upright ones would otherwise be more in a row than were chosen. */
  protected override getImageSize(width: number): number {
    const page = this.editor?.getSelectedPage()?.getPage().getOriginalSize();
    return page ? width * Math.max(1, page.getHeight() / page.getWidth()) : width;
  }

  protected override setUp(list: qem.composer.LayoutList): void {
    super.setUp(list);
    this.bindButton(".import-layout-button", list.getAction("importLayouts"));
    this.bindButton(".export-layout-button", list.getAction("exportLayouts"));
  }
}
