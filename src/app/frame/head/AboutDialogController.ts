import type { Router } from "@angular/router";
import { inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** Tells the application's version, and leads to its legal pages. */
@inject("$scope", "Router", "vrxApp")
export class AboutDialogController {
  /** The web edition doesn't know it. */
  readonly version = this.vrxApp.info.version ?? "";
  readonly hasPrivacyPolicy = this.isLegalSet("privacyPolicyUrl");
  readonly hasCancellationTerms =
    this.isLegalSet("cancellationTermsUrl") || this.isLegalSet("cancellationTerms");
  readonly hasDistanceSellingAct = this.isLegalSet("distanceSellingActUrl");

  constructor(
    private readonly scope: angular.dialog.IDialogScope,
    private readonly router: Pick<Router, "navigateByUrl">,
    private readonly vrxApp: Pick<VistrelXApp, "info" | "getBrandingValue">,
  ) {}

  openImprint(): void {
    this.openHelp("imprint");
  }

  openTerms(): void {
    this.openHelp("termsOfUse");
  }

  openLicenses(): void {
    this.openHelp("licenses");
  }

  openPrivacyPolicy(): void {
    this.openHelp("privacyPolicy");
  }

  openCancellationTerms(): void {
    this.openHelp("cancellationTerms");
  }

  openDistanceSellingAct(): void {
    this.openHelp("distanceSellingAct");
  }

  closeAboutDialog(): void {
    this.scope.closeThisDialog();
  }

  private openHelp(page: string): void {
    this.router.navigateByUrl(`/help/${page}`);
    this.closeAboutDialog();
  }

  private isLegalSet(key: string): boolean {
    return !!this.vrxApp.getBrandingValue<unknown>(["legal", key]);
  }
}
