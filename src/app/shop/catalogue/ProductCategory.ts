import type { Router } from "@angular/router";

type PortfolioCategory = qem.portfolio.Category;

/** The steps on the way from a category to a design; a category's page is large when they hold the large one. */
export type ProductListLayout = string | readonly string[];

/** A category of the catalogue in its place among the shop's categories. */
export class ProductCategory {
  /** The lowest one of the category and all below it; Infinity when nothing has a price. */
  readonly price: number;

  constructor(
    private readonly category: PortfolioCategory,
    private readonly router: Pick<Router, "navigate">,
    readonly subCategories: readonly ProductCategory[] | null = null,
    private readonly productListLayout: ProductListLayout = "small",
  ) {
    this.price = Math.min(
      ...category.getProducts().map((product) => product.getProductPrice()?.getPrice() ?? Infinity),
      ...(subCategories ?? []).map((subCategory) => subCategory.price),
    );
  }

  getName(): string {
    return this.category.getName();
  }

  getTitle(): string {
    return this.category.getTitle();
  }

  getSubCategories(): readonly ProductCategory[] | null {
    return this.subCategories?.length ? this.subCategories : null;
  }

  /** Prints and posters are ordered by the picture, so they have a screen of their own. */
  open(): void {
    const name = this.getName();
    if (this.holdsOnlyPrints()) {
      this.router.navigate(["/printsClient", { category: name }]);
      return;
    }
    const layout = this.getLayout();
    this.router.navigate(["/shop/products", name, ...(layout === "small" ? [] : [{ layout }])]);
  }

  private holdsOnlyPrints(): boolean {
    const { PRINT, POSTER } = qem.portfolio.ProductTag;
    const products = this.category.getProducts();
    return (
      !this.getSubCategories() &&
      products.length > 0 &&
      products.every((product) => product.hasTag(PRINT) || product.hasTag(POSTER))
    );
  }

  private getLayout(): string {
    const { productListLayout: layout } = this;
    if (typeof layout === "string") return layout;
    return layout.includes("productOverview.large") ? "large" : "small";
  }
}
