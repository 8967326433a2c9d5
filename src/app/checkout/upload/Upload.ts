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
import { CheckoutService } from "../CheckoutService";

type Stage =
  | "uploading"
  /** The server is asked, or the payment popup is open: the page can't be left. */
  | "ordering"
  | "paying"
  | "unpaid"
  | "failed"
  | "placed";

/** From this many photos on, iOS may put the application to sleep before they are all sent. */
const longUploadPictures = 10;

/** Milliseconds between two looks for the bank's message, which may reach the server some seconds after its last page. */
const messageDelay = 3000;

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
          (onFinished)="finishOrder()"
          (onError)="checkoutBack()"
        />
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
      <button type="button" class="btn quiet" [disabled]="isBusy()" (click)="checkoutBack()">
        {{ "app.checkout.back" | message }}
      </button>
      @if (stage() === "unpaid") {
        <button type="button" class="btn" (click)="payOrder()">
          {{ "app.checkout.payOrder" | message }}
        </button>
      }
      @if (stage() === "failed") {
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

  /** May run again: what has become of the last order comes first. */
  async startUpload(): Promise<void> {
    const { agreement, checkout } = this;
    if (this.cart.isEmpty() || !agreement) {
      this.checkoutBack();
      return;
    }
    this.showLongUploadWarning.set(
      this.vrxApp.platform === "ios" && this.cart.getLocalPictures().length >= longUploadPictures,
    );
    this.stage.set("uploading");
    this.error.set("");
    try {
      const wayPast = await checkout.findWayPastOrder(agreement);
      if (!wayPast && this.order.isSame(agreement)) return await this.finishOrder();
      const way = wayPast ?? (await checkout.findWayBack(agreement));
      if (way) this.leaveFor(way);
      // Its upload would end the one of the page that has come after this.
      if (way || this.lifetime.destroyed) return;
      const { progress } = await this.uploads.uploadCart(this.cart);
      if (this.lifetime.destroyed) await this.uploads.cancelCurrentUpload();
      else this.progress.set(progress);
    } catch (reason) {
      this.reportFailure(reason);
    }
  }

  /** May run again: an uploaded cart stays one order. */
  async finishOrder(): Promise<void> {
    this.stage.set("ordering");
    try {
      await this.checkout.startOrder(this.agreement);
      if (this.checkoutType === "AFTER_UPLOAD" && !(await this.pay())) return;
      await this.finish();
    } catch (reason) {
      this.reportFailure(reason);
      return;
    }
    this.stage.set("placed");
    this.leaveFor("/checkout/finish");
  }

  private async finish(looks = 5): Promise<void> {
    try {
      await this.checkout.finishOrder();
    } catch (reason) {
      if (this.order.stage !== "mayBePaid" || looks === 0) throw reason;
      await new Promise((resolve) => setTimeout(resolve, messageDelay));
      await this.order.settle().catch(() => undefined);
      await this.finish(looks - 1);
    }
  }

  private async pay(): Promise<boolean> {
    const { checkout, order } = this;
    this.stage.set("paying");
    try {
      await checkout.openFormbasedPaymentPopup();
    } catch (error) {
      // The bank's last page may be lost, but not the payment.
      await order.settle().catch(() => undefined);
      if (order.stage !== "paid" && order.stage !== "placed") {
        console.error("The order was not paid:", error);
        checkout.showPopupFailure("app.checkout.payOrder.failed", "app.checkout.payOrder");
        this.stage.set("unpaid");
        return false;
      }
    }
    this.stage.set("ordering");
    return true;
  }

  protected payOrder(): Promise<void> {
    return this.checkout.withPopupAtPress(() => this.startUpload());
  }

  private reportFailure(reason: unknown): void {
    console.error("The order could not be placed:", reason);
    const { stage } = this.order;
    const isMade = this.order.isSame(this.agreement);
    const isDue = isMade && stage === "started" && this.checkoutType === "AFTER_UPLOAD";
    if (stage === "mayBePaid" || isDue) {
      this.stage.set("unpaid");
      // The page says itself that the order isn't paid.
      const isTold = typeof reason === "string";
      this.error.set(isTold ? "" : describeFailure(reason, "app.checkout.order.failed"));
    } else {
      this.stage.set("failed");
      // The server may have placed it, with only its answer lost.
      const key = isMade ? "app.checkout.order.inDoubt" : "app.checkout.order.failed";
      this.error.set(describeFailure(reason, key));
    }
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
