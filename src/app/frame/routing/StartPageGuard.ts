import { Injectable, inject } from "@angular/core";
import type { CanActivate } from "@angular/router";
import { StartPageService } from "../../services/routing/StartPageService";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The web edition has no shop of its own: its customers come from the retailer's page and go back there. */
@Injectable({ providedIn: "root" })
export class StartPageGuard implements CanActivate {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly startPage = inject(StartPageService);

  canActivate(): boolean {
    if (this.vrxApp.platform !== "lumora") return true;
    this.startPage.navigateToStartPage();
    return false;
  }
}
