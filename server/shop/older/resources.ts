import { ResourceKind } from "../../../src/qem/records/design";
import type { SizeRecord } from "../../../src/qem/records/values";
import { backgrounds, whiteSheet } from "../drawings/backgrounds";
import { stickers } from "../drawings/stickers";
import { bookPages } from "./bookPages";
import { effects } from "./effects";
import { arrange, type Box, element } from "./elements";
import { uri } from "./uri";

const backgroundUri = (name: string) => uri("backgrounds", name);

const sheets = [whiteSheet, ...backgrounds].map(({ name }) => ({
  uri: backgroundUri(name),
  tags: [],
}));

interface PageFormat extends SizeRecord {
  /** There are layouts for each number of pictures up to this one. */
  readonly maxPictures?: number;
  /** Where the pictures end; below stands something else. */
  readonly picturesTo?: number;
  /** Of the text below the pictures. */
  readonly textSize?: number;
  readonly cover?: SizeRecord;
}

/** What layouts are made for, by the name that ends their package's URI. Millimetres. */
const formats = {
  // The cover without its spine: elements move aside for that of their book.
  book: { width: 210, height: 210, cover: { width: 420, height: 210 } },
  booklet: { width: 150, height: 150, maxPictures: 4, picturesTo: 110, textSize: 7 },
  calendar: {
    width: 210,
    height: 297,
    maxPictures: 6,
    picturesTo: 172,
    cover: { width: 210, height: 297 },
  },
  card: { width: 105, height: 148, maxPictures: 12, picturesTo: 106, textSize: 6 },
  collage: { width: 400, height: 300, maxPictures: 40, picturesTo: 258, textSize: 14 },
  placemat: { width: 420, height: 297, maxPictures: 40 },
} satisfies Record<string, PageFormat>;

export type Format = keyof typeof formats;

interface Theme {
  readonly id: string;
  readonly title: string;
  readonly background?: string;
  readonly color: string;
  readonly effect?: string;
  readonly greeting: string;
}

const themes: readonly Theme[] = [
  {
    id: "ocean",
    title: "Océan",
    background: "carte-marine",
    color: "#2f6d66",
    effect: "ombre",
    greeting: "Merci !",
  },
  {
    id: "jardin",
    title: "Jardin",
    background: "feuillage",
    color: "#4f7a4c",
    effect: "tirage",
    greeting: "Merci à tous !",
  },
  {
    id: "fete",
    title: "Fête",
    background: "pois",
    color: "#8a4b45",
    effect: "arrondi",
    greeting: "Bonne année !",
  },
];

/** For products that begin without a theme: the photos alone, on the page as it is. */
const plain: Theme = { id: "epure", title: "Épuré", color: "#24302c", greeting: "" };

const themesOf = (format: Format) =>
  ["booklet", "collage", "placemat"].includes(format) ? [plain, ...themes] : themes;

export const decoEffectGroups: Readonly<Record<string, unknown>> = Object.fromEntries(
  effects.map((effect) => [effect.groupId, { id: effect.groupId, effects: [effect] }]),
);

const layout = (
  theme: Theme,
  name: string,
  tag: "cover" | "inner",
  { width, height }: SizeRecord,
  elements: readonly object[],
) => ({
  uri: uri("layouts", `${theme.id}-${name}`),
  tags: [tag],
  size: { width, height },
  background: theme.background ? { uri: backgroundUri(theme.background), tags: [] } : null,
  cover: tag === "cover",
  layers: [{ permissions: {}, elements }],
});

const titleStyle = ({ color }: Theme, size: number) => ({
  family: "Playfair Display",
  size,
  color,
});

/** One picture and a title, on the right half when the cover shows the back too. */
function coverLayout(theme: Theme, format: Format, cover: SizeRecord) {
  const { height } = cover;
  const width = Math.min(cover.width, formats[format].width);
  const x = cover.width - width / 2;
  return layout(theme, `${format}-couverture`, "cover", cover, [
    element.picture("photo-1", [x, height * 0.42, width * 0.76, height * 0.6], theme.effect),
    element.text(
      "titre",
      [x, height * 0.82, width * 0.8, height * 0.12],
      titleStyle(theme, height * 0.06),
    ),
  ]);
}

/** Without a theme, the pictures have the whole page. */
const pageOf = (theme: Theme, format: Format): PageFormat =>
  theme === plain
    ? { ...formats[format], picturesTo: undefined, textSize: undefined }
    : formats[format];

