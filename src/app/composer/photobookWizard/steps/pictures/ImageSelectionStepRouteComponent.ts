import { Component } from "@angular/core";
import { ImageSelectionStepWrapper } from "./ImageSelectionStepWrapper";

@Component({
  selector: "image-selection-step-route",
  imports: [ImageSelectionStepWrapper],
  template: "<image-selection-step />",
})
export class ImageSelectionStepRouteComponent {}
