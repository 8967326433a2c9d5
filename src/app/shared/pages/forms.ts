import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** What browsers and password managers know the fields by. */
const autocompleteTokens: Readonly<Record<string, string>> = {
  salutation: "honorific-prefix",
  firstName: "given-name",
  lastName: "family-name",
  company: "organization",
  // Browsers store the building and the flat as a second line, for which there is no other field.
  street: "street-address",
  zip: "postal-code",
  city: "address-level2",
  cityPart: "address-level3",
  province: "address-level1",
  country: "country-name",
  billingCountry: "country-name",
  shippingCountry: "country-name",
  phoneNumber: "tel",
  mobileNumber: "mobile tel",
  faxNumber: "fax tel",
  email: "email",
  login: "username",
  newPassword: "new-password",
  confirmPassword: "new-password",
};

export const getAutocomplete = (fieldName: string): string | undefined =>
  autocompleteTokens[fieldName];

/** Whether the on-screen keyboard may cover a field. iOS moves it into view by itself. */
export function scrollsOnFocus({ device, platform }: Pick<VistrelXApp, "device" | "platform">) {
  return device !== "desktop" && platform !== "ios";
}

/** A field tells what is wrong with it while it has the focus. Waits until the marks are drawn. */
export function focusFirstError(root: Element): void {
  setTimeout(() => {
    const field = root.querySelector<HTMLElement>("[aria-invalid='true']");
    field?.focus();
    // The words stand below the field, which may have had the focus before.
    field?.closest(".form-field")?.scrollIntoView({ block: "nearest" });
  });
}

/** The server's own words where it has given some; the text of any other error is not for customers. */
export function describeFailure(
  reason: unknown,
  fallbackKey = "app.user.error.serverNotAvalailable",
): string {
  const isWorded =
    reason instanceof qem.error.ServerException || reason instanceof qem.cart.CouponRejectedError;
  const text = isWorded ? reason.getMessage() : reason;
  return (typeof text === "string" && text) || nuvel.message(fallbackKey);
}
