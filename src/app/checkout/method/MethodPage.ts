import type { Router } from "@angular/router";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { CheckoutService } from "../CheckoutService";
import { whenOnline } from "../parts/whenOnline";

/** A step of the checkout in which the customer picks one of the methods that the server offers for the cart. */
export abstract class MethodPage<Method extends qem.cart.Shipping | qem.cart.Payment> {
  static readonly $inject = [
    "$scope",
    "CheckoutService",
    "DeviceStatusService",
    "Router",
    "vrxApp",
  ];

  /** Also a part of the page's message keys. */
  abstract readonly step: "shipping" | "payment";
  abstract readonly backTarget: string;
  protected abstract readonly nextTarget: string;

  readonly showPriceInfo = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  availableMethods: readonly Method[] = [];
  selectedMethod?: Method;
  continueAllowed = false;
  loading = true;
  failed = false;

  constructor(
    private readonly scope: angular.IScope,
    protected readonly checkout: CheckoutService,
    private readonly deviceStatus: DeviceStatusService,
    private readonly router: Router,
    private readonly vrxApp: VistrelXApp,
  ) {}

  protected abstract loadMethods(): Promise<readonly Method[]>;
  protected abstract getEarlierId(): number | null;
  protected abstract store(method: Method): void;

  $onInit(): void {
    whenOnline(this.deviceStatus, this.scope, () => this.load());
  }

  async load(): Promise<void> {
    this.loading = true;
    this.failed = false;
    try {
      const methods = await this.loadMethods();
      this.availableMethods = methods;
      // An earlier choice counts only while the server still offers it.
      const earlier = methods.find(({ id }) => id === this.getEarlierId());
      this.setMethod(methods.length === 1 ? methods[0] : earlier);
    } catch (error) {
      console.error(`The ${this.step} methods could not be loaded:`, error);
      this.failed = true;
    }
    this.loading = false;
  }

  setMethod(method?: Method): void {
    if (!method) return;
    this.selectedMethod = method;
    this.continueAllowed = true;
  }

  /** A retailer may offer methods that have no text of ours. */
  getDescription({ name }: Method): string {
    const key = `app.checkout.${this.step}.description.${name}`;
    return nuvel.isMessagePresent(key) ? nuvel.message(key) : "";
  }

  checkoutContinue(): void {
    if (!this.selectedMethod) return;
    this.store(this.selectedMethod);
    this.router.navigateByUrl(this.nextTarget);
  }
}
