import { Injectable } from "@angular/core";
import { Router } from "@angular/router";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The web edition's start page is the retailer's own. */
@Injectable({ providedIn: "root" })
export class StartPageService {
  constructor(
    private readonly vrxApp: VistrelXApp,
    private readonly router: Router,
  ) {}

  navigateToStartPage(): void {
    if (this.vrxApp.platform === "lumora") window.location.href = qem.baseUrl;
    else this.router.navigateByUrl("/");
  }
}
