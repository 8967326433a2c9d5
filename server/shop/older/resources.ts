import { ResourceKind, type SizeRecord } from "../../../src/qem/core/paths";
import { backgrounds } from "../drawings/backgrounds";
import { stickers } from "../drawings/stickers";
import { arrange, element } from "./elements";

const uri = (kind: string, name: string) => `qem:/resources/SMP/${kind}/${name}`;

const backgroundUri = (name: string) => uri("backgrounds", name);

/** Page kinds that layouts are made for, by the name that ends their package's address. */
const formats = {
  book: { cover: { width: 420, height: 210 }, inner: { width: 210, height: 210 } },
  calendar: { cover: { width: 210, height: 297 }, inner: { width: 210, height: 297 } },
  card: { cover: { width: 105, height: 148 }, inner: { width: 105, height: 148 } },
} satisfies Record<string, { readonly cover: SizeRecord; readonly inner: SizeRecord }>;

export type Format = keyof typeof formats;

const themes = [
  { id: "ocean", title: "Océan", background: "carte-marine", color: "#2f6d66", framed: false },
  { id: "jardin", title: "Jardin", background: "feuillage", color: "#4f7a4c", framed: true },
  { id: "fete", title: "Fête", background: "pois", color: "#8a4b45", framed: true },
] as const;

type Theme = (typeof themes)[number];

const HAIRLINE = "filet";

const hairline = {
  uri: uri("decoeffects", HAIRLINE),
  tags: [],
  groupId: HAIRLINE,
  colorizationSupported: true,
  shadowSupported: false,
  shadowColorizationSupported: false,
  overlay: null,
  shadow: null,
  cutmask: null,
  hairline: { color: "#24302c", width: 0.5 },
  relativePadding: { top: 0, right: 0, bottom: 0, left: 0 },
  absolutePadding: { top: 0, right: 0, bottom: 0, left: 0 },
  dimensionConstraints: {},
  aspectRatio: {},
};

export const decoEffectGroups: Readonly<Record<string, unknown>> = {
  [HAIRLINE]: { id: HAIRLINE, effects: [hairline] },
};

function buildLayout(theme: Theme, format: Format, count: number, cover: boolean) {
  const size: SizeRecord = formats[format][cover ? "cover" : "inner"];
  // The front of a book's cover is its right half.
  const isSpread = cover && format === "book";
  const front = isSpread ? { width: size.width / 2, height: size.height } : size;
  const start = isSpread ? front.width : 0;
  const group = theme.framed ? HAIRLINE : null;
  const pictures = cover
    ? [
        element.picture(
          "photo-1",
          [start + front.width / 2, front.height * 0.42, front.width * 0.76, front.height * 0.6],
          group,
        ),
        element.text(
          "titre",
          [start + front.width / 2, front.height * 0.84, front.width * 0.8, front.height * 0.12],
          { family: "Playfair Display", size: front.height * 0.06, color: theme.color },
        ),
      ]
    : arrange(count, size).map((box, i) => element.picture(`photo-${i + 1}`, box, group));
  const name = `${theme.id}-${format}-${cover ? "couverture" : count}`;
  return {
    uri: uri("layouts", name),
    tags: [cover ? "cover" : "inner"],
    size,
    background: { uri: backgroundUri(theme.background), tags: [] },
    cover,
    layers: [{ permissions: {}, elements: pictures }],
  };
}

const layoutsOf = (theme: Theme, format: Format) => [
  buildLayout(theme, format, 1, true),
  ...[1, 2, 3, 4].map((count) => buildLayout(theme, format, count, false)),
];

function buildTheme(theme: Theme, format: Format) {
  return {
    uri: uri("packages", `${theme.id}-${format}`),
    title: { c: theme.title },
    categories: [
      {
        title: { c: "Mises en page" },
        resources: layoutsOf(theme, format).map(({ uri, tags, size, layers }) => ({
          type: ResourceKind.PAGELAYOUT,
          uri,
          tags,
          size,
          pictureAreaCount:
            layers[0]?.elements.filter((element) => "decoEffectGroupId" in element).length ?? 0,
        })),
      },
    ],
  };
}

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
      resources: [
        { type: ResourceKind.DECOEFFECT, uri: hairline.uri, tags: [], groupId: HAIRLINE },
      ],
    },
  ],
};

/** What a definition says about its packages: themes are for the customer to choose. */
export const packagesOf = (format?: Format) => [
  { uri: basics.uri, alwaysIncluded: true },
  ...(format
    ? themes.map(({ id }) => ({
        uri: uri("packages", `${id}-${format}`),
        alwaysIncluded: false,
      }))
    : []),
];

const allFormats = Object.keys(formats) as readonly Format[];

/** All design resources of the older editors by their addresses. */
export const resources: ReadonlyMap<string, unknown> = new Map(
  [
    basics,
    hairline,
    ...backgrounds.map(({ name }) => ({ uri: backgroundUri(name), tags: [] })),
    ...cliparts.map(({ name }) => ({ uri: uri("cliparts", name), tags: [] })),
    ...themes.flatMap((theme) =>
      allFormats.flatMap((format) => [buildTheme(theme, format), ...layoutsOf(theme, format)]),
    ),
  ].map((resource) => [resource.uri, resource]),
);
