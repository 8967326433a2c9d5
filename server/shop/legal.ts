import { keepTogether } from "../../src/locales/fr/keepTogether";

/** Sections as the application shows them: a title and a text in Markdown. */
interface Section {
  readonly title: string;
  readonly text: string;
}

export const termsOfUse: readonly Section[] = [
  {
    title: "Votre commande",
    text: keepTogether(
      "Mervale Photo est une **boutique d’essai** : les commandes passées ici ne sont ni produites, ni livrées, ni débitées.",
    ),
  },
  {
    title: "Vos photos",
    text: "Vos photos restent les vôtres. Elles ne servent qu’à réaliser vos produits et ne quittent pas le serveur sur lequel cette boutique fonctionne.",
  },
  {
    title: "Prix",
    text: keepTogether("Les prix sont indiqués en euros, TVA de 20 % comprise, hors livraison."),
  },
];

export const cancellationTerms: readonly Section[] = [
  {
    title: "Des produits à votre image",
    text: keepTogether(
      "Les produits réalisés à partir de vos photos sont personnalisés : ils ne peuvent être repris. Un produit abîmé ou mal imprimé est refait sans frais.",
    ),
  },
];

export const imprint =
  "**Mervale Photo**\n\nBoutique d’essai, sans activité commerciale.\n\n12 quai des Images, 35000 Rennes";

/** Pages that the application opens beside itself, by the last part of their URL. */
export const legalPages: Readonly<Record<string, readonly [title: string, text: string]>> = {
  livraison: [
    "Livraison",
    keepTogether(
      "Livraison à domicile en France et en Belgique pour 4,95 €, ou retrait gratuit dans nos magasins de Rennes et de Nantes.",
    ),
  ],
  paiement: [
    "Paiement",
    "Par carte bancaire, par virement ou sur facture. Dans cette boutique d’essai, rien n’est débité.",
  ],
  confidentialite: [
    "Protection des données",
    "Vos données et vos photos restent sur le serveur de cette boutique d’essai. Aucune mesure d’audience ne les transmet ailleurs.",
  ],
  aide: [
    "Aide",
    keepTogether(
      "Choisissez un produit, ajoutez vos photos, puis passez commande. Vos projets enregistrés vous attendent dans « Mes projets ».",
    ),
  ],
};
