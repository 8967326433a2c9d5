/*
 * Draws one tile and opens what it stands for. Picture, title and price come from the item, or
 * from its first shop product where the item has none. A click follows the product's route if
 * there is a product; otherwise ProductService opens the item. `getTilePrice` is shared with the
 * page, which uses it to tell whether a tile has a price.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { Router } from "@angular/router";
import { ProductService } from "../../catalogue/ProductService";
import { presetProductRoute } from "../../catalogue/productRoute";
import { NavPageImage } from "./NavPageImage";
import { NpPriceInfo } from "./NpPriceInfo";

type Item = qem.shopportfolio.NavPageItem;

/** The tile of a product takes from the product what it doesn't have itself. */
const productOf = (item: Item) => (item.isProduct() ? item.getShopProducts()?.[0] : undefined);

export function getTilePrice(item: Item): qem.portfolio.ProductPrice | null {
  return item.getPrice() ?? productOf(item)?.getProductPrice() ?? null;
}

/** One tile of a navigation page. */
@Component({
  selector: "nav-page-item",
  imports: [NavPageImage, NpPriceInfo],
  template: `
    <div class="product productList-item" (click)="open()">
      <nav-page-image
        class="product-picture"
        type="tile"
        varImageType="MEDIUM"
        [image]="item().getPresentationResource() ?? product()?.getPresentationImage()"
      />
      <h2><button type="button">{{ item().getTitle() || product()?.getTitle() }}</button></h2>
      <np-price-info [item]="priced()" />
    </div>
  `,
  styles: `
    :host { grid-column: span var(--twelfths); }
    @media (max-width: 767px) {
      :host { grid-column: span 6; }
      :host(.wide) { grid-column: span 12; }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    "[style.--twelfths]": "item().getGrid12Width()",
    "[class.wide]": "item().getGrid12Width() > 6",
  },
})
export class NavPageItem {
  /**
   * Its width in twelfths sets the columns: a tile of 4 spans 4, and 6 in windows up to 767
   * pixels; one of 8 spans 8, and there the full 12.
   */
  readonly item = input.required<Item>();

  private readonly products = inject(ProductService);
  private readonly router = inject(Router);
  protected readonly product = computed(() => productOf(this.item()));
  /**
   * The price row expects an object with `getPrice`, so the price is wrapped in one, whether it
   * came from the item or its product.
   */
  protected readonly priced = computed(() => {
    const price = getTilePrice(this.item());
    return { getPrice: () => price };
  });

  /**
   * A product tile whose list of shop products is empty has no `product` and is left to
   * ProductService as well.
   */
  protected open(): void {
    const product = this.product();
    if (!product) this.products.openNavPageItem(this.item());
    else this.router.navigate(presetProductRoute(product.getProductId(), product.getUrlOptions()));
  }
}
