import { register } from "@/nuvel/core/registry";
import type { AddressRecord, CountryRecord } from "../records/account";

export class Country {
  static {
    register(this, "qem.user.Country");
  }

  constructor(
    readonly id: string,
    readonly name: string,
    readonly title: string,
    readonly subdivisions: CountryRecord["subdivisions"],
    readonly forBilling: boolean,
    readonly forShipping: boolean,
  ) {}

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  /** The name that is shown. */
  getTitle(): string {
    return this.title;
  }

  /** Provinces, for countries whose addresses name one. */
  getSubdivisions(): CountryRecord["subdivisions"] {
    return this.subdivisions;
  }

  getForBilling(): boolean {
    return this.forBilling;
  }

  getForShipping(): boolean {
    return this.forShipping;
  }

  toObject(): CountryRecord {
    const { id, name, title, subdivisions, forBilling, forShipping } = this;
    return { id, name, title, subdivisions, forBilling, forShipping };
  }

  static fromObject(record: CountryRecord): Country {
    const { id, name, title, subdivisions, forBilling, forShipping } = record;
    return new Country(id, name, title, subdivisions ?? [], forBilling, forShipping);
  }

  static fromObjects(records: readonly CountryRecord[]): Country[] {
    return records.map(Country.fromObject);
  }
}

interface SentAddressRecord extends Omit<AddressRecord, "id" | "salutation"> {
  readonly id: number | null;
  readonly salutation: string | null;
}

/** Forms write into its fields. */
export class UserAddress {
  static {
    register(this, "qem.user.UserAddress");
  }

  constructor(
    /** Null until the server has stored the address. */
    public id: number | null,
    public country: Country,
    public company: string,
    public firstName: string,
    public lastName: string,
    public city: string,
    public cityPart: string,
    public zip: string,
    public street: string,
    public province: string,
    public area: string,
    public salutation: string | null,
    public phoneNumber: string,
    public mobileNumber: string,
    public faxNumber: string,
  ) {}

  getId(): number | null {
    return this.id;
  }

  getCountry(): Country {
    return this.country;
  }

  getCompany(): string {
    return this.company;
  }

  getFirstName(): string {
    return this.firstName;
  }

  getLastName(): string {
    return this.lastName;
  }

  getCity(): string {
    return this.city;
  }

  getCityPart(): string {
    return this.cityPart;
  }

  getZip(): string {
    return this.zip;
  }

  getStreet(): string {
    return this.street;
  }

  getProvince(): string {
    return this.province;
  }

  getArea(): string {
    return this.area;
  }

  getSalutation(): string | null {
    return this.salutation;
  }

  getPhoneNumber(): string {
    return this.phoneNumber;
  }

  getMobileNumber(): string {
    return this.mobileNumber;
  }

  getFaxNumber(): string {
    return this.faxNumber;
  }

  toObject(): SentAddressRecord {
    return {
      id: this.id,
      country: this.country.toObject(),
      company: this.company,
      firstName: this.firstName,
      lastName: this.lastName,
      city: this.city,
      cityPart: this.cityPart,
      zip: this.zip,
      street: this.street,
      province: this.province,
      area: this.area,
      salutation: this.salutation,
      phoneNumber: this.phoneNumber,
      mobileNumber: this.mobileNumber,
      faxNumber: this.faxNumber,
    };
  }

  /** Empty for an account that has none yet. */
  static fromObject(sent: SentAddressRecord | null): UserAddress {
    const record: Partial<SentAddressRecord> = sent ?? {};
    return new UserAddress(
      record.id == null ? null : Number(record.id),
      record.country
        ? Country.fromObject(record.country)
        : new Country("", "", "", [], false, false),
      record.company ?? "",
      record.firstName ?? "",
      record.lastName ?? "",
      record.city ?? "",
      record.cityPart ?? "",
      record.zip ?? "",
      record.street ?? "",
      record.province ?? "",
      record.area ?? "",
      record.salutation ?? "",
      record.phoneNumber ?? "",
      record.mobileNumber ?? "",
      record.faxNumber ?? "",
    );
  }

  static fromObjects(records: readonly AddressRecord[]): UserAddress[] {
    return records.map(UserAddress.fromObject);
  }
}
