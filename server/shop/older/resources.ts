import { ResourceKind } from "../../../src/qem/records/design";
import type { SizeRecord } from "../../../src/qem/records/values";
import { backgrounds } from "../drawings/backgrounds";
import { stickers } from "../drawings/stickers";
import { arrange, element, MAX_PICTURES } from "./elements";

export const uri = (kind: string, name: string) => `qem:/resources/SMP/${kind}/${name}`;

const backgroundUri = (name: string) => uri("backgrounds", name);

interface PageFormat extends SizeRecord {
  /** Where the pictures end; below stands something else. */
  readonly picturesTo?: number;
  readonly greeting?: string;
  readonly cover?: SizeRecord;
}

/** What layouts are made for, by the name that ends their package's address. Millimetres. */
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
  { id: "ocean", title: "Océan", background: "carte-marine", color: "#2f6d66", framed: false },
  { id: "jardin", title: "Jardin", background: "feuillage", color: "#4f7a4c", framed: true },
  { id: "fete", title: "Fête", background: "pois", color: "#8a4b45", framed: true },
] as const;

type Theme = (typeof themes)[number];

const HAIRLINE = "filet";

const groupOf = ({ framed }: Theme) => (framed ? HAIRLINE : null);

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
    element.picture("photo-1", [x, height * 0.42, width * 0.76, height * 0.6], groupOf(theme)),
    element.text(
      "titre",
      [x, height * 0.82, width * 0.8, height * 0.12],
      titleStyle(theme, height * 0.06),
    ),
  ]);
}

function innerLayout(theme: Theme, format: Format, count: number) {
  const page: PageFormat = formats[format];
  const { width, height, picturesTo = height, greeting } = page;
  return layout(theme, `${format}-${count}`, "inner", page, [
    ...arrange(count, { width, height: picturesTo }).map((box, i) =>
      element.picture(`photo-${i + 1}`, box, groupOf(theme)),
    ),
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

const layoutsOf = (theme: Theme, format: Format) => {
  const { cover }: PageFormat = formats[format];
  return [
    ...(cover ? [coverLayout(theme, format, cover)] : []),
    ...Array.from({ length: MAX_PICTURES }, (_, i) => innerLayout(theme, format, i + 1)),
  ];
};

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

/** Customers are only offered what isn't always included: the themes, and decoration for all of them. */
export const packagesOf = (format?: Format) =>
  [...(format ? themes.map(({ id }) => uri("packages", `${id}-${format}`)) : []), basics.uri].map(
    (uri) => ({ uri, alwaysIncluded: false }),
  );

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
