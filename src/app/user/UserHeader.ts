import { Component, input } from "@angular/core";
import { CheckoutHeader } from "../shared/header/CheckoutHeader";
import { DefaultNavigationWrapper } from "../shared/header/DefaultNavigationWrapper";
import { MainNavigation } from "../shared/header/MainNavigation";
import { NavigationLogo } from "../shared/header/NavigationLogo";

/** The header of the login and the registration, which may be a step of the checkout. */
@Component({
  selector: "user-header",
  imports: [CheckoutHeader, DefaultNavigationWrapper, MainNavigation, NavigationLogo],
  template: `
    @if (checkoutMode()) {
      <checkout-header step="login" [clickable]="true" />
    } @else {
      <main-navigation>
        <navigation-logo class="main-navigation-left" [clickable]="true" />
        <default-navigation class="main-navigation-main" />
      </main-navigation>
    }
  `,
})
export class UserHeader {
  readonly checkoutMode = input(false);
}
