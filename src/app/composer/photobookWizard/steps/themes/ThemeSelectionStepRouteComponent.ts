import { Component } from "@angular/core";
import { ThemeSelectionStepWrapper } from "./ThemeSelectionStepWrapper";

@Component({
  selector: "theme-selection-step-route",
  imports: [ThemeSelectionStepWrapper],
  template: "<theme-selection-step />",
})
export class ThemeSelectionStepRouteComponent {}
