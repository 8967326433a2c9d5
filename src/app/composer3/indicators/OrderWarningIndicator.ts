import { Component, inject } from "@angular/core";
import type { Subscription } from "rxjs";
import { Validator } from "@/composer/composition/Validator";
import type { View } from "@/composer/model/View";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { queue } from "@/zirca/function";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { Composer3Service } from "../core/Composer3Service";
import { shakeAnimation } from "../ui/animations";
import { AbstractWarningIndicator } from "./AbstractWarningIndicator";
import { describeFailures } from "./describeFailures";

/** Lists the order checks that a view or the whole design fails. */
@Component({
  selector: "order-warning-indicator",
  imports: [AssetUrlPipe, ConnectedOverlayTrigger, MessagePipe, PopoverComponent, SvgIconComponent],
  template: `
    @if (hasWarnings) {
      <button
        type="button"
        class="badge"
        [class.backed]="backgroundEnabled"
        [style.background-color]="backgroundColor"
        [attr.aria-label]="'app.tenzo.orderWarningIndicator.label' | message"
        [uiOverlayTriggerFor]="popover"
        [@shake]="true"
        (@shake.start)="onShakeAnimationEvent($event)"
        (@shake.done)="onShakeAnimationEvent($event)"
      >
        <ui-svg-icon [imageUrl]="'images/exclamation_mark_circle_orange' | assetUrl" [size]="30" />
        @if (showLabel) {
          <span class="label">{{ "app.tenzo.orderWarningIndicator.label" | message }}</span>
        }
      </button>
    }
    <ui-popover
      #popover
      [uiConnectedOverlayHasBackdrop]="false"
      [autoClose]="5"
      [staticPositioning]="popoverStaticPosition"
    >
      <ul
        class="explanation"
        [class.bulleted]="failedValidationMessages.length > 1"
        [style.font-size]="fontSizeClass"
      >
        @for (message of failedValidationMessages; track $index) {
          <li>{{ message }}</li>
        }
      </ul>
    </ui-popover>
  `,
  styleUrl: "./indicator.css",
  animations: [shakeAnimation],
})
export class OrderWarningIndicator extends AbstractWarningIndicator {
  private readonly composer3Service = inject(Composer3Service);

  hasWarnings = false;
  failedValidationMessages: readonly string[] = [];

  getCartItemSetterSubscription(cartItem: CompositionCartItem): Subscription {
    return cartItem.observeCompositionContent().subscribe(() => queue(this.update, this));
  }

  async update(): Promise<void> {
    const { cartItem, view } = this;
    if (!cartItem) return;
    try {
      const validator = view
        ? validatePages(view, cartItem)
        : await this.composer3Service.validate(cartItem);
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
