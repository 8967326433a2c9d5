/*
 * Loads one page by its id from the shop navigation and draws its title, head picture and tiles. A
 * load leaves its result in the signals `page` and `problem`, from which the template picks a
 * notice or the content, and the tiles and the prefix of the legal line are computed from `page`.
 * A load starts when the id changes, when the portfolio reports a change and when the customer
 * retries. Loads can therefore overlap, and a late answer must not replace the page of a newer id.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  type OnChanges,
  type OnDestroy,
  signal,
  ViewEncapsulation,
} from "@angular/core";
import { ProductService } from "../../catalogue/ProductService";
import { BrandingService } from "../../services/branding/BrandingService";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { hasDeliveryLink } from "../../shared/price/listPrice";
import { downgrade } from "../../utils/bridge/marks";
import { ListLegalInfo } from "../list/ListLegalInfo";
import { ShopNotice } from "../ShopNotice";
import { NavPageImage } from "./NavPageImage";
import { getTilePrice, NavPageItem } from "./NavPageItem";

/** A page of tiles, as the retailer has arranged it on the server. */
@downgrade()
@Component({
  selector: "nav-page",
  imports: [ListLegalInfo, MessagePipe, NavPageImage, NavPageItem, ShopNotice],
  template: `
    @if (problem() === "failed") {
      <shop-notice failureKey="app.startpage.failed.text" (retry)="load()" />
    } @else if (problem() === "missing") {
      <h1>{{ "app.shop.missing.title" | message }}</h1>
      <shop-notice />
    } @else if (page(); as page) {
      <h1>{{ page.getTitle() }}</h1>
      <nav-page-image
        type="mainTeaser"
        varImageType="LARGE"
        [image]="page.getHeadImage()"
        [style.--radius]="teaserRadius"
      />
      <div class="tiles">
        @for (item of items(); track item) {
          <nav-page-item [item]="item" />
        }
      </div>
      <list-legal-info [showPrefix]="showPrefix()" />
    }
  `,
  encapsulation: ViewEncapsulation.None,
  styles: `
    nav-page { display: block; }
    nav-page > h1 { margin-bottom: var(--s4); }
    nav-page img.mainTeaser {
      display: block;
      width: 100%;
      aspect-ratio: 16 / 5;
      margin-bottom: var(--s6);
      border-radius: var(--radius);
      object-fit: cover;
    }
    nav-page .tiles { display: grid; grid-template-columns: repeat(12, minmax(0, 1fr)); gap: var(--s6); }
    @media (max-width: 767px) {
      nav-page > h1 { font-size: var(--t20); }
      nav-page .tiles { gap: var(--s3); }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NavPage implements OnChanges, OnDestroy {
  readonly pageId = input("");

  private readonly products = inject(ProductService);
  private readonly branding = inject(BrandingService);
  protected readonly teaserRadius =
    this.branding.device === "phone" ? "0" : this.branding.productBorderRadius;
  protected readonly page = signal<qem.shopportfolio.NavPage | undefined>(undefined);
  /**
   * Null also before the first load has ended. As `page` is undefined then too, the template draws
   * nothing.
   */
  protected readonly problem = signal<"failed" | "missing" | null>(null);

  /**
   * Items of other kinds than these three get no tile. Without a page the list is empty.
   */
  protected readonly items = computed(() =>
    (this.page()?.getItems(true) ?? []).filter(
      (item) => item.isNavPage() || item.isProduct() || item.isTagPrints(),
    ),
  );
  /**
   * Needs at least one tile with a price. NpPriceInfo adds its "*" under the same condition on the
   * delivery link, so the two must stay in step.
   */
  protected readonly showPrefix = computed(
    () => this.items().some(getTilePrice) && hasDeliveryLink(this.branding),
  );

  constructor() {
    qem.portfolio.portfolio.onChanged().add(this.load, this);
  }

  ngOnChanges(): void {
    this.load();
  }

  ngOnDestroy(): void {
    // Takes the same function and context as the constructor's `add`, since that pair is what was
    // registered.
    qem.portfolio.portfolio.onChanged().remove(this.load, this);
  }

  protected async load(): Promise<void> {
    const id = this.pageId();
    if (!id) return;
    try {
      const page = (await this.products.getShopNavigation())?.getNavPage(id);
      // The id may have changed during the wait: if "a" answers after the input has become "b",
      // its page is dropped here, and the load for "b" sets its own.
      if (id !== this.pageId()) return;
      if (page) this.page.set(page);
      else console.error(`Nav page with id "${id}" is not available`);
      this.problem.set(this.page() ? null : "missing");
    } catch (error) {
      console.error("The shop's pages could not be loaded:", error);
      this.problem.set("failed");
    }
  }
}
