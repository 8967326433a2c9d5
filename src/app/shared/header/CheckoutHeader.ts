import { Component, inject, input } from "@angular/core";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { downgrade } from "../../utils/bridge/marks";
import { CheckoutNavi } from "./CheckoutNavi";
import { MainNavigation } from "./MainNavigation";
import { NavigationLogo } from "./NavigationLogo";

/** The header of the checkout's pages: the steps take the place of the shop's navigation. */
@downgrade()
@Component({
  selector: "checkout-header",
  imports: [CheckoutNavi, MainNavigation, NavigationLogo],
  template: `
    <main-navigation>
      <navigation-logo class="main-navigation-left" [clickable]="clickable()" />
      <checkout-navi class="main-navigation-main" [currentStep]="step()" />
    </main-navigation>
  `,
})
export class CheckoutHeader {
  readonly step = input("");
  /** Whether the logo leads to the start page, which the extension of a photos application lacks. */
  readonly clickable = input(!inject(WorkflowService).photosExtensionMode);
}
