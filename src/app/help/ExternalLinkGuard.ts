import { Injectable, inject } from "@angular/core";
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  Router,
  type UrlTree,
} from "@angular/router";
import { openExternalLink } from "../vrx/externalLink";
import { VistrelXApp } from "../vrx/VistrelXApp";

/** Opens the retailer's own page in place of a route whose data name its key in the branding as `legalKey`. */
@Injectable({ providedIn: "root" })
export class ExternalLinkGuard implements CanActivate {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);

  canActivate({ data }: ActivatedRouteSnapshot): boolean | UrlTree {
    const key: string | undefined = data["legalKey"];
    if (!key) return true;
    const read = (group: string) => this.vrxApp.getBrandingValue<string>([group, key], "");
    const url = read("legal") || (key === "helpUri" ? read("editor") : "");
    if (!url) return true;
    openExternalLink(url, this.vrxApp);
    // Opened by its URL, the application has no screen yet that could stay.
    return this.router.navigated ? false : this.router.parseUrl("/");
  }
}
