import type { Router } from "@angular/router";
import type { ProductCategory } from "../../catalogue/ProductCategory";
import type { ActiveNavPage, ProductService } from "../../catalogue/ProductService";
import type { DialogService } from "../../services/dialog/DialogService";
import type { FirebaseAnalyticsService } from "../../services/FirebaseAnalyticsService";
import type { SideNavigationService } from "../../services/SideNavigationService";
import type { ToasterService } from "../../services/ToasterService";
import type { UpdateService } from "../../update/UpdateService";
import type { EmbeddedRegistration } from "../../user/EmbeddedRegistration";
import type { UserService } from "../../user/UserService";
import { component, inject } from "../../utils/bridge/marks";
import { _osx } from "../../utils/globals";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { findMenuPath, findTopLevelCategory } from "../shopMenu";
import { updateMenu } from "../updateMenu";
import { SlideMenu } from "./SlideMenu";

type NavTreeItem = qem.shopportfolio.NavTreeItem;
type MenuItem = ProductCategory | NavTreeItem;

/** The main menu of phones and tablets. */
@component({ templateUrl: "SideNavigation.ng.html" })
@inject(
  "$element",
  "$scope",
  "vrxApp",
  "Router",
  "SideNavigationService",
  "ProductService",
  "UserService",
  "EmbeddedRegistration",
  "UpdateService",
  "DialogService",
  "ToasterService",
  "FirebaseAnalyticsService",
)
export class SideNavigation {
  /** Drawn when the menu first opens: most visits never need them, and each check for changes would see to them. */
  hasEntries = false;
  productCategories: readonly ProductCategory[] = [];
  activeTopLevelCategory?: ProductCategory;
  /** With shop navigation its pages stand in place of the categories. */
  readonly showNavTreeItems = this.products.isShopNavigationEnabled;
  shopNavigationNavTreeItems: readonly NavTreeItem[] = [];
  activeNavItemId = "";

  isAuthenticated = false;
  updateAvailable = false;
  /** The service may have reported before this menu was there. */
  analyticsAvailable = this.analytics.firebaseAvailable;

  readonly projectStorageDisabled = this.vrxApp.isProjectStorageDisabled();
  readonly hasCancellationTerms =
    this.isLegalSet("cancellationTerms") || this.isLegalSet("cancellationTermsUrl");
  readonly hasDeliveryInfo = this.isLegalSet("deliveryInfoUrl");
  readonly hasPaymentInfo = this.isLegalSet("paymentInfoUrl");
  readonly hasPrivacyPolicy = this.isLegalSet("privacyPolicyUrl");
  readonly hasDistanceSellingAct = this.isLegalSet("distanceSellingActUrl");
  readonly isCookieConsentEnabled = this.vrxApp.getBrandingValue(
    ["legal", "enableCookieConsent"],
    true,
  );
  readonly helpUri = this.vrxApp.getBrandingValue(["editor", "helpUri"], "");
  readonly showUserRegistration = this.users.showUserRegistration;
  readonly externalRegisterUrl = this.users.externalRegisterUrl;
  readonly useEmbeddedRegistration = this.registration.isRequired();
  readonly operationMode = this.vrxApp.preferences.operationMode;

  constructor(
    element: JQuery,
    private readonly scope: angular.IScope,
    readonly vrxApp: VistrelXApp,
    private readonly router: Router,
    private readonly navigation: SideNavigationService,
    private readonly products: ProductService,
    private readonly users: UserService,
    private readonly registration: EmbeddedRegistration,
    private readonly updates: UpdateService,
    private readonly dialogs: DialogService,
    private readonly toasts: ToasterService,
    private readonly analytics: FirebaseAnalyticsService,
  ) {
    this.loadNavigation();
    if (this.showNavTreeItems) {
      products.onNavPageChanged().add(this.handleNavPageChanged, this, scope);
    } else {
      products.onCategoryChanged().add(this.handleCategoryChanged, this, scope);
    }
    const subscriptions = analytics.onFirebaseInit$.subscribe((available) => {
      this.analyticsAvailable = available;
      scope.$applyAsync();
    });
    this.openSession();
    updates.waitForUpdate().add(this.handleUpdateFound, this);
    updates.onUpdateApplied().add(this.handleUpdateApplied, this);
    users.loggedInListenerList.add(this.handleLoggedIn, this, scope);

    const menu = new SlideMenu(element[0], () => this.closeSlideMenu());
    const setOpen = (open: boolean) => {
      // Drawn at once, as the first of them gets the focus.
      if (open && !this.hasEntries) {
        this.hasEntries = true;
        scope.$digest();
      }
      menu.setOpen(open);
    };
    navigation.onSideNavigationToggled.add(setOpen, null, scope);
    // The customer may have pressed the menu's button before the menu was there.
    setTimeout(() => {
      if (navigation.isOpen) setOpen(true);
    });
    if (vrxApp.runtime === "osx") {
      const showCookieDialog = () => this.displayCCDialog();
      _osx?.notifications.registerCallback(showCookieDialog, "VRMenuCCPreferencesClicked");
    }

    scope.$on("$destroy", () => {
      menu.setOpen(false);
      subscriptions.unsubscribe();
      updates.waitForUpdate().remove(this.handleUpdateFound, this);
      updates.onUpdateApplied().remove(this.handleUpdateApplied, this);
    });
  }

