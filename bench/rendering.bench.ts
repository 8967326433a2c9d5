import { bench, describe } from "vitest";
import { Page } from "@/composer/composition/Page";
import { PageGroup } from "@/composer/composition/PageGroup";
import { PictureElement } from "@/composer/composition/PictureElement";
import { PageImageLoader } from "@/composer/rendering/image/PageImageLoader";
import { addText, createBook, useTestFont } from "@/composer/testing/designs";
import type { DrawableImage } from "@/imagecache/CachedImage";
import { ImageCache } from "@/imagecache/ImageCache";
import { LimitedImageCache } from "@/imagecache/LimitedImageCache";
import { RemotePicture } from "@/picture/RemotePicture";
import { Thumbnails } from "@/picture/Thumbnails";
import { createCanvasContext2D, createImageBlob } from "@/zirca/graphics";

await useTestFont();

const options = { time: 0, iterations: 7, warmupTime: 0, warmupIterations: 1 };

function createPhoto(width: number, height: number): Promise<Blob> {
  const grain = new ImageData(width / 4, height / 4);
  grain.data.forEach((_, i) => {
    grain.data[i] = i % 4 === 3 ? 255 : (i * i) % 251;
  });
  const context = createCanvasContext2D(width, height);
  context.drawImage(createCanvasContext2D(grain).canvas, 0, 0, width, height);
  return createImageBlob(context.canvas, { encoderType: "image/jpeg" });
}

/** Each time at a new URL, so that the browser has not decoded it yet. */
function addPhoto(page: Page, photo: Blob, x: number, y: number): void {
  const url = URL.createObjectURL(photo);
  const thumbnails = new Thumbnails([{ size: 4000, url }]);
  const picture = new RemotePicture(
    url,
    url,
    url,
    4000,
    3000,
    1,
    new Date(0),
    photo.type,
    thumbnails,
  );
  page.addElement(new PictureElement({ x, y, width: 100, height: 75 }).setPicture(picture));
}

function flush(image: DrawableImage): void {
  const context = createCanvasContext2D(1, 1);
  context.drawImage(image, 0, 0);
  context.getImageData(0, 0, 1, 1);
}

const [photo, thumbnail] = [await createPhoto(4000, 3000), await createPhoto(512, 384)];

describe("an A4 page with six 12-megapixel photos and a text at 300 dpi", () => {
  const centers = [0, 1, 2, 3, 4, 5].map((i) => [53 + 104 * (i % 2), 45 + 80 * (i >> 1)]);
  const text = "Our summer";

  bench(
    "the page's image",
    async () => {
      const page = new Page(210, 297);
      new PageGroup().addPage(page);
      for (const [x, y] of centers) addPhoto(page, photo, x, y);
      addText(page, [105, 270, 150, 20], text);
      flush(await PageImageLoader.loadImage(page, { size: 3508, imageCache: new ImageCache() }));
    },
    options,
  );

  bench(
    "bare decoding and canvas calls",
    async () => {
      const images = centers.map(() =>
        Object.assign(new Image(), { src: URL.createObjectURL(photo) }),
      );
      await Promise.all(
        images.map((image) => new Promise((loaded) => image.addEventListener("load", loaded))),
      );
      const context = createCanvasContext2D(2480, 3508);
      context.scale(2480 / 210, 3508 / 297);
      context.fillStyle = "#fff";
      context.fillRect(0, 0, 210, 297);
      context.imageSmoothingQuality = "high";
      for (const [i, [x, y]] of centers.entries())
        context.drawImage(images[i], x - 50, y - 37.5, 100, 75);
      context.fillStyle = "#000";
      context.fillText(text, 30, 268);
      flush(await createImageBitmap(context.canvas));
    },
    options,
  );
});

describe("the thumbnails of 48 pages with two photos each", () => {
  for (const pageCount of [48, 12]) {
    bench(
      `${pageCount} pages`,
      async () => {
        const pages = createBook({ spreads: pageCount / 2, coverType: "linen" }).getPages();
        for (const page of pages) for (const x of [50, 150]) addPhoto(page, thumbnail, x, 50);
        const imageCache = new LimitedImageCache(32 * 1024 * 1024);
        await Promise.all(pages.map((page) => PageImageLoader.loadImage(page, { imageCache })));
        if (imageCache.getSize() > imageCache.getMaxSize()) throw new Error(`${imageCache}`);
        imageCache.clear();
      },
      options,
    );
  }
});
