import { component, inject } from "../../utils/bridge/marks";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { CheckoutService, TermsType } from "../CheckoutService";

interface LegalText {
  readonly className: string;
  readonly textKey: string;
  /** Where the branding's block "legal" keeps its URL. */
  readonly urlKey: string;
  /** The application shows it by itself where the retailer names no URL. */
  readonly popup?: TermsType;
}

const legalTexts: readonly LegalText[] = [
  {
    className: "termsofUse",
    textKey: "acceptTermsOfUse",
    urlKey: "termsOfUseUrl",
    popup: "termsOfUse",
  },
  { className: "privacyPolicy", textKey: "acceptPrivacyPolicy", urlKey: "privacyPolicyUrl" },
  {
    className: "cancelTerms",
    textKey: "acceptCancellationTerms",
    urlKey: "cancellationTermsUrl",
    popup: "cancellationTerms",
  },
  { className: "distanceSA", textKey: "acceptDistanceSellingAct", urlKey: "distanceSellingActUrl" },
];

/** The label of the box by which the customer accepts the terms, with a link to each of them. */
@component({
  bindings: { labelFor: "@" },
  template: `
    <label for="{{ ::termsLink.labelFor }}" ng-bind-html="::termsLink.label"></label>
    <terms-popup></terms-popup>`,
})
@inject("$element", "$sce", "CheckoutService", "vrxApp")
export class TermsLink {
  readonly label: unknown;

  constructor(
    element: JQuery,
    trust: angular.ISCEService,
    private readonly checkout: CheckoutService,
    private readonly vrxApp: VistrelXApp,
  ) {
    const links = vrxApp
      .getBrandingValue<readonly string[]>(["legal", "orderConfirmLinks"], [])
      .flatMap((entry) =>
        legalTexts.filter(({ urlKey, popup }) => entry === urlKey || entry === popup),
      )
      .map((text) => this.createLink(text));
    // The message has a place for each link that a retailer may list. All of this markup is our own.
    const label = nuvel.message("app.checkout.acceptLegalContent.label", ...links);
    this.label = trust.trustAsHtml(label.replace(/\{\d+\}/g, ""));

    for (const text of legalTexts) {
      element.on("click", `a.${text.className}`, (event) => {
        event.preventDefault();
        this.open(text);
      });
    }
  }

  /** A text that has no place to open is only named. */
  private createLink(text: LegalText): string {
    const words = nuvel.message(`app.checkout.${text.textKey}.linkText`);
    const canOpen = text.popup || this.getUrl(text);
    return `<span>${canOpen ? `<a href="#" class="${text.className}">${words}</a>` : words}</span>`;
  }

  private open(text: LegalText): void {
    const url = this.getUrl(text);
    if (url) openExternalLink(url, this.vrxApp);
    else if (text.popup) this.checkout.termsPopupListener.trigger(text.popup);
  }

  private getUrl({ urlKey }: LegalText): string {
    return this.vrxApp.getBrandingValue(["legal", urlKey], "");
  }
}
