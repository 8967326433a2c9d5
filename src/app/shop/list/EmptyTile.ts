import { Component, input } from "@angular/core";

/** Keeps the place of a tile until its list is known. */
@Component({
  selector: "li[emptyTile]",
  template: `
    <div class="product-picture"></div>
    <span class="placeholder"></span>
    @if (showPrice()) {
      <span>&nbsp;</span>
    }
    @if (showButton()) {
      <span class="btn" style="visibility: hidden">&nbsp;</span>
    }
  `,
  host: { class: "productList-item", "aria-hidden": "true" },
})
export class EmptyTile {
  readonly showPrice = input(false);
  readonly showButton = input(false);
}
