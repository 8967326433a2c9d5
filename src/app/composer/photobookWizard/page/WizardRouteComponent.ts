import { Component, computed, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import {
  ActivatedRoute,
  type ActivatedRouteSnapshot,
  type RouterStateSnapshot,
} from "@angular/router";
import { askToLeave } from "../../../services/dialog/askToLeave";
import { ConfirmService } from "../../../services/dialog/ConfirmService";
import type { LeavableScreen } from "../../../services/routing/CanDeactivateGuard";
import { TrackingId } from "../../../services/routing/TrackingId";
import { ComposerService } from "../../ComposerService";
import { toWizardStep } from "../service/WizardStep";
import { WizardWrapper } from "./WizardWrapper";

@Component({
  selector: "wizard-route",
  imports: [WizardWrapper],
  template: `<wizard class="wizard-frame" [cartItem]="cartItem" [currentStep]="mode()" [route]="route" />`,
})
export class WizardRouteComponent implements LeavableScreen {
  static readonly trackingPageName = TrackingId.PB_WIZARD;

  private readonly composer = inject(ComposerService);
  private readonly confirms = inject(ConfirmService);
  readonly route = inject(ActivatedRoute);
  private readonly parameters = toSignal(this.route.paramMap, { requireSync: true });

  readonly cartItem: qem.cart.CompositionCartItem = this.route.snapshot.data["cartItem"];
  readonly mode = computed(() => toWizardStep(this.parameters().get("mode")));

  async canDeactivate(
    _route: ActivatedRouteSnapshot,
    _state: RouterStateSnapshot,
    next: RouterStateSnapshot,
  ): Promise<boolean> {
    if (next.url.startsWith("/photobookWizard/wizard") || !this.composer.productChanged)
      return true;
    return askToLeave(this.confirms, nuvel.message("app.wizard.warning.cartItemChanged"));
  }
}
