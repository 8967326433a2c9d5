/*
 * Follows the route's `category` and `layout` and shows a heading with the products or a notice.
 * Each change of the parameters stores the id, sets the layout and starts `load`, which activates
 * the category, fetches its products and fills the signals that the template reads. Loads can
 * overlap, so `categoryId` holds the newest id, against which a result is checked.
 */
import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import type { ProductListItemData } from "../../catalogue/ProductListItemData";
import { ProductService } from "../../catalogue/ProductService";
import { PageHeader } from "../../shared/header/PageHeader";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { ProductList } from "../list/ProductList";
import { ShopNotice } from "../ShopNotice";

/** The page of a category. Opening it makes the category the active one. */
@Component({
  selector: "product-overview",
  imports: [MessagePipe, PageHeader, ProductList, ShopNotice],
  template: `
    <page-header />
    <main class="page-content">
      @if (isMissing()) {
        <h1>{{ "app.shop.missing.title" | message }}</h1>
      } @else if (categoryName()) {
        <h1>{{ categoryName() }}</h1>
      }
      @if (failed()) {
        <shop-notice failureKey="app.startpage.failed.text" (retry)="load()" />
      } @else if (categoryProducts()?.length === 0) {
        <shop-notice />
      } @else {
        <product-list
          [items]="categoryProducts()"
          [layout]="productListLayout()"
          [minItemsPerLine]="itemsPerLine()"
          [maxItemsPerLine]="itemsPerLine()"
        />
      }
    </main>
  `,
  styles: "h1 { margin-bottom: var(--s4); }",
})
export class ProductOverview {
  private readonly products = inject(ProductService);
  /** That of the last category which the shop has. */
  protected readonly categoryName = signal("");
  protected readonly isMissing = signal(false);
  /**
   * Null until a first load has succeeded, and the list is drawn with null meanwhile. An empty
   * array brings up the notice in place of the list.
   */
  protected readonly categoryProducts = signal<readonly ProductListItemData[] | null>(null);
  protected readonly productListLayout = signal("small");
  /** Null leaves it to the branding. */
  protected readonly itemsPerLine = signal<number | null>(null);
  protected readonly failed = signal(false);
  private categoryId: string | null = null;

  constructor() {
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((parameters) => {
        this.categoryId = parameters.get("category");
        // Applies at once, also to products that are still shown from the category before.
        this.productListLayout.set(parameters.get("layout") || "small");
        this.load();
      });
  }

  protected async load(): Promise<void> {
    const { categoryId } = this;
    // Takes the failure notice away as soon as a retry begins.
    this.failed.set(false);
    try {
      const category = await this.products.setActiveCategory(categoryId);
      // For a category that the shop doesn't have, nothing more is requested: the empty list
      // brings the notice, below the heading for a missing page.
      const items = category ? await this.products.getProductListItems(category) : [];
      // Comes after both waits and before the result is shown. If the customer opens "a" and then
      // "b", the products of "a" that arrive late are dropped here.
      if (categoryId !== this.categoryId) return;
      this.isMissing.set(category === null);
      if (category) this.categoryName.set(category.getTitle());
      this.itemsPerLine.set(category?.getItemsPerLine() ?? null);
      this.categoryProducts.set(items);
    } catch (error) {
      console.error(`The category ${categoryId} could not be loaded:`, error);
      this.failed.set(true);
    }
  }
}
