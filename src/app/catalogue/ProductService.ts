import type { Router } from "@angular/router";
import { inject, service } from "../utils/bridge/marks";
import { StorageListenerList } from "../utils/StorageListenerList";
import type { VistrelXApp } from "../vrx/VistrelXApp";
import { categoryNameOf } from "./categoryName";
import { ProductCategory, type ProductListLayout } from "./ProductCategory";
import { ProductListItemData } from "./ProductListItemData";
import { presetProductRoute } from "./productRoute";

type PortfolioCategory = qem.portfolio.Category;
type AnyCategory = ProductCategory | PortfolioCategory;
type NavPage = qem.shopportfolio.NavPage;

/** What the shop shows at the moment of its navigation pages. */
export type ActiveNavPage = NavPage | qem.shopportfolio.ShopProduct | null;

/** What a saved project says of its product. */
export interface StoredProduct {
  readonly productId: number;
  readonly productGroupId?: number | null;
  readonly productOptions?: Readonly<Record<string, string>> | null;
}

/** A category of the shop as the branding lists it. */
interface CategoryEntry {
  /** The category's name, or "group.name". */
  readonly id: string;
  readonly subCategories?: readonly (CategoryEntry | null)[];
  readonly workflow?: ProductListLayout;
}

/** The catalogue as the screens ask for it, and where in it the customer is. */
@service()
@inject("$rootScope", "vrxApp", "Router")
export class ProductService {
  readonly isShopNavigationEnabled: boolean;
  activeCategory: ProductCategory | null = null;
  activeNavPage: NavPage | null = null;
  activeShopProduct: qem.shopportfolio.ShopProduct | null = null;

  private readonly categoryChangedListeners = new StorageListenerList<ProductCategory | null>(null);
  private readonly navPageChangedListeners = new StorageListenerList<ActiveNavPage>(null);
  private categories: readonly ProductCategory[] = [];
  private shopNavigationNavTreeItems: readonly qem.shopportfolio.NavTreeItem[] = [];
  private loaded = false;
  private shopPortfolioLoaded = false;

  constructor(
    private readonly rootScope: { $applyAsync(): unknown },
    private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue">,
    private readonly router: Pick<Router, "navigate">,
    private readonly portfolio = qem.portfolio.portfolio,
    private readonly shopPortfolio = qem.shopportfolio.shopPortfolio,
  ) {
    this.isShopNavigationEnabled = this.isToggled("enableShopNavigation");
  }

  /** The category that the customer looks at; null outside the categories. */
  onCategoryChanged(): StorageListenerList<ProductCategory | null> {
    return this.categoryChangedListeners;
  }

  onNavPageChanged(): StorageListenerList<ActiveNavPage> {
    return this.navPageChangedListeners;
  }

  isLoaded(): boolean {
    return this.loaded;
  }

  async loadPortfolio(): Promise<void> {
    if (this.loaded) return;
    await this.portfolio.load();
    // Callers that waited together get the same tree.
    if (this.loaded) return;
    this.categories = this.filterCategories(this.portfolio.getCategories());
    this.loaded = true;
    this.rootScope.$applyAsync();
  }

  async loadShopPortfolio(): Promise<void> {
    if (this.shopPortfolioLoaded) return;
    await this.shopPortfolio.load();
    const navigation = this.isShopNavigationEnabled ? this.shopPortfolio.getShopNavigation() : null;
    const menuPage = navigation?.getNavPageForMenu();
    this.shopNavigationNavTreeItems =
      navigation && menuPage ? navigation.getNavTreeItems(menuPage, 2) : [];
    this.shopPortfolioLoaded = true;
    this.rootScope.$applyAsync();
  }

  /** After an update of the catalogue the next question loads the new one. */
  resetLoadedState(): void {
    this.loaded = false;
    this.shopPortfolioLoaded = false;
    this.portfolio.clear();
    this.shopPortfolio.clear();
    qem.presentation.presentationService.clear();
  }

  async getProduct(id: number): Promise<qem.portfolio.Product> {
    await this.loadPortfolio();
    return this.portfolio.loadProduct(id);
  }

  /** Where the project's own product is no longer sold, another one of its group. */
  async getProductForStoredProject(
    descriptor: qem.project.ProjectDescriptor | StoredProduct,
  ): Promise<qem.portfolio.Product> {
    const [id, groupId, options] =
      descriptor instanceof qem.project.ProjectDescriptor
        ? [descriptor.getProductId(), descriptor.getProductGroupId(), descriptor.getOptions()]
        : [descriptor.productId, descriptor.productGroupId, descriptor.productOptions];
    await this.loadPortfolio();
    return this.portfolio.getProductWithFallbackToGroupIdAndOptions(id, groupId, options ?? {});
  }

  /** The entries of a category's page; without a category those of the start page. */
  async getProductListItems(category?: ProductCategory | null): Promise<ProductListItemData[]> {
    const items = category
      ? [...(category.getSubCategories() ?? []), ...(await this.getListedProducts(category))]
      : await this.getCategories();
    return items.map((item) => new ProductListItemData(item, this.router, this.isListed));
  }

  /** The top level, in the branding's order. */
  async getCategories(): Promise<readonly ProductCategory[]> {
    await this.loadPortfolio();
    return this.categories;
  }

  /** The tree that the branding makes of the catalogue's categories. */
  filterCategories(portfolioCategories: readonly PortfolioCategory[]): ProductCategory[] {
    const entries = this.vrxApp.getBrandingValue<readonly CategoryEntry[]>(
      ["productCategories"],
      [],
    );
    return this.buildCategories(entries, portfolioCategories);
  }

