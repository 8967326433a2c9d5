import type { Router } from "@angular/router";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { describeFailure, focusFirstError } from "../../shared/pages/forms";
import { getNoSalutation } from "../../user/salutation";
import type { UserService } from "../../user/UserService";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { AddressType, CheckoutService, ShopLocation } from "../CheckoutService";
import { whenOnline } from "../parts/whenOnline";

interface Control extends angular.INgModelController {
  /** Why the server has refused the value. */
  errorMessage?: string;
}

type Form = angular.IFormController | undefined;

const controlsOf = (form: Form) => (form?.$getControls() ?? []) as readonly Control[];
const findControl = (form: Form, name: string) =>
  controlsOf(form).find(({ $name }) => $name === name);

/** The step of the checkout that asks where the bill and the parcel go. */
@component({ templateUrl: "Address.ng.html" })
@inject(
  "$scope",
  "$element",
  "CheckoutService",
  "UserService",
  "DeviceStatusService",
  "Router",
  "vrxApp",
)
export class Address {
  readonly formFieldsBilling = this.users.getBillingFields();
  readonly formFieldsShipping = this.users.getShippingFields();
  billingAddress?: qem.user.UserAddress;
  shippingAddress?: qem.user.UserAddress;
  billingAddressForm: Form;
  shippingAddressForm: Form;
  salutations: readonly string[] = [];
  billingCountries: readonly qem.user.Country[] = [];
  shippingCountries: readonly qem.user.Country[] = [];
  readonly provinces: Record<AddressType, readonly string[]> = { billing: [], shipping: [] };
  deviatingShipping = false;

  shippingShop = false;
  shopSearchText = "";
  shopLocations: readonly ShopLocation[] = [];
  selectedLocation?: ShopLocation;
  locationsLoaded = false;
  shopErrorMessage = "";

  continueAllowed = false;
  loadingFailed = false;
  errorMessage = "";
  pageErrorMessage = "";
  /** The customer has been shown what is missing and insists: the server decides, until the next input. */
  isInsisting = false;
  /** Whose addresses the page shows. */
  private customer?: qem.user.User;
  private isDestroyed = false;

  private readonly isSalutationMandatory = this.vrxApp.getBrandingValue(
    ["addressFormFields", "salutation", "mandatory"],
    false,
  );

  constructor(
    scope: angular.IScope,
    private readonly element: JQuery,
    private readonly checkout: CheckoutService,
    private readonly users: UserService,
    deviceStatus: DeviceStatusService,
    private readonly router: Router,
    private readonly vrxApp: VistrelXApp,
  ) {
    whenOnline(deviceStatus, scope, () => this.load());
  }

  $onDestroy(): void {
    this.isDestroyed = true;
  }

  async load(): Promise<void> {
    this.loadingFailed = false;
    try {
      const isShop = this.checkout.isShippingShop();
      const [salutations, countries, billing, shipping, location] = await Promise.all([
        this.users.getSalutations(),
        this.users.getCountries(),
        this.loadAddress("billing"),
        isShop ? undefined : this.loadAddress("shipping"),
        isShop ? this.checkout.getShopLocation() : null,
      ]);
      this.customer = this.users.user;
      this.salutations = salutations.slice(this.isSalutationMandatory ? 1 : 0);
      [this.billingCountries, this.shippingCountries] = countries;
      this.billingAddress = billing;
      this.shippingAddress = shipping;
      // An empty list is easily overlooked. The account's form begins with the same countries.
      for (const [index, address] of [billing, shipping].entries()) {
        if (address?.country.id === "") address.country = countries[index][0] ?? address.country;
      }
      this.deviatingShipping = !!shipping && !this.checkout.addressesAreEqual(shipping, billing);
      this.listProvinces("billing");
      this.listProvinces("shipping");
      this.shippingShop = isShop;
      this.locationsLoaded = isShop;
      this.selectedLocation = location ?? undefined;
      this.shopLocations = location ? [location] : [];
      this.continueAllowed = !isShop || location !== null;
    } catch (error) {
      console.error("The addresses could not be loaded:", error);
      this.loadingFailed = true;
    }
  }

  private async loadAddress(type: AddressType): Promise<qem.user.UserAddress> {
    const address = await this.checkout.getAddress(type);
    // The placeholder's text would pass for a choice.
    if (this.isSalutationMandatory && address.salutation === getNoSalutation()) {
      address.salutation = null;
    }
    return address;
  }

  private listProvinces(type: AddressType): void {
    const countryId = this[`${type}Address`]?.country.id ?? "";
    this.provinces[type] = this.users.getProvincesByCountryId(countryId) ?? [];
  }

  changeCountry(type: AddressType, fieldName: string): void {
    this.listProvinces(type);
    const address = this[`${type}Address`];
    if (address && this.formFieldsBilling.some(({ name, list }) => name === "province" && list)) {
      address.province = this.provinces[type][0] ?? "";
    }
    this.removeErrors(type, fieldName);
  }

  removeErrors(formName: AddressType, fieldName: string): void {
    const control = findControl(this[`${formName}AddressForm`], fieldName);
    control?.$setValidity("backend", true);
    control?.$validate();
    this.showErrors();
  }

