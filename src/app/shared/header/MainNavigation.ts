import { Component, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { NavigationHeader } from "./NavigationHeader";

/** The frame of every screen's header; the screen fills its places by their classes. */
@downgrade()
@Component({
  selector: "main-navigation",
  imports: [NavigationHeader],
  host: { role: "banner" },
  template: `
    <navigation-header [class.notResponsive]="!responsive()">
      <ng-content select=".main-navigation-left" />
      <ng-content select=".main-navigation-main" />
      <ng-content select=".main-navigation-center" />
      <ng-content select=".main-navigation-right" />
    </navigation-header>
    <ng-content select=".main-navigation-bottom" />
  `,
})
export class MainNavigation {
  /** Otherwise the bar keeps its height whatever the size of the window. */
  readonly responsive = input(true);
}
