import { Injectable } from "@angular/core";
import type { CanLoad } from "@angular/router";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The web edition has no shop of its own: its customers come from the retailer's page and go back there. */
@Injectable({ providedIn: "root" })
export class StartPageGuard implements CanLoad {
  constructor(private readonly vrxApp: VistrelXApp) {}

  canLoad(): boolean {
    if (this.vrxApp.platform !== "lumora") return true;
    window.location.href = qem.baseUrl;
    return false;
  }
}
