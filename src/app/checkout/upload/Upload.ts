import {
  Component,
  DestroyRef,
  inject,
  NgZone,
  type OnInit,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Router } from "@angular/router";
import { CartService } from "../../cart/CartService";
import { UploadProgress } from "../../cart/upload/UploadProgress";
import { type Progress, UploadService } from "../../cart/upload/UploadService";
import { ToasterService } from "../../services/ToasterService";
import { CheckoutHeader } from "../../shared/header/CheckoutHeader";
import { FormError } from "../../shared/pages/FormError";
import { describeFailure } from "../../shared/pages/forms";
import { PageBar } from "../../shared/pages/PageBar";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { CheckoutService } from "../CheckoutService";

type Stage =
  | "uploading"
  /** The server is asked, or the payment popup is open: the page can't be left. */
  | "ordering"
  | "paying"
  | "unpaid"
  /** The upload could not begin, or the server has not taken the order. */
  | "failed"
  /** It is paid, or nobody knows whether the server has taken it: all that is left is to finish it. */
  | "inDoubt"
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
        <upload-progress context="upload" [hidden]="!isProgressShown()" [progress]="progress()" />
        @if (showLongUploadWarning() && stage() === "uploading") {
          <p class="page-warning">{{ "app.checkout.upload.longUploadWarning" | message }}</p>
        }
        @if (stage() === "paying") {
          <p role="status">{{ "app.checkout.payOrder.waiting" | message }}</p>
        }
        @if (stage() === "unpaid") {
          <p class="page-warning">{{ "app.checkout.payOrder.open" | message }}</p>
        }
        <form-error [message]="error()" />
      </section>
    </main>
    <footer class="page-bar narrow">
      @if (stage() !== "inDoubt") {
        <button type="button" class="btn quiet" [disabled]="isBusy()" (click)="checkoutBack()">
          {{ "app.checkout.back" | message }}
        </button>
      }
      @if (stage() === "unpaid") {
        <button type="button" class="btn" (click)="finishOrder()">
          {{ "app.checkout.payOrder" | message }}
        </button>
      } @else if (error()) {
        <button type="button" class="btn" (click)="retryOrder()">
          {{ "app.checkout.retry" | message }}
        </button>
      }
    </footer>
  `,
})
export class Upload implements OnInit {
  private readonly checkout = inject(CheckoutService);
  private readonly cart = inject(CartService).getCart();
  private readonly uploads = inject(UploadService);
  private readonly toaster = inject(ToasterService);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly zone = inject(NgZone);
  private readonly lifetime = inject(DestroyRef);
  private readonly uploadProgress = viewChild(UploadProgress);

  /** Only the order button leads here with it; the browser's history does not. */
  private readonly isRequested = this.checkout.orderRequested.take();
  protected readonly stage = signal<Stage>("uploading");
  protected readonly progress = signal<Progress | null>(null);
  protected readonly error = signal("");
  protected readonly showLongUploadWarning = signal(false);

  ngOnInit(): void {
    if (this.checkout.orderInDoubt.holds()) {
      this.stop("inDoubt", nuvel.message("app.checkout.order.inDoubt"));
      return;
    }
    if (!this.isRequested || !this.checkout.hasTermsAccepted()) {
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
    const { uploadFinished$, uploadCanceled$ } = this.uploads;
    uploadFinished$.pipe(takeUntilDestroyed(this.lifetime)).subscribe(() => this.finishOrder());
    uploadCanceled$.pipe(takeUntilDestroyed(this.lifetime)).subscribe(() => this.checkoutBack());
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

  async startUpload(): Promise<void> {
    if (this.cart.isEmpty()) {
      this.checkoutBack();
      return;
    }
    this.stage.set("uploading");
    this.error.set("");
    this.showLongUploadWarning.set(
      this.vrxApp.platform === "ios" && this.cart.getLocalPictures().length >= longUploadPictures,
    );
    try {
      const way = await this.checkout.findWayPastOrder();
      if (way) {
        this.leaveFor(way);
        return;
      }
      const { progress } = await this.uploads.uploadCart(this.cart);
      if (this.lifetime.destroyed) await this.uploads.cancelCurrentUpload(false);
      else this.progress.set(progress);
    } catch (error) {
      console.error("The upload could not begin:", error);
      this.stop("failed", describeFailure(error, "app.checkout.order.failed"));
    }
  }

  /** May run again: an uploaded cart stays one order, and a payment is taken only once. */
  async finishOrder(): Promise<void> {
    if (this.isBusy()) return;
    const { checkout } = this;
    this.stage.set("ordering");
    this.error.set("");
    try {
      if (!checkout.orderInDoubt.holds()) {
        if (await checkout.haveAddressesChanged()) {
          this.stage.set("failed");
          this.checkoutBack();
          this.toaster.showFailureToast(nuvel.message("app.checkout.order.addressChanged"));
          return;
        }
        await checkout.startOrder();
        if (this.checkoutType === "AFTER_UPLOAD" && !(await this.pay())) return;
        checkout.orderInDoubt.set();
      }
      const orderId = await checkout.finishOrder();
      if (!orderId) throw new Error("The server has finished the order without a number");
      checkout.confirmOrder(orderId);
    } catch (reason) {
      console.error("The order could not be finished:", reason);
      this.reportOrderFailure(reason);
      return;
    }
    this.stage.set("placed");
    this.leaveFor("/checkout/finish");
  }

  private reportOrderFailure(reason: unknown): void {
    const { orderInDoubt } = this.checkout;
    const text = describeFailure(reason, "app.checkout.order.failed");
    const isRefused = typeof reason === "string";
    if (isRefused && orderInDoubt.holds() && this.checkoutType === "AFTER_UPLOAD") {
      // The way back would lead to a second upload and a second payment.
      this.stop("inDoubt", nuvel.message("app.checkout.order.paidButRefused", text));
    } else if (!isRefused && orderInDoubt.holds()) {
      this.stop("inDoubt", nuvel.message("app.checkout.order.inDoubt"));
    } else {
      orderInDoubt.clear();
      this.stop("failed", text);
    }
  }

  /** A session that has run out would fail every further try. The summary's guard leads through the login. */
  protected async retryOrder(): Promise<void> {
    const isLoggedIn = await this.checkout.isLoggedIn();
    if (this.lifetime.destroyed) return;
    if (!isLoggedIn) this.checkoutBack();
    else if (this.stage() === "inDoubt") await this.finishOrder();
    // The server may have got another window's cart meanwhile.
    else await this.startUpload();
  }

  private async pay(): Promise<boolean> {
    this.stage.set("paying");
    try {
      await this.checkout.openFormbasedPaymentPopup();
    } catch (error) {
      // The bank's last page may be lost, but not the payment.
      if (!(await this.checkout.isOrderPlaced().catch(() => false))) {
        console.error("The order was not paid:", error);
        this.checkout.showPopupFailure("app.checkout.payOrder.failed", "app.checkout.payOrder");
        this.stage.set("unpaid");
        return false;
      }
    }
    this.stage.set("ordering");
    return true;
  }

  private stop(stage: Stage, error: string): void {
    this.stage.set(stage);
    this.error.set(error);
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
    this.zone.run(() => this.router.navigateByUrl(url, { replaceUrl: true }));
  }

  /** An update of the catalogue must not change the cart while it is being sent. */
  private enableUpdateMenu(enabled: boolean): void {
    if (this.vrxApp.runtime !== "osx") return;
    const { osx } = qem as { osx?: { menu?: { setItemProperty(...change: unknown[]): void } } };
    osx?.menu?.setItemProperty("app.sideNavigation.searchUpdate.text", "enabled", enabled);
  }
}
