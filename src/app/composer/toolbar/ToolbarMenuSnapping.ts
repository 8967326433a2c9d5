import { component, inject } from "../../utils/bridge/marks";

const SNAP_LINES = "qem.composer.hud.snapLines";
const SNAP_PAGE_BORDER = "qem.composer.hud.snapPageBorder";
/** In millimetres. */
const MAX_BORDER = 20;

/** The editor's snapping settings, which the device keeps. */
@component({ controllerAs: "snapping", templateUrl: "ToolbarMenuSnapping.ng.html" })
@inject("$element", "$scope")
export class ToolbarMenuSnapping {
  snapLinesEnabled = nuvel.config.getBoolean(SNAP_LINES, true);
  snapPageBorder = nuvel.config.getFloat(SNAP_PAGE_BORDER, 0);
  declare private slider: nuvel.ui.Slider;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
  ) {}

  $postLink(): void {
    this.slider = new nuvel.ui.Slider(this.element.find("#snapBorderSlider")[0]);
    this.slider.setMin(0).setMax(MAX_BORDER).setStep(1).setValue(this.snapPageBorder);
    this.slider.onChanged().add(this.storeBorder, this);
    this.element
      .find("[role=slider]")
      .attr("aria-label", nuvel.message("app.editor.snapping.snapBorder.label"));
    this.storeSnapLines();
  }

  $onDestroy(): void {
    if (!this.slider.isDestroyed()) this.slider.destroy();
  }

  storeSnapLines(): void {
    nuvel.config.setValue(SNAP_LINES, this.snapLinesEnabled, true);
    this.slider.setEnabled(this.snapLinesEnabled);
  }

  private storeBorder(border: number): void {
    nuvel.config.setValue(SNAP_PAGE_BORDER, border, true);
    this.snapPageBorder = border;
    this.scope.$applyAsync();
  }
}
