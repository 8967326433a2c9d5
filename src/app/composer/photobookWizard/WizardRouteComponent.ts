import { Component } from "@angular/core";
import { TrackingId } from "../../common/routing/TrackingId";
import { ComingSoon } from "../../shared/ComingSoon";

@Component({ selector: "wizard-route", imports: [ComingSoon], template: "<coming-soon />" })
export class WizardRouteComponent {
  static readonly trackingPageName = TrackingId.PB_WIZARD;
}
