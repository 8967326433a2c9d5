import { getAutocomplete, scrollsOnFocus } from "../../shared/pages/forms";
import type { AddressFieldInfo } from "../../user/addressFields";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { AddressType } from "../CheckoutService";
import type { Address } from "./Address";

/** The fields of one of the address page's two addresses. */
@component({
  templateUrl: "AddressForm.ng.html",
  bindings: { type: "@" },
  require: { page: "^^address" },
})
@inject("vrxApp")
export class AddressForm {
  type!: AddressType;
  page!: Address;
  columns: readonly (readonly AddressFieldInfo[])[] = [];
  readonly scrollOnFocus: boolean;

  constructor(vrxApp: VistrelXApp) {
    this.scrollOnFocus = scrollsOnFocus(vrxApp);
  }

  $onInit(): void {
    const { formFieldsBilling, formFieldsShipping } = this.page;
    const fields = this.type === "billing" ? formFieldsBilling : formFieldsShipping;
    const half = Math.ceil(fields.length / 2);
    this.columns = [fields.slice(0, half), fields.slice(half)];
  }

  /** AngularJS sets it, and takes it back when the form goes. */
  set form(form: angular.IFormController | undefined) {
    this.page[`${this.type}AddressForm`] = form;
  }

  get form(): angular.IFormController | undefined {
    return this.page[`${this.type}AddressForm`];
  }

  get address(): qem.user.UserAddress | undefined {
    return this.page[`${this.type}Address`];
  }

  get countries(): readonly qem.user.Country[] {
    return this.page[`${this.type}Countries`];
  }

  /** The country field of the other address has no control here. */
  getControlType({ name, list }: AddressFieldInfo): "text" | "list" | "country" | "none" {
    if (!list) return "text";
    if (name === "country" || name === `${this.type}Country`) return "country";
    return name === "billingCountry" || name === "shippingCountry" ? "none" : "list";
  }

  getChoices({ name, list }: AddressFieldInfo): unknown {
    return name === "province" ? this.page.provinces[this.type] : this.page[list as keyof Address];
  }

  /** Not every country has provinces. */
  lacksChoices({ name, list }: AddressFieldInfo): boolean {
    return name === "province" && Boolean(list) && this.page.provinces[this.type].length === 0;
  }

  isRequired(field: AddressFieldInfo): boolean {
    return field.mandatory && !this.lacksChoices(field);
  }

  getLabel({ name }: AddressFieldInfo): string {
    return this.page.getFieldName(`${this.type}Address.${name}`);
  }

  getAutocomplete({ name }: AddressFieldInfo): string {
    const token = getAutocomplete(name);
    return token ? `${this.type} ${token}` : "on";
  }

  hasError({ name }: AddressFieldInfo): boolean {
    const control = this.form?.[name] as angular.INgModelController | undefined;
    return Boolean(control?.$invalid && control.$dirty);
  }

  getHint(field: AddressFieldInfo): string {
    if (!this.hasError(field)) return "";
    const { $error, errorMessage } = this.form?.[field.name] ?? {};
    return $error.backend
      ? errorMessage
      : nuvel.message("app.error.required", this.getLabel(field));
  }
}
