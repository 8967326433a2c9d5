import { Component, DestroyRef, inject, type OnInit, viewChild } from "@angular/core";
import { Router } from "@angular/router";
import { ProductService } from "../../catalogue/ProductService";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { stepBack } from "../../services/routing/stepBack";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { PageBar } from "../../shared/pages/PageBar";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { UpdateService } from "../../update/UpdateService";
import { downgrade } from "../../utils/bridge/marks";
import { UserHeader } from "../UserHeader";
import { UserService } from "../UserService";
import { unlockScreenWhileShown } from "../unlockScreen";
import { LoginForm } from "./LoginForm";

/** The login page. It leads on to where the customer wanted to go. */
@downgrade()
@Component({
  selector: "login",
  imports: [LoginForm, MessagePipe, PageBar, UserHeader],
  template: `
    <user-header [checkoutMode]="checkoutMode" />
    <main class="page-content form-page">
      <h1>{{ "app.sideNavigation.login.text" | message }}</h1>
      <login-form
        [preparation]="preparation"
        (onSuccess)="continue()"
        (openRegistration)="openRegistration()"
      />
    </main>
    @if (checkoutMode) {
      <footer class="page-bar">
        <button type="button" class="btn quiet" (click)="back()">
          {{ "app.checkout.back" | message }}
        </button>
      </footer>
    }
  `,
})
export class Login implements OnInit {
  private readonly users = inject(UserService);
  private readonly products = inject(ProductService);
  private readonly updates = inject(UpdateService);
  private readonly deviceStatus = inject(DeviceStatusService);
  private readonly workflow = inject(WorkflowService);
  private readonly router = inject(Router);
  private readonly lifetime = inject(DestroyRef);
  protected readonly checkoutMode = this.users.isInCheckoutMode();
  protected readonly preparation = this.prepareSession();
  private readonly form = viewChild.required(LoginForm);
  private isLeaving = false;

  constructor() {
    unlockScreenWhileShown();
  }

  ngOnInit(): void {
    this.products.setActiveCategory(null);
    this.products.setActiveNavPage(null);
    this.followSession().catch((error) => console.warn("The login is not prepared:", error));
  }

  private async prepareSession(): Promise<void> {
    const session = await this.users.openSession();
    await qem.post(qem.core.paths.session.clientId, { clientId: session.getClientId() });
  }

  private async followSession(): Promise<void> {
    await this.preparation;
    if (this.users.getSessionStatus()) this.continue();
    else await this.updates.checkForUpdate();
    await this.deviceStatus.waitDeviceOnline();
    await this.updates.checkForUpdate();
  }

  /** The form and the session may both tell that the customer is logged in; the target can be read only once. */
  async continue(): Promise<void> {
    if (this.isLeaving || this.lifetime.destroyed) return;
    this.isLeaving = true;
    try {
      // The page is closed to whoever is logged in, so the Back button must not meet it.
      await this.router.navigateByUrl(this.users.getTargetUrl(), { replaceUrl: true });
    } finally {
      this.isLeaving = false;
      if (!this.lifetime.destroyed) this.stay();
    }
  }

  /** Without a session the way leads back here. */
  private stay(): void {
    const isLost = !this.users.getSessionStatus();
    this.form().tryAgain(isLost ? nuvel.message("app.user.login.login.lost") : "");
  }

  openRegistration(): void {
    this.router.navigateByUrl("/user/registration");
  }

  back(): void {
    stepBack("/checkout/cart", () => this.workflow.gotoCart());
  }
}
