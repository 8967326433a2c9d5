import {
  type DependentOptionRecord,
  type DependentOptionValueRecord,
  ProductTag,
} from "../../src/qem/records/catalogue";
import { buildProduct, dotsPerMetre, size } from "./buildProduct";

const WORKFLOW = "option_tag.tagproductcreationworkflow:";

const variant = (
  id: string,
  differences: Partial<DependentOptionValueRecord> = {},
): DependentOptionValueRecord => ({
  id,
  dependentOption: null,
  productName: null,
  productDescription: null,
  size: null,
  resolution: null,
  coefficient: null,
  quantityRestriction: null,
  deliveryPeriod: null,
  productDefinitionId: null,
  productId: null,
  productState: null,
  ...differences,
});

const variants = (
  id: string,
  values: readonly DependentOptionValueRecord[],
): DependentOptionRecord => ({ id, values, dependentOption: null });

type Format = readonly [width: number, height: number];

const formats = (all: readonly Format[], next?: (format: Format) => DependentOptionRecord) =>
  variants(
    "format",
    all.map((format) =>
      variant(format.join("x"), { size: size(format), dependentOption: next?.(format) ?? null }),
    ),
  );

/** The deepest variant that is chosen decides alone, so each level repeats what those above it say. */
function canvasVariants(format: Format): DependentOptionRecord {
  const motif = (id: string, productDefinitionId: string) => {
    const alike = { size: size(format), productDefinitionId };
    const material = (materialId: string, ...edges: string[]) =>
      variant(materialId, {
        ...alike,
        dependentOption: variants(
          "edgeType",
          edges.map((edge) => variant(edge, alike)),
        ),
      });
    // Only cloth is folded around a stretcher: the plates have no edges to choose.
    const materials = [
      material("canvas", "wrap", "mirror", "stretch"),
      material("alu"),
      material("alu-white"),
      material("acryl"),
    ];
    return variant(id, { ...alike, dependentOption: variants("canvasType", materials) });
  };
  return variants("motif", [motif("photo", "canvas"), motif("collage", "canvas-collage")]);
}

const bookFormat = {
  id: "format",
  name: "Format",
  type: "RADIO",
  values: [
    ["210x210", "Carré, 21 × 21 cm"],
    ["280x210", "Paysage, 28 × 21 cm", 8],
  ],
} as const;

const bookFormats = formats([
  [210, 210],
  [280, 210],
]);

const printOptions = [
  {
    id: "paperType",
    name: "Papier",
    type: "RADIO",
    values: [
      ["glossy", "Brillant"],
      ["matt", "Mat"],
    ],
  },
  {
    id: "autoAdjustment",
    name: "Cadrage",
    type: "RADIO",
    values: [
      ["crop", "Remplir le format"],
      ["extend", "Photo entière, bords blancs"],
    ],
  },
  {
    id: "imageEnhancement",
    name: "Optimisation des photos",
    type: "RADIO",
    values: [
      ["true", "Oui"],
      ["false", "Non"],
    ],
    hiddenInCart: true,
  },
] as const;

const pages = (surcharges: readonly [number, number]) =>
  ({
    id: "pagecount",
    name: "Nombre de pages",
    values: [
      ["24", "24 pages"],
      ["36", "36 pages", surcharges[0]],
      ["48", "48 pages", surcharges[1]],
    ],
    upselling: "Plus de place pour vos souvenirs ?",
  }) as const;

