import type { Router } from "@angular/router";
import type { ProductCategory } from "../../catalogue/ProductCategory";
import type { ActiveNavPage, ProductService } from "../../catalogue/ProductService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import { component, inject } from "../../utils/bridge/marks";

interface Breadcrumb {
  readonly title: string;
  /** For those who can't see the sign that stands in place of a title. */
  readonly label?: string;
  /** The style sheet draws the home item by it. */
  readonly type?: string;
  /** Missing in the item of the page that is shown. */
  readonly open?: () => void;
}

/** The items after the home item, again each time that more of them are known. */
type Road = AsyncGenerator<readonly Breadcrumb[], void>;

/** The way from the start page to what is shown. */
@component({ templateUrl: "Breadcrumbs.ng.html" })
@inject("$scope", "ProductService", "WorkflowService", "Router")
export class Breadcrumbs {
  private readonly home: Breadcrumb = {
    title: "",
    label: nuvel.message("app.sideNavigation.home.text"),
    type: "homeLink",
    open: () => this.workflow.goToStartPage(),
  };
  items: readonly Breadcrumb[] = [this.home];
  /** The road that is being shown: one that becomes known after the next change is dropped. */
  private road?: Road;

  constructor(
    private readonly scope: angular.IScope,
    private readonly products: ProductService,
    private readonly workflow: Pick<WorkflowService, "goToStartPage">,
    private readonly router: Pick<Router, "url">,
  ) {
    if (products.isShopNavigationEnabled) {
      products.onNavPageChanged().add((shown) => this.show(this.findNavPage(shown)), this, scope);
    } else {
      products.onCategoryChanged().add((shown) => this.show(this.findCategory(shown)), this, scope);
    }
  }

  activateItem(item: Breadcrumb): void {
    item.open?.();
  }

  /** The categories first; a product below them joins as soon as it is known. */
  private async *findCategory(category: ProductCategory | null): Road {
    if (!category) {
      yield [];
      return;
    }
    const categories = await this.products.getCategories();
    const path = this.products
      .getCategorySubtree(category, categories)
      .map((entry) => ({ title: entry.getTitle(), open: () => entry.open() }));
    yield path;

    const productId = Number.parseInt(this.router.url.split("product/")[1] ?? "", 10);
    if (Number.isNaN(productId)) return;
    const product = await this.products.getProduct(productId);
    yield [...path, { title: product.getName() }];
  }

  private async *findNavPage(shown: ActiveNavPage): Road {
    await this.products.getShopNavigation();
    yield (shown?.getNavPathItems() ?? []).map((item) => ({
      title: item.getTitle(),
      type: item.getType(),
      open: () => this.products.openNavPathItem(item),
    }));
  }

  /** What can't be loaded is left out. */
  private async show(road: Road): Promise<void> {
    this.road = road;
    try {
      for await (const items of road) {
        if (this.road !== road) return;
        this.items = [this.home, ...items];
        this.scope.$applyAsync();
      }
    } catch (error) {
      console.warn("The breadcrumbs are not complete:", error);
    }
  }
}
