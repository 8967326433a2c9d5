/*
 * Checks in a real browser environment how images, canvases, pixels, blobs and bytes are turned
 * into one another. Most tests draw a few pure colours, send them through one or more conversions
 * and compare the colours or the size that come out. The helpers at the top make such pictures and
 * read them back, so the expectations can be short lists of colours or texts such as "5x10". Tests
 * that replace a global, a console method or the image type put it back, since later tests rely on
 * the platform's own.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { Cancel, CancelToken } from "./async";
import { decodeBase64, encodeBase64 } from "./base64";
import { IllegalArgumentError, UnsupportedOperationError } from "./errors";
import {
  createCanvas,
  createCanvasContext2D,
  createImage,
  createImageBitmapLike,
  createImageBlob,
  createImageData,
  getImageSize,
  hasImageExifOrientationCorrection,
  type ImageSource,
  loadImage,
  loadImageFromUrl,
  resetCustomImageType,
  setCustomImageType,
  waitForImage,
} from "./graphics";
import { exifOrientationTestImage } from "./graphics/exifOrientationTestImage";
import { ExifOrientation } from "./math/ExifOrientation";

/**
 * Each channel is either 00 or ff, so the rounding in colorsOf gives back exactly these texts.
 */
const RED = "#ff0000";
const GREEN = "#00ff00";
const BLUE = "#0000ff";
const WHITE = "#ffffff";

/** A canvas of one colour a row of 10 pixels, 10 pixels wide. */
function striped(...colors: string[]): HTMLCanvasElement {
  const context = createCanvasContext2D(10, 10 * colors.length);
  colors.forEach((color, index) => {
    context.fillStyle = color;
    context.fillRect(0, 10 * index, 10, 10);
  });
  return context.canvas;
}

/** The colours of the pixels, rounded so that a JPEG's small errors don't show. */
function colorsOf(source: ImageSource): string[] {
  // Pixels are four bytes each, of which the fourth, alpha, is left out. A pixel of 250, 3, 9
  // becomes "ff0000".
  const { data } = createImageData(source);
  return Array.from({ length: data.length / 4 }, (_, pixel) =>
    Array.from(data.subarray(pixel * 4, pixel * 4 + 3), (value) =>
      value > 128 ? "ff" : "00",
    ).join(""),
  ).map((color) => `#${color}`);
}

/**
 * The text is width, then height: a 10 by 30 canvas gives "10x30".
 */
const sizeOf = (source: ImageSource | ImageData) => String(getImageSize(source));

/** The 2 x 2 test image with another orientation. */
function photo(orientation: number): Uint8Array<ArrayBuffer> {
  // The test image is a data URL, so decoding starts after its comma.
  const bytes = decodeBase64(exifOrientationTestImage, exifOrientationTestImage.indexOf(",") + 1);
  bytes[49] = orientation;
  return bytes;
}

describe("a photo with an EXIF orientation", () => {
  // Row by row: red and green above, blue and white below. Four different corners tell all eight
  // orientations apart.
  const stored = [RED, GREEN, BLUE, WHITE];

  // The transform has to be set before drawing, as it only affects what is drawn afterwards. The
  // canvas can stay 2 x 2 because a quarter turn of a square keeps its size.
  function turn(image: ImageSource, orientation: ExifOrientation): HTMLCanvasElement {
    const context = createCanvasContext2D(2, 2);
    ExifOrientation.toTransform(orientation, getImageSize(image)).apply(context);
    context.drawImage(image, 0, 0);
    return context.canvas;
  }

  it.each([1, 2, 3, 4, 5, 6, 7, 8])(
    "of %d comes out as stored, and upright once turned by it",
    async (orientation) => {
      const bytes = photo(orientation);
      const images = [
        await loadImage(new Blob([bytes], { type: "image/jpeg" })),
        await loadImage(bytes.buffer),
        await createImageBitmapLike(bytes),
        createCanvas(await loadImage(bytes)),
      ];
      // A URL is all that the platform needs to turn a picture by itself.
      const upright = await loadImage(`data:image/jpeg;base64,${encodeBase64(bytes)}`);
      // Whichever way the bytes came in, the pixels must be unturned. If one way had already
      // turned them, turning them here would do it twice.
      for (const image of images) {
        expect(colorsOf(image)).toEqual(stored);
        expect(colorsOf(turn(image, orientation))).toEqual(colorsOf(upright));
      }
      // Loading must leave the caller's bytes as they were.
      expect(bytes).toEqual(photo(orientation));
    },
  );

  it("is turned by the platform alone when it is loaded from an address", async () => {
    expect(await hasImageExifOrientationCorrection()).toBe(true);
    // Compared with the stored order, red and white have changed places while green and blue
    // stayed: the picture is mirrored at the diagonal from top right to bottom left.
    expect(colorsOf(await loadImage(exifOrientationTestImage))).toEqual([WHITE, GREEN, BLUE, RED]);
  });

  it("is shown although its EXIF data is damaged", async () => {
    // The spy keeps the output quiet and counts: each of the two loads below warns once, yet still
    // gives its picture.
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const bytes = photo(6);
    bytes[37] = 200; // The directory lies beyond the end of its segment.
    expect(sizeOf(await loadImage(bytes))).toBe("2x2");
    expect(sizeOf(await createImageBitmapLike(bytes))).toBe("2x2");
    expect(warn).toHaveBeenCalledTimes(2);
    warn.mockRestore();
  });
});

