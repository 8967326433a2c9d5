import { Component, inject } from "@angular/core";
import { DomSanitizer } from "@angular/platform-browser";
import { isConsentDue } from "../services/cookieConsent/consentCookie";
import { DialogService } from "../services/dialog/DialogService";
import { renderMarkdown } from "../utils/markdown";
import "../utils/prose.css";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { HelpPage } from "./HelpPage";

@Component({
  selector: "imprint",
  imports: [HelpPage],
  template: `
    <help-page titleKey="app.help.imprint.title">
      <div class="prose" [innerHTML]="imprintContent"></div>
    </help-page>
  `,
})
export class ImprintComponent {
  private readonly vrxApp = inject(VistrelXApp);
  protected readonly imprintContent = renderMarkdown(
    this.vrxApp.getBrandingValue(["legal", "imprint"], ""),
    inject(DomSanitizer),
  );

  constructor() {
    const dialogs = inject(DialogService);
    // After the navigation, which closes every dialog.
    if (isConsentDue(this.vrxApp)) setTimeout(() => dialogs.openCookieDialog());
  }
}
