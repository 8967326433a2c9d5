import type { Router } from "@angular/router";

type Product = qem.portfolio.Product;

/** A layout's name, or the steps on the way from a category to a design, of which one may ask for the large one. */
export type ProductListLayout = string | readonly string[];

/** Prints and posters are ordered by the picture, so they have a screen of their own. */
export function isPrint(product: Pick<Product, "hasTag">): boolean {
  const { PRINT, POSTER } = qem.portfolio.ProductTag;
  return product.hasTag(PRINT) || product.hasTag(POSTER);
}

/** A category of the catalogue in its place among the shop's categories. */
export class ProductCategory {
  /** The lowest one of the category and all below it; Infinity when nothing has a price. */
  price: number;
  subCategories: readonly ProductCategory[] | null = null;
  private itemsPerLine: number | null = null;
  private productListLayout = "small";

  constructor(
    private readonly category: qem.portfolio.Category,
    private readonly router?: Pick<Router, "navigate">,
  ) {
    if (!(category instanceof qem.portfolio.Category)) {
      throw new Error("Category can only be created with qem.portfolio.Category");
    }
    this.price = ProductCategory.getLowestCategoryPrice(category.getProducts());
  }

  static getLowestCategoryPrice(products: readonly Product[]): number {
    return Math.min(
      ...products.map((product) => product.getProductPrice()?.getPrice() ?? Infinity),
    );
  }

  getName(): string {
    return this.category.getName();
  }

  getTitle(): string {
    return this.category.getTitle();
  }

  getDescription(): string {
    return this.category.getDescription();
  }

  getProducts(): readonly Product[] {
    return this.category.getProducts();
  }

  getPrice(): number {
    return this.price;
  }

  getSubCategories(): readonly ProductCategory[] | null {
    return this.subCategories?.length ? this.subCategories : null;
  }

  setSubCategories(subCategories: readonly ProductCategory[] = []): this {
    this.subCategories = subCategories;
    this.price = Math.min(this.price, ...subCategories.map((category) => category.getPrice()));
    return this;
  }

  getItemsPerLine(): number | null {
    return this.itemsPerLine;
  }

  setItemsPerLine(count: number | null): this {
    this.itemsPerLine = count;
    return this;
  }

  setProductListLayout(layout: ProductListLayout = "small"): this {
    if (typeof layout === "string") this.productListLayout = layout;
    else this.productListLayout = layout.includes("productOverview.large") ? "large" : "small";
    return this;
  }

  open(): void {
    this.router?.navigate(this.getRoute());
  }

  getRoute(): readonly unknown[] {
    const name = this.getName();
    const products = this.getProducts();
    if (!this.getSubCategories() && products.length > 0 && products.every(isPrint)) {
      return ["/printsClient", { category: name }];
    }
    const layout = this.productListLayout;
    return ["/shop/products", name, ...(layout === "small" ? [] : [{ layout }])];
  }
}
