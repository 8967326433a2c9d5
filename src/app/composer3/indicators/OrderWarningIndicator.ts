import { Component, Input, inject } from "@angular/core";
import { debounceTime, type Subscription } from "rxjs";
import { type ValidationCheck, Validator } from "@/composer/composition/Validator";
import type { View } from "@/composer/model/View";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { Composer3Service } from "../core/Composer3Service";
import { shakeAnimation } from "../ui/animations";
import { AbstractWarningIndicator, CHANGE_DEBOUNCE } from "./AbstractWarningIndicator";
import { badgeImports, badgeTemplate } from "./badgeTemplate";
import { describeFailures } from "./describeFailures";

/** Lists the order checks that a view or the whole design fails. */
@Component({
  selector: "order-warning-indicator",
  imports: [badgeImports],
  template: badgeTemplate(
    "hasWarnings",
    "app.tenzo.orderWarningIndicator.label",
    `
      <ul class="explanation" [class.bulleted]="failedValidationMessages.length > 1" [style.font-size]="fontSizeClass">
        @for (message of failedValidationMessages; track $index) {
          <li>{{ message }}</li>
        }
      </ul>
    `,
  ),
  styleUrl: "./indicator.css",
  animations: [shakeAnimation],
})
export class OrderWarningIndicator extends AbstractWarningIndicator {
  private readonly composer3Service = inject(Composer3Service);

  /** Without them, those that the design was checked by last. */
  @Input() checks: readonly ValidationCheck[] | null = null;

  hasWarnings = false;
  failedValidationMessages: readonly string[] = [];

  getCartItemSetterSubscription(cartItem: CompositionCartItem): Subscription {
    return cartItem
      .observeCompositionContent()
      .pipe(debounceTime(CHANGE_DEBOUNCE))
      .subscribe(() => this.update());
  }

  async update(): Promise<void> {
    const { cartItem, view } = this;
    if (!cartItem) return;
    try {
      const validator = view
        ? validatePages(view, cartItem)
        : await this.composer3Service.validate(cartItem, this.checks);
      this.hasWarnings = validator.hasFailures();
      this.failedValidationMessages = describeFailures(validator);
      this.markForCheck();
    } catch (error) {
      console.warn("The design could not be checked:", error);
    }
  }
}

function validatePages(view: View, cartItem: CompositionCartItem): Validator {
  return view.validate(
    new Validator({
      filterChecks: ["EmptyPage", "WithoutPictures"],
      printResolution: cartItem.getPrintResolution(),
    }),
  );
}
