import { Component, computed, inject, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { MessagePipe } from "../pipes/MessagePipe";
import { getCheckoutSteps } from "./checkoutSteps";

/** The steps of the checkout, and how far the customer is. Phones have room for the current one only. */
@downgrade()
@Component({
  selector: "checkout-navi",
  imports: [MessagePipe],
  template: `
    <nav [attr.aria-label]="'app.checkout.steps.label' | message">
      @if (isPhone) {
        <p aria-current="step">{{ activeNav()?.title }}</p>
      } @else {
        <ol>
          @for (item of items(); track item.id) {
            <li [class.done]="item.done" [attr.aria-current]="item === activeNav() ? 'step' : null">
              {{ item.title }}
            </li>
          }
        </ol>
      }
    </nav>
  `,
})
export class CheckoutNavi {
  private readonly vrxApp = inject(VistrelXApp);
  protected readonly isPhone = this.vrxApp.device === "phone";
  readonly currentStep = input("");

  private readonly steps = computed(() => {
    const names = this.currentStep() ? getCheckoutSteps(this.vrxApp) : [];
    const current = names.indexOf(this.currentStep());
    return names.map((id, index) => ({
      id,
      title: nuvel.message(`app.checkout.step.checkout.${id}`),
      done: index < current,
    }));
  });
  readonly items = computed(() =>
    this.steps().filter(({ id }) => id !== "cart" && id !== "finish"),
  );
  readonly activeNav = computed(() => this.steps().find(({ id }) => id === this.currentStep()));
}
