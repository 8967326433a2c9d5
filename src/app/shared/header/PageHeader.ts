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
      @if (isDesktop) {
        <head-navigation class="main-navigation-bottom" />
      }
    </main-navigation>
  `,
})
export class PageHeader {
  protected readonly isDesktop = inject(VistrelXApp).device === "desktop";
}
