/** Design elements of pixels. Unlike drawings they come in a full size and as previews of several sizes. */
import { codecs } from "../../pictures/codecs";
import type { DesignCategory } from "../drawings/designCategories";

interface Painting {
  readonly name: string;
  readonly category: DesignCategory;
  readonly extension: "png" | "jpg";
  /** Pixels of one side. */
  readonly size: number;
  /** Red, green, blue and opacity up to 255, for a point of the unit square. */
  paint(x: number, y: number): readonly [number, number, number, number];
}

const MIME_TYPES = { png: "image/png", jpg: "image/jpeg" } as const;
const PREVIEW_SIZES = [64, 128, 256, 512, 1024, 1536, 2048];

/** Changes smoothly between 0 and 1, about once a unit. */
function noise(x: number, y: number): number {
  const at = (column: number, row: number) => {
    const mixed = Math.imul(column * 374761 + row * 668265, 1274126177);
    return (Math.imul(mixed ^ (mixed >>> 13), 1103515245) >>> 0) / 2 ** 32;
  };
  const blend = (from: number, to: number, share: number) =>
    from + (to - from) * share * share * (3 - 2 * share);
  const [column, row] = [Math.floor(x), Math.floor(y)];
  const along = (line: number) => blend(at(column, line), at(column + 1, line), x - column);
  return blend(along(row), along(row + 1), y - row);
}

export const paintedStickers: readonly Painting[] = [
  {
    name: "tache",
    category: "party",
    extension: "png",
    size: 1024,
    paint(x, y) {
      const inside =
        0.36 +
        0.09 * noise(x * 5, y * 5) +
        0.02 * noise(x * 24, y * 24) -
        Math.hypot(x - 0.5, y - 0.5);
      // The pigment of a watercolour gathers at its rim.
      const pigment = 0.4 + 0.25 * noise(x * 7 + 9, y * 7) + 0.3 * Math.exp(-Math.abs(inside) * 60);
      return [
        226,
        96 + 70 * y,
        110 - 30 * x,
        255 * pigment * Math.min(1, Math.max(0, inside * 300)),
      ];
    },
  },
];

export const paintedBackgrounds: readonly Painting[] = [
  {
    name: "papier",
    category: "nature",
    extension: "jpg",
    size: 2048,
    paint(x, y) {
      const shade =
        7 * noise(x * 9, y * 9) + 9 * noise(x * 90, y * 260) + 8 * noise(x * 420, y * 420);
      return [250 - shade, 244 - shade, 230 - shade * 1.2, 255];
    },
  },
];

/** What the design content says about a painting. */
export const toRecord = ({ name, category, extension, size }: Painting, type: string) => ({
  id: name,
  type,
  locales: [],
  tags: [category],
  fileName: `${name}.${extension}`,
  mimeType: MIME_TYPES[extension],
  url: `${name}.${extension}`,
  previewUrl: `${name}-{SIZE}.${extension}`,
  unicolor: false,
  originalSize: { width: size, height: size },
});

const files = new Map<string, Promise<Uint8Array>>();

export async function paintDesignFile(fileName: string) {
  for (const painting of [...paintedStickers, ...paintedBackgrounds]) {
    const { name, extension } = painting;
    const preview = PREVIEW_SIZES.find((size) => fileName === `${name}-${size}.${extension}`);
    if (!preview && fileName !== `${name}.${extension}`) continue;
    const bytes =
      files.get(fileName) ?? encode(painting, Math.min(preview ?? Infinity, painting.size));
    files.set(fileName, bytes);
    return { mimeType: MIME_TYPES[extension], bytes: await bytes };
  }
  return undefined;
}

async function encode({ extension, paint }: Painting, size: number): Promise<Uint8Array> {
  const data = new Uint8ClampedArray(size * size * 4);
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) data.set(paint(x / size, y / size), (y * size + x) * 4);
  }
  const codec = await codecs[MIME_TYPES[extension]]();
  return new Uint8Array(await codec.encode({ width: size, height: size, data }));
}
