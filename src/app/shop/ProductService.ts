/*
 * Builds the shop's tree of categories from the branding's list and the loaded catalogue, and
 * turns items of the shop's navigation into router calls. getCategories builds the tree on the
 * first call and keeps it; setActiveCategory searches that tree and passes the match on to the
 * listeners. resetLoadedState drops the tree and clears the portfolios, so the next call builds it
 * again.
 */
import type { Router } from "@angular/router";
import { inject, service } from "../utils/bridge/marks";
import { StorageListenerList } from "../utils/StorageListenerList";
import type { VistrelXApp } from "../vrx/VistrelXApp";
import { ProductCategory, type ProductListLayout } from "./catalogue/ProductCategory";

/** What the shop shows at the moment of its navigation pages. */
export type ActiveNavPage = qem.shopportfolio.NavPage | qem.shopportfolio.ShopProduct | null;

/** A category of the shop as the branding lists it. */
interface CategoryEntry {
  /** The category's name, or "group.name". */
  readonly id: string;
  readonly subCategories?: readonly CategoryEntry[];
  readonly workflow?: ProductListLayout;
}

/** The catalogue as the screens ask for it. */
@service()
@inject("vrxApp", "Router")
export class ProductService {
  readonly isShopNavigationEnabled: boolean;
  readonly categoryChangedListeners = new StorageListenerList<ProductCategory | null>(null);
  private readonly navPageChangedListeners = new StorageListenerList<ActiveNavPage>(null);
  /**
   * Null means not built yet, which differs from an empty tree: that one is kept and not built
   * again.
   */
  private categories: readonly ProductCategory[] | null = null;

  constructor(
    private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue">,
    private readonly router: Pick<Router, "navigate">,
  ) {
    this.isShopNavigationEnabled = vrxApp.getBrandingValue(
      ["featureToggles", "enableShopNavigation"],
      false,
    );
  }

  /** The category that the customer looks at; null outside the categories. */
  onCategoryChanged(): StorageListenerList<ProductCategory | null> {
    return this.categoryChangedListeners;
  }

  onNavPageChanged(): StorageListenerList<ActiveNavPage> {
    return this.navPageChangedListeners;
  }

  async getProduct(id: number): Promise<qem.portfolio.Product> {
    await qem.portfolio.portfolio.load();
    return qem.portfolio.portfolio.loadProduct(id);
  }

  /** The top level, in the branding's order. */
  async getCategories(): Promise<readonly ProductCategory[]> {
    const portfolio = await qem.portfolio.portfolio.load();
    const entries = this.vrxApp.getBrandingValue<readonly CategoryEntry[]>(
      ["productCategories"],
      [],
    );
    // Nothing is awaited between the check and the assignment, so of two calls that wait for the
    // catalogue together the second finds the first one's tree, and both return the same objects.
    this.categories ??= this.buildCategories(entries, portfolio.getCategories());
    return this.categories;
  }

  /** The way down from a top-level category; empty when the shop doesn't list the category. */
  getCategorySubtree(
    searched: ProductCategory,
    categories: readonly ProductCategory[],
  ): readonly ProductCategory[] {
    return findPath(searched.getName(), categories);
  }

  async setActiveCategory(name: string | null): Promise<ProductCategory | null> {
    // Null and a name that isn't in the tree both end as null, and the listeners are told in
    // either case.
    const path = name === null ? [] : findPath(name, await this.getCategories());
    const category = path.at(-1) ?? null;
    this.categoryChangedListeners.trigger(category);
    return category;
  }

  async getShopNavigation(): Promise<qem.shopportfolio.ShopNavigation | null> {
    const shop = await qem.shopportfolio.shopPortfolio.load();
    return shop.getShopNavigation();
  }

  openNavTreeItem(item: qem.shopportfolio.NavTreeItem): void {
    this.openNavPageItem(item.getNavPageItem());
  }

  openNavPageItem(item: qem.shopportfolio.NavPageItem): void {
    // An item that is neither a page nor a print tag opens nothing.
    if (item.isNavPage()) this.openNavPage(item.getPageId());
    else if (item.isTagPrints()) {
      this.router.navigate(["/printsClient", { category: item.getTag() }]);
    }
  }

  openNavPathItem(item: qem.shopportfolio.NavPathItem): void {
    if (item instanceof qem.shopportfolio.PageNavPathItem) {
      this.openNavPage(item.getPageId());
    } else if (item instanceof qem.shopportfolio.ProductNavPathItem) {
      // JSON doesn't accept apostrophes as quotes, so {'size':'A4'} becomes {"size":"A4"}. Missing
      // options become an empty string.
      const optionPresets = (item.getOptions() ?? "").replaceAll("'", '"');
      this.router.navigate(["/shop/product", item.getProductId(), { optionPresets }]);
    }
  }

  /** After an update of the catalogue the next question loads the new one. */
  resetLoadedState(): void {
    // Clearing the portfolios alone would not be enough: getCategories would go on returning the
    // tree built from the old catalogue.
    this.categories = null;
    qem.portfolio.portfolio.clear();
    qem.shopportfolio.shopPortfolio.clear();
    qem.presentation.presentationService.clear();
  }

  private openNavPage(pageId: string | null): void {
    this.router.navigate(["/shop/navPage", { pageId }]);
  }

  /** Categories that hold nothing are left out, unless the branding lists others below them. */
  private buildCategories(
    entries: readonly CategoryEntry[],
    known: readonly qem.portfolio.Category[],
  ): readonly ProductCategory[] {
    return entries.flatMap((entry) => {
      const { id, subCategories, workflow } = entry;
      // "shop.wall" gives "wall" and "prints" stays as it is. An id that begins with a dot is kept
      // whole, and of "a.b.c" only "b" is used.
      const name = id.indexOf(".") > 0 ? id.split(".")[1] : id;
      const category = known.find((candidate) => candidate.getName() === name);
      // The check looks at the branding's list, not at what is built from it. A category without
      // products therefore stays even when all those below it are dropped, and its price is then
      // Infinity.
      if (!category || (category.getProducts().length === 0 && !subCategories?.length)) return [];
      // The entry's own workflow wins. Without one the branding is asked with the entry as a
      // further argument, and "small" is the standard.
      const layout =
        workflow ??
        this.vrxApp.getBrandingValue<ProductListLayout>(["overviewLayout"], "small", entry);
      const below = subCategories ? this.buildCategories(subCategories, known) : null;
      return new ProductCategory(category, this.router, below, layout);
    });
  }
}

/**
 * Searches depth first and returns the first match with its ancestors, outermost first; an empty
 * array means not found. For "posters", "wall" doesn't match itself, the search below it returns
 * [posters], and the result is [wall, posters].
 */
function findPath(
  name: string,
  categories: readonly ProductCategory[],
): readonly ProductCategory[] {
  for (const category of categories) {
    if (category.getName() === name) return [category];
    const path = findPath(name, category.subCategories ?? []);
    if (path.length > 0) return [category, ...path];
  }
  return [];
}
