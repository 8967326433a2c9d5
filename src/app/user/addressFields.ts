import type { VistrelXApp } from "../vrx/VistrelXApp";

/** A field of the address forms, as the retailer has configured it. */
export interface AddressFieldInfo {
  /** The address's property of that name, or "billingCountry" or "shippingCountry" for its country. */
  readonly name: string;
  readonly mandatory: boolean;
  /** Makes the field a selection, and names the list of its choices. */
  readonly list?: string;
}

/** The fields of one form, in the branding's order. */
export function readAddressFields(
  branding: Pick<VistrelXApp, "getBrandingValue">,
  form: "showInRegister" | "showInShipping" | "showInBilling",
): readonly AddressFieldInfo[] {
  const read = <T>(name: string, key: string) =>
    branding.getBrandingValue<T>(["addressFormFields", name, key]);
  return Object.keys(branding.getBrandingValue(["addressFormFields"], {}))
    .filter((name) => read(name, form))
    .map((name) => ({
      name,
      mandatory: Boolean(read(name, "mandatory")),
      list: read<string>(name, "list"),
    }));
}

/** An address as the forms reach it: by the names that the branding gives. */
export const byFieldName = (address: qem.user.UserAddress) =>
  address as unknown as Record<string, string | null | undefined>;