  /** Also finds categories of the catalogue that the branding doesn't list. */
  async getCategoryById(categoryId: string): Promise<ProductCategory | null> {
    const name = categoryNameOf(categoryId);
    return (
      this.searchCategoryInTree(name, await this.getCategories()) ??
      this.searchCategoryInTree(name, this.portfolio.getCategories())
    );
  }

  /** A category is found before those below it. */
  searchCategoryInTree(name: string, categories: readonly AnyCategory[]): ProductCategory | null {
    const found = findPath(name, categories).at(-1);
    return found ? this.toProductCategory(found) : null;
  }

  /** The shop's own categories for those of the catalogue; of one that is listed inside itself, the inner place. */
  filterCategoryList(categories: readonly PortfolioCategory[]): readonly AnyCategory[] {
    if (this.isShopNavigationEnabled) return categories;
    const listed = childrenFirst(this.categories);
    return categories.flatMap(
      (category) => listed.find((other) => other.getName() === category.getName()) ?? [],
    );
  }

  readonly isListed = (category: qem.portfolio.Category): boolean =>
    this.filterCategoryList([category]).length > 0;

  /** The way down from a top-level category; empty when the shop doesn't list the category. */
  getCategorySubtree(
    searchCategory: AnyCategory,
    categories: readonly ProductCategory[],
  ): readonly ProductCategory[] {
    return findPath(searchCategory.getName(), categories);
  }

  /** Listeners hear of it even when nothing changes. */
  async setActiveCategory(category: string | AnyCategory | null): Promise<ProductCategory | null> {
    const active =
      typeof category === "string"
        ? await this.getCategoryById(category)
        : category && this.toProductCategory(category);
    this.activeCategory = active ?? null;
    this.categoryChangedListeners.trigger(this.activeCategory);
    return this.activeCategory;
  }

  async getShopNavigation(): Promise<qem.shopportfolio.ShopNavigation | null> {
    await this.loadShopPortfolio();
    return this.shopPortfolio.getShopNavigation();
  }

  /** The entries of the shop's menu page, with those one level below them. */
  async getNavTreeItems(): Promise<readonly qem.shopportfolio.NavTreeItem[]> {
    await this.loadShopPortfolio();
    return this.shopNavigationNavTreeItems;
  }

  /** Takes a page, the id of one, or a product. */
  async setActiveNavPage(value: ActiveNavPage | string | number): Promise<NavPage | null> {
    const isId = typeof value === "string" || typeof value === "number";
    const shown = (isId ? (await this.getShopNavigation())?.getNavPage(value) : value) ?? null;
    const isProduct = shown instanceof qem.shopportfolio.ShopProduct;
    this.activeNavPage = isProduct ? null : shown;
    this.activeShopProduct = isProduct ? shown : null;
    this.navPageChangedListeners.trigger(shown);
    return this.activeNavPage;
  }

  openNavTreeItem(item: qem.shopportfolio.NavTreeItem): void {
    this.openNavPageItem(item.getNavPageItem());
  }

  openNavPageItem(item: qem.shopportfolio.NavPageItem): void {
    if (item.isNavPage()) this.openNavPage(item.getPageId());
    else if (item.isTagPrints()) {
      this.router.navigate(["/printsClient", { category: item.getTag() }]);
    }
  }

  openNavPathItem(item: qem.shopportfolio.NavPathItem): void {
    if (item instanceof qem.shopportfolio.PageNavPathItem) {
      this.openNavPage(item.getPageId());
    } else if (item instanceof qem.shopportfolio.ProductNavPathItem) {
      this.router.navigate(presetProductRoute(item.getProductId(), item.getOptions()));
    }
  }

  private openNavPage(pageId: string | null): void {
    this.router.navigate(["/shop/navPage", { pageId }]);
  }

  private isToggled(feature: string): boolean {
    return this.vrxApp.getBrandingValue(["featureToggles", feature], false);
  }

  private async getListedProducts(category: ProductCategory) {
    if (!this.isToggled("enableShopPortfolioSplitting")) return category.getProducts();
    await this.loadShopPortfolio();
    return this.shopPortfolio.getProductsByCategory(category.getName());
  }

  private toProductCategory(category: AnyCategory): ProductCategory {
    return category instanceof ProductCategory
      ? category
      : new ProductCategory(category, this.router);
  }

  /** Categories that hold nothing are left out, unless the branding lists others below them. */
  private buildCategories(
    entries: readonly (CategoryEntry | null)[],
    known: readonly PortfolioCategory[],
  ): ProductCategory[] {
    return entries.flatMap((entry) => {
      if (!entry?.id) return [];
      const { id, subCategories, workflow } = entry;
      const category = known.find((candidate) => candidate.getName() === categoryNameOf(id));
      if (!category || (category.getProducts().length === 0 && !subCategories?.length)) return [];
      const read = <T>(key: string, standard: T) =>
        this.vrxApp.getBrandingValue<T>([key], standard, entry);
      return new ProductCategory(category, this.router)
        .setSubCategories(this.buildCategories(subCategories ?? [], known))
        .setProductListLayout(workflow ?? read<ProductListLayout>("overviewLayout", []))
        .setItemsPerLine(Number(read("itemsPerLine", 0)) || null);
    });
  }
}

function findPath<T extends AnyCategory>(
  name: string,
  categories: readonly T[],
): readonly (T | ProductCategory)[] {
  for (const category of categories) {
    if (category.getName() === name) return [category];
    const below = category instanceof ProductCategory ? category.getSubCategories() : null;
    const path = findPath(name, below ?? []);
    if (path.length > 0) return [category, ...path];
  }
  return [];
}

function childrenFirst(categories: readonly ProductCategory[]): ProductCategory[] {
  return categories.flatMap((category) => [
    ...childrenFirst(category.getSubCategories() ?? []),
    category,
  ]);
}
