import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { ComingSoon } from "../../shared/ComingSoon";
import { ProductService } from "../ProductService";

/** The page of a product. Opening it makes the product's category the active one. */
@Component({
  selector: "product-details",
  imports: [ComingSoon],
  template: `<coming-soon [title]="title()" />`,
})
export class ProductDetails {
  private readonly products = inject(ProductService);
  protected readonly title = signal("");

  constructor() {
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((parameters) => this.show(Number(parameters.get("productId"))));
  }

  private async show(id: number): Promise<void> {
    try {
      const product = await this.products.getProduct(id);
      this.title.set(product.getName());
      const [category] = qem.portfolio.portfolio.getCategoriesForProduct(product);
      await this.products.setActiveCategory(category?.getName() ?? null);
    } catch (error) {
      console.warn(`There is no product ${id}:`, error);
      this.title.set(nuvel.message("app.sideNavigation.products.title"));
    }
  }
}
