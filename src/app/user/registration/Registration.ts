import { Component, inject, signal, viewChild } from "@angular/core";
import { Router } from "@angular/router";
import { HistoryService } from "../../services/routing/HistoryService";
import { ToasterService } from "../../services/ToasterService";
import { PrivacyPolicyInfo } from "../../shared/online/PrivacyPolicyInfo";
import { PageBar } from "../../shared/pages/PageBar";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { UserHeader } from "../UserHeader";
import { UserService } from "../UserService";
import { unlockScreenWhileShown } from "../unlockScreen";
import { RegistrationForm } from "./RegistrationForm";

/** The page on which an account is created or changed. */
@downgrade()
@Component({
  selector: "registration",
  imports: [MessagePipe, PageBar, PrivacyPolicyInfo, RegistrationForm, UserHeader],
  template: `
    <user-header [checkoutMode]="checkoutMode" />
    <main class="page-content form-page">
      <h1>{{ (newUser ? "app.user.register.title" : "app.user.myAccount.editLink") | message }}</h1>
      @if (showUserRegistration) {
        <registration-form (onBusy)="onBusy($event)" (onSuccess)="onSuccess()" />
      }
    </main>
    <footer class="page-bar">
      @if (canGoBack()) {
        <button type="button" class="btn quiet" (click)="back()">
          {{ "app.products.details.back.button" | message }}
        </button>
      }
      @if (!isPhone) {
        <div class="page-bar-note">
          <privacy-policy-info />
          @if (showUserRegistration) {
            <p>{{ "app.user.register.notice.text" | message }}</p>
          }
        </div>
      }
      @if (showUserRegistration) {
        <button type="button" class="btn" [attr.aria-disabled]="busy()" (click)="saveUser()">
          {{ (newUser ? "app.user.register.register.button" : "app.user.register.saveData.button") | message }}
        </button>
      }
    </footer>
  `,
})
export class Registration {
  private readonly users = inject(UserService);
  private readonly history = inject(HistoryService);
  private readonly router = inject(Router);
  private readonly toaster = inject(ToasterService);
  private readonly form = viewChild(RegistrationForm);
  protected readonly isPhone = inject(VistrelXApp).device === "phone";
  protected readonly checkoutMode = this.users.isInCheckoutMode();
  protected readonly newUser = !this.users.getSessionStatus();
  protected readonly showUserRegistration = this.users.showUserRegistration;
  protected readonly busy = signal(false);

  constructor() {
    unlockScreenWhileShown();
  }

  saveUser(): void {
    this.form()?.saveUser();
  }

  onBusy(isBusy: boolean): void {
    this.busy.set(isBusy);
  }

  onSuccess(): void {
    // A new account shows itself in the header, changed data nowhere.
    if (!this.newUser) this.toaster.showSimpleToast(nuvel.message("app.user.register.saved"));
    // Back is not to meet this page again. The login, which may lie below, is closed by now.
    this.router.navigateByUrl(this.users.getTargetUrl(), { replaceUrl: true });
  }

  canGoBack(): boolean {
    return this.history.getPreviousUrl()?.includes("login") ?? false;
  }

  back(): void {
    this.history.back();
  }
}
