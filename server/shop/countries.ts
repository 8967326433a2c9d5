import type { CountryRecord } from "../../src/qem/records/account";

export const countries: readonly CountryRecord[] = [
  {
    id: "FR",
    name: "France",
    title: "France",
    subdivisions: [
      { canonicalAreaName: "France métropolitaine" },
      { canonicalAreaName: "Outre-mer" },
    ],
    forBilling: true,
    forShipping: true,
  },
  {
    id: "BE",
    name: "Belgique",
    title: "Belgique",
    subdivisions: [],
    forBilling: true,
    forShipping: true,
  },
];

export const salutations: readonly string[] = ["Madame", "Monsieur"];

/** Postal codes by country id. */
export const zips: Readonly<Record<string, RegExp>> = { FR: /^\d{5}$/, BE: /^\d{4}$/ };
