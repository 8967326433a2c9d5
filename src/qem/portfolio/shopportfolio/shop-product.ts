import { register } from "@/nuvel/core/registry";
import { PresentationImage } from "../../presentation/resource";
import type { ShopProductRecord } from "../../records/presentation";
import type { OptionChoice } from "../../records/values";
import { ProductPrice } from "../prices";
import { NavPathItem } from "./nav-path";

/** A product as the shop offers it: with presets, a title and a picture of its own. */
export class ShopProduct {
  static {
    register(this, "qem.shopportfolio.ShopProduct");
  }

  constructor(
    private readonly productId: number,
    private readonly title: string,
    private readonly tags: readonly string[],
    private readonly preselectedOptions: OptionChoice,
    private readonly presentationImage: PresentationImage,
    private readonly urlOptions: string,
    private readonly productPrice: ProductPrice,
    private readonly navPathItems: readonly NavPathItem[] | null,
  ) {}

  getProductId(): number {
    return this.productId;
  }

  getTitle(): string {
    return this.title;
  }

  hasTag(tag: string): boolean {
    return this.tags.includes(tag);
  }

  getPreselectedOptions(): OptionChoice {
    return this.preselectedOptions;
  }

  getPresentationImage(): PresentationImage {
    return this.presentationImage;
  }

  /** The presets as JSON, in which single quotes may stand for double ones. */
  getUrlOptions(): string {
    return this.urlOptions;
  }

  getProductPrice(): ProductPrice {
    return this.productPrice;
  }

  getNavPathItems(): readonly NavPathItem[] | null {
    return this.navPathItems;
  }

  static fromObject(record: ShopProductRecord): ShopProduct {
    return new ShopProduct(
      Number(record.productId),
      record.title,
      record.tags,
      record.preselectedOptions ?? {},
      PresentationImage.fromObject(record.presentationModelImage),
      record.urlParameters,
      ProductPrice.fromObject(record.productPrice),
      record.breadCrumbItems ? NavPathItem.fromObjects(record.breadCrumbItems) : null,
    );
  }

  static fromObjects(records: readonly ShopProductRecord[]): ShopProduct[] {
    return records.map(ShopProduct.fromObject);
  }
}
