import type { SizeRecord } from "../../src/qem/records/values";
import { codecs } from "../pictures/codecs";
import { type Palette, palettes } from "../shop/drawings/landscape";

export interface OnlinePicture {
  readonly id: string;
  readonly title: string;
  readonly size: SizeRecord;
  readonly taken: number;
  readonly palette: Palette;
  /** Tells the pictures of one palette apart. */
  readonly seed: number;
}

export interface Album {
  readonly id: string;
  readonly title: string;
  readonly albums: readonly Album[];
  readonly pictures: readonly OnlinePicture[];
}

const HOUR = 60 * 60 * 1000;

function createAlbum(palette: Palette, title: string, count: number, albums: Album[] = []): Album {
  const pictures = Array.from({ length: count }, (_, index) => ({
    id: `online-${palette}-${index + 1}`,
    title: `${title} ${index + 1}.jpg`,
    size: index % 3 === 2 ? { width: 1600, height: 2400 } : { width: 2400, height: 1600 },
    taken: Date.UTC(2026, 6, count, 8) + index * HOUR,
    palette,
    seed: index + count,
  }));
  return { id: `album-${palette}`, title, albums, pictures };
}

/** What every account of the sample service holds. */
export const albums: readonly Album[] = [
  createAlbum("sea", "Bord de mer", 12, [createAlbum("evening", "Soirées", 4)]),
  createAlbum("meadow", "Montagne", 8),
];

const withSubAlbums = (album: Album): Album[] => [album, ...album.albums.flatMap(withSubAlbums)];
const allAlbums = albums.flatMap(withSubAlbums);

export const findAlbum = (id: string) => allAlbums.find((album) => album.id === id);

export const findPicture = (id: string) =>
  allAlbums.flatMap((album) => album.pictures).find((picture) => picture.id === id);

let jpeg: ReturnType<(typeof codecs)["image/jpeg"]> | undefined;

/** Hills under a sun, as a JPEG whose longer side is `side`. */
export async function paint(
  { size, palette, seed }: OnlinePicture,
  side: number,
): Promise<Uint8Array> {
  const scale = side / Math.max(size.width, size.height);
  const [width, height] = [Math.round(size.width * scale), Math.round(size.height * scale)];
  const [sky, far, near, sun] = [...palettes[palette], "#fffdf4"].map((colour) =>
    Buffer.from(`${colour.slice(1)}ff`, "hex").readUInt32LE(),
  );
  const [sunX, sunY] = [width * (0.15 + 0.7 * ((seed * 0.37) % 1)), height * 0.22];
  const pixels = new Uint32Array(width * height);
  for (let x = 0; x < width; x++) {
    const along = (x / side) * 7 + seed * 1.9;
    const farTop = height * (0.55 + 0.1 * Math.sin(along) + 0.04 * Math.sin(along * 2.7));
    const nearTop = height * (0.8 + 0.06 * Math.sin(along * 0.6 + seed));
    for (let y = 0; y < height; y++) {
      const isSun = (x - sunX) ** 2 + (y - sunY) ** 2 < (side * 0.06) ** 2;
      pixels[y * width + x] = y > nearTop ? near : y > farTop ? far : isSun ? sun : sky;
    }
  }
  jpeg ??= codecs["image/jpeg"]();
  const data = new Uint8ClampedArray(pixels.buffer);
  return new Uint8Array(await (await jpeg).encode({ width, height, data }));
}
