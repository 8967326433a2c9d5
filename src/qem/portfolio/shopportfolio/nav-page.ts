import { register } from "@/nuvel/core/registry";
import { PresentationResource } from "../../presentation/resource";
import type { NavPageItemRecord, NavPageRecord } from "../../records/presentation";
import { ProductPrice } from "../prices";
import { NavPathItem } from "./nav-path";
import { ShopProduct } from "./shop-product";

export const NavPageItemType = {
  /** Leads to another page. */
  NAV_PAGE: "NAV_PAGE",
  PRODUCT: "PRODUCT",
  /** Stands for all products of a tag. */
  TAG_PRODUCTS: "TAG_PRODUCTS",
  /** Leads to the prints of a category. */
  TAG_PRINTS: "TAG_PRINTS",
} as const;
export type NavPageItemType = (typeof NavPageItemType)[keyof typeof NavPageItemType];

/** A tile of a page. */
export class NavPageItem {
  static {
    register(this, "qem.shopportfolio.NavPageItem");
  }

  constructor(
    private readonly type: NavPageItemType,
    private readonly grid12Width: number,
    private readonly title: string,
    private readonly presentationResource: PresentationResource | null = null,
    private readonly price: ProductPrice | null = null,
    private readonly pageId: string | null = null,
    private readonly tag: string | null = null,
    private readonly shopProducts: readonly ShopProduct[] | null = null,
    private readonly url: string | null = null,
  ) {}

  getType(): NavPageItemType {
    return this.type;
  }

  /** Twelfths of the page's width. */
  getGrid12Width(): number {
    return this.grid12Width;
  }

  getTitle(): string {
    return this.title;
  }

  /** By which menus know the entry that is open now. */
  getName(): string {
    return String(this.pageId ?? this.tag ?? this.title);
  }

  getPresentationResource(): PresentationResource | null {
    return this.presentationResource;
  }

  getPrice(): ProductPrice | null {
    return this.price;
  }

  getPageId(): string | null {
    return this.pageId;
  }

  getTag(): string | null {
    return this.tag;
  }

  getShopProducts(): readonly ShopProduct[] | null {
    return this.shopProducts;
  }

  getUrl(): string | null {
    return this.url;
  }

  isNavPage(): boolean {
    return this.type === NavPageItemType.NAV_PAGE;
  }

  isProduct(): boolean {
    return this.type === NavPageItemType.PRODUCT;
  }

  isTagProducts(): boolean {
    return this.type === NavPageItemType.TAG_PRODUCTS;
  }

  isTagPrints(): boolean {
    return this.type === NavPageItemType.TAG_PRINTS;
  }

  static fromObject(record: NavPageItemRecord): NavPageItem {
    const { presentationResource, price, shopProducts } = record;
    return new NavPageItem(
      record.type,
      record.grid12Width,
      record.title,
      presentationResource ? PresentationResource.fromObject(presentationResource) : null,
      price ? ProductPrice.fromObject(price) : null,
      record.pageId,
      record.tag,
      shopProducts ? ShopProduct.fromObjects(shopProducts) : null,
      record.url,
    );
  }

  static fromObjects(records: readonly NavPageItemRecord[]): NavPageItem[] {
    return records.map(NavPageItem.fromObject);
  }
}

export class NavPage {
  static {
    register(this, "qem.shopportfolio.NavPage");
  }

  constructor(
    private readonly pageId: string,
    private readonly title: string,
    private readonly items: readonly NavPageItem[],
    private readonly headImage: PresentationResource | null,
    private readonly metaData: Readonly<Record<string, unknown>>,
    private readonly navPathItems: readonly NavPathItem[],
  ) {}

  getPageId(): string {
    return this.pageId;
  }

  getTitle(): string {
    return this.title;
  }

  getHeadImage(): PresentationResource | null {
    return this.headImage;
  }

  getMetaData(): Readonly<Record<string, unknown>> {
    return this.metaData;
  }

  getNavPathItems(): readonly NavPathItem[] {
    return this.navPathItems;
  }

  /** With `expand` each item that stands for the products of a tag is replaced by one for each product. */
  getItems(expand = false): readonly NavPageItem[] {
    if (expand !== true) return this.items;
    return this.items.flatMap((item) => (item.isTagProducts() ? toProductItems(item) : [item]));
  }

  /** What menus show. */
  getItemsForNavigation(): readonly NavPageItem[] {
    return this.items.filter((item) => item.isNavPage() || item.isTagPrints());
  }

  static fromObject(record: NavPageRecord): NavPage {
    const { headImagePresentationResource } = record;
    return new NavPage(
      record.pageId,
      record.title ?? "",
      NavPageItem.fromObjects(record.pageItems),
      headImagePresentationResource
        ? PresentationResource.fromObject(headImagePresentationResource)
        : null,
      record.metaData,
      NavPathItem.fromObjects(record.breadCrumbItems ?? []),
    );
  }
}

function toProductItems(item: NavPageItem): NavPageItem[] {
  return (item.getShopProducts() ?? []).map((product) => {
    const width = item.getGrid12Width();
    return new NavPageItem(NavPageItemType.PRODUCT, width, "", null, null, null, null, [product]);
  });
}
