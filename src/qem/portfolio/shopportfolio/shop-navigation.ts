import { register } from "@/nuvel/core/registry";
import type { ShopPortfolioRecord } from "../../records/presentation";
import { NavPage, type NavPageItem } from "./nav-page";
import type { ShopProduct } from "./shop-product";

/** An entry of a menu with the entries below it. */
export class NavTreeItem {
  static {
    register(this, "qem.shopportfolio.NavTreeItem");
  }

  private subNavTreeItems: readonly NavTreeItem[] = [];

  constructor(private readonly navPageItem: NavPageItem) {}

  getNavPageItem(): NavPageItem {
    return this.navPageItem;
  }

  getTitle(): string {
    return this.navPageItem.getTitle();
  }

  getName(): string {
    return this.navPageItem.getName();
  }

  getSubNavTreeItems(): readonly NavTreeItem[] {
    return this.subNavTreeItems;
  }

  setSubNavTreeItems(items: readonly NavTreeItem[]): void {
    this.subNavTreeItems = items;
  }
}

/** The pages through which customers find their products. */
export class ShopNavigation {
  static {
    register(this, "qem.shopportfolio.ShopNavigation");
  }

  /** Pages may lead to each other in a circle. */
  static readonly MAX_NAV_PATH_DEPTH = 10;

  constructor(
    private readonly pages: readonly NavPage[],
    private readonly menuPageId: string,
  ) {}

  getNavPage(pageId: string | number | null): NavPage | undefined {
    return this.pages.find((page) => String(page.getPageId()) === String(pageId));
  }

  /** The page whose items are the main menu. */
  getNavPageForMenu(): NavPage | undefined {
    return this.getNavPage(this.menuPageId);
  }

  /** The product as a page offers it with exactly these presets. */
  getShopProduct(productId: number, urlOptions?: string | null): ShopProduct | null {
    const wanted = normalizeOptions(urlOptions);
    for (const page of this.pages) {
      for (const item of page.getItems()) {
        if (!item.isTagProducts() && !item.isProduct()) continue;
        const found = item
          .getShopProducts()
          ?.find(
            (product) =>
              product.getProductId() === productId &&
              normalizeOptions(product.getUrlOptions()) === wanted,
          );
        if (found) return found;
      }
    }
    return null;
  }

  getNavTreeItems(
    page: NavPage,
    maxDepth = Number.POSITIVE_INFINITY,
    depth = 0,
  ): readonly NavTreeItem[] {
    if (depth >= maxDepth) return [];
    if (depth >= ShopNavigation.MAX_NAV_PATH_DEPTH) {
      const limit = ShopNavigation.MAX_NAV_PATH_DEPTH;
      console.warn(`Max nav path depth ${limit} was reached, stopping search`);
      return [];
    }
    return page.getItemsForNavigation().map((item) => {
      const treeItem = new NavTreeItem(item);
      const subPage = item.isNavPage() ? this.getNavPage(item.getPageId()) : undefined;
      if (subPage) treeItem.setSubNavTreeItems(this.getNavTreeItems(subPage, maxDepth, depth + 1));
      return treeItem;
    });
  }

  static fromObject(record: NonNullable<ShopPortfolioRecord["shopNavigation"]>): ShopNavigation {
    return new ShopNavigation(record.pages.map(NavPage.fromObject), record.menuPageId);
  }
}

/** URLs carry the presets in single quotes, and none at all for a product without presets. */
function normalizeOptions(options: string | null | undefined): string {
  const text = (options ?? "").replaceAll("'", '"');
  return text === "{}" ? "" : text;
}
