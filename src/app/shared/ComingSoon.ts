import { Component, inject, type OnInit } from "@angular/core";
import { ActivatedRoute, RouterLink } from "@angular/router";
import { PageHeader } from "../common/navigation/bar/PageHeader";
import { ProductService } from "../shop/ProductService";

/** Holds the place of a screen that is still to come; its route's data names the message key of the title. */
@Component({
  selector: "coming-soon",
  imports: [PageHeader, RouterLink],
  template: `
    <page-header />
    <main class="page-content page-notice">
      <h1>{{ heading }}</h1>
      <p>{{ text }}</p>
      <a class="btn" routerLink="/">{{ back }}</a>
    </main>
  `,
})
export class ComingSoon implements OnInit {
  private readonly products = inject(ProductService);
  private readonly data = inject(ActivatedRoute).snapshot.data;
  protected readonly heading = nuvel.message(this.data["title"]);
  protected readonly text = nuvel.message("app.comingSoon.text");
  protected readonly back = nuvel.message("app.comingSoon.back.text");

  ngOnInit(): void {
    this.products.setActiveCategory(null);
  }
}
