import { Component } from "@angular/core";
import { Slide } from "../../shared/panels/Slide";
import { AbstractSlidingPanel, createTemplate, slidingPanelStyles } from "./AbstractSlidingPanel";

/** The bare container: its owner supplies everything inside. */
@Component({
  selector: "sliding-panel",
  imports: [Slide],
  template: createTemplate("<ng-content />"),
  styles: slidingPanelStyles,
})
export class SlidingPanel extends AbstractSlidingPanel {}