/** One product for each editor and each kind of cart item. */
export const products = [
  buildProduct({
    id: 1001,
    name: "Toile photo",
    type: "canvas",
    size: [300, 200],
    dpi: 150,
    tags: ["category.canvas", ProductTag.TENZO_PRODUCT, ProductTag.COMPOSER_WALL_DECOR],
    description:
      "Votre photo sur une **vraie toile**, tendue à la main sur un châssis en pin.\n\n- Toile de coton mate, 340 g/m²\n- Prête à accrocher\n- D’un à quatre panneaux",
    definitionId: "canvas",
    options: [
      {
        id: "format",
        name: "Format",
        values: [
          ["300x200", "30 × 20 cm"],
          ["400x300", "40 × 30 cm", 10],
          ["600x400", "60 × 40 cm", 25],
        ],
        upselling: "Voyez plus grand",
      },
      {
        id: "zodurazerMultiPanel",
        name: "Panneaux",
        type: "RADIO",
        values: [
          ["1x1", "Un panneau"],
          ["2x1", "Deux panneaux"],
          ["3x1", "Trois panneaux"],
          ["2x2", "Quatre panneaux"],
        ],
      },
      {
        id: "orientation",
        name: "Orientation",
        type: "RADIO",
        values: [
          ["landscape", "Paysage"],
          ["portrait", "Portrait"],
        ],
      },
      {
        id: "motif",
        name: "Composition",
        type: "RADIO",
        values: [
          ["photo", "Une photo"],
          ["collage", "Pêle-mêle"],
        ],
      },
      {
        id: "canvasType",
        name: "Support",
        values: [
          ["canvas", "Toile"],
          ["alu", "Aluminium brossé", 15],
          ["alu-white", "Aluminium blanc", 12],
          ["acryl", "Verre acrylique", 20],
        ],
      },
      {
        id: "edgeType",
        name: "Bords",
        type: "LIST",
        values: [
          ["wrap", "Repliés"],
          ["mirror", "En miroir"],
          ["stretch", "Étirés"],
        ],
        illustrated: {
          wrap: "La photo continue sur les côtés du châssis.",
          mirror: "Toute la photo reste devant, et se reflète sur les côtés.",
          stretch: "Toute la photo reste devant, ses couleurs se prolongent sur les côtés.",
        },
      },
      {
        id: "frame",
        name: "Cadre",
        type: "RADIO",
        values: [
          ["none", "Sans cadre"],
          ["oak", "Cadre en chêne", 18],
        ],
      },
      {
        id: "depth",
        name: "Épaisseur du châssis",
        type: "HIDDEN",
        values: [["20", "2 cm"]],
        hiddenInCart: true,
      },
    ],
    dependentOption: formats(
      [
        [300, 200],
        [400, 300],
        [600, 400],
      ],
      canvasVariants,
    ),
    price: 19.95,
    multipliedBy: ["zodurazerMultiPanel"],
    days: [4, 6],
  }),
  buildProduct({
    id: 1011,
    name: "Faire-part et vœux",
    type: "greeting-card",
    size: [105, 148],
    tags: [
      "category.cards",
      "category.pk_cards",
      ProductTag.COMPOSITION_PRODUCT,
      ProductTag.APPLY_FIRST_LAYOUT,
    ],
    description:
      "**La même carte pour tous** : faire-part, remerciements ou vœux.\n\n- Carte simple au format A6 : vos photos et votre texte au recto, verso blanc\n- Prix d’une carte, avec son enveloppe blanche\n- Jusqu’à 500 exemplaires, à choisir dans le panier",
    definitionId: "greeting-card",
    price: 0.9,
    maximum: 500,
  }),
  buildProduct({
    id: 1002,
    name: "Cartes photo",
    type: "cards",
    size: [100, 150],
    tags: ["category.cards", ProductTag.TENZO_PRODUCT, ProductTag.COMPOSER_MULTI_PAGE_SIMPLE],
    description:
      "**Chaque photo devient une carte**, avec le petit mot que vous y ajoutez.\n\n- Carton 350 g/m², surface satinée\n- Enveloppes blanches comprises\n- La même carte pour tous vos invités ? Prenez « Faire-part et vœux »",
    definitionId: "cards",
    options: [
      {
        id: "itemCount",
        name: "Nombre de cartes",
        values: [
          ["4", "4 cartes"],
          ["8", "8 cartes"],
          ["12", "12 cartes"],
        ],
        upselling: "Qui recevra encore une carte ?",
      },
    ],
    price: 0.9,
    multipliedBy: ["itemCount"],
  }),
  buildProduct({
    id: 1003,
    name: "Livre photo Mervale",
    type: "book",
    size: [210, 210],
    dpi: 250,
    tags: ["category.books", ProductTag.TENZO_PRODUCT, `${WORKFLOW}composersimplebook`],
    description:
      "Notre livre le plus aimé : vos photos se placent d’elles-mêmes, vous n’avez plus qu’à **raconter**.\n\n- Couverture rigide à votre image\n- De 24 à 48 photos : une par page, jamais à cheval sur deux\n- Papier photo satiné 200 g/m²",
    definitionId: "book",
    options: [
      bookFormat,
      pages([6, 12]),
      {
        id: "paper",
        name: "Papier",
        type: "RADIO",
        values: [
          ["satin", "Satiné"],
          ["layflat", "Ouverture à plat"],
        ],
      },
    ],
    dependentOption: bookFormats,
    price: 24.95,
    dependentPrices: {
      dependsOnOptions: ["paper", "pagecount"],
      dependentOptionPrices: { paper: { "layflat,24": 10, "layflat,36": 14, "layflat,48": 18 } },
    },
    days: [5, 7],
  }),
  buildProduct({
    id: 1004,
    name: "Puzzle photo",
    type: "puzzle",
    size: [380, 260],
    dpi: 200,
    tags: ["category.gifts", ProductTag.TENZO_PRODUCT, `${WORKFLOW}composersimpleproducts`],
    description: "Une soirée en famille, pièce après pièce. Livré dans une **jolie boîte**.",
    definitionId: "puzzle",
    options: [
      {
        id: "pieces",
        name: "Pièces",
        values: [
          ["112", "112 pièces"],
          ["500", "500 pièces", 5],
        ],
      },
    ],
    price: 16.95,
  }),
  buildProduct({
    id: 1005,
    name: "Mug photo",
    type: "mug",
    size: [200, 90],
    tags: ["category.gifts", ProductTag.TENZO_PRODUCT, `${WORKFLOW}composersimpleproducts`],
    description:
      "Le premier sourire de la journée.\n\n- Céramique blanche, 33 cl\n- Passe au lave-vaisselle",
    definitionId: "mug",
    options: [
      {
        id: "color",
        name: "Anse et intérieur",
        type: "RADIO",
        values: [
          ["white", "Blanc"],
          ["green", "Vert sapin", 2],
          ["red", "Rouge cerise", 2],
        ],
      },
    ],
    price: 9.95,
  }),
  buildProduct({
    id: 1006,
    name: "Pêle-mêle",
    type: "collage",
    size: [400, 300],
    dpi: 200,
    tags: [
      "category.canvas",
      "category.gifts",
      ProductTag.COMPOSITION_PRODUCT,
      `${WORKFLOW}composeronly`,
    ],
    description:
      "Tous vos moments préférés sur **une seule affiche** de 40 × 30 cm, jusqu’à 40 photos. Les thèmes gardent une place pour un titre.",
    definitionId: "collage",
    conversionTargets: [1012],
    options: [
      {
        id: "paper",
        name: "Papier",
        type: "RADIO",
        values: [
          ["matte", "Mat 170 g/m²"],
          ["fineart", "Beaux-arts 310 g/m²", 6],
        ],
        upselling: "Un papier digne d’une galerie ?",
      },
    ],
    price: 14.95,
  }),
  buildProduct({
    id: 1007,
    name: "Calendrier mural",
    type: "calendar",
    size: [210, 297],
    tags: [
      "category.calendars",
      ProductTag.CALENDAR,
      ProductTag.COMPOSITION_PRODUCT,
      ProductTag.APPLY_FIRST_LAYOUT,
      `${WORKFLOW}themeselection`,
    ],
    description:
      "Douze mois, douze belles photos.\n\n- Un anniversaire ? Ajoutez un texte et glissez-le sous le jour\n- Format A4, reliure à spirale\n- Papier photo mat 250 g/m²",
    definitionId: "calendar",
    price: 14.95,
    reducedFrom: 19.95,
    priceUntil: Date.UTC(new Date().getUTCFullYear() + 1, 0, 31, 22, 59),
  }),
  buildProduct({
    id: 1008,
    name: "Livre photo Classique",
    type: "classic-book",
    size: [210, 210],
    tags: ["category.books", ProductTag.PHOTOBOOK, ProductTag.COMPOSITION_PRODUCT],
    description:
      "Pour composer chaque page **vous-même**, ou laisser l’assistant commencer.\n\n- Plusieurs photos par page, de 24 à 48 pages\n- Format carré, 21 × 21 cm\n- Couverture rigide, papier mat 170 g/m²",
    definitionId: "classic-book",
    options: [pages([6, 12])],
    price: 29.95,
    days: [5, 7],
  }),
  buildProduct({
    id: 1009,
    name: "Livre photo Express",
    type: "express-book",
    size: [210, 210],
    tags: ["category.books", ProductTag.COMPOSITION_PRODUCT, `${WORKFLOW}forcewizard`],
    description:
      "Choisissez vos photos et un thème : **l’assistant fait le reste**.\n\n- Plusieurs photos par page, de 24 à 48 pages\n- Format carré, 21 × 21 cm",
    definitionId: "classic-book",
    options: [pages([6, 12])],
    price: 26.95,
    days: [2, 3],
  }),
  buildProduct({
    id: 1010,
    name: "Planche de photos",
    type: "photo-grid",
    size: [200, 300],
    tags: [
      "category.canvas",
      "category.cards",
      "category.gifts",
      ProductTag.COMPOSITION_PRODUCT,
      `${WORKFLOW}gridpagelayout`,
    ],
    description:
      "Beaucoup de petites photos, bien rangées, avec un titre si vous voulez. À encadrer ou à découper.",
    definitionId: "photo-grid",
    options: [
      {
        id: "width",
        name: "Format",
        type: "RADIO",
        values: [
          ["200", "20 × 30 cm"],
          ["300", "30 × 45 cm", 5],
        ],
        upselling: "Voyez plus grand",
      },
    ],
    price: 4.95,
  }),
  buildProduct({
    id: 1012,
    name: "Set de table",
    type: "placemat",
    size: [420, 297],
    dpi: 200,
    tags: ["category.gifts", ProductTag.COMPOSITION_PRODUCT],
    description: "Lavable et résistant, au format A3 (42 × 30 cm).",
    definitionId: "placemat",
    conversionTargets: [1006],
    price: 12.95,
  }),
  buildProduct({
    id: 1013,
    groupId: 13,
    name: "Tirage 10 × 15 cm",
    type: "prints",
    size: [152, 102],
    tags: ["category.prints", ProductTag.PRINT, ProductTag.PHOTO_PRODUCT],
    description: "Le classique, sur **vrai papier photo**.",
    options: printOptions,
    price: 0.15,
    maximum: 999,
    days: [2, 3],
    block: true,
  }),
  buildProduct({
    id: 1014,
    groupId: 14,
    name: "Tirage 13 × 18 cm",
    type: "large-prints",
    size: [178, 127],
    tags: ["category.prints", ProductTag.PRINT, ProductTag.PHOTO_PRODUCT],
    description: "Un peu plus grand, pour les cadres et les albums.",
    options: printOptions,
    price: 0.29,
    maximum: 999,
    days: [2, 3],
    block: true,
  }),
  buildProduct({
    id: 1015,
    groupId: 15,
    name: "Poster 50 × 70 cm",
    type: "poster",
    size: [500, 700],
    dpi: 150,
    tags: ["category.posters", ProductTag.POSTER, ProductTag.PHOTO_PRODUCT],
    description: "Grand format sur papier 190 g/m², brillant ou mat, livré en tube.",
    options: printOptions,
    price: 19.95,
    days: [3, 5],
  }),
  buildProduct({
    id: 1039,
    name: "Tirage téléphone 11 × 15",
    type: "prints",
    size: [152, 114],
    tags: ["category.prints", ProductTag.PRINT, ProductTag.PHOTO_PRODUCT],
    description: "Aux proportions des photos de téléphone : **rien n’est rogné**.",
    options: printOptions,
    price: 0.19,
    maximum: 999,
    days: [2, 3],
  }),
  buildProduct({
    id: 1016,
    name: "Carte cadeau",
    type: "gift-card",
    size: [86, 54],
    tags: ["category.gifts"],
    description: "Pour offrir sans se tromper. Valable deux ans.",
    editable: false,
    options: [
      {
        id: "amount",
        name: "Montant",
        values: [
          ["20", "20 €"],
          ["50", "50 €", 30],
          ["100", "100 €", 80],
        ],
      },
    ],
    price: 20,
    maximum: 10,
    days: [1, 2],
  }),
  buildProduct({
    id: 1017,
    name: "Livre photo Prestige",
    type: "prestige-book",
    size: [210, 210],
    dpi: 250,
    tags: [
      "category.books",
      ProductTag.TENZO_PRODUCT,
      `${WORKFLOW}composersimplebook`,
      `${WORKFLOW}curationselection`,
    ],
    description:
      "Notre plus beau livre s’ouvre **parfaitement à plat** : vos photos peuvent traverser la double page.\n\n- Couverture à votre image, ou en lin\n- De 24 à 120 pages : comptez-en 40 pour 80 photos\n- Vrai papier photo\n- Mise en page automatique, à retoucher à votre guise",
    definitionId: "prestige-book",
    options: [
      bookFormat,
      {
        id: "pagecount",
        name: "Nombre de pages",
        values: Array.from({ length: 25 }, (_, step) => 24 + 4 * step).map(
          (count) => [`${count}`, `${count} pages`, (count - 24) * 0.75] as const,
        ),
        upselling: "Plus de place pour vos souvenirs ?",
      },
      {
        id: "cover",
        name: "Couverture",
        type: "LIST",
        values: [
          ["designable", "Photo"],
          ["linen", "Lin", 9],
        ],
        illustrated: {
          designable: "Rigide, avec vos photos et votre titre jusque sur la tranche.",
          linen: "Tissée, couleur sable, sans impression sur le devant.",
        },
      },
    ],
    dependentOption: bookFormats,
    price: 39.95,
    days: [5, 7],
  }),
  buildProduct({
    id: 1018,
    name: "Plateau photo",
    type: "tray",
    size: [420, 297],
    dpi: 200,
    tags: ["category.gifts", ProductTag.COMPOSITION_PRODUCT],
    description: "Pour servir le petit déjeuner **avec le sourire**.",
    definitionId: "placemat",
    options: [
      {
        id: "format",
        name: "Format",
        type: "SIZE_LIST",
        values: [
          ["420x297", "42 × 30 cm"],
          ["594x420", "59 × 42 cm", 10],
        ],
        drawings: { "420x297": "tray", "594x420": "tray" },
        upselling: "Voyez plus grand",
      },
      {
        id: "finish",
        name: "Finition",
        type: "LIVE_LIST",
        values: [
          ["melamine", "Mélamine"],
          ["wood", "Bois de bouleau", 8],
        ],
        drawings: { melamine: "tray", wood: "tray-wood" },
        upselling: "Et pourquoi pas en bois ?",
      },
    ],
    // One design for both: printed larger, each of its millimetres takes more pixels.
    dependentOption: variants("format", [
      variant("420x297", { size: size([420, 297]) }),
      variant("594x420", { size: size([594, 420]), resolution: dotsPerMetre((200 * 594) / 420) }),
    ]),
    price: 24.95,
  }),
  buildProduct({
    id: 1019,
    name: "Tapis de souris",
    type: "placemat",
    size: [420, 297],
    tags: [ProductTag.COMPOSITION_PRODUCT],
    description: "Ce produit n’est plus vendu.",
    definitionId: "placemat",
    price: 9.95,
    expired: true,
  }),
  buildProduct({
    id: 1030,
    name: "Tirage 9 × 13 cm",
    type: "prints",
    size: [127, 89],
    tags: ["category.prints", ProductTag.PRINT, ProductTag.PHOTO_PRODUCT],
    description: "Le petit format, indulgent avec les petites photos.",
    options: printOptions,
    price: 0.12,
    maximum: 999,
    days: [2, 3],
    block: true,
  }),
  buildProduct({
    id: 1031,
    name: "Tirage panorama",
    type: "large-prints",
    size: [305, 102],
    tags: [
      "category.prints",
      ProductTag.PRINT,
      ProductTag.PHOTO_PRODUCT,
      ProductTag.VARIABLE_FORMAT,
    ],
    description: "10 cm de haut, et **aussi long que votre photo** : jusqu’à 30 cm.",
    options: printOptions,
    price: 0.69,
    maximum: 999,
    days: [2, 3],
    block: true,
  }),
  buildProduct({
    id: 1032,
    name: "Poster 30 × 45 cm",
    type: "poster",
    size: [300, 450],
    tags: ["category.posters", ProductTag.POSTER, ProductTag.PHOTO_PRODUCT],
    description: "Papier 190 g/m², brillant ou mat, livré en tube.",
    options: printOptions,
    price: 9.95,
  }),
  // Also offered in the place of prints, where the retailer wants that.
  buildProduct({
    id: 1033,
    name: "Livret photo",
    type: "booklet",
    size: [150, 150],
    tags: ["category.books", ProductTag.COMPOSITION_PRODUCT, `${WORKFLOW}composeronly`],
    description:
      "Vos photos dans un petit livre souple : une ou plusieurs par page, de 12 à 24 pages. Il n’a pas de couverture : sa première page en tient lieu.",
    definitionId: "booklet",
    options: [
      {
        id: "pagecount",
        name: "Nombre de pages",
        values: [
          ["12", "12 pages"],
          ["16", "16 pages", 1],
          ["20", "20 pages", 2],
          ["24", "24 pages", 3],
        ],
      },
    ],
    price: 4.95,
    days: [2, 3],
  }),
];