function innerLayout(theme: Theme, format: Format, name: string, boxes: readonly Box[]) {
  const page = pageOf(theme, format);
  const { width, height, picturesTo = height, textSize } = page;
  return layout(theme, `${format}-${name}`, "inner", page, [
    ...boxes.map((box, i) => element.picture(`photo-${i + 1}`, box, theme.effect)),
    ...(textSize
      ? [
          // On a laptop, three lines lie between the toolbar below the photos and their own at the foot of the screen.
          element.text(
            "voeux",
            [width / 2, picturesTo + 22, width * 0.86, 24],
            titleStyle(theme, textSize),
            format === "card" ? [theme.greeting] : [],
          ),
        ]
      : []),
  ]);
}

/** By the end of the layout's name. */
function boxesOf(
  theme: Theme,
  format: Format,
): readonly (readonly [name: string, boxes: readonly Box[]])[] {
  if (format === "book") return bookPages.map((boxes, i) => [`${i + 1}`, boxes]);
  const { width, height, maxPictures = 0, picturesTo = height } = pageOf(theme, format);
  return Array.from({ length: maxPictures }, (_, i) => i + 1).flatMap((count) =>
    arrange(count, { width, height: picturesTo }).map(
      (boxes, i) => [i === 0 ? `${count}` : `${count}-portrait`, boxes] as const,
    ),
  );
}

const layoutsOf = (theme: Theme, format: Format) => {
  const { cover }: PageFormat = formats[format];
  return [
    ...(cover ? [coverLayout(theme, format, cover)] : []),
    ...boxesOf(theme, format).map(([name, boxes]) => innerLayout(theme, format, name, boxes)),
  ];
};

/** A whole calendar at once: its cover, then months of one photo each. */
function chainOf(theme: Theme, format: Format) {
  if (format !== "calendar") return [];
  const [[, onePhoto]] = boxesOf(theme, format);
  const months = Array.from({ length: 12 }, (_, i) =>
    innerLayout(theme, format, `mois-${i + 1}`, onePhoto),
  );
  const cover = coverLayout(theme, format, formats.calendar.cover);
  return [{ ...cover, uri: `${cover.uri}-annee` }, ...months];
}

const infoOf = ({ uri, tags, size, layers }: ReturnType<typeof layout>) => ({
  type: ResourceKind.PAGELAYOUT,
  uri,
  tags,
  size,
  pictureAreaCount: layers[0].elements.filter((element) => "decoEffectGroupId" in element).length,
});

function buildTheme(theme: Theme, format: Format) {
  const chain = chainOf(theme, format).map((link, i, all) => ({
    ...infoOf(link),
    next: all[i + 1]?.uri,
  }));
  return {
    uri: uri("packages", `${theme.id}-${format}`),
    title: { c: theme.title },
    categories: [
      {
        title: { c: "Mises en page" },
        resources: [...chain, ...layoutsOf(theme, format).map(infoOf)],
      },
    ],
  };
}

/** What happens by itself to a design of a theme, by the URI of its package. */
export const workflows = {
  [uri("packages", "fete-card")]: ["AUTO_APPLY_FIRST_LAYOUT"],
};

const cliparts = stickers.filter(({ width, height }) => width === height);

/** Decoration that every product may use. */
const basics = {
  uri: uri("packages", "decoration"),
  title: { c: "Décoration" },
  categories: [
    {
      title: { c: "Fonds" },
      resources: sheets.map((sheet) => ({ type: ResourceKind.BACKGROUND, ...sheet })),
    },
    {
      title: { c: "Illustrations" },
      resources: cliparts.map(({ name }) => ({
        type: ResourceKind.CLIPART,
        uri: uri("cliparts", name),
        tags: [],
      })),
    },
    {
      title: { c: "Contours" },
      resources: effects.map(({ uri, groupId }) => ({
        type: ResourceKind.DECOEFFECT,
        uri,
        tags: [],
        groupId,
      })),
    },
  ],
};

/** Customers are only offered what isn't always included: the themes, and decoration for all of them. */
export const packagesOf = (format?: Format) =>
  [
    ...(format ? themesOf(format).map(({ id }) => uri("packages", `${id}-${format}`)) : []),
    basics.uri,
  ].map((uri) => ({ uri, alwaysIncluded: false }));

const allFormats = Object.keys(formats) as readonly Format[];

/** All design resources of the older editors by their URIs. */
export const resources: ReadonlyMap<string, unknown> = new Map(
  [
    basics,
    ...effects,
    ...sheets,
    ...cliparts.map(({ name }) => ({ uri: uri("cliparts", name), tags: [] })),
    ...allFormats.flatMap((format) =>
      themesOf(format).flatMap((theme) => [
        buildTheme(theme, format),
        ...layoutsOf(theme, format),
        ...chainOf(theme, format),
      ]),
    ),
  ].map((resource) => [resource.uri, resource]),
);
