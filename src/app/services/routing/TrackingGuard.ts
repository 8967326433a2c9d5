import { DOCUMENT } from "@angular/common";
import { HttpClient } from "@angular/common/http";
import { Inject, Injectable, SecurityContext } from "@angular/core";
import { DomSanitizer } from "@angular/platform-browser";
import type { ActivatedRouteSnapshot, CanActivate } from "@angular/router";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { getConsentCookie } from "../cookieConsent/consentCookie";

/** Has the server count the views of screens that carry a tracking name. It never holds a navigation up. */
@Injectable({ providedIn: "root" })
export class TrackingGuard implements CanActivate {
  private tracker?: HTMLElement;

  constructor(
    @Inject(DOCUMENT) private readonly document: Document,
    private readonly vrxApp: VistrelXApp,
    private readonly http: HttpClient,
    private readonly sanitizer: DomSanitizer,
  ) {}

  canActivate(route: ActivatedRouteSnapshot): true {
    const screen = route.component as { readonly trackingPageName?: string } | null;
    const isAllowed = this.vrxApp.platform === "lumora" || getConsentCookie() === "YES";
    if (isAllowed && screen?.trackingPageName) this.track(screen.trackingPageName);
    return true;
  }

  private track(pageName: string): void {
    const url = `${this.vrxApp.getOriginalBaseURL()}qem/tracker/track?pageName=${pageName}`;
    this.http.get(url, { responseType: "text" }).subscribe({
      next: (markup) => this.show(markup),
      error: () => console.warn("Can not load tracker (e.g. because of an ad-blocker)"),
    });
  }

  private show(markup: string): void {
    try {
      this.tracker ??= this.document.body.appendChild(this.document.createElement("div"));
      // The tracker's pictures may load; nothing of it may run.
      this.tracker.innerHTML = this.sanitizer.sanitize(SecurityContext.HTML, markup) ?? "";
    } catch (error) {
      console.warn("Can not insert tracker", error);
    }
  }
}
