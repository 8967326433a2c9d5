import type { DrawableImage } from "@/imagecache/CachedImage";
import { RemotePicture } from "@/picture/RemotePicture";
import { Thumbnails } from "@/picture/Thumbnails";
import { Color } from "@/zirca/Color";
import { createCanvasContext2D } from "@/zirca/graphics";
import { Sticker } from "../composition/design/Sticker";
import type { Page } from "../composition/Page";
import { PageImageLoader } from "../rendering/image/PageImageLoader";
import { createArtwork } from "./drawings";

// Photos, stickers and texts of one colour each, by which a drawn page tells what it shows.

/** None lies halfway between two others, as the colours along an edge do. */
const LEVELS = [7, 74, 163, 249];
/** No greys, which bleeds and shadows have. */
const PAINTS = LEVELS.flatMap((red) =>
  LEVELS.flatMap((green) => LEVELS.map((blue) => [red, green, blue] as const)),
).filter(([red, green, blue]) => red !== green || green !== blue);
export const PAINT_COUNT = PAINTS.length;

const toCSS = (paint: number) => `rgb(${PAINTS[paint % PAINTS.length].join()})`;

/** In place of a photo of that many pixels, taken on that day. */
export function createPaintedPhoto(paint: number, width: number, height: number, day: number) {
  const context = createCanvasContext2D(width / 200, height / 200);
  context.fillStyle = toCSS(paint);
  context.fillRect(0, 0, width, height);
  const url = context.canvas.toDataURL();
  const thumbnails = new Thumbnails([{ size: Math.max(width, height), url }]);
  const id = `photo-${paint}`;
  const date = new Date(day * 86_400_000);
  return new RemotePicture(id, id, url, width, height, 1, date, "image/png", thumbnails);
}

export function createPaintedSticker(paint: number): Sticker {
  const artwork = createArtwork(30, 20, `<rect width="30" height="20" fill="${toCSS(paint)}"/>`);
  const originalSize = { width: 30, height: 20 };
  return Sticker.fromJSON({
    id: `sticker-${paint}`,
    type: "Sticker",
    locales: [],
    fileName: "sticker.svg",
    ...artwork,
    originalSize,
  });
}

export const getPaint = (paint: number) => Color.fromString(toCSS(paint));

/** Where a paint shows on a page, in shares of that, and how much of it. */
export interface Spot {
  readonly x: number;
  readonly y: number;
  readonly pixels: number;
}

const paintsByColor = new Map(PAINTS.map((levels, paint) => [levels.join(), paint]));
const PIXELS = 100;
/** A page that hasn't changed has the same image. */
const looks = new WeakMap<DrawableImage, ReadonlyMap<number, Spot>>();

/** What a customer sees of the page, by paint. */
export async function look(page: Page): Promise<ReadonlyMap<number, Spot>> {
  const image = await PageImageLoader.loadImage(page, { size: PIXELS });
  const known = looks.get(image) ?? findSpots(image);
  looks.set(image, known);
  return known;
}

function findSpots(image: DrawableImage): ReadonlyMap<number, Spot> {
  const { width, height } = image;
  const context = createCanvasContext2D(width, height);
  context.drawImage(image, 0, 0);
  const { data } = context.getImageData(0, 0, width, height);
  const sums = new Map<number, { x: number; y: number; pixels: number }>();
  for (let index = 0; index < data.length; index += 4) {
    const paint = paintsByColor.get(`${data[index]},${data[index + 1]},${data[index + 2]}`);
    if (paint === undefined) continue;
    const sum = sums.get(paint) ?? { x: 0, y: 0, pixels: 0 };
    sums.set(paint, sum);
    sum.x += (index / 4) % width;
    sum.y += Math.floor(index / 4 / width);
    sum.pixels++;
  }
  return new Map(
    [...sums].map(([paint, { x, y, pixels }]) => [
      paint,
      { x: x / pixels / width, y: y / pixels / height, pixels },
    ]),
  );
}
