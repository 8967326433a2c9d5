import type { Router } from "@angular/router";
import type { ProductCategory } from "../../catalogue/ProductCategory";
import type { ActiveNavPage, ProductService } from "../../catalogue/ProductService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import type { UpdateService } from "../../update/UpdateService";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { findMenuPath, findTopLevelCategory } from "../shopMenu";
import { updateMenu } from "../updateMenu";

type NavTreeItem = qem.shopportfolio.NavTreeItem;
type NavPageItem = qem.shopportfolio.NavPageItem;

const startPages: readonly string[] = ["/shop", "/", "/navPage", "/shop/navPage"];

/** The categories in a row, with those below the active one in a second row. */
@component({ templateUrl: "HeadCategoryList.ng.html" })
@inject("$scope", "vrxApp", "Router", "ProductService", "WorkflowService", "UpdateService")
export class HeadCategoryList {
  topLevelCategories: readonly ProductCategory[] = [];
  activeCategory: ProductCategory | null = null;
  activeTopLevelCategory?: ProductCategory;

  /** With shop navigation its pages stand in place of the categories. */
  readonly showNavPageMenu = this.products.isShopNavigationEnabled;
  shopNavigationNavTreeItems: readonly NavTreeItem[] = [];
  activeTopMenuNavPageId = "";
  subMenuNavPageItems: readonly NavPageItem[] = [];
  activeSubMenuNavPageId = "";

  constructor(
    private readonly scope: angular.IScope,
    readonly vrxApp: Pick<VistrelXApp, "platform">,
    private readonly router: Pick<Router, "url">,
    private readonly products: ProductService,
    private readonly workflow: Pick<WorkflowService, "goToStartPage">,
    updates: Pick<UpdateService, "onUpdateApplied">,
  ) {
    this.loadNavigation();
    if (this.showNavPageMenu) products.onNavPageChanged().add(this.showNavPage, this, scope);
    else products.onCategoryChanged().add(this.showCategory, this, scope);
    updates.onUpdateApplied().add(this.loadNavigation, this);
    scope.$on("$destroy", () => updates.onUpdateApplied().remove(this.loadNavigation, this));
  }

  selectCategory(category: ProductCategory): void {
    category.open();
  }

  openNavTreeItem(item: NavTreeItem): void {
    this.products.openNavTreeItem(item);
  }

  openNavPageItem(item: NavPageItem): void {
    this.products.openNavPageItem(item);
  }

  showStartPage(): void {
    this.workflow.goToStartPage();
  }

  isStartPage(): boolean {
    return startPages.includes(this.router.url);
  }

  isActive(item: ProductCategory | NavTreeItem): boolean {
    const active = this.showNavPageMenu
      ? this.activeTopMenuNavPageId
      : this.activeTopLevelCategory?.getName();
    return item.getName() === active && !this.isStartPage();
  }

  getSubItems(): readonly (ProductCategory | NavPageItem)[] {
    if (this.isStartPage()) return [];
    if (this.showNavPageMenu) return this.subMenuNavPageItems;
    return this.activeTopLevelCategory?.getSubCategories() ?? [];
  }

  isActiveSubItem(item: ProductCategory | NavPageItem): boolean {
    const active = this.showNavPageMenu
      ? this.activeSubMenuNavPageId
      : this.activeCategory?.getName();
    return item.getName() === active;
  }

  /** Only the Windows edition comes with pictures of them. */
  getIconStyle(item: ProductCategory | NavTreeItem): Record<string, string> {
    if (this.vrxApp.platform !== "windows") return {};
    const folder = this.showNavPageMenu ? "navPages" : "categories";
    return {
      "background-image": `url("images/${folder}/${encodeURIComponent(item.getName())}.png")`,
    };
  }

  loadNavigation(): Promise<void> {
    return updateMenu(this.scope, async () => {
      const { products } = this;
      if (this.showNavPageMenu) this.shopNavigationNavTreeItems = await products.getNavTreeItems();
      else this.topLevelCategories = await products.getCategories();
    });
  }

  private showCategory(category: ProductCategory | null): Promise<void> {
    this.activeCategory = category;
    return updateMenu(this.scope, async () => {
      const topLevelCategory = category && (await findTopLevelCategory(this.products, category));
      // No category is known at once, and so overtakes one that waits for the catalogue.
      if (category !== this.activeCategory) return;
      this.activeTopLevelCategory = topLevelCategory ?? undefined;
    });
  }

  private showNavPage(shown: ActiveNavPage): Promise<void> {
    return updateMenu(this.scope, async () => {
      const path = await findMenuPath(this.products, shown);
      this.activeTopMenuNavPageId = path?.page.getPageId() ?? "";
      this.subMenuNavPageItems = path?.page.getItemsForNavigation() ?? [];
      this.activeSubMenuNavPageId = path?.subPageId ?? "";
    });
  }
}
