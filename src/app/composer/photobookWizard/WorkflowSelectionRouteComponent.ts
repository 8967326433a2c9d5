import { Component } from "@angular/core";
import { TrackingId } from "../../common/routing/TrackingId";
import { ComingSoon } from "../../shared/ComingSoon";

@Component({
  selector: "workflow-selection-route",
  imports: [ComingSoon],
  template: "<coming-soon />",
})
export class WorkflowSelectionRouteComponent {
  static readonly trackingPageName = TrackingId.PB_WIZARD_SELECTION;
}
