import type {
  PaymentRecord,
  ShippingRecord,
  ShopLocationRecord,
} from "../../src/qem/records/checkout";

export const shippings: readonly (ShippingRecord & { readonly countries: readonly string[] })[] = [
  {
    id: 1,
    name: "STANDARD",
    title: "Livraison à domicile (3\u00a0jours ouvrés de transport)",
    fee: 4.95,
    // The title says it, which the summary shows, too.
    deliveryPeriod: 0,
    countries: ["FR", "BE"],
  },
  {
    id: 2,
    name: "SHOP",
    title: "Retrait en magasin (Rennes, Nantes)",
    fee: 0,
    deliveryPeriod: 0,
    countries: ["FR"],
  },
];

export const payments: readonly PaymentRecord[] = [
  { id: 1, name: "INVOICE", title: "Facture", fee: 0, checkoutType: "NONE" },
  { id: 2, name: "CARD", title: "Carte bancaire", fee: 0, checkoutType: "AFTER_UPLOAD" },
  { id: 3, name: "TRANSFER", title: "Virement", fee: 0, checkoutType: "AFTER_FINISHING" },
];

export const shopLocations: readonly ShopLocationRecord[] = [
  { id: "rennes", summary: "Mervale Rennes, 4 place des Lices, 35000 Rennes" },
  { id: "nantes", summary: "Mervale Nantes, 18 rue Crébillon, 44000 Nantes" },
];

/** Codes and the share of the items' price that they take off. */
export const coupons: Readonly<Record<string, number>> = { BIENVENUE10: 0.1 };

/** Percent; prices include it. */
export const taxRate = 20;
