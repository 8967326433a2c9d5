import { Component } from "@angular/core";
import { ComingSoon } from "../shared/ComingSoon";

@Component({
  selector: "prints-client-route",
  imports: [ComingSoon],
  template: "<coming-soon />",
})
export class PrintsClientRouteComponent {
  /** The page belongs to one set of prints, so another address builds it anew. */
  static readonly rebuildOnNavigation = true;
}