describe("copies", () => {
  const flag = striped(RED, WHITE, BLUE);

  it("are cropped, then resized, then encoded", async () => {
    // The crop keeps the white and the blue stripe, 10 x 20. Halving the width to 5 then halves
    // the height to 10, so the first pixel is white and the last one blue.
    const options = { cropY: 10, cropHeight: 20, resizeWidth: 5, encoderType: "image/jpeg" };
    const blob = await createImageBlob(flag, options);
    expect(blob.type).toBe("image/jpeg");
    const image = await loadImage(blob);
    expect(sizeOf(image)).toBe("5x10");
    expect([colorsOf(image)[0], colorsOf(image).at(-1)]).toEqual([WHITE, BLUE]);
    expect((await loadImage(flag, options)).src).toMatch(/^data:image\/jpeg/);
  });

  it("are made when a resize brings a crop back to the canvas's size", () => {
    // The crop is the blue 10 x 10 stripe, stretched to 10 x 30. That equals the size of the flag,
    // so comparing sizes alone would return the flag itself, with red on top.
    const data = createImageData(flag, {
      cropY: 20,
      resizeWidth: 10,
      resizeHeight: 30,
      resizeMode: "exact",
      resizeQuality: "pixelated",
    });
    expect([data.width, data.height, ...data.data.subarray(0, 3)]).toEqual([10, 30, 0, 0, 255]);
  });

  it("of pixels are cropped but not resized", async () => {
    const pixels = createImageData(flag);
    expect(sizeOf(await loadImage(pixels, { resizeWidth: 5 }))).toBe("10x30");
    // With no crop width or height given, the crop reaches to the far edges: 10 - 2 = 8 wide and
    // 30 - 20 = 10 high.
    const cropped = createCanvas(pixels, { cropX: 2, cropY: 20 });
    expect([sizeOf(cropped), colorsOf(cropped)[0]]).toEqual(["8x10", BLUE]);
  });

  it("keep hard edges when pixelated", () => {
    const small = createCanvas(flag, { resizeWidth: 1, resizeHeight: 3, resizeMode: "exact" });
    const options = { resizeHeight: 30, resizeMode: "min", resizeQuality: "pixelated" } as const;
    const large = createImageData(small, options);
    // A row has 10 pixels of 4 bytes, so 9 * 40 is the start of row 9, the last red one. Smoothing
    // would mix white into it.
    expect(Array.from(large.data.subarray(9 * 40, 9 * 40 + 3))).toEqual([255, 0, 0]);
  });

  it("can be offscreen, but not where a data URL is needed", async () => {
    expect(createCanvas(flag, { offscreen: true })).toBeInstanceOf(OffscreenCanvas);
    const offscreen = createCanvas(4, 3, { offscreen: true });
    expect(sizeOf(await loadImage(offscreen, { offscreen: true }))).toBe("4x3");
  });
});

describe("sizes as arguments", () => {
  const image = new Image(1, 1) as never;

  it("have defaults", () => {
    expect(sizeOf(createCanvas())).toBe("300x150");
    expect(sizeOf(createCanvasContext2D(50).canvas)).toBe("50x150");
    // 40 bytes are 10 pixels, which make 2 rows of 5.
    expect(sizeOf(createImageData(new Uint8ClampedArray(40), 5))).toBe("5x2");
  });

  // The casts get these calls past the overloads, so that the checks at run time are reached.
  it.each([
    [
      () => createCanvas(50 as never),
      IllegalArgumentError,
      "Expected second parameter to be a number",
    ],
    [
      () => createCanvas(image, 5 as never),
      IllegalArgumentError,
      "Expected second parameter to be an options object",
    ],
    [
      () => createCanvas("x" as never),
      IllegalArgumentError,
      "Unexpected and unhandled source for createCanvas",
    ],
    [
      () => createImageData(new ImageData(1, 1) as never),
      UnsupportedOperationError,
      "Unexpected and unhandled source type for createImageData function",
    ],
    [
      () => loadImage({} as never),
      UnsupportedOperationError,
      "Unexpected and unhandled source type for loadImage function",
    ],
  ])("are checked (%s)", (operation, type, message) => {
    // The call itself must throw. For loadImage this means that a wrong source is not reported
    // through a rejected promise.
    expect(operation).toThrow(new type(message));
  });
});

