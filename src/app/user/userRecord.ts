import type { DropdownOption } from "./registration/formFields";

/** The values of the registration form by the keys of its controls: texts, and the chosen options of lists. */
export type RegisterValues = Readonly<Record<string, string | DropdownOption | null | undefined>>;

export interface PasswordValues {
  readonly newPassword?: string;
  readonly confirmPassword?: string;
}

/** Stands for the customer while nobody is logged in. */
export function createEmptyUser(): qem.user.User {
  const { User, UserAddress, UserPassword } = qem.user;
  const address = UserAddress.fromObject(null);
  const password = new UserPassword("", "");
  return new User("", "", "", 1, "", "", "", "", false, false, true, address, null, password);
}

/** A copy of the user with the form's values laid over it: what the form doesn't show stays as it is. */
export function mapFormValues(
  present: qem.user.User,
  { billingCountry, shippingCountry, ...values }: RegisterValues,
  { newPassword = "", confirmPassword = "" }: PasswordValues,
  countries: readonly qem.user.Country[],
): qem.user.User {
  const textOf = (value: RegisterValues[string]) =>
    (typeof value === "object" ? value?.value : value) ?? "";
  const texts = Object.fromEntries(
    Object.entries(values).map(([key, value]) => [key, textOf(value)]),
  );

  const address = qem.user.UserAddress.fromObject(present.address.toObject());
  const country = countries.find(({ name }) => name === textOf(billingCountry));
  if (country && country.id !== address.country.id)
    Object.assign(address, { country, province: "" });
  Object.assign(address, texts);
  // The server reads the login name, and fields of the retailer's own, from the address.
  const further = { ...texts, ...(shippingCountry && { shippingCountry }) };
  address.toObject = () => ({
    ...further,
    ...qem.user.UserAddress.prototype.toObject.call(address),
  });

  const user = Object.assign(createEmptyUser(), present, { address, shippingAddress: null });
  user.email = texts["email"] ?? present.email;
  user.plainEmail = texts["email"] ?? present.plainEmail;
  user.firstname = texts["firstName"] ?? present.firstname;
  user.lastname = texts["lastName"] ?? present.lastname;
  user.salutation = texts["salutation"] || present.salutation;
  const hasPassword = newPassword !== "" || confirmPassword !== "";
  return Object.assign(user, {
    password: hasPassword ? new qem.user.UserPassword(newPassword, confirmPassword) : null,
    oneOrderUser: present.oneOrderUser && !hasPassword,
  });
}
