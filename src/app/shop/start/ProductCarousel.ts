/*
 * Lays the tiles out in a scrolling list with a scroll indicator attached. Null items mean that
 * they are still to come, and two empty tiles hold their place while the list is marked busy. An
 * empty array gives neither tiles nor placeholders.
 */
import { Component, type ElementRef, effect, inject, input, viewChild } from "@angular/core";
import type { ProductListItemData } from "../../catalogue/ProductListItemData";
import { ScrollIndicator } from "../../shared/directives/ScrollIndicator";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { EmptyTile } from "../list/EmptyTile";
import { ProductListItem } from "../list/ProductListItem";

/** The start page's tiles in one line that scrolls. */
@Component({
  selector: "product-carousel",
  imports: [EmptyTile, ProductListItem],
  template: `
    <div class="carousel-container">
      <ul #list class="carousel" [attr.aria-busy]="!items()">
        @for (item of items(); track item) {
          <li>
            <product-list-item
              layout="start"
              buttonTextKey="app.startpage.select"
              [item]="item"
              [showProductListButton]="showProductListButton()"
            />
          </li>
        }
        @if (!items()) {
          <li emptyTile [showButton]="showProductListButton()"></li>
          <li emptyTile [showButton]="showProductListButton()"></li>
        }
      </ul>
    </div>
  `,
})
export class ProductCarousel {
  readonly items = input<readonly ProductListItemData[] | null>(null);
  /**
   * The branding decides only where the parent doesn't set this input.
   */
  readonly showProductListButton = input(
    inject(VistrelXApp).getBrandingValue<boolean>(["products", "show-product-list-button"], false),
  );
  private readonly list = viewChild.required<ElementRef<HTMLElement>>("list");

  constructor() {
    // An effect runs once the view is there, which the required `list` query needs. The indicator
    // is created by hand, so its AngularJS hooks have to be called here too; the cleanup also runs
    // when the component is destroyed.
    effect((onCleanup) => {
      const indicator = new ScrollIndicator(angular.element(this.list().nativeElement));
      indicator.$onInit();
      onCleanup(() => indicator.$onDestroy());
    });
  }
}
