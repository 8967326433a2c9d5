import { createHash } from "node:crypto";
import type { Fonts } from "../text/Fonts";
import { backgrounds } from "./drawings/backgrounds";
import { framePictures } from "./drawings/frames";
import { stickers } from "./drawings/stickers";
import { svg } from "./drawings/svg";

const svgFile = (fileName: string) => ({
  fileName,
  mimeType: "image/svg+xml",
  url: fileName,
  previewUrl: fileName,
});

const sides = (value: number, bottom = value) => ({
  top: value,
  right: value,
  bottom,
  left: value,
});

const size = (fileName: string) => {
  const [width = 0, height = 0] = framePictures[fileName] ?? [];
  return { width, height };
};

/** Corners keep their shape, edges stretch: fits pictures of every shape. */
const slicedFrame = (id: string, padding: number, slice: number, mask?: string) => ({
  id,
  type: "SlicedFrame",
  locales: [],
  originalSize: { width: 400, height: 400 },
  padding: sides(padding),
  slice: sides(slice),
  ...(mask ? { mask: svgFile(mask) } : { overlay: svgFile(`${id}.svg`) }),
});

const uniformFrame = (id: string, padding: ReturnType<typeof sides>, mask: string | undefined) => ({
  id,
  type: "UniformFrame",
  locales: [],
  allowAutoRotation: false,
  allowDistortion: false,
  distortionLimit: 0,
  uniformFrameResources: [
    {
      originalSize: size(mask ?? `${id}.svg`),
      padding,
      ...(framePictures[`${id}.svg`] && { overlay: svgFile(`${id}.svg`) }),
      ...(mask && { mask: svgFile(mask) }),
    },
  ],
});

const frames = [
  slicedFrame("passe-partout", 56, 70),
  slicedFrame("bois", 44, 60),
  slicedFrame("filet", 0, 30),
  slicedFrame("coins", 0, 90),
  slicedFrame("arrondi", 0, 80, "arrondi-masque.svg"),
  uniformFrame("instantane", sides(36, 144), undefined),
  uniformFrame("rond", sides(0), "rond-masque.svg"),
  uniformFrame("coeur", sides(0), "coeur-masque.svg"),
];

type Box = readonly [x: number, y: number, width: number, height: number];

const picture = ([x, y, width, height]: Box, frameId?: string) => ({
  type: "picture",
  x,
  y,
  width,
  height,
  ...(frameId && { frameId }),
});

/** `fontSize` in millimetres. */
const text = ([x, y, width, height]: Box, fontSize: number) => ({
  type: "text",
  x,
  y,
  width,
  height,
  alignment: "center",
  verticalAlignment: "middle",
  fontSize,
});

const sticker = ([x, y, width, height]: Box, stickerId: string, rotation = 0) => ({
  type: "sticker",
  x,
  y,
  width,
  height,
  stickerId,
  rotation,
});

interface Layout {
  readonly id: string;
  readonly category: string;
  readonly background: string;
  /** Width by height of the pages that it is made for. */
  readonly aspectRatio: number;
  readonly cover?: boolean;
  readonly elements: readonly object[];
}

