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
import type { Order } from "../nextStep";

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
  host: { "(window:focus)": "lookAgain()" },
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
        @if (stage() === "stopped" && !error()) {
          <p class="page-warning">{{ "app.checkout.payOrder.open" | message }}</p>
        }
        <form-error [message]="error()" />
      </section>
    </main>
    <footer class="page-bar narrow">
      @if (mayLeave()) {
        <button type="button" class="btn quiet" [disabled]="isBusy()" (click)="checkoutBack()">
          {{ "app.checkout.back" | message }}
        </button>
      }
      @if (payLabel()) {
        <button type="button" class="btn" [class.quiet]="error()" (click)="payOrder()">
          {{ payLabel() | message }}
        </button>
      }
      @if (error()) {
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
  /** Of the button that leads to a payment. */
  protected readonly payLabel = signal("");
  protected readonly mayLeave = signal(true);
  protected readonly showLongUploadWarning = signal(false);

  constructor() {
    this.lifetime.onDestroy(this.order.lead());
  }

  ngOnInit(): void {
    if (!this.order.mustBeFinished && !(this.agreement && this.checkout.hasTermsAccepted())) {
      this.checkoutBack();
      return;
    }
    if (this.checkout.getSelectedPayment()?.getCheckoutType() === "BEFORE_UPLOAD") {
      console.error("Payment before upload is not supported in VRX");
      this.checkoutBack();
      return;
    }
    this.enableUpdateMenu(false);
    this.lifetime.onDestroy(() => this.enableUpdateMenu(true));
    this.startUpload();
  }

  protected isBusy(): boolean {
    return this.stage() === "ordering" || this.stage() === "paying";
  }

  protected isProgressShown(): boolean {
    return ["uploading", "ordering", "placed"].includes(this.stage());
  }

  /** May run again: what the server knows comes first, so nothing is ordered or paid twice. */
  async startUpload(): Promise<void> {
    if (this.cart.isEmpty()) {
      this.checkoutBack();
      return;
    }
    this.showLongUploadWarning.set(
      this.vrxApp.platform === "ios" && this.cart.getLocalPictures().length >= longUploadPictures,
    );
    this.stage.set("uploading");
    this.error.set("");
    this.payLabel.set("");
    try {
      const way = (await this.checkout.findWayPastOrder()) ?? (await this.finishOrder());
      if (way) {
        this.stage.set("placed");
        this.leaveFor(way);
      }
    } catch (reason) {
      console.error("The order could not be placed:", reason);
      this.stop(reason);
    }
  }

  /** Goes on with the order, or makes one. Returns where that leads; null when the customer has to decide. */
  async finishOrder(): Promise<string | null> {
    const { checkout, order, agreement } = this;
    for (let isSent = false; !this.lifetime.destroyed; ) {
      const way = await order.tell();
      if (way) return way;
      const next = order.findNextStep(agreement?.terms);
      if (next.step === "finish") {
        this.stage.set("ordering");
        await checkout.finishOrder(next.order);
      } else if (next.step === "order") {
        if (isSent) throw new Error("The cart isn't what was ordered");
        // Without the press of the order button the customer looks at this one first.
        if (!agreement) return "/checkout/summary";
        const wayBack = await this.sendCart(agreement);
        if (wayBack) return wayBack;
        isSent = true;
      } else if (next.step === "askCustomer" || !(await this.pay(next.order))) {
        this.stop();
        break;
      }
    }
    return null;
  }

  /** Makes an order of the cart, or returns where the customer has to look again. */
  private async sendCart(agreement: Agreement): Promise<string | null> {
    const { checkout } = this;
    const way = await checkout.findWayBack(agreement);
    // Its upload would end the one of the page that has come after this.
    if (way || this.lifetime.destroyed) return way;
    const { progress } = await this.uploads.uploadCart(this.cart);
    if (this.lifetime.destroyed) {
      await this.uploads.cancelCurrentUpload();
      return null;
    }
    this.progress.set(progress);
    // Where it fails, its display says so and leads back: nothing more happens here.
    await new Promise((resolve) => progress.then(resolve, () => undefined));
    this.stage.set("ordering");
    const wayBack = await checkout.findWayBack(agreement);
    if (!wayBack) await checkout.startOrder(agreement);
    return wayBack;
  }

  /** Returns whether the order is paid. */
  private async pay(due: Order): Promise<boolean> {
    this.stage.set("paying");
    try {
      await this.checkout.openFormbasedPaymentPopup(due);
      return true;
    } catch (error) {
      // The bank's last page may be lost, but not the payment.
      const known = await this.order.ask(due);
      if (known?.money === "paid" || known?.stage === "placed") return true;
      console.error("The order was not paid:", error);
      this.checkout.showPopupFailure("app.checkout.payOrder.failed", "app.checkout.payOrder");
      return false;
    } finally {
      this.stage.set("ordering");
    }
  }

  /** The customer says that they haven't paid. */
  protected payOrder(): Promise<void> {
    const next = this.order.findNextStep(this.agreement?.terms);
    if (next.step === "askCustomer") this.order.noteMoney("none", next.order);
    // Another order goes up before its payment.
    if (next.step === "askCustomer" && !next.isSame) return this.startUpload();
    return this.checkout.withPopupAtPress(() => this.startUpload());
  }

  /** What the customer reads, and which ways they have, follows from what is known of the order. */
  private stop(reason?: unknown): void {
    const next = this.order.findNextStep(this.agreement?.terms);
    const text = reason === undefined ? "" : describeFailure(reason, "app.checkout.order.failed");
    const { mustBeFinished } = this.order;
    this.stage.set("stopped");
    this.mayLeave.set(!mustBeFinished);
    if (next.step === "askCustomer") {
      const label = next.isSame ? "app.checkout.payOrder" : "app.checkout.order.hiddenPrice.button";
      this.payLabel.set(label);
      const unpaid = nuvel.message("app.checkout.unpaidOrder", next.order.id);
      const refusal = typeof reason === "string" ? reason : unpaid;
      const warning = nuvel.message("app.checkout.order.notPaid", refusal);
      const repeated = nuvel.message("app.checkout.order.repeated", nuvel.message(label));
      this.error.set(next.isSame ? warning : `${warning} ${repeated}`);
    } else if (mustBeFinished && next.step === "finish") {
      const { money, id } = next.order;
      const isRefused = money === "paid" && typeof reason === "string";
      const key = isRefused ? "paidButRefused" : "inDoubt";
      this.error.set(nuvel.message(`app.checkout.order.${key}`, text, id));
    } else {
      if (next.step === "pay") this.payLabel.set("app.checkout.payOrder");
      this.error.set(text);
    }
  }

  /** The payment may have reached the shop while the customer was away. */
  protected async lookAgain(): Promise<void> {
    if (this.stage() !== "stopped") return;
    const way = await this.order.findWayPast().catch(() => null);
    if (way && this.stage() === "stopped") this.leaveFor(way);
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
