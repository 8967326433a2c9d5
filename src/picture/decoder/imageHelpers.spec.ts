/*
 * Tests the image helpers and the content summary on real image elements, so it needs an
 * environment with a working canvas. Apart from one JPEG sample, the images are drawn during the
 * tests, half red and half blue, which makes their sizes, turns and centres predictable.
 */
import { describe, expect, it } from "vitest";
import camera from "@/imaging/jpeg/samples/camera.jpg?url";
import { readSample } from "@/imaging/testing/readSample";
import { CancelToken } from "@/zirca/async";
import { createCanvasContext2D, createImageBlob, loadImage } from "@/zirca/graphics";
import { ImageContentSummary } from "./ImageContentSummary";
import {
  createImageDataUrl,
  createImageDecoder,
  orientImage,
  readImageInfo,
  resizeImage,
} from "./imageHelpers";
import { JpegImageDecoder } from "./jpeg";
import { getImageData } from "./pixels";
import { PngImageDecoder } from "./png";

/** Red to the left and blue to the right. */
async function createImage(width: number, height: number): Promise<HTMLImageElement> {
  const context = createCanvasContext2D(width, height);
  context.fillStyle = "red";
  context.fillRect(0, 0, width / 2, height);
  context.fillStyle = "blue";
  context.fillRect(width / 2, 0, width / 2, height);
  return loadImage(context.canvas);
}

const size = (image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight];

it("chooses the decoder by the first bytes", async () => {
  const webp = await createImageBlob(await createImage(40, 30), { encoderType: "image/webp" });
  // Three bytes suffice here, since the decoder is only chosen and the image is not read.
  expect(await createImageDecoder(Uint8Array.of(0xff, 0xd8, 0xff))).toBeInstanceOf(
    JpegImageDecoder,
  );
  expect(await readImageInfo(new Blob([await readSample(camera)]))).toMatchObject({ width: 24 });
  // The type "image" shows that the WebP file was left to the generic decoder, which measures it
  // by decoding.
  expect(await readImageInfo(webp)).toMatchObject({ type: "image", width: 40, height: 30 });
  // A decoder class that is named is the only one tried: there is no falling back to the generic
  // one.
  await expect(createImageDecoder(webp, PngImageDecoder)).rejects.toThrow(
    "Decoder cannot read file",
  );
});

describe("a resized image", () => {
  // In the second row the height would be 2 * 20 / 300 = 0.13; it must come out as 1, as an image
  // cannot have a side of 0. The third row already fits and keeps its size.
  it.each([
    [[400, 300], 100, [100, 75]],
    [[300, 2], 20, [20, 1]],
    [[40, 30], 40, [40, 30]],
  ])("of %j with %i pixels at most has %j", async ([width, height], limit, expected) => {
    const image = await createImage(width, height);
    expect(size(await resizeImage(image, limit))).toEqual(expected);
  });

  it("is refused when it is empty", async () => {
    const image = await createImage(40, 30);
    // The third argument asks for the result to be checked against the original; a proper copy has
    // to pass before the failing case means anything.
    expect(size(await resizeImage(image, 20, true))).toEqual([20, 15]);
    const { drawImage } = CanvasRenderingContext2D.prototype;
    // Draws nothing, and puts the real method back at its first call. So just one drawing is lost,
    // which leaves the resized canvas empty, and later ones work again.
    CanvasRenderingContext2D.prototype.drawImage = () => {
      CanvasRenderingContext2D.prototype.drawImage = drawImage;
    };
    await expect(resizeImage(image, 20, true)).rejects.toThrow(
      "Resized canvas is different from original image",
    );
  });
});

it("turns an image upright", async () => {
  const image = await createImage(400, 300);
  // Orientation 1 is upright already, so the very same element comes back, even though it exceeds
  // the limit of 10.
  expect(await orientImage(image, 1, 10)).toBe(image);
  // Orientation 6 needs a quarter turn clockwise: 400x300 becomes 300x400, and the limit of 200
  // makes that 150x200. The red left half is then on top, where the pixel at (70, 10) is read.
  const upright = await orientImage(image, 6, 200);
  expect(size(upright)).toEqual([150, 200]);
  const { data } = getImageData(upright, undefined, 70, 10, 1, 1);
  expect(Array.from(data)).toEqual([255, 0, 0, 255]);
});

it("reads a file as a data URL", async () => {
  const file = new File(["abc"], "a.txt", { type: "text/plain" });
  expect(await createImageDataUrl(file)).toBe("data:text/plain;base64,YWJj");
  const { token, cancel } = CancelToken.source();
  const reading = createImageDataUrl(file, token);
  // Cancelled in the same turn in which the reading began, before its result can arrive; the
  // reason given must come back as the message.
  cancel("closed");
  await expect(reading).rejects.toMatchObject({ message: "closed" });
});

describe("the summary of an image", () => {
  const summarize = async (width: number, height: number) =>
    ImageContentSummary.create(await createImage(width, height));

  it("is that of a smaller copy, and no other's", async () => {
    const summary = await summarize(400, 300);
    const black = ImageContentSummary.create(createCanvasContext2D(400, 300).canvas);
    expect(summary.isSimilarTo(await summarize(100, 75), true)).toBe(true);
    expect(summary.isEqualTo(summary)).toBe(true);
    expect(summary.getCauseOfDifference()).toBe("no difference found");
    // At a width of 100 the height should be 75, and 77 is beyond the one pixel of tolerance.
    expect(summary.isSimilarTo(await summarize(100, 77), true)).toBe(false);
    expect(summary.getCauseOfDifference()).toBe("Aspect Ratio");
    // Without any red, the red centre lies at 0, while in the summary it is about a quarter of the
    // width from the left.
    expect(summary.isSimilarTo(black)).toBe(false);
    expect(summary.getCauseOfDifference()).toBe("Centers of Weight");
  });

  it("reads as a text", () => {
    // The middle of the columns 0 to 3 is 1.5, or 0.375 of the width. The weight that starts at 1
    // makes it 6120 / 4081 / 4 = 0.3749, which is why the text says 0.37 and not 0.38.
    const white = new ImageData(new Uint8ClampedArray(64).fill(255), 4, 4);
    expect(`${ImageContentSummary.create(white)}`).toBe(
      "Size: 4x4; RGBA Centers of weight: (0.37,0.37) (0.37,0.37) (0.37,0.37) (0.37,0.37); " +
        "Average RGBA: 255.0,255.0,255.0,255.0",
    );
  });
});