/** Boxes are centres and sizes, as shares of the page. */
const layouts: readonly Layout[] = [
  {
    id: "carte-postale",
    category: "travel",
    background: "carte-marine",
    aspectRatio: 1,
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
    aspectRatio: 1,
    elements: [
      picture([0.3, 0.3, 0.42, 0.42], "coins"),
      picture([0.7, 0.62, 0.46, 0.5], "coins"),
      text([0.28, 0.68, 0.36, 0.2], 6),
      sticker([0.8, 0.16, 0.2, 0.2], "avion"),
    ],
  },
  {
    id: "trois-instants",
    category: "party",
    background: "pois",
    aspectRatio: 1,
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
    aspectRatio: 1,
    elements: [picture([0.5, 0.46, 0.74, 0.74], "rond"), text([0.5, 0.91, 0.8, 0.1], 8)],
  },
  {
    id: "promenade",
    category: "nature",
    background: "feuillage",
    aspectRatio: 1,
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
    aspectRatio: 1,
    cover: true,
    elements: [picture([0.5, 0.42, 0.78, 0.62], "filet"), text([0.5, 0.86, 0.8, 0.12], 12)],
  },
  {
    id: "couverture-jardin",
    category: "nature",
    background: "aquarelle",
    aspectRatio: 1,
    cover: true,
    elements: [picture([0.5, 0.44, 0.66, 0.66], "rond"), text([0.5, 0.88, 0.8, 0.12], 12)],
  },
  {
    id: "carte-merci",
    category: "party",
    background: "confettis",
    aspectRatio: 2 / 3,
    elements: [
      picture([0.5, 0.4, 0.82, 0.6], "passe-partout"),
      sticker([0.5, 0.84, 0.76, 0.25], "merci"),
    ],
  },
  {
    id: "carte-voeux",
    category: "nature",
    background: "nuit",
    aspectRatio: 2 / 3,
    elements: [
      picture([0.5, 0.4, 0.8, 0.56], "arrondi"),
      text([0.5, 0.82, 0.8, 0.16], 7),
      sticker([0.84, 0.08, 0.2, 0.13], "lune"),
    ],
  },
];

const titles = { party: "Fêtes", travel: "Voyages", nature: "Nature" };

const backgroundId = (name: string) => `fond-${name}`;

const layoutRecord = ({ id, background, aspectRatio, cover = false, elements }: Layout) => ({
  id,
  locales: [],
  productIds: [],
  aspectRatio,
  allowDistortion: true,
  distortionLimit: 0.35,
  cover,
  layoutDefinition: {
    id,
    designed: true,
    background: { type: "image", image: backgroundId(background) },
    elements,
  },
});

const artifact = {
  accountId: "mervale",
  version: 1,
  designElements: {
    stickers: stickers.map(({ name, category, width, height }) => ({
      id: name,
      type: "Sticker",
      locales: [],
      tags: [category],
      ...svgFile(`${name}.svg`),
      unicolor: false,
      originalSize: { width, height },
    })),
    backgrounds: backgrounds.map(({ name, category }) => ({
      id: backgroundId(name),
      type: "BackgroundImage",
      locales: [],
      tags: [category],
      ...svgFile(`${backgroundId(name)}.svg`),
      unicolor: false,
      originalSize: { width: 1000, height: 1000 },
    })),
    frames,
  },
  layouts: layouts.map(layoutRecord),
  categories: Object.entries(titles).map(([id, title]) => ({
    id,
    status: "published",
    translations: { fr: title },
    content: {
      stickers: stickers.filter(({ category }) => category === id).map(({ name }) => name),
      backgrounds: backgrounds
        .filter(({ category }) => category === id)
        .map(({ name }) => backgroundId(name)),
      frames: frames.map(({ id }) => id),
      layouts: layouts.filter(({ category }) => category === id).map(({ id }) => id),
    },
  })),
};

/** The decoration of the newer editors: stickers, backgrounds, frames and finished page layouts. */
export const designArtifact = JSON.stringify(artifact);

/** Part of the artifact's address: clients keep what lies under one address for ever. */
export const designRevision = Number.parseInt(
  createHash("sha256").update(designArtifact).digest("hex").slice(0, 8),
  16,
);

export function drawDesignFile(name: string, fonts: Fonts): string | undefined {
  const frame = Object.hasOwn(framePictures, name) ? framePictures[name] : undefined;
  if (frame) return svg(...frame);
  const background = backgrounds.find((entry) => `${backgroundId(entry.name)}.svg` === name);
  if (background) return svg(1000, 1000, background.content);
  const found = stickers.find((entry) => `${entry.name}.svg` === name);
  return found && svg(found.width, found.height, found.draw(fonts));
}
