import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { ComingSoon } from "../../shared/ComingSoon";
import { ProductService } from "../ProductService";

/** The page of a category. Opening it makes the category the active one. */
@Component({
  selector: "product-overview",
  imports: [ComingSoon],
  template: `<coming-soon [title]="title()" />`,
})
export class ProductOverview {
  private readonly products = inject(ProductService);
  protected readonly title = signal("");

  constructor() {
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((parameters) => this.show(parameters.get("category")));
  }

  private async show(name: string | null): Promise<void> {
    const category = await this.products.setActiveCategory(name);
    this.title.set(category?.getTitle() ?? nuvel.message("app.sideNavigation.products.title"));
  }
}
