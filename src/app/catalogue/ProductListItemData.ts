import type { Router } from "@angular/router";
import { isPrint, ProductCategory } from "./ProductCategory";
import { presetProductRoute, printsRoute } from "./productRoute";

type ProductPrice = qem.portfolio.ProductPrice;

/** One entry of a list or carousel: a category, a product, or a product with options that the shop has chosen. */
export class ProductListItemData {
  readonly type: "category" | "product" = "product";
  readonly id: string | number;
  readonly name: string;
  readonly presentationType: string | null = null;
  readonly presentationImage: qem.presentation.PresentationImage | null = null;

  constructor(
    readonly item: ProductCategory | qem.shopportfolio.ShopProduct | qem.portfolio.Product,
    private readonly router: Pick<Router, "navigate">,
    private readonly isListed: (category: qem.portfolio.Category) => boolean = () => true,
  ) {
    if (item instanceof ProductCategory) {
      this.type = "category";
      this.id = item.getName();
      this.name = item.getTitle();
      this.presentationType = `category_${item.getName()}`;
    } else if (item instanceof qem.shopportfolio.ShopProduct) {
      this.id = item.getProductId();
      this.name = item.getTitle();
      this.presentationImage = item.getPresentationImage();
    } else {
      this.id = item.getId();
      this.name = item.getName();
      this.presentationType = item.getType();
    }
  }

  getId(): string | number {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getType(): "category" | "product" {
    return this.type;
  }

  getPresentationType(): string | null {
    return this.presentationType;
  }

  getPresentationImage(): qem.presentation.PresentationImage | null {
    return this.presentationImage;
  }

  /** That of a category is the one from which on its products can be had. */
  getPrice(): ProductPrice | null {
    const { item } = this;
    const { Product, ProductPrice } = qem.portfolio;
    if (item instanceof ProductCategory) {
      const price = item.getPrice();
      return new ProductPrice(price, price, price, false, [], ProductPrice.DISPLAY_TYPE_BLOCK);
    }
    if (item instanceof qem.shopportfolio.ShopProduct || item instanceof Product) {
      return item.getProductPrice();
    }
    throw new Error("Unimplemented item type handling");
  }

  open(): void {
    const { item, router } = this;
    if (item instanceof ProductCategory) item.open();
    else if (isPrint(item)) router.navigate(printsRoute(Number(this.id), this.isListed));
    else if (item instanceof qem.shopportfolio.ShopProduct) {
      router.navigate(presetProductRoute(item.getProductId(), item.getUrlOptions()));
    } else router.navigate(["/shop/product", this.id]);
  }
}
