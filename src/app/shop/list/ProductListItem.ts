import {
  Component,
  computed,
  inject,
  input,
  type OnChanges,
  type SimpleChanges,
  signal,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NavigationCancel, NavigationError, Router } from "@angular/router";
import type { ProductListItemData } from "../../catalogue/ProductListItemData";
import { getTilePictureUrl } from "../../catalogue/tilePicture";
import { FadeIn } from "../../shared/directives/FadeIn";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { PriceInfo } from "../../shared/price/PriceInfo";

/**
 * One tile of a list. It shows its picture itself: the platform's widget for that comes with a script for which
 * the start page doesn't wait.
 */
@Component({
  selector: "product-list-item",
  imports: [FadeIn, MessagePipe, PriceInfo],
  template: `
    <div class="product productList-item" [class]="layout()" [class.cover]="cover()" (click)="openItem()">
      <div class="product-picture">
        @if (picture(); as source) {
          <img fadeIn alt="" [src]="source" />
        }
      </div>
      <h2><button type="button">{{ item().getName() }}</button></h2>
      @if (showPriceInfo()) {
        <price-info pagelocation="productList" [item]="item()" />
      }
      @if (showProductListButton()) {
        <span class="btn continue" aria-hidden="true">{{ buttonKey() | message: item().getName() }}</span>
      }
    </div>
  `,
})
export class ProductListItem implements OnChanges {
  readonly item = input.required<ProductListItemData>();
  readonly layout = input("small");
  /** The picture fills its box. */
  readonly cover = input(false);
  readonly varImageType = input<qem.presentation.PresentationVarImageType>("SMALL");
  readonly showPriceInfo = input(false);
  readonly showProductListButton = input(false);
  readonly buttonTextKey = input<string | null>();

  protected readonly buttonKey = computed(() => this.buttonTextKey() ?? "app.productList.continue");
  protected readonly picture = signal<string | null>(null);
  private opened = false;

  constructor() {
    // When its screen didn't open, the tile is still here and must work again.
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (event instanceof NavigationCancel || event instanceof NavigationError) {
          this.opened = false;
        }
      });
  }

  ngOnChanges({ item }: SimpleChanges): void {
    if (!item) return;
    this.opened = false;
    this.loadPicture(this.item());
  }

  /** Once, however fast the taps. */
  openItem(): void {
    if (this.opened) return;
    this.opened = true;
    this.item().open();
  }

  /** The tile does without a picture that doesn't come. */
  private async loadPicture(item: ProductListItemData): Promise<void> {
    try {
      const url = await getTilePictureUrl(
        item.getPresentationType(),
        this.varImageType(),
        item.getPresentationImage(),
      );
      if (item === this.item()) this.picture.set(url);
    } catch (error) {
      console.error(`Unable to load presentation model: ${error}`);
    }
  }
}
