/*
 * Lays out categories and products as tiles and shows six empty ones while items is null. Inputs
 * and branding values together decide the number of tiles per line, from which the classes, the
 * style properties and partly the picture size are computed. Prices, buttons and legal notes
 * depend on the layout and the branding as well.
 */
import { Component, computed, inject, input } from "@angular/core";
import type { ProductListItemData } from "../../catalogue/ProductListItemData";
import { hasDeliveryLink } from "../../shared/price/listPrice";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { EmptyTile } from "./EmptyTile";
import { ListLegalInfo } from "./ListLegalInfo";
import { ProductListItem } from "./ProductListItem";
import { getTilesPerLine, widthClasses } from "./tilesPerLine";

/**
 * "small" has no entry, so the tile gets undefined and falls back to its own text key.
 */
const buttonTextKeys: Readonly<Record<string, string>> = {
  start: "app.startpage.select",
  large: "app.productList.large.continue",
};

/** Categories and products as tiles, in the layout "start", "small" or "large". */
@Component({
  selector: "product-list",
  imports: [EmptyTile, ListLegalInfo, ProductListItem],
  template: `
    <ul class="product-tiles" [class]="blockGridClasses()" [style]="columns()" [attr.aria-busy]="!items()">
      @for (item of items(); track item) {
        <li>
          <product-list-item
            [item]="item"
            [layout]="layout()"
            [cover]="imageSizeCover && layout() === 'small'"
            [varImageType]="varImageType()"
            [showPriceInfo]="showPrices()"
            [showProductListButton]="showProductListButton()"
            [buttonTextKey]="buttonTextKeys[layout()]"
          />
        </li>
      }
      @if (!items()) {
        @for (place of places; track place) {
          <li emptyTile [showPrice]="showPrices()" [showButton]="showProductListButton()"></li>
        }
      }
    </ul>
    @if (layout() !== "start" && items()) {
      <list-legal-info [showPrefix]="showPrefix()" />
    }
  `,
  host: { "[class]": "layout()" },
})
export class ProductList {
  /**
   * Must stay above the other fields: their initial values call read, which already needs it.
   */
  private readonly vrxApp = inject(VistrelXApp);

  /** Categories first. Until they are known, empty tiles keep their places. */
  readonly items = input<readonly ProductListItemData[] | null>(null);
  readonly layout = input("small");
  readonly minItemsPerLine = input<number | null>(null);
  readonly maxItemsPerLine = input<number | null>(null);
  readonly showProductListButton = input(this.read("show-product-list-button", false));

  protected readonly buttonTextKeys = buttonTextKeys;
  protected readonly places = [1, 2, 3, 4, 5, 6] as const;
  protected readonly imageSizeCover = this.read("product-list-image-size-cover", false);
  protected readonly showPrices = computed(
    () => this.layout() !== "start" || this.read("show-prices-start", false),
  );
  private readonly isPhone = this.vrxApp.device === "phone";

  /**
   * An input of 0 is kept, since only null or undefined leads to the branding's value.
   */
  private readonly min = computed(
    () => this.minItemsPerLine() ?? Number(this.read("min-products-per-row", 1)),
  );
  /** 0 stands for as many as there are. */
  private readonly max = computed(
    () =>
      (this.maxItemsPerLine() ?? Number(this.read("max-products-per-row", Infinity))) ||
      this.items()?.length ||
      Infinity,
  );

  /** The style sheet alone lays out the lists of phones, and the large ones. */
  private readonly tilesPerLine = computed(() => {
    // An empty list leaves both the grid classes and the style properties empty.
    if (this.isPhone || this.layout() === "large") return [];
    return getTilesPerLine(this.min(), this.max(), this.vrxApp.platform);
  });

  /**
   * Counts and width classes are paired by position, so getTilesPerLine must not return more
   * counts than widthClasses has names.
   */
  protected readonly blockGridClasses = computed(() =>
    this.tilesPerLine().map((count, i) => `${widthClasses[i]}-block-grid-${count}`),
  );
  protected readonly columns = computed(() =>
    Object.fromEntries(this.tilesPerLine().map((count, i) => [`--${widthClasses[i]}`, count])),
  );

  /**
   * Lines of one or two tiles need the larger picture. With a maximum of 0 and two items, max
   * becomes 2 and the type is MEDIUM; with five items it is SMALL.
   */
  protected readonly varImageType = computed(() =>
    !this.isPhone && (this.layout() === "large" || this.max() <= 2) ? "MEDIUM" : "SMALL",
  );

  protected readonly showPrefix = computed(() => {
    // As categories come first, the last item tells whether there are products at all. An empty
    // list has no last item and counts as having none.
    const listHasProducts = this.items()?.at(-1)?.getType() === "product";
    const showCategoryPrices = this.read("product-list-show-category-prices", true);
    return (showCategoryPrices || listHasProducts) && hasDeliveryLink(this.vrxApp);
  });

  private read<T>(key: string, standard: T): T {
    return this.vrxApp.getBrandingValue(["products", key], standard);
  }
}
