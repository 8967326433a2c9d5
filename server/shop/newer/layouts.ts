import type { DesignCategory } from "../drawings/designCategories";
import { stickers } from "../drawings/stickers";
import { aspectRatioOf } from "./frames";

/** Centre and size as shares of the page. */
type Box = readonly [x: number, y: number, width: number, height: number];

/** An element for a page of the given width by height. */
type Element = (page: number) => object;

/** The largest box of these proportions in the middle of another: round things stay round on every page. */
function contain([x, y, width, height]: Box, aspectRatio: number | undefined, page: number) {
  const scale = aspectRatio === undefined ? 1 : aspectRatio / ((width * page) / height);
  const round = (share: number) => Math.round(share * 1e4) / 1e4;
  return {
    x,
    y,
    width: round(width * Math.min(1, scale)),
    height: round(height / Math.max(1, scale)),
  };
}

const picture =
  (box: Box, frameId: string): Element =>
  (page) => ({ type: "picture", ...contain(box, aspectRatioOf(frameId), page), frameId });

/** `fontSize` in millimetres. */
const text =
  ([x, y, width, height]: Box, fontSize: number, color?: string): Element =>
  () => ({
    type: "text",
    x,
    y,
    width,
    height,
    alignment: "center",
    verticalAlignment: "middle",
    fontSize,
    ...(color && { color }),
  });

const sticker =
  (box: Box, stickerId: string, rotation = 0): Element =>
  (page) => {
    const { width = 1, height = 1 } = stickers.find(({ name }) => name === stickerId) ?? {};
    return { type: "sticker", ...contain(box, width / height, page), stickerId, rotation };
  };

interface Layout {
  readonly id: string;
  readonly category: DesignCategory;
  readonly background: string;
  /** Width by height of the pages that it is made for, by what follows the id. */
  readonly pages: Readonly<Record<string, number>>;
  readonly cover?: boolean;
  /** The boxes are shares of a whole spread. */
  readonly multipage?: boolean;
  readonly elements: readonly Element[];
}

const BOOK = { "": 1, "-paysage": 4 / 3 };
const CARD = { "": 2 / 3 };
const MUG = { "": 200 / 90 };
const PUZZLE = { "": 380 / 260 };

const layouts: readonly Layout[] = [
  {
    id: "carte-postale",
    category: "travel",
    background: "carte-marine",
    pages: BOOK,
    elements: [
      picture([0.5, 0.44, 0.82, 0.62], "passe-partout"),
      text([0.5, 0.87, 0.8, 0.1], 8),
      sticker([0.86, 0.12, 0.16, 0.16], "soleil"),
    ],
  },
  {
    id: "carnet",
    category: "travel",
    background: "kraft",
    pages: BOOK,
    elements: [
      picture([0.29, 0.31, 0.42, 0.44], "coins"),
      picture([0.73, 0.62, 0.4, 0.56], "coins"),
      text([0.29, 0.7, 0.38, 0.2], 6),
      sticker([0.74, 0.17, 0.2, 0.2], "avion"),
    ],
  },
  {
    id: "trois-instants",
    category: "party",
    background: "pois",
    pages: BOOK,
    elements: [
      picture([0.27, 0.34, 0.36, 0.43], "instantane"),
      picture([0.73, 0.34, 0.36, 0.43], "instantane"),
      picture([0.5, 0.74, 0.36, 0.43], "instantane"),
      sticker([0.14, 0.8, 0.18, 0.18], "ballons"),
      sticker([0.86, 0.8, 0.16, 0.16], "coeur", 12),
    ],
  },
  {
    id: "grand-jour",
    category: "party",
    background: "rayures",
    pages: BOOK,
    elements: [picture([0.5, 0.46, 0.74, 0.74], "rond"), text([0.5, 0.91, 0.8, 0.1], 8)],
  },
  {
    id: "promenade",
    category: "nature",
    background: "feuillage",
    pages: BOOK,
    elements: [
      picture([0.5, 0.3, 0.84, 0.44], "bois"),
      picture([0.28, 0.74, 0.4, 0.34], "bois"),
      picture([0.72, 0.74, 0.4, 0.34], "bois"),
    ],
  },
  {
    id: "couverture-mer",
    category: "travel",
    background: "ciel",
    pages: BOOK,
    cover: true,
    elements: [picture([0.5, 0.42, 0.78, 0.62], "filet"), text([0.5, 0.86, 0.8, 0.12], 12)],
  },
  {
    id: "couverture-jardin",
    category: "nature",
    background: "aquarelle",
    pages: BOOK,
    cover: true,
    elements: [picture([0.5, 0.44, 0.66, 0.66], "rond"), text([0.5, 0.88, 0.8, 0.12], 12)],
  },
  {
    id: "carte-merci",
    category: "party",
    background: "paillettes",
    pages: CARD,
    elements: [
      picture([0.5, 0.4, 0.82, 0.6], "passe-partout"),
      sticker([0.5, 0.84, 0.76, 0.25], "merci"),
    ],
  },
  {
    id: "carte-voeux",
    category: "nature",
    background: "nuit",
    pages: CARD,
    elements: [
      picture([0.5, 0.4, 0.8, 0.56], "arrondi"),
      text([0.5, 0.82, 0.8, 0.16], 7, "#fff"),
      sticker([0.84, 0.08, 0.2, 0.13], "lune"),
    ],
  },
  {
    id: "panorama",
    category: "travel",
    background: "carte-marine",
    pages: BOOK,
    multipage: true,
    elements: [
      picture([0.37, 0.5, 0.66, 0.84], "passe-partout"),
      picture([0.85, 0.34, 0.22, 0.52], "instantane"),
      text([0.85, 0.76, 0.22, 0.2], 6),
    ],
  },
  {
    id: "bonjour",
    category: "party",
    background: "pois",
    pages: MUG,
    elements: [
      picture([0.2, 0.5, 0.34, 0.8], "rond"),
      picture([0.8, 0.5, 0.34, 0.8], "rond"),
      sticker([0.5, 0.36, 0.16, 0.36], "coeur"),
      text([0.5, 0.72, 0.22, 0.2], 6),
    ],
  },
  {
    id: "mosaique",
    category: "nature",
    background: "feuillage",
    pages: PUZZLE,
    elements: [
      picture([0.34, 0.5, 0.58, 0.86], "arrondi"),
      picture([0.8, 0.275, 0.3, 0.41], "arrondi"),
      picture([0.8, 0.725, 0.3, 0.41], "arrondi"),
    ],
  },
];

/** The finished page layouts with the category that offers them. */
export const designedLayouts = layouts.flatMap(
  ({ pages, cover = false, multipage = false, elements, ...layout }) =>
    Object.entries(pages).map(([variant, aspectRatio]) => {
      const id = layout.id + variant;
      return {
        category: layout.category,
        record: {
          id,
          locales: [],
          productIds: [],
          aspectRatio,
          allowDistortion: true,
          // No more than what the bleed adds to a page.
          distortionLimit: 0.05,
          cover,
          layoutDefinition: {
            id,
            designed: true,
            ...(multipage && { multipage }),
            background: { type: "image", image: layout.background },
            elements: elements.map((element) => element(aspectRatio * (multipage ? 2 : 1))),
          },
        },
      };
    }),
);
