import { Component } from "@angular/core";
import { RouterOutlet } from "@angular/router";
import { downgrade } from "../utils/bridge/marks";

/** Shows the current screen inside a template of the older framework. */
@downgrade()
@Component({
  selector: "router-outlet-wrapper",
  imports: [RouterOutlet],
  template: "<router-outlet />",
})
export class RouterOutletWrapper {}
