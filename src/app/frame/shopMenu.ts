import type { ProductCategory } from "../catalogue/ProductCategory";
import type { ActiveNavPage, ProductService } from "../catalogue/ProductService";

type NavPage = qem.shopportfolio.NavPage;

/** The top-level category that the category lies in. */
export async function findTopLevelCategory(
  products: Pick<ProductService, "getCategories" | "getCategorySubtree">,
  category: ProductCategory,
): Promise<ProductCategory | undefined> {
  return products.getCategorySubtree(category, await products.getCategories())[0];
}

export interface MenuPath {
  /** The page of the menu that what is shown lies under. */
  readonly page: NavPage;
  /** The page after it on the way, if that is one; else empty. */
  readonly subPageId: string;
}

/** Where in the menu a page or product stands; undefined when the menu doesn't lead there. */
export async function findMenuPath(
  products: Pick<ProductService, "getShopNavigation">,
  shown: ActiveNavPage,
): Promise<MenuPath | undefined> {
  const navigation = await products.getShopNavigation();
  const [first, second] = shown?.getNavPathItems() ?? [];
  const page = navigation?.getNavPage(pageIdOf(first));
  return page && { page, subPageId: pageIdOf(second) ?? "" };
}

function pageIdOf(item: qem.shopportfolio.NavPathItem | undefined): string | null {
  return item instanceof qem.shopportfolio.PageNavPathItem ? item.getPageId() : null;
}
