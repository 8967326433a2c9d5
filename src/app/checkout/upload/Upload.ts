import {
  Component,
  DestroyRef,
  inject,
  NgZone,
  type OnInit,
  signal,
  viewChild,
} from "@angular/core";
import { Router } from "@angular/router";
import { CartService } from "../../cart/CartService";
import { UploadProgress } from "../../cart/upload/UploadProgress";
import { type Progress, UploadService } from "../../cart/upload/UploadService";
import { CheckoutHeader } from "../../shared/header/CheckoutHeader";
import { FormError } from "../../shared/pages/FormError";
import { describeFailure } from "../../shared/pages/forms";
import { PageBar } from "../../shared/pages/PageBar";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { CartOrder } from "../CartOrder";
import { type Agreement, CheckoutService } from "../CheckoutService";

type Stage =
  | "uploading"
  /** The server is asked, or the payment popup is open: the page can't be left. */
  | "ordering"
  | "paying"
  /** The customer decides how to go on. */
  | "stopped"
  | "placed";

/** From so many photos on, iOS may put the application to sleep before they are all sent. */
const longUploadPictures = 10;

/** Turns the cart into an order: uploads it, takes a payment that is due, and has the server finish it. */
@downgrade()
@Component({
  selector: "upload",
  imports: [CheckoutHeader, FormError, MessagePipe, PageBar, UploadProgress],
  template: `
    <checkout-header step="upload" [clickable]="true" />
    <main class="page-content form-page narrow">
      <section class="form-box">
        <h1>{{ "app.checkout.upload.title" | message }}</h1>
        <upload-progress
          context="upload"
          [hidden]="!isProgressShown()"
          [progress]="progress()"
          (onError)="checkoutBack()"
        />
        @if (showLongUploadWarning() && stage() === "uploading") {
          <p class="page-warning">{{ "app.checkout.upload.longUploadWarning" | message }}</p>
        }
        @if (stage() === "paying") {
          <p role="status">{{ "app.checkout.payOrder.waiting" | message }}</p>
        }
        <form-error [message]="error()" />
      </section>
    </main>
    <footer class="page-bar narrow">
      <button type="button" class="btn quiet" [disabled]="isBusy()" (click)="checkoutBack()">
        {{ "app.checkout.back" | message }}
      </button>
      @if (showPaymentButton()) {
        <button type="button" class="btn" (click)="payOrder()">
          {{ "app.checkout.payOrder" | message }}
        </button>
      }
      @if (stage() === "stopped") {
        <button type="button" class="btn" (click)="startUpload()">
          {{ "app.checkout.retry" | message }}
        </button>
      }
    </footer>
  `,
})
export class Upload implements OnInit {
  private readonly checkout = inject(CheckoutService);
  private readonly order = inject(CartOrder);
  private readonly cart = inject(CartService).getCart();
  private readonly uploads = inject(UploadService);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly zone = inject(NgZone);
  private readonly lifetime = inject(DestroyRef);
  private readonly uploadProgress = viewChild(UploadProgress);

  /** Only the order button leads here with it; the browser's history does not. */
  private readonly agreement = this.checkout.takeAgreement();
  protected readonly stage = signal<Stage>("uploading");
  protected readonly progress = signal<Progress | null>(null);
  protected readonly error = signal("");
  protected readonly showPaymentButton = signal(false);
  protected readonly showLongUploadWarning = signal(false);

  ngOnInit(): void {
    if (!this.agreement || !this.checkout.hasTermsAccepted()) {
      this.checkoutBack();
      return;
    }
    if (this.checkoutType === "BEFORE_UPLOAD") {
      console.error("Payment before upload is not supported in VRX");
      this.checkoutBack();
      return;
    }
    this.enableUpdateMenu(false);
    this.lifetime.onDestroy(() => this.enableUpdateMenu(true));
    this.startUpload();
  }

  private get checkoutType(): string | undefined {
    return this.checkout.getSelectedPayment()?.getCheckoutType();
  }

  protected isBusy(): boolean {
    return this.stage() === "ordering" || this.stage() === "paying";
  }

  protected isProgressShown(): boolean {
    return ["uploading", "ordering", "placed"].includes(this.stage());
  }

