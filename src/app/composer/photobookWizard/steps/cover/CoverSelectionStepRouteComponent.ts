import { Component } from "@angular/core";
import { CoverSelectionStepWrapper } from "./CoverSelectionStepWrapper";

@Component({
  selector: "cover-selection-step-route",
  imports: [CoverSelectionStepWrapper],
  template: "<cover-selection-step />",
})
export class CoverSelectionStepRouteComponent {}
