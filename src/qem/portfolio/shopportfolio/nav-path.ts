import { NuvelTypeError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { NavPathItemRecord } from "../../records/presentation";

export const NavPathItemType = { PAGE: "PAGE", PRODUCT: "PRODUCT" } as const;
export type NavPathItemType = (typeof NavPathItemType)[keyof typeof NavPathItemType];

/** One step of the path shown above a page of the shop. */
export abstract class NavPathItem {
  static {
    register(this, "qem.shopportfolio.NavPathItem");
  }

  constructor(
    private readonly type: NavPathItemType,
    private readonly title: string,
  ) {}

  getType(): NavPathItemType {
    return this.type;
  }

  getTitle(): string {
    return this.title;
  }

  static fromObject(record: NavPathItemRecord): NavPathItem {
    const title = record.title ?? "";
    switch (record.type) {
      case NavPathItemType.PAGE:
        return new PageNavPathItem(record.type, title, record.pageId);
      case NavPathItemType.PRODUCT: {
        const { type, productId, options } = record;
        return new ProductNavPathItem(type, title, Number(productId), options);
      }
      default: {
        const { type } = record as { readonly type: unknown };
        throw new NuvelTypeError(`Unknown nav path item type: ${type}`);
      }
    }
  }

  static fromObjects(records: readonly NavPathItemRecord[]): NavPathItem[] {
    return records.map(NavPathItem.fromObject);
  }
}

export class PageNavPathItem extends NavPathItem {
  static {
    register(this, "qem.shopportfolio.PageNavPathItem");
  }

  constructor(
    type: NavPathItemType,
    title: string,
    private readonly pageId: string,
  ) {
    super(type, title);
  }

  getPageId(): string {
    return this.pageId;
  }
}

export class ProductNavPathItem extends NavPathItem {
  static {
    register(this, "qem.shopportfolio.ProductNavPathItem");
  }

  constructor(
    type: NavPathItemType,
    title: string,
    private readonly productId: number,
    private readonly options: string,
  ) {
    super(type, title);
  }

  getProductId(): number {
    return this.productId;
  }

  /** The presets as JSON, in which single quotes may stand for double ones. */
  getOptions(): string {
    return this.options;
  }
}
