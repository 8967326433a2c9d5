import { bench, describe } from "vitest";
import { connectImagingWorker, disconnectImagingWorker } from "@/imaging";
import { JPEGImage } from "@/imaging/jpeg/JPEGImage";
import { Html5Picture } from "@/picture/Html5Picture";
import { Queue } from "@/zirca/async";
import { createCanvasContext2D, createImageBlob } from "@/zirca/graphics";

const [WIDTH, HEIGHT] = [4032, 3024];
const THUMBNAIL = 256;
const few = { iterations: 3, time: 0, warmupIterations: 1, warmupTime: 0 };

/** 12 megapixels with about as much detail as a photo. */
async function createPhoto(): Promise<File> {
  const context = createCanvasContext2D(WIDTH, HEIGHT);
  for (let i = 0; i < 60_000; i++) {
    context.fillStyle = `hsl(${i % 360} 50% ${30 + (i % 41)}% / 0.4)`;
    context.fillRect((i * 7919) % WIDTH, (i * 104_729) % HEIGHT, 5 + (i % 53), 5 + (i % 37));
  }
  const options = { encoderType: "image/jpeg", encoderOptions: 0.97 };
  const blob = await createImageBlob(context.canvas, options);
  return new File([blob], "photo.jpg", { type: blob.type });
}

const file = await createPhoto();
const picture = await Html5Picture.create(file);
const image = new JPEGImage(new Uint8Array(await file.arrayBuffer()));

describe("thumbnails of 12 photos of 12 megapixels", () => {
  const twelve = (load: () => Promise<unknown>) => async () => {
    await Promise.all(Array.from({ length: 12 }, load));
  };
  const queue = new Queue(3);
  const loadBare = async () => {
    const bitmap = await createImageBitmap(file, { resizeWidth: THUMBNAIL, resizeQuality: "high" });
    bitmap.close();
  };

  bench(
    "a picture",
    twelve(() => picture.loadImage(THUMBNAIL)),
    few,
  );
  bench(
    "createImageBitmap, three at a time",
    twelve(() => queue.add(loadBare)),
    few,
  );
});

describe("shrinking a photo of 12 megapixels for its upload", () => {
  const [length, quality] = [2400, 0.95];

  const optimize = async () => {
    await image.optimize({
      resizeWidth: length,
      resizeHeight: length,
      resizeQuality: "high",
      compressionQuality: quality,
    });
  };

  const copyBare = async () => {
    const bitmap = await createImageBitmap(file, { resizeWidth: length, resizeQuality: "high" });
    const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
    canvas.getContext("2d")!.drawImage(bitmap, 0, 0);
    bitmap.close();
    await canvas.convertToBlob({ type: "image/jpeg", quality });
  };

  /** As in the application: on the page's own thread, each encoding waits until the page is idle. */
  const worker = {
    setup: () => {
      const url = new URL("../src/imaging/worker.ts", import.meta.url);
      connectImagingWorker(url, { type: "module", workers: 1, concurrency: 1 });
    },
    teardown: () => disconnectImagingWorker(true),
  };
  bench("a JPEG image", optimize, { ...few, ...worker });
  bench("bare decoding and encoding", copyBare, few);
});
