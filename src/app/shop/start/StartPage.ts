/*
 * Shows the shop's product categories as a carousel or a list, or sends the customer on to the
 * navigation page. Branding values are read once while the fields are set up and decide the
 * layout. After that, two signals drive the view: loadCategories fills either the items or a
 * message key, and the notice's retry runs it again. Beside the loading, the start clears the
 * active category and page, looks for updates and plans the question about cookies.
 */
import { Component, inject, type OnInit, signal } from "@angular/core";
import { Router } from "@angular/router";
import type { ProductListItemData } from "../../catalogue/ProductListItemData";
import { ProductService } from "../../catalogue/ProductService";
import { isConsentDue } from "../../services/cookieConsent/consentCookie";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { DialogService } from "../../services/dialog/DialogService";
import { PageHeader } from "../../shared/header/PageHeader";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { hasDeliveryLink } from "../../shared/price/listPrice";
import { UpdateService } from "../../update/UpdateService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ListLegalInfo } from "../list/ListLegalInfo";
import { ProductList } from "../list/ProductList";
import { ShopNotice } from "../ShopNotice";
import { checkForUpdate } from "./checkForUpdate";
import { MainTeaser } from "./MainTeaser";
import { ProductCarousel } from "./ProductCarousel";

/** Milliseconds in which the customer sees the shop before being asked about cookies. */
const consentDelay = 1000;

/** The shop's window: what the retailer makes of photos. With shop navigation it hands over to its first page. */
@Component({
  selector: "start-page",
  imports: [
    ListLegalInfo,
    MainTeaser,
    MessagePipe,
    PageHeader,
    ProductCarousel,
    ProductList,
    ShopNotice,
  ],
  template: `
    @if (!showNavPage) {
      <page-header />
      <main class="page-content">
        <main-teaser>
          <h1>{{ "app.startpage.title" | message }}</h1>
          <p>{{ "app.startpage.intro.text" | message }}</p>
        </main-teaser>

        <h2>{{ "app.startpage.categories.title" | message }}</h2>
        @if (failureKey()) {
          <shop-notice [failureKey]="failureKey()" (retry)="loadCategories()" />
        } @else if (showCarousel) {
          <product-carousel
            [class.smaller]="showLegalInfo"
            [items]="categoryItems()"
            [showProductListButton]="showProductListButton"
          />
        } @else {
          <product-list
            layout="start"
            [items]="categoryItems()"
            [minItemsPerLine]="minProductsPerRow"
            [maxItemsPerLine]="maxProductsPerRow"
            [showProductListButton]="showProductListButton"
          />
        }
        @if (showLegalInfo) {
          <list-legal-info [showPrefix]="hasMarkedPrices && !showCarousel" />
        }
      </main>
    }
  `,
})
export class StartPage implements OnInit {
  /**
   * Stands above the fields that call read(), since these need it while they are being
   * initialised.
   */
  private readonly vrxApp = inject(VistrelXApp);
  private readonly products = inject(ProductService);
  private readonly device = inject(DeviceStatusService);
  private readonly dialogs = inject(DialogService);
  private readonly updates = inject(UpdateService);
  private readonly router = inject(Router);

  protected readonly showNavPage = this.products.isShopNavigationEnabled;
  /**
   * The start page's own setting wins; the general one is its standard, and false the last resort.
   */
  protected readonly showProductListButton = this.read(
    "products.show-product-list-button-start",
    this.read("products.show-product-list-button", false),
  );
  protected readonly showLegalInfo = this.read("legal.showLegalInfoOnStartPage", false);
  /**
   * Marked prices need both the setting and a delivery link. The template drops the prefix for the
   * carousel all the same.
   */
  protected readonly hasMarkedPrices =
    this.read("products.show-prices-start", false) && hasDeliveryLink(this.vrxApp);
  protected readonly showCarousel = this.read(
    "start-page.show-carousel",
    this.vrxApp.device === "tablet",
  );
  protected readonly minProductsPerRow = Number(
    this.read("products.min-products-per-row-start", 1),
  );
  /** 0 for as many as there are. */
  protected readonly maxProductsPerRow = Number(
    this.read("products.max-products-per-row-start", 0),
  );
  /**
   * Null until the first answer; a later failure leaves the former items in place.
   */
  protected readonly categoryItems = signal<readonly ProductListItemData[] | null>(null);
  protected readonly failureKey = signal<string | null>(null);

  ngOnInit(): void {
    if (this.showNavPage) {
      // Replaces this page in the history: a step back to it would lead to the same page again.
      const extras = { skipLocationChange: true, replaceUrl: true };
      this.router.navigateByUrl("/shop/navPage", extras);
    } else {
      // Not awaited, so that the resets and the update check needn't wait for the network.
      this.loadCategories();
      this.products.setActiveCategory(null);
      this.products.setActiveNavPage(null);
      checkForUpdate(this.updates, this.vrxApp);
    }
    // Applies on both paths. The timer isn't bound to this page's life, so the question still
    // comes after the navigation page has taken over.
    if (isConsentDue(this.vrxApp)) setTimeout(() => this.askForConsent(), consentDelay);
  }

  protected async loadCategories(): Promise<void> {
    // In other operation modes the request is made without waiting for a connection.
    if (this.vrxApp.preferences.operationMode === "online" && !this.device.getDeviceOnline()) {
      this.failureKey.set("app.user.login.deviceOffline.txt");
      // Goes on by itself as soon as the device is online; until then the notice stays.
      await this.device.waitDeviceOnline();
    }
    // Takes away the notice of an earlier attempt, so that the list or carousel stands there
    // during the request.
    this.failureKey.set(null);
    try {
      this.categoryItems.set(await this.products.getProductListItems());
    } catch (error) {
      console.error("The categories could not be loaded:", error);
      // The error ends here as a message key, so a failed request doesn't reject the promise that
      // ngOnInit and the template ignore.
      this.failureKey.set("app.startpage.failed.text");
    }
  }

  private askForConsent(): void {
    // Asked once more, because the answer may have been given during the delay.
    if (isConsentDue(this.vrxApp)) this.dialogs.openCookieDialog();
  }

  /**
   * Splits the path at its dots: "legal.showLegalInfoOnStartPage" becomes ["legal",
   * "showLegalInfoOnStartPage"].
   */
  private read<T>(path: string, standard: T): T {
    return this.vrxApp.getBrandingValue(path.split("."), standard);
  }
}
