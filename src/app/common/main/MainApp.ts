import type { Router } from "@angular/router";
import "../../shared/RouterOutletWrapper";
import { component, inject } from "../../utils/bridge/marks";

/** The frame of every screen, alive as long as the page. */
@component({ templateUrl: "MainApp.ng.html" })
@inject("Router")
export class MainApp {
  constructor(router: Router) {
    router.initialNavigation();
  }
}
