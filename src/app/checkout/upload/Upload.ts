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
  /** The upload could not begin, or the server has not confirmed the order. */
  | "failed"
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
          (onFinished)="finishOrder()"
          (onError)="checkoutBack()"
        />
        @if (showLongUploadWarning() && stage() === "uploading") {
          <p class="page-warning">{{ "app.checkout.upload.longUploadWarning" | message }}</p>
        }
        @if (stage() === "paying") {
          <p role="status">{{ "app.checkout.payOrder.waiting" | message }}</p>
        }
        @if (stage() === "unpaid" && !error()) {
          <p class="page-warning">{{ "app.checkout.payOrder.open" | message }}</p>
        }
        <form-error [message]="error()" />
      </section>
    </main>
    <footer class="page-bar narrow">
      @if (!order.mustBeFinished) {
        <button type="button" class="btn quiet" [disabled]="isBusy()" (click)="checkoutBack()">
          {{ "app.checkout.back" | message }}
        </button>
      }
      @if (stage() === "unpaid") {
        <button type="button" class="btn" (click)="payOrder()">
          {{ (error() ? "app.checkout.retry" : "app.checkout.payOrder") | message }}
        </button>
      } @else if (error()) {
        <button type="button" class="btn" (click)="startUpload()">
          {{ "app.checkout.retry" | message }}
        </button>
      }
    </footer>
  `,
})
export class Upload implements OnInit {
  private readonly checkout = inject(CheckoutService);
  protected readonly order = inject(CartOrder);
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
    if (!this.order.mustBeFinished && !(this.agreement && this.checkout.hasTermsAccepted())) {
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

  /** May run again: what the server knows of the last order comes first. */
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
      const way = await this.findOtherWay();
      // Its upload would end the one of the page that has come after this.
      if (this.lifetime.destroyed) return;
      if (way) {
        this.leaveFor(way);
        return;
      }
      const { progress } = await this.uploads.uploadCart(this.cart);
      if (this.lifetime.destroyed) await this.uploads.cancelCurrentUpload();
      else this.progress.set(progress);
    } catch (reason) {
      this.reportFailure(reason);
    }
  }

  /** The last order may be paid by now. Without the press of the order button the customer looks at this one first. */
  private async findOtherWay(): Promise<string | null> {
    const wayPast = await this.checkout.findWayPastOrder();
    if (wayPast) return wayPast;
    return this.agreement ? this.checkout.findWayBack(this.agreement) : "/checkout/summary";
  }

  /** May run again: an uploaded cart stays one order, and a payment is taken only once. */
  async finishOrder(): Promise<void> {
    if (this.isBusy()) return;
    const { checkout } = this;
    let hasPaid = false;
    this.stage.set("ordering");
    this.error.set("");
    try {
      const way = await this.findOtherWay();
      if (way) {
        this.stage.set("failed");
        this.leaveFor(way);
        return;
      }
      await checkout.startOrder(this.agreement?.total);
      if (this.checkoutType === "AFTER_UPLOAD") {
        hasPaid = await this.pay();
        if (!hasPaid) return;
      }
      await checkout.finishOrder();
    } catch (reason) {
      this.reportFailure(reason);
      // The server knows of no payment. A second one must be for this order, too.
      if (hasPaid && this.order.stage === "started") this.stage.set("unpaid");
      return;
    }
    this.stage.set("placed");
    this.leaveFor("/checkout/finish");
  }

  protected payOrder(): Promise<void> {
    return this.checkout.withPopupAtPress(() => this.finishOrder());
  }

  private reportFailure(reason: unknown): void {
    console.error("The order could not be placed:", reason);
    const text = describeFailure(reason, "app.checkout.order.failed");
    if (this.order.isPaid && typeof reason === "string") {
      this.stop(nuvel.message("app.checkout.order.paidButRefused", text));
    } else {
      this.stop(this.order.mustBeFinished ? nuvel.message("app.checkout.order.inDoubt") : text);
    }
  }

  private stop(error: string): void {
    this.stage.set("failed");
    this.error.set(error);
  }

  private async pay(): Promise<boolean> {
    this.stage.set("paying");
    try {
      await this.checkout.openFormbasedPaymentPopup();
    } catch (error) {
      // The bank's last page may be lost, but not the payment.
      const isKnown = await this.order.settle().then(
        () => true,
        () => false,
      );
      if (this.order.stage !== "placed" && !this.order.isPaid) {
        console.error("The order was not paid:", error);
        if (isKnown) {
          this.checkout.showPopupFailure("app.checkout.payOrder.failed", "app.checkout.payOrder");
          this.stage.set("unpaid");
        } else this.stop(nuvel.message("app.checkout.order.inDoubt"));
        return false;
      }
    }
    this.stage.set("ordering");
    return true;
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