  async searchLocation(): Promise<void> {
    const text = this.shopSearchText;
    if (!text.trim()) return;
    try {
      const locations = await this.checkout.searchShopLocation(text);
      if (text !== this.shopSearchText) return;
      this.shopLocations = locations;
      this.shopErrorMessage = "";
      // Otherwise the order would go to a shop that is no longer shown here.
      if (!locations.some(({ id }) => id === this.selectedLocation?.id)) {
        this.selectedLocation = undefined;
        this.continueAllowed = false;
      }
    } catch (error) {
      if (text === this.shopSearchText) this.shopErrorMessage = describeFailure(error);
    }
  }

  /** The order goes where the server says, so the way on opens only with its answer. */
  async selectLocation(locationId: string): Promise<void> {
    const wanted = this.shopLocations.find(({ id }) => id === locationId);
    this.selectedLocation = wanted;
    this.continueAllowed = false;
    this.shopErrorMessage = "";
    try {
      await this.checkout.setShopLocation(locationId);
      const stored = await this.checkout.getShopLocation();
      if (this.selectedLocation !== wanted) return;
      this.selectedLocation = stored ?? undefined;
      this.continueAllowed = stored !== null;
    } catch (error) {
      if (this.selectedLocation !== wanted) return;
      this.selectedLocation = undefined;
      this.shopErrorMessage = describeFailure(error);
    }
  }

  async checkoutContinue(): Promise<void> {
    if (!this.continueAllowed) return;
    this.errorMessage = "";
    this.pageErrorMessage = "";
    const isInvalid = this.billingAddressForm?.$invalid || this.shippingAddressForm?.$invalid;
    if (isInvalid && !this.isInsisting) {
      this.showErrors();
    } else {
      this.continueAllowed = false;
      if ((await this.isOwnerLoggedIn()) && (await this.save())) {
        if (!this.isDestroyed) this.router.navigateByUrl("/checkout/summary");
        return;
      }
      this.continueAllowed = !this.shippingShop || this.selectedLocation !== undefined;
    }
    focusFirstError(this.element[0]);
  }

  /** Asks once for the login. Whoever else logs in gets to see their own addresses, which these must not replace. */
  private async isOwnerLoggedIn(): Promise<boolean> {
    try {
      const stored = await this.checkout.getAddress("billing");
      if (stored.id === this.billingAddress?.id) return true;
      // A customer without a password has to register anew when the session has ended.
      if (this.users.user.plainEmail === this.customer?.plainEmail) return true;
      await this.load();
      this.pageErrorMessage = nuvel.message("app.checkout.order.changed");
    } catch (error) {
      this.errorMessage = describeFailure(error, "app.checkout.address.error.unknown");
    }
    return false;
  }

  /** Returns whether the order can go on; if not, the page says why. */
  private async save(): Promise<boolean> {
    if (this.shippingShop) return this.saveAddress("billing");
    if (this.deviatingShipping) {
      const isShippingSaved = await this.saveAddress("shipping");
      return (await this.saveAddress("billing")) && isShippingSaved;
    }
    if (!(await this.saveAddress("billing"))) return false;
    try {
      await this.checkout.removeDeviatingShipping();
    } catch (error) {
      this.errorMessage = describeFailure(error, "app.checkout.address.error.unknown");
      return false;
    }
    return this.checkCountries();
  }

  private async saveAddress(type: AddressType): Promise<boolean> {
    const address = this[`${type}Address`];
    if (!address) return false;
    // A shipping address begins as a copy of the billing address, whose place it must not take.
    if (type === "shipping" && address.id === this.billingAddress?.id) address.id = null;
    try {
      address.id = (await this.checkout.saveAddress(address, type)).id;
      return true;
    } catch (error) {
      this.handleBackendError(this[`${type}AddressForm`], error);
      return false;
    }
  }

  private async checkCountries(): Promise<boolean> {
    try {
      await this.checkout.checkCountries();
      return true;
    } catch (error) {
      this.pageErrorMessage = describeFailure(error);
      if (error instanceof qem.error.ServerException) {
        refuse(findControl(this.billingAddressForm, "billingCountry"), this.pageErrorMessage);
      }
      return false;
    }
  }

  /** What concerns no field of the form is told below it. */
  handleBackendError(form: Form, error: unknown): void {
    const messages = typeof error === "object" && error ? Object.entries(error) : [];
    for (const [name, message] of messages) refuse(findControl(form, name), String(message));
    if (messages.some(([name]) => findControl(form, name))) return;
    const reason = messages.length > 0 ? messages[0][1] : error;
    this.errorMessage = describeFailure(reason, "app.checkout.address.error.unknown");
  }

  setFormfieldsDirty(form: Form): void {
    for (const control of controlsOf(form)) control.$setDirty();
  }

  getFieldName(key: string): string {
    return nuvel.message(`app.user.register.${key}.label`);
  }

  private showErrors(): void {
    this.setFormfieldsDirty(this.billingAddressForm);
    this.setFormfieldsDirty(this.shippingAddressForm);
    this.isInsisting = true;
  }
}

/** The server's error outlasts later validations only on a dirty control. */
function refuse(control: Control | undefined, message: string): void {
  if (!control) return;
  control.$setDirty();
  control.$setValidity("backend", false);
  control.errorMessage = message;
}
