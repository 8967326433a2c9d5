import { ResourceKind } from "../../../src/qem/records/design";
import type { SizeRecord } from "../../../src/qem/records/values";
import { backgrounds } from "../drawings/backgrounds";
import { stickers } from "../drawings/stickers";
import { bookPages } from "./bookPages";
import { effects } from "./effects";
import { arrange, type Box, element, MAX_PICTURES } from "./elements";
import { uri } from "./uri";

const backgroundUri = (name: string) => uri("backgrounds", name);

interface PageFormat extends SizeRecord {
  /** Where the pictures end; below stands something else. */
  readonly picturesTo?: number;
  readonly greeting?: string;
  readonly cover?: SizeRecord;
}

/** What layouts are made for, by the name that ends their package's URI. Millimetres. */
const formats = {
  // The cover without its spine: elements move aside for that of their book.
  book: { width: 210, height: 210, cover: { width: 420, height: 210 } },
  calendar: { width: 210, height: 297, picturesTo: 172, cover: { width: 210, height: 297 } },
  card: { width: 105, height: 148, picturesTo: 118, greeting: "Bonne année !" },
  collage: { width: 400, height: 300 },
  placemat: { width: 420, height: 297 },
} satisfies Record<string, PageFormat>;

export type Format = keyof typeof formats;

const themes = [
  { id: "ocean", title: "Océan", background: "carte-marine", color: "#2f6d66", effect: "ombre" },
  { id: "jardin", title: "Jardin", background: "feuillage", color: "#4f7a4c", effect: "tirage" },
  { id: "fete", title: "Fête", background: "pois", color: "#8a4b45", effect: "arrondi" },
] as const;

type Theme = (typeof themes)[number];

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
  background: { uri: backgroundUri(theme.background), tags: [] },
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

function innerLayout(theme: Theme, format: Format, name: number | string, boxes: readonly Box[]) {
  const page: PageFormat = formats[format];
  const { width, height, picturesTo = height, greeting } = page;
  return layout(theme, `${format}-${name}`, "inner", page, [
    ...boxes.map((box, i) => element.picture(`photo-${i + 1}`, box, theme.effect)),
    ...(greeting
      ? [
          element.text(
            "voeux",
            [width / 2, (picturesTo + height) / 2, width * 0.86, 20],
            titleStyle(theme, 8),
            [greeting],
          ),
        ]
      : []),
  ]);
}

function boxesOf(format: Format): readonly (readonly Box[])[] {
  if (format === "book") return bookPages;
  const { width, height, picturesTo = height }: PageFormat = formats[format];
  return Array.from({ length: MAX_PICTURES }, (_, i) =>
    arrange(i + 1, { width, height: picturesTo }),
  );
}

const layoutsOf = (theme: Theme, format: Format) => {
  const { cover }: PageFormat = formats[format];
  return [
    ...(cover ? [coverLayout(theme, format, cover)] : []),
    ...boxesOf(format).map((boxes, i) => innerLayout(theme, format, i + 1, boxes)),
  ];
};

/** A whole calendar at once: its cover, then months of one, two and three photos in turn. */
function chainOf(theme: Theme, format: Format) {
  if (format !== "calendar") return [];
  const boxes = boxesOf(format);
  const months = Array.from({ length: 12 }, (_, i) =>
    innerLayout(theme, format, `mois-${i + 1}`, boxes[i % 3]),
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
  [uri("packages", "fete-card")]: ["AUTO_APPLY_FIRST_LAYOUT", "LOCK_THEME"],
};

const cliparts = stickers.filter(({ width, height }) => width === height);

/** Decoration that every product may use. */
const basics = {
  uri: uri("packages", "decoration"),
  title: { c: "Décoration" },
  categories: [
    {
      title: { c: "Fonds" },
      resources: backgrounds.map(({ name }) => ({
        type: ResourceKind.BACKGROUND,
        uri: backgroundUri(name),
        tags: [],
      })),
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
  [...(format ? themes.map(({ id }) => uri("packages", `${id}-${format}`)) : []), basics.uri].map(
    (uri) => ({ uri, alwaysIncluded: false }),
  );

const allFormats = Object.keys(formats) as readonly Format[];

/** All design resources of the older editors by their URIs. */
export const resources: ReadonlyMap<string, unknown> = new Map(
  [
    basics,
    ...effects,
    ...backgrounds.map(({ name }) => ({ uri: backgroundUri(name), tags: [] })),
    ...cliparts.map(({ name }) => ({ uri: uri("cliparts", name), tags: [] })),
    ...themes.flatMap((theme) =>
      allFormats.flatMap((format) => [
        buildTheme(theme, format),
        ...layoutsOf(theme, format),
        ...chainOf(theme, format),
      ]),
    ),
  ].map((resource) => [resource.uri, resource]),
);
