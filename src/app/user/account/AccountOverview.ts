import { Component, DestroyRef, inject, type OnInit, signal } from "@angular/core";
import { Router } from "@angular/router";
import { ExternalLinkDirective } from "../../services/platform/ExternalLinkDirective";
import { PageHeader } from "../../shared/header/PageHeader";
import { FormError } from "../../shared/pages/FormError";
import { describeFailure } from "../../shared/pages/forms";
import { RetryNotice } from "../../shared/pages/RetryNotice";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { BrandedBoxes } from "../BrandedBoxes";
import { getNoSalutation } from "../salutation";
import { UserService } from "../UserService";

/** Shows the customer's data, and takes their consent to tracking. */
@Component({
  selector: "account-overview",
  imports: [ExternalLinkDirective, FormError, MessagePipe, PageHeader, RetryNotice],
  hostDirectives: [BrandedBoxes],
  template: `
    <page-header />
    <main class="page-content form-page narrow">
      <h1>{{ "app.sideNavigation.userData.text" | message }}</h1>
      <section class="form-box">
        <h2>{{ "app.user.myAccount.accountData.title" | message }}</h2>
        @if (user(); as user) {
          <ul>
            <li><b>{{ isSalutationPresent() ? user.salutation : "" }} {{ user.firstname }} {{ user.lastname }}</b></li>
            <li>{{ user.email }}</li>
          </ul>
          <ul>
            <li>{{ user.address.street }}</li>
            <li>{{ user.address.zip }} {{ user.address.city }}</li>
            <li>{{ user.address.country.name }}</li>
          </ul>
          <button type="button" class="btn" (click)="editAccountData()">
            {{ "app.user.myAccount.editLink" | message }}
          </button>
        } @else if (loadingFailed()) {
          <retry-notice messageKey="app.user.myAccount.error" (retry)="initializeUser()" />
        } @else {
          <p class="secondary" role="status">{{ "app.loading.defaultMessage" | message }}</p>
        }
      </section>
      @if (isTrackingActive && user()) {
        <section class="form-box">
          <h2>{{ "app.user.myAccount.preferences.title" | message }}</h2>
          <label class="option">
            <input
              #box
              id="tracking"
              type="checkbox"
              [disabled]="!isTrackingKnown()"
              [checked]="trackingEnabled()"
              (change)="onTrackingChange(box.checked)"
            />
            {{ "app.user.myAccount.trackingLabel" | message }}
          </label>
          <form-error [message]="trackingError()" />
          @if (privacyUrl) {
            <a [href]="privacyUrl" [externalLink]="privacyUrl">{{ "app.user.myAccount.infoLink" | message }}</a>
          }
        </section>
      }
    </main>
  `,
})
export class AccountOverview implements OnInit {
  private readonly users = inject(UserService);
  private readonly router = inject(Router);
  private readonly vrxApp = inject(VistrelXApp);
  protected readonly privacyUrl = this.vrxApp.getBrandingValue<string>(
    ["legal", "privacyPolicyUrl"],
    "",
  );
  protected readonly isTrackingActive = this.vrxApp.getBrandingValue<boolean>(
    ["nuvelConfig", "qem.tracking.enabled"],
    false,
  );
  protected readonly user = signal<qem.user.User | undefined>(undefined);
  protected readonly loadingFailed = signal(false);
  protected readonly trackingEnabled = signal(false);
  /** The server has answered: a choice made before would be shown as its old one. */
  protected readonly isTrackingKnown = signal(false);
  protected readonly trackingError = signal("");

  constructor() {
    const { logoutListeners } = this.users;
    logoutListeners.add(this.initializeUser, this);
    inject(DestroyRef).onDestroy(() => logoutListeners.remove(this.initializeUser, this));
  }

  async ngOnInit(): Promise<void> {
    this.initializeUser();
    if (!this.isTrackingActive) return;
    try {
      const preferences = await qem.user.userPreferencesService.loadPreferences();
      this.trackingEnabled.set(preferences.isAcceptTracking());
    } catch (error) {
      console.error("The customer's preferences could not be loaded:", error);
    }
    this.isTrackingKnown.set(true);
  }

  async initializeUser(): Promise<void> {
    this.loadingFailed.set(false);
    try {
      this.user.set(await this.users.getLoggedInUser());
    } catch (error) {
      console.error("The account could not be loaded:", error);
      this.loadingFailed.set(true);
    }
  }

  isSalutationPresent(): boolean {
    const salutation = this.user()?.salutation?.trim();
    return Boolean(salutation) && salutation !== getNoSalutation();
  }

  editAccountData(): void {
    this.router.navigateByUrl("/user/registration");
  }

  /** The box never shows a consent that the server doesn't hold. */
  async onTrackingChange(enabled: boolean): Promise<void> {
    this.trackingEnabled.set(enabled);
    this.trackingError.set("");
    try {
      if (await this.users.askUserToLogin()) {
        await qem.user.userPreferencesService.saveTrackingPreference(enabled);
        return;
      }
    } catch (error) {
      console.error("The consent could not be saved:", error);
      this.trackingError.set(describeFailure(error, "app.user.myAccount.tracking.failed"));
    }
    this.trackingEnabled.set(!enabled);
  }
}
