import { Component, inject } from "@angular/core";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { DefaultNavigationWrapper } from "./DefaultNavigationWrapper";
import { HeadNavigationWrapper } from "./HeadNavigationWrapper";
import { MainNavigation } from "./MainNavigation";
import { NavigationLogo } from "./NavigationLogo";

/** The header that the shop's screens have in common. */
@Component({
  selector: "page-header",
  imports: [DefaultNavigationWrapper, HeadNavigationWrapper, MainNavigation, NavigationLogo],
  template: `
    <main-navigation>
      <navigation-logo class="main-navigation-left" [clickable]="true" />
      <default-navigation class="main-navigation-main" />
      @if (hasHeadNavigation) {
        <head-navigation class="main-navigation-bottom" />
      }
    </main-navigation>
  `,
})
export class PageHeader {
  private readonly vrxApp = inject(VistrelXApp);
  /** Other devices have the side navigation, but not in the web edition. */
  protected readonly hasHeadNavigation =
    this.vrxApp.device === "desktop" || this.vrxApp.platform === "lumora";
}
