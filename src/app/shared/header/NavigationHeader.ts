import { Component } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/** The bar at the top of screens and panels, with whatever they put into it. */
@downgrade()
@Component({ selector: "navigation-header", template: "<ng-content />" })
export class NavigationHeader {}
