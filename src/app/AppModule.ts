import { HashLocationStrategy, LocationStrategy } from "@angular/common";
import { type DoBootstrap, NgModule } from "@angular/core";
import { BrowserModule } from "@angular/platform-browser";
import { ActivatedRoute, Router } from "@angular/router";
import { downgradeInjectable, UpgradeModule } from "@angular/upgrade/static";
import { AppRoutingModule } from "./AppRoutingModule";
import { GlobalModule } from "./GlobalModule";

/**
 * The newer framework's root. The document belongs to the older framework: newer components appear inside
 * its templates, so this module starts none of its own.
 */
@NgModule({
  imports: [BrowserModule, UpgradeModule, AppRoutingModule],
  providers: [{ provide: LocationStrategy, useClass: HashLocationStrategy }],
})
export class AppModule implements DoBootstrap {
  constructor(readonly upgrade: UpgradeModule) {}

  ngDoBootstrap(): void {}
}

GlobalModule.factory("Router", downgradeInjectable(Router));
GlobalModule.factory("ActivatedRoute", downgradeInjectable(ActivatedRoute));
