import type { Router } from "@angular/router";
import { component, inject } from "../../utils/bridge/marks";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { type CookieConsent, getConsentCookie, setConsentCookie } from "./consentCookie";

/** Milliseconds in which the box shows what was chosen. */
const closeDelay = 300;

/** Asks which cookies the customer accepts. Only the button counts, not the box. */
@component({ templateUrl: "CookieConsentDialog.ng.html" })
@inject("$scope", "$timeout", "vrxApp", "Router")
export class CookieConsentDialog {
  isOptionalTicked = getConsentCookie() === "YES";
  readonly isMiniFooterEnabled: boolean;
  private readonly privacyPolicyUrl: string;
  private readonly cookieConsentUrl: string;
  private readonly imprintUrl: string;

  constructor(
    private readonly scope: angular.IScope,
    private readonly timeout: angular.ITimeoutService,
    private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue" | "runtime">,
    private readonly router: Pick<Router, "navigateByUrl">,
  ) {
    const read = <T>(key: string, standard: T) => vrxApp.getBrandingValue(["legal", key], standard);
    this.privacyPolicyUrl = read("privacyPolicyUrl", "");
    this.cookieConsentUrl = read("cookieConsentUrl", this.privacyPolicyUrl);
    this.imprintUrl = read("imprintUrl", "");
    this.isMiniFooterEnabled = read("enableCookieConsentMiniFooter", false);
  }

  setCookieValue(value: CookieConsent): void {
    setConsentCookie(value);
    this.isOptionalTicked = value === "YES";
    // Its own dialog alone: another may show an upload, which closing would cancel.
    const dialog = this.scope.$parent as angular.dialog.IDialogScope;
    this.timeout(() => dialog.closeThisDialog(), closeDelay);
  }

  openPrivacyPolicy(): void {
    this.open(this.privacyPolicyUrl);
  }

  openCookieConsentPolicy(): void {
    this.open(this.cookieConsentUrl);
  }

  openImprint(): void {
    if (this.imprintUrl) this.open(this.imprintUrl);
    else this.router.navigateByUrl("/help/imprint");
  }

  private open(url: string): void {
    if (url) openExternalLink(url, this.vrxApp);
  }
}
