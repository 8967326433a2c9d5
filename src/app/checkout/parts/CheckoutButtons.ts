import { Component, inject, input, output } from "@angular/core";
import { Router } from "@angular/router";
import { stepBack } from "../../services/routing/stepBack";
import { injectOnlineState } from "../../shared/online/onlineState";
import { PrivacyPolicyInfo } from "../../shared/online/PrivacyPolicyInfo";
import { PageBar } from "../../shared/pages/PageBar";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** The way back and the way on, below a step of the checkout. */
@downgrade()
@Component({
  selector: "checkout-buttons",
  imports: [MessagePipe, PageBar, PrivacyPolicyInfo],
  template: `
    <footer class="page-bar">
      <button type="button" class="btn quiet" (click)="back()">
        {{ "app.checkout.back" | message }}
      </button>
      <privacy-policy-info class="page-bar-note" />
      <button
        type="button"
        class="btn"
        [disabled]="!continueAllowed() || !online()"
        (click)="onContinue.emit()"
      >
        {{ "app.checkout.continue" | message }}
      </button>
    </footer>
  `,
})
export class CheckoutButtons {
  private readonly router = inject(Router);
  protected readonly online = injectOnlineState();
  readonly continueAllowed = input(false);
  readonly backTarget = input("/checkout/cart");
  readonly onContinue = output();

  back(): void {
    const target = this.backTarget();
    stepBack(target, () => this.router.navigateByUrl(target));
  }
}
