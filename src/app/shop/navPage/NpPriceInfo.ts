/*
 * Shows a price, preceded by the original one struck through when the two differ, and nothing when
 * there is no price. Colours, font size and marker are read from the branding once, when the
 * component is created; only the price follows the input.
 */
import { Component, computed, inject, input } from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { formatListPrice, hasDeliveryLink } from "../../shared/price/listPrice";

/** The price on a tile of a navigation page. */
@Component({
  selector: "np-price-info",
  template: `
    @if (itemPrice(); as price) {
      @let isReduced = price.originalPrice !== price.price;
      <div class="prices">
        @if (isReduced) {
          <s [style]="originalStyle">{{ format(price.originalPrice, true, marker) }}</s>
        }
        <span [style.color]="isReduced ? newColor : null">{{ format(price.price, price.isFixed(), marker) }}</span>
      </div>
    }
  `,
  styles:
    ".prices { display: flex; flex-wrap: wrap; align-items: baseline; column-gap: var(--s2); }",
})
export class NpPriceInfo {
  /**
   * Only `getPrice` is needed, so a tile can pass a bare wrapper instead of a whole item.
   */
  readonly item = input<{ getPrice(): qem.portfolio.ProductPrice | null } | null>();

  /**
   * Must stay above the fields that follow, as the initialisers of `marker`, `newColor` and
   * `originalStyle` read it.
   */
  private readonly branding = inject(BrandingService);
  protected readonly itemPrice = computed(() => this.item()?.getPrice() ?? null);
  protected readonly format = formatListPrice;
  protected readonly marker = hasDeliveryLink(this.branding) ? "*" : "";
  protected readonly newColor = this.getColor("price-highlight-font-color", "#ca2c2c");
  protected readonly originalStyle = {
    color: this.getColor("price-original-font-color", "#999"),
    "font-size": growingFontSize(this.branding, "small"),
  };

  private getColor(key: string, standard: string): string {
    return this.branding.getBrandingValue(["products", key], standard);
  }
}
