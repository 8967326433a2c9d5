import { Component } from "@angular/core";
import { TrackingId } from "../../common/routing/TrackingId";
import { ComingSoon } from "../../shared/ComingSoon";

@Component({
  selector: "prints-client-route",
  imports: [ComingSoon],
  template: "<coming-soon />",
})
export class PrintsClientRouteComponent {
  static readonly trackingPageName = TrackingId.PRINTS;
  /** The page belongs to one set of prints, so another address builds it anew. */
  static readonly rebuildOnNavigation = true;
}
