import { inject, NgModule } from "@angular/core";
import { FirebaseAnalyticsService } from "../services/FirebaseAnalyticsService";
import { HelpRoutingModule } from "./HelpRoutingModule";
import { TermsContentWrapper } from "./terms/TermsContentWrapper";

@NgModule({ imports: [HelpRoutingModule, TermsContentWrapper], exports: [TermsContentWrapper] })
export class HelpModule {
  constructor() {
    // It applies the customer's stored choice as soon as it exists.
    inject(FirebaseAnalyticsService);
  }
}
