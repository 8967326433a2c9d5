import type { VistrelXApp } from "../vrx/VistrelXApp";

/** A field of the address forms, as the retailer has configured it. */
export interface AddressFieldInfo {
  /** The address's property of that name, or "billingCountry" or "shippingCountry" for its country. */
  readonly name: string;
  readonly mandatory: boolean;
  /** Makes the field a selection, and names the list of its choices. */
  readonly list?: string;
}

type Branding = Pick<VistrelXApp, "getBrandingValue">;
type AddressForm = "showInRegister" | "showInShipping" | "showInBilling";

/** The fields of one form, or of several at once, in the branding's order. */
export function readAddressFields(
  branding: Branding,
  ...forms: readonly AddressForm[]
): readonly AddressFieldInfo[] {
  const read = <T>(name: string, key: string) =>
    branding.getBrandingValue<T>(["addressFormFields", name, key]);
  return Object.keys(branding.getBrandingValue(["addressFormFields"], {}))
    .filter((name) => forms.some((form) => read(name, form)))
    .map((name) => ({
      name,
      mandatory: Boolean(read(name, "mandatory")),
      list: read<string>(name, "list"),
    }));
}

/** An account shows its whole address, but what wasn't needed to open it may stay empty until there is an order. */
export function readAccountFields(branding: Branding): readonly AddressFieldInfo[] {
  const needed = new Set(readAddressFields(branding, "showInRegister").map(({ name }) => name));
  return readAddressFields(branding, "showInRegister", "showInBilling").map((field) => ({
    ...field,
    mandatory: field.mandatory && needed.has(field.name),
  }));
}

/** An address as the forms reach it: by the names that the branding gives. */
export const byFieldName = (address: qem.user.UserAddress) =>
  address as unknown as Record<string, string | null | undefined>;
