import { Component } from "@angular/core";
import { TrackingId } from "../common/routing/TrackingId";
import { ComingSoon } from "../shared/ComingSoon";

@Component({ selector: "composer2-route", imports: [ComingSoon], template: "<coming-soon />" })
export class Composer2RouteComponent {
  static readonly trackingPageName = TrackingId.COMPOSER_2_EDITOR;
}
