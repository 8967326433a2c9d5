import { Directive, ElementRef, Injector, Input } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./TermsContent";

/** The terms in Angular's templates. */
@Directive({ selector: "terms-content" })
export class TermsContentWrapper extends UpgradeComponent {
  @Input() type?: string;

  constructor(element: ElementRef, injector: Injector) {
    super("termsContent", element, injector);
  }
}
