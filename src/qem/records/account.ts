export interface CountryRecord {
  /** Two letters; the client puts the country that its preferences name first. */
  readonly id: string;
  readonly name: string;
  readonly title: string;
  readonly subdivisions: readonly { readonly canonicalAreaName: string }[];
  readonly forBilling: boolean;
  readonly forShipping: boolean;
}

export interface AddressRecord {
  readonly id: number;
  readonly country: CountryRecord;
  readonly company: string;
  readonly firstName: string;
  readonly lastName: string;
  readonly city: string;
  readonly cityPart: string;
  readonly zip: string;
  readonly street: string;
  readonly province: string;
  readonly area: string;
  readonly salutation: string;
  readonly phoneNumber: string;
  readonly mobileNumber: string;
  readonly faxNumber: string;
}

export interface UserRecord {
  readonly id: string;
  readonly email: string;
  readonly plainEmail: string;
  readonly active: number;
  readonly name: string;
  readonly firstname: string;
  readonly lastname: string;
  readonly salutation: string;
  readonly acceptNewsletter: boolean;
  readonly acceptPromotion: boolean;
  readonly oneOrderUser: boolean;
  readonly address: AddressRecord;
  readonly shippingAddress: AddressRecord | null;
  /** Only sent to the server, which always answers null. */
  readonly password: { readonly newPassword: string; readonly confirmPassword: string } | null;
  readonly externalUserHandleId?: string;
}
