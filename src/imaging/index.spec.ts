/*
 * Runs the imaging functions from end to end, first in the page itself, then through the operation
 * queue, and at last with a connected worker. The worker tests compare results with those computed
 * locally, and count the pool's finished calls to tell where the work was done. Connection and
 * queue size outlive a single test, so they are put back after each one.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import {
  connectImagingWorker,
  convertImage,
  createEncodedImage,
  disconnectImagingWorker,
  encodeImage,
  getImagingQueueSize,
  loadEncodedImage,
  pingImaging,
  queueImageOperation,
  setImagingQueueSize,
} from ".";
import { DecodedImage } from "./DecodedImage";
import { JPEGImage } from "./jpeg/JPEGImage";
import { PNGImage } from "./png/PNGImage";

const workerUrl = new URL("./worker.ts", import.meta.url);

/** A picture of which no two pixels are equal. */
function createPicture(width: number, height: number): DecodedImage {
  // Alpha is 255, as partly transparent pixels can lose colour precision on a canvas. The first
  // pixel is 0, 37, 74 and the second 148, 185, 222.
  const pixels = Uint8ClampedArray.from({ length: width * height * 4 }, (_, i) =>
    i % 4 === 3 ? 255 : (i * 37 + (i >> 8)) % 256,
  );
  return new DecodedImage(pixels, width);
}

afterEach(() => {
  // Disconnecting does not restore the queue size, so that is set back separately.
  disconnectImagingWorker(true);
  setImagingQueueSize(8);
  vi.unstubAllGlobals();
});

describe("an image", () => {
  it("is encoded, converted and loaded as its bytes say", async () => {
    const picture = createPicture(4, 2);
    const png = await encodeImage(picture, { encoderType: "image/png" });
    expect(png).toBeInstanceOf(PNGImage);
    // PNG is lossless, so the very same bytes must return. For the JPEG below, just kind and size
    // are compared.
    expect([...(await (png as PNGImage).decode()).getData()]).toEqual([...picture.getData()]);

    const options = { encoderType: "image/jpeg", orientation: ExifOrientation.ROTATE_90 };
    const jpeg = await convertImage(png, options);
    expect(jpeg).toBeInstanceOf(JPEGImage);
    expect([jpeg.getWidth(), jpeg.getHeight()]).toEqual([2, 4]);

    for (const source of [
      png.toBlob(),
      png.toFile("a.png"),
      png.toDataURL(),
      new URL(png.toDataURL()),
    ]) {
      expect((await loadEncodedImage(source)).equals(png)).toBe(true);
    }
    expect((await png.toImage()).src).toBe(png.toDataURL());
  });

  it("must be of a known kind", () => {
    expect(() => createEncodedImage(Uint8Array.of(1, 2, 3))).toThrow(
      "No image implementation found for given encoded image data",
    );
  });

  it("is turned, but stays the same when it is upright", async () => {
    const picture = createPicture(4, 2);
    // The same object comes back, not a copy.
    expect(await picture.orient(ExifOrientation.NORMAL)).toBe(picture);
    const turned = await picture.orient(ExifOrientation.ROTATE_90);
    expect([turned.getWidth(), turned.getHeight()]).toEqual([2, 4]);
    // The turn is clockwise: the top left pixel moves to the top right, which is index 1 in a
    // picture two pixels wide.
    expect(turned.getRGBAData()[1]).toBe(picture.getRGBAData()[0]);
    expect(turned.getRGBAData()).toBe(turned.getRGBAData());
  });
});

describe("the queue", () => {
  it("runs eight operations at once, and the others later", async () => {
    const ends: (() => void)[] = [];
    // An operation stays pending until its entry in ends is called, so the number of calls shows
    // how many were let in.
    const operation = vi.fn(() => new Promise<void>((resolve) => ends.push(resolve)));
    const results = Array.from({ length: 9 }, () => queueImageOperation(operation));
    await expect.poll(() => operation).toHaveBeenCalledTimes(8);
    // A new size counts for new operations only.
    setImagingQueueSize(2);
    // This finishes while eight older operations still block, and the ninth goes on waiting.
    expect(await queueImageOperation(async () => "new")).toBe("new");
    expect(operation).toHaveBeenCalledTimes(8);
    ends[0]();
    await expect.poll(() => operation).toHaveBeenCalledTimes(9);
    // The first one is resolved a second time here, which does nothing to a settled promise.
    for (const end of ends) end();
    await Promise.all(results);
  });
});

describe("the imaging worker", () => {
  const connect = () =>
    connectImagingWorker(workerUrl, { type: "module", workers: 1, concurrency: 1 })!;

  it("answers, and gives what the page itself gives", async () => {
    // The local results must be computed before connecting, or the worker would be compared with
    // itself.
    const photo = await JPEGImage.encode(createPicture(200, 100), 1);
    const local = await photo.optimize();
    const localPixels = await photo.decode({ orientation: ExifOrientation.TRANSVERSE });

    const pool = connect();
    expect(getImagingQueueSize()).toBe(1);
    const message = { list: [1, "two", null] };
    expect(await pingImaging(message)).toEqual(message);
    const onProgress = vi.fn();
    expect((await photo.optimize({ onProgress })).equals(local)).toBe(true);
    expect(onProgress).toHaveBeenCalled();
    const pixels = await photo.decode({ orientation: ExifOrientation.TRANSVERSE });
    expect(pixels.getData()).toEqual(localPixels.getData());
    // The ping, the optimizing and the decoding make three.
    expect(pool.getFinishedCalls()).toBe(3);

    disconnectImagingWorker(false);
    expect(getImagingQueueSize()).toBe(1);
    // Decoded in the page, so the pool's count stays at three. Disconnecting with false left the
    // pool open, which is why the test closes it.
    await photo.decode();
    expect(pool.getFinishedCalls()).toBe(3);
    pool.close();
  });

  it("leaves the page its images", async () => {
    const picture = await createPicture(20, 10).orient(ExifOrientation.ROTATE_90);
    connect();
    await picture.encode();
    await picture.orient(ExifOrientation.ROTATE_90);
    // 20 x 10 pixels of 4 bytes. Had the buffer been transferred to the worker, the page's array
    // would now have length 0.
    expect(picture.getData()).toHaveLength(800);
  });

  it("reports what went wrong in it", async () => {
    connect();
    // The bytes of a script are no JPEG data, so the failure arises in decoding and must reach the
    // caller as a rejection.
    const broken = new JPEGImage(new Uint8Array(await (await fetch(workerUrl)).arrayBuffer()));
    await expect(broken.convert()).rejects.toThrow(/decoded/);
  });

  it("is not there without the platform's workers", () => {
    vi.stubGlobal("Worker", undefined);
    expect(connectImagingWorker(workerUrl)).toBeNull();
    expect(getImagingQueueSize()).toBe(8);
  });
});
