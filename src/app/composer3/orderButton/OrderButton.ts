import { Component, ElementRef, inject, input, output, viewChild } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { PushButton } from "../../shared/buttons/PushButton";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { FormatPricePipe } from "../../shared/pipes/FormatPricePipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { Composer3Service } from "../core/Composer3Service";

/** The editors' main action. It lets no design through that has no picture at all. */
@Component({
  selector: "order-button",
  imports: [
    AssetUrlPipe,
    FormatPricePipe,
    MessagePipe,
    PopoverComponent,
    PushButton,
    SvgIconComponent,
    TapDirective,
  ],
  template: `
    @let price = showPriceInfo && cartItem()?.getPrice();
    <push-button
      #button
      id="orderButton"
      class="icon-right"
      [primary]="true"
      [iconPath]="'images/forward_thin' | assetUrl"
      [iconSize]="12"
      [disabled]="disabled()"
      (uiTap)="onButtonClick(popover)"
    >
      <span>
        {{ (isInCart() ? "app.editor.composer.order.update.button" : "app.editor.composer.order.button") | message }}
        @if (price) {
          <span class="price">{{ "app.editor.composer.order.button.price" | message: (price | formatPrice) }}</span>
        }
      </span>
    </push-button>
    <ui-popover #popover>
      <p class="warning">
        <ui-svg-icon [imageUrl]="'images/warning' | assetUrl" [size]="32" />
        {{ "app.editor.composer.order.popOver.withoutPictures" | message }}
      </p>
    </ui-popover>
  `,
  styles: `
    :host { flex: none; display: flex; }
    push-button {
      flex: auto;
      justify-content: space-between;
      min-width: 180px;
      box-shadow: var(--shadow-1);
      font-weight: 700;
      white-space: nowrap;
      transition: background-color 0.2s, filter 0.2s;
    }
    .price { margin-left: var(--s1); padding-left: var(--s2); border-left: 1px solid; font-weight: 500; }
    .warning { display: flex; align-items: center; gap: var(--s3); width: 250px; padding: var(--s1); font-size: var(--t14); }
    .warning ui-svg-icon { flex: none; color: var(--warn); }
  `,
})
export class OrderButton {
  private readonly composer3Service = inject(Composer3Service);
  /** Not looked up by its id: while the layout changes, the button that leaves has the same. */
  private readonly button = viewChild.required<unknown, ElementRef<HTMLElement>>("button", {
    read: ElementRef,
  });

  readonly cartItem = input<CompositionCartItem | null>(null);
  readonly isInCart = input(false);
  readonly disabled = input(false);
  readonly onValidProjectClicked = output();

  readonly showPriceInfo = inject(VistrelXApp).getBrandingValue(["isAvailable", "priceInfo"], true);
  projectValid = false;

  async onButtonClick(popover: PopoverComponent): Promise<void> {
    if (this.disabled()) return;
    const validator = await this.composer3Service.validate(this.cartItem(), [
      "NoPicturesInComposition",
    ]);
    this.projectValid = !validator.hasFailures();
    if (this.projectValid) this.onValidProjectClicked.emit();
    else popover.openAtElement(this.button());
  }
}
