import type { CatalogueRecord, CategoryRecord } from "../../src/qem/records/catalogue";
import { products } from "./products";

const titles: readonly (readonly [name: string, title: string, description: string])[] = [
  ["books", "Livres photo", "Vos histoires, page après page."],
  ["canvas", "Décoration murale", "Vos photos sur toile et sur affiche."],
  ["prints", "Tirages", "Du papier photo, tout simplement."],
  ["cards", "Cartes", "Pour dire merci, oui ou bonne année."],
  ["calendars", "Calendriers", "Une belle photo chaque mois."],
  ["gifts", "Cadeaux photo", "Des cadeaux que personne d’autre n’aura."],
  ["posters", "Posters", "Vos photos en grand."],
];

/** Products belong to a category by their tag, in the order in which they are listed. */
export const categories: readonly CategoryRecord[] = titles.map(([name, title, description]) => ({
  name,
  title,
  description,
  productIds: products.filter(({ tags }) => tags.includes(`category.${name}`)).map(({ id }) => id),
}));

export const catalogue: CatalogueRecord = { metaData: {}, products, categories };