describe("loading an image", () => {
  const svg = (attributes: string) =>
    `data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' ${attributes}/>`;

  it("fails with the address", async () => {
    await expect(loadImage("data:image/png,x")).rejects.toThrow(
      "Unable to load image 'data:image/png,x'",
    );
    const broken = new Image();
    broken.src = "data:image/png,x";
    // After its error event the image will send no other, so waitForImage has to notice the
    // failure from the image's state instead of waiting.
    await new Promise((resolve) => broken.addEventListener("error", resolve));
    await expect(waitForImage(broken)).rejects.toThrow("Image is complete but has empty size");
  });

  it("stops when cancelled, and leaves a loaded image alone", async () => {
    // One token serves a load that has finished, a wait for an image without a source, and a load
    // under way. Only the last two may be rejected.
    const { token, cancel } = CancelToken.source();
    const loaded = await loadImage(svg("width='2' height='1'"), { cancelToken: token });
    const image = createImage();
    const waiting = waitForImage(image, token);
    const loading = loadImage(svg("width='3' height='1'"), { cancelToken: token });
    cancel("enough");
    await expect(loading).rejects.toEqual(new Cancel("enough"));
    await expect(waiting).rejects.toEqual(new Cancel("enough"));
    expect(sizeOf(loaded)).toBe("2x1");
  });

  it("sends credentials to other origins only", async () => {
    const setMode = vi.spyOn(HTMLImageElement.prototype, "crossOrigin", "set");
    const { token, cancel } = CancelToken.source();
    // Only the first address has another origin; the relative one and the one with the page's own
    // origin must not touch crossOrigin at all.
    const loads = ["https://elsewhere.test/a.png", "/a.png", `${location.origin}/a.png`].map(
      (url) => loadImageFromUrl(url, token),
    );
    // Cancelling ends the loads, so the test need not wait for a network answer. The mode has been
    // set by then.
    cancel();
    await Promise.allSettled(loads);
    expect(setMode.mock.calls).toEqual([["use-credentials"]]);
    setMode.mockRestore();
  });

  it("works with images that know one handler an event", async () => {
    // It has no addEventListener, only an `onload` property. The size is there at once, but the
    // event comes from a later timer, as the handler may be attached after `src` is set.
    class HostImage {
      naturalWidth = 0;
      naturalHeight = 0;
      onload?: (event: unknown) => void;
      set src(_: string) {
        this.naturalWidth = this.naturalHeight = 7;
        setTimeout(() => this.onload?.({}));
      }
      get src() {
        return "host:x";
      }
    }
    setCustomImageType(HostImage as never);
    expect(sizeOf(await loadImage("host:x"))).toBe("7x7");
  });

  // Runs even after a failed test, so that a custom image type doesn't reach the tests that
  // follow.
  afterEach(resetCustomImageType);
});

describe("createImage", () => {
  it("starts loading from any source", async () => {
    const bytes = photo(1);
    // The sources made of bytes are awaited to get their image. The images may still be loading
    // here; waitForImage below ends that.
    const images = [
      createImage(exifOrientationTestImage),
      createImage(striped(RED)),
      createImage(new ImageData(3, 4)),
      await createImage(bytes),
      await createImage(bytes.buffer),
      await createImage(Array.from(bytes)),
    ];
    const sizes = await Promise.all(images.map(async (image) => sizeOf(await waitForImage(image))));
    expect(sizes).toEqual(["2x2", "10x10", "3x4", "2x2", "2x2", "2x2"]);
  });

  it("gives an empty image without one", () => {
    expect(createImage({ crossOrigin: "anonymous" }).crossOrigin).toBe("anonymous");
    expect(createImage("").hasAttribute("src")).toBe(false);
  });
});

describe("createImageBitmapLike", () => {
  it("lets the decoder resize when the size is known", async () => {
    const blob = await createImageBlob(striped(RED, BLUE));
    const bytes = new Uint8Array(await blob.arrayBuffer());
    // The given width and height are those of the encoded picture, 10 x 20. A resize to a width of
    // 5 therefore gives 5 x 10.
    const bitmap = await createImageBitmapLike(bytes, { width: 10, height: 20, resizeWidth: 5 });
    expect([bitmap instanceof ImageBitmap, sizeOf(bitmap)]).toEqual([true, "5x10"]);
    // An existing bitmap comes back as the same object, even with a crop in the options.
    expect(await createImageBitmapLike(bitmap, { cropX: 3 })).toBe(bitmap);
  });

  it("gives image elements where there are no bitmaps", async () => {
    vi.stubGlobal("ImageBitmap", undefined);
    const image = await createImageBitmapLike(striped(RED), { cropX: 5 });
    vi.unstubAllGlobals();
    expect([image instanceof HTMLImageElement, sizeOf(image)]).toEqual([true, "10x10"]);
  });
});
