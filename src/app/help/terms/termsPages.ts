import { Component } from "@angular/core";
import { HelpPage } from "../HelpPage";
import { TermsContentWrapper } from "./TermsContentWrapper";

/** Not every web view prints. */
const canPrint = () => typeof window.print === "function";

@Component({
  selector: "terms-of-use",
  imports: [HelpPage, TermsContentWrapper],
  template: `
    <help-page titleKey="app.help.termsOfUse.title" [printable]="printable">
      <terms-content type="termsOfUse" />
    </help-page>
  `,
})
export class TermsOfUseComponent {
  readonly printable = canPrint();
}

@Component({
  selector: "cancellation-terms",
  imports: [HelpPage, TermsContentWrapper],
  template: `
    <help-page titleKey="app.help.cancellationTerms.title" [printable]="printable">
      <terms-content type="cancellationTerms" />
    </help-page>
  `,
})
export class CancellationTermsComponent {
  readonly printable = canPrint();
}
