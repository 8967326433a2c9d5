import { LocationStrategy } from "@angular/common";
import { provideHttpClient } from "@angular/common/http";
import {
  type DoBootstrap,
  ErrorHandler,
  Injector,
  inject,
  NgModule,
  type Provider,
  type ProviderToken,
  provideZoneChangeDetection,
} from "@angular/core";
import {
  BrowserModule,
  DomSanitizer,
  REMOVE_STYLES_ON_COMPONENT_DESTROY,
} from "@angular/platform-browser";
import { provideAnimationsAsync } from "@angular/platform-browser/animations/async";
import { ActivatedRoute, RouteReuseStrategy, Router } from "@angular/router";
import { downgradeInjectable, UpgradeModule } from "@angular/upgrade/static";
import { BrandingService as WidgetBrandingService } from "@/vrx-ui/branding/BrandingService";
import { UrlResolver as WidgetUrlResolver } from "@/vrx-ui/UrlResolver";
import { AppRoutingModule } from "./AppRoutingModule";
import { CartService } from "./cart/CartService";
import { continueIds } from "./cart/continueIds";
import { ProductService } from "./catalogue/ProductService";
import { PictureEditorService } from "./composer/pictureEditor/PictureEditorService";
import { MainModule } from "./frame/MainModule";
import { AddressStrategy } from "./frame/routing/AddressStrategy";
import { CustomRouteReuseStrategy } from "./frame/routing/CustomRouteReuseStrategy";
import { offlineProjectStorage } from "./project/storage/offlineProjectStorage";
import { UrlResolver } from "./services/branding/UrlResolver";
import { VrxUiBrandingService } from "./services/branding/VrxUiBrandingService";
import { QuitAppService } from "./services/device/QuitAppService";
import { ConfirmService } from "./services/dialog/ConfirmService";
import { DialogService } from "./services/dialog/DialogService";
import { ErrorService } from "./services/error/ErrorService";
import { PageErrorHandler } from "./services/error/PageErrorHandler";
import { ResizeService } from "./services/ResizeService";
import { HistoryService } from "./services/routing/HistoryService";
import { WorkflowService } from "./services/routing/WorkflowService";
import { SideNavigationService } from "./services/SideNavigationService";
import { UpdateService } from "./update/UpdateService";
import { UserService } from "./user/UserService";
import { GlobalModule } from "./utils/bridge/GlobalModule";
import { UtilsModule } from "./utils/UtilsModule";
import { VistrelXApp } from "./vrx/VistrelXApp";

/**
 * Lets newer classes ask for a service that the older framework creates. It can only be had once that
 * framework is up, so no service that is created earlier may ask.
 */
function olderService(provide: ProviderToken<unknown> | string, name: string): Provider {
  return {
    provide,
    useFactory: (injector: angular.auto.IInjectorService) => injector.get(name),
    deps: ["$injector"],
  };
}

/**
 * The newer framework's root. The document belongs to the older framework: newer components appear inside
 * its templates, so this module starts none of its own.
 */
@NgModule({
  imports: [BrowserModule, UpgradeModule, MainModule, UtilsModule, AppRoutingModule],
  providers: [
    // The older framework's changes reach the newer screens, and the reverse, when a zone settles.
    provideZoneChangeDetection(),
    // Their script comes with the first screen that has some.
    provideAnimationsAsync(),
    // A dialog still needs its styles while it fades, and a screen that opens again finds its own.
    { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
    { provide: ErrorHandler, useClass: PageErrorHandler },
    provideHttpClient(),
    { provide: LocationStrategy, useClass: AddressStrategy },
    { provide: RouteReuseStrategy, useClass: CustomRouteReuseStrategy },
    { provide: WidgetUrlResolver, useExisting: UrlResolver },
    { provide: WidgetBrandingService, useClass: VrxUiBrandingService },
    offlineProjectStorage,
    olderService(CartService, "CartService"),
    olderService(ConfirmService, "ConfirmService"),
    olderService(DialogService, "DialogService"),
    olderService(HistoryService, "HistoryService"),
    olderService(VistrelXApp, "vrxApp"),
    olderService(PictureEditorService, "PictureEditorService"),
    olderService(ProductService, "ProductService"),
    olderService(ResizeService, "ResizeService"),
    olderService("$rootScope", "$rootScope"),
    olderService(qem.runtime.Runtime, "RuntimeService"),
    olderService(SideNavigationService, "SideNavigationService"),
    olderService(UpdateService, "UpdateService"),
    olderService(UserService, "UserService"),
    olderService(WorkflowService, "WorkflowService"),
    olderService(QuitAppService, "QuitAppService"),
    olderService(ErrorService, "ErrorService"),
  ],
})
export class AppModule implements DoBootstrap {
  private readonly injector = inject(Injector);

  constructor(readonly upgrade: UpgradeModule) {}

  ngDoBootstrap(): void {}

  /** Once it exists, the service warns of projects on the device whose product has expired. */
  async watchDeviceProjects(): Promise<void> {
    if (!qem.runtime.Runtime.get().hasOfflineProjectService()) return;
    const { ProjectService } = await import("./project/ProjectService");
    this.upgrade.ngZone.run(() => this.injector.get(ProjectService));
  }
}

GlobalModule.factory("DomSanitizer", downgradeInjectable(DomSanitizer));
GlobalModule.factory("Router", downgradeInjectable(Router));
GlobalModule.factory("ActivatedRoute", downgradeInjectable(ActivatedRoute));
// Created by the first editor that asks for it, it would not know which screen is shown.
GlobalModule.run(["HistoryService", (_history: HistoryService) => {}]);
GlobalModule.run(["CartService", (carts: CartService) => continueIds(carts.getCart())]);