  closeSlideMenu(): void {
    this.navigation.onSideNavigationToggled.trigger(false);
  }

  slideMenuLinkClick(link: string): void {
    if (link === "/user/registration" && this.registration.isRequired()) this.registration.open();
    else this.router.navigateByUrl(link);
    this.closeSlideMenu();
  }

  slideMenuCategoryClick(category: ProductCategory): void {
    category.open();
    this.closeSlideMenu();
  }

  openNavTreeItem(item: NavTreeItem): void {
    this.products.openNavTreeItem(item);
    this.closeSlideMenu();
  }

  termsOfUseClick(link: string): void {
    const url = this.vrxApp.getBrandingValue(["legal", "termsOfUseUrl"], "");
    if (url) openExternalLink(url, this.vrxApp);
    else this.slideMenuLinkClick(link);
  }

  openEmbeddedRegistration(): void {
    this.registration.open();
  }

  searchUpdate(): void {
    this.closeSlideMenu();
    // The update dialog tells of a failure.
    this.updates.checkForUpdate(true).catch(() => undefined);
  }

  async logout(): Promise<void> {
    if (!(await this.users.leaveAccount())) return;
    this.closeSlideMenu();
    const message = nuvel.message("app.common.toast.logoutSuccess");
    this.toasts.showSimpleToast(message, this.toasts.notificationLong);
  }

  displayCCDialog(): void {
    // Closed first, the menu gives the focus back to its button, and so will the dialog.
    this.closeSlideMenu();
    this.dialogs.openCookieDialog();
  }

  getSubItems(item: MenuItem): readonly MenuItem[] | null {
    return "getSubNavTreeItems" in item ? item.getSubNavTreeItems() : item.getSubCategories();
  }

  isActive(item: MenuItem): boolean {
    const active = this.showNavTreeItems
      ? this.activeNavItemId
      : this.activeTopLevelCategory?.getName();
    return item.getName() === active;
  }

  /** Without the catalogue the menu does without products, until the next update brings it. */
  loadNavigation(): Promise<void> {
    const { products } = this;
    return updateMenu(this.scope, async () => {
      if (this.showNavTreeItems) this.shopNavigationNavTreeItems = await products.getNavTreeItems();
      else this.productCategories = await products.getCategories();
    });
  }

  handleNavPageChanged(shown: ActiveNavPage): Promise<void> {
    return updateMenu(this.scope, async () => {
      const path = await findMenuPath(this.products, shown);
      this.activeNavItemId = path?.page.getPageId() ?? "";
    });
  }

  /** The mark stays where it was when the customer leaves the categories. */
  private async handleCategoryChanged(category: ProductCategory | null): Promise<void> {
    if (!category) return;
    await updateMenu(this.scope, async () => {
      this.activeTopLevelCategory = await findTopLevelCategory(this.products, category);
    });
  }

  private handleLoggedIn(loggedIn: boolean): void {
    this.isAuthenticated = loggedIn;
    this.scope.$applyAsync();
  }

  private handleUpdateFound(update: unknown): void {
    if (!update) return;
    this.updateAvailable = true;
    this.scope.$applyAsync();
  }

  private handleUpdateApplied(): void {
    this.updateAvailable = false;
    this.loadNavigation();
  }

  private openSession(): Promise<void> {
    return updateMenu(this.scope, async () => {
      await this.users.openSession();
      this.isAuthenticated = this.users.getSessionStatus();
    });
  }

  private isLegalSet(key: string): boolean {
    return !!this.vrxApp.getBrandingValue<unknown>(["legal", key]);
  }
}
