import { NgModule, type Type } from "@angular/core";
import { type Route, RouterModule, type Routes } from "@angular/router";
import { EmptyHelpComponent } from "./EmptyHelpComponent";
import { ExternalLinkGuard } from "./ExternalLinkGuard";
import { FirebaseAnalyticsComponent } from "./FirebaseAnalyticsComponent";
import { ImprintComponent } from "./ImprintComponent";
import { LicensesComponent } from "./LicensesComponent";
import { CancellationTermsComponent, TermsOfUseComponent } from "./terms/termsPages";

/** A page that gives way to the URL under `legalKey`, where the branding has one. */
function linked(path: string, legalKey: string, component: Type<unknown>): Route {
  return { path, component, canActivate: [ExternalLinkGuard], data: { legalKey } };
}

const routes: Routes = [
  linked("termsOfUse", "termsOfUseUrl", TermsOfUseComponent),
  linked("cancellationTerms", "cancellationTermsUrl", CancellationTermsComponent),
  { path: "licenses", component: LicensesComponent },
  linked("imprint", "imprintUrl", ImprintComponent),
  linked("distanceSellingAct", "distanceSellingActUrl", EmptyHelpComponent),
  linked("deliveryInfo", "deliveryInfoUrl", EmptyHelpComponent),
  linked("externalHelp", "helpUri", EmptyHelpComponent),
  linked("paymentInfo", "paymentInfoUrl", EmptyHelpComponent),
  linked("privacyPolicy", "privacyPolicyUrl", EmptyHelpComponent),
  { path: "firebaseAnalytics", component: FirebaseAnalyticsComponent },
  { path: "", component: EmptyHelpComponent },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class HelpRoutingModule {}
