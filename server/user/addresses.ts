import type { AddressRecord } from "../../src/qem/records/account";
import { isRecord } from "../http/Call";
import type { FieldError } from "../http/Failure";
import { countries, zips } from "../shop/countries";

const texts = [
  "company",
  "firstName",
  "lastName",
  "city",
  "cityPart",
  "zip",
  "street",
  "province",
  "area",
  "salutation",
  "phoneNumber",
  "mobileNumber",
  "faxNumber",
] as const;

/** An account is known by a name alone; a parcel or an invoice needs the rest as well. */
const required = { lastName: "votre nom" };
const requiredToOrder = {
  ...required,
  street: "votre rue",
  zip: "votre code postal",
  city: "votre ville",
};

/** Null texts become empty ones: clients would show the word "null". */
export const textOf = (value: unknown): string => (typeof value === "string" ? value.trim() : "");

/** Reads an address as clients send it; members that it doesn't know are left out. */
export function readAddress(value: unknown, id: number): AddressRecord {
  const given = isRecord(value) ? value : {};
  const country = isRecord(given["country"]) ? given["country"] : {};
  const known = countries.find(({ id, name }) => id === country["id"] || name === country["name"]);
  const address = Object.fromEntries(texts.map((name) => [name, textOf(given[name])])) as Record<
    (typeof texts)[number],
    string
  >;
  return { id, country: known ?? countries[0]!, ...address };
}

export function problemsOf(address: AddressRecord, isForOrder: boolean): readonly FieldError[] {
  const problems: FieldError[] = [];
  for (const [field, name] of Object.entries(isForOrder ? requiredToOrder : required)) {
    if (address[field as keyof typeof requiredToOrder] === "") {
      problems.push({ field, message: `Veuillez indiquer ${name}.` });
    }
  }
  const zip = zips[address.country.id];
  if (address.zip !== "" && zip && !zip.test(address.zip)) {
    const message = `«\u00a0${address.zip}\u00a0» n’est pas un code postal pour ce pays (${address.country.title}).`;
    problems.push({ field: "zip", message });
  }
  return problems;
}