  /** May run again: what the server knows comes first, so nothing is ordered or paid twice. */
  async startUpload(): Promise<void> {
    const { checkout, order, agreement } = this;
    if (this.cart.isEmpty() || !agreement) {
      this.checkoutBack();
      return;
    }
    this.showLongUploadWarning.set(
      this.vrxApp.platform === "ios" && this.cart.getLocalPictures().length >= longUploadPictures,
    );
    this.stage.set("uploading");
    this.error.set("");
    this.showPaymentButton.set(false);
    try {
      let step = await order.findNextStep(agreement.terms);
      if (step === "order") {
        if (order.money !== "none" && !(await checkout.confirmUnpaid())) return this.checkoutBack();
        if (!(await this.sendCart(agreement))) return;
        step = "pay";
      }
      this.stage.set("ordering");
      if (step === "pay" && this.checkoutType === "AFTER_UPLOAD") {
        // Whoever may have paid gets there by a button of its own.
        if (order.money === "none" || !order.hasState) await this.pay();
        // The bank's last page may be lost, but not the payment.
        step = await order.findNextStep(agreement.terms);
        if (step === "pay" || step === "order") return this.stop();
      }
      if (step !== "thank") await checkout.finishOrder();
      this.stage.set("placed");
      this.leaveFor(await checkout.thank());
    } catch (reason) {
      console.error("The order could not be placed:", reason);
      this.stop(reason);
    }
  }

  /** Makes an order of the cart. Returns false when the customer looks at it again first. */
  private async sendCart(agreement: Agreement): Promise<boolean> {
    const wayBack = await this.checkout.findWayBack(agreement);
    if (wayBack) this.leaveFor(wayBack);
    // Its upload would end the one of the page that has come after this.
    if (wayBack || this.lifetime.destroyed) return false;
    const { progress } = await this.uploads.uploadCart(this.cart);
    if (this.lifetime.destroyed) {
      await this.uploads.cancelCurrentUpload();
      return false;
    }
    this.progress.set(progress);
    // Where it fails, its display says so and leads back: nothing more happens here.
    await new Promise((resolve) => progress.then(resolve, () => undefined));
    this.stage.set("ordering");
    await this.checkout.startOrder(agreement);
    return true;
  }

  private async pay(): Promise<void> {
    this.stage.set("paying");
    try {
      this.order.money = await this.checkout.openFormbasedPaymentPopup();
    } finally {
      this.stage.set("ordering");
    }
  }

  /** The customer says that they haven't paid. */
  protected payOrder(): Promise<void> {
    this.order.money = "none";
    return this.checkout.withPopupAtPress(() => this.startUpload());
  }

  private stop(reason?: unknown): void {
    if (!reason) {
      this.checkout.showPopupFailure("app.checkout.payOrder.failed", "app.checkout.payOrder");
    }
    const isTried = this.order.money !== "none";
    const text = reason
      ? describeFailure(reason, "app.checkout.order.failed")
      : nuvel.message("app.checkout.payOrder.open");
    this.error.set(isTried ? nuvel.message("app.checkout.order.notPaid", text) : text);
    this.showPaymentButton.set(isTried || !reason);
    this.stage.set("stopped");
  }

  checkoutBack(): void {
    this.leaveFor("/checkout/summary");
  }

  async canDeactivate(): Promise<boolean> {
    const mayLeave = (await this.uploadProgress()?.canDeactivate()) ?? true;
    // Asked afterwards: the upload may have ended while the customer was answering.
    return mayLeave && !this.isBusy();
  }

  /** The page takes no place in the history: there is nothing on it to come back to. */
  private leaveFor(url: string): void {
    if (this.lifetime.destroyed) return;
    this.zone.run(() => this.router.navigateByUrl(url, { replaceUrl: true }));
  }

  /** An update of the catalogue must not change the cart while it is being sent. */
  private enableUpdateMenu(enabled: boolean): void {
    if (this.vrxApp.runtime !== "osx") return;
    const { osx } = qem as { osx?: { menu?: { setItemProperty(...change: unknown[]): void } } };
    osx?.menu?.setItemProperty("app.sideNavigation.searchUpdate.text", "enabled", enabled);
  }
}
