import { component, inject } from "../../../utils/bridge/marks";
import { type CookieConsent, setConsentCookie } from "./consentCookie";

/** Asks which cookies the customer accepts. */
@component({ templateUrl: "CookieConsentDialog.ng.html" })
@inject("ngDialog")
export class CookieConsentDialog {
  constructor(private readonly dialogs: Pick<angular.dialog.IDialogService, "closeAll">) {}

  setCookieValue(value: CookieConsent): void {
    setConsentCookie(value);
    this.dialogs.closeAll();
  }
}
