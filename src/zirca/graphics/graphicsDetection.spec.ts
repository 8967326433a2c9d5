/*
 * Pins down the arithmetic of cropping and resizing, the choice of image types, and how types set
 * by a host take the place of the platform's. The sizes are plain calculations, while the other
 * cases need a browser with a document and a WebP encoder. Custom types live in module state that
 * all the tests share, so the tests that set them reset them afterwards.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { IllegalArgumentError, UnsupportedOperationError } from "../errors";
import { Dimension } from "../math/Dimension";
import {
  getImageExtension,
  getImageSize,
  getImageType,
  hasImage,
  type ImageOptions,
  isCanvas,
  isCanvasImageSource,
  isImage,
  resetCanvasFactory,
  resetCustomImageType,
  resolveCropOptions,
  resolveResizeOptions,
  setCanvasFactory,
  setCustomImageType,
} from "./graphicsDetection";

describe("the size of a 400 x 200 source", () => {
  const source = new Dimension(400, 200);

  // An area gives the scale as a square root: 20000 of 80000 pixels is a quarter, so each side is
  // halved. With 320000 the scale is 2, which "max" refuses because it never enlarges and "min"
  // accepts. In the last case the box of 1000 changes nothing, and the area limit alone shrinks
  // the result to 200x100.
  it.each<[ImageOptions, string]>([
    [{}, "400x200"],
    [{ resizeWidth: 100 }, "100x50"],
    [{ resizeWidth: 0, resizeHeight: 50 }, "100x50"],
    [{ resizeWidth: 800 }, "400x200"],
    [{ resizeWidth: 300, resizeHeight: 300 }, "300x150"],
    [{ resizeWidth: 300, resizeHeight: 300, resizeMode: "min" }, "600x300"],
    [{ resizeWidth: 800, resizeMode: "exact" }, "800x400"],
    [{ resizeWidth: 70, resizeHeight: 70, resizeMode: "exact" }, "70x70"],
    [{ resizeArea: 20000 }, "200x100"],
    [{ resizeArea: 320000 }, "400x200"],
    [{ resizeArea: 320000, resizeMode: "min" }, "800x400"],
    [{ resizeWidth: 1000, resizeHeight: 1000, resizeArea: 20000 }, "200x100"],
  ])("with %o is %s", (options, expected) => {
    expect(String(resolveResizeOptions(options, source))).toBe(expected);
  });

  it("is rounded only when something resizes it", () => {
    const fractional = new Dimension(10.5, 3.2);
    // The source is narrower than 100 and keeps its size, yet it is still rounded. Empty options
    // return the source size before any rounding.
    expect(String(resolveResizeOptions({ resizeWidth: 100 }, fractional))).toBe("11x3");
    expect(String(resolveResizeOptions({}, fractional))).toBe("10.5x3.2");
  });
});

// Each side is taken as two edges, put in order and then clamped. A cropX of 50 with width -20
// spans 30 to 50; a cropX of 120 lies past the right edge, so both edges clamp to 100 and the
// width is 0.
it.each<[ImageOptions, string]>([
  [{}, "100x80 0 0"],
  [{ cropX: 10, cropY: 20 }, "90x60 10 20"],
  [{ cropX: 50, cropWidth: -20 }, "20x80 30 0"],
  [{ cropX: -10, cropWidth: 50 }, "40x80 0 0"],
  [{ cropX: 120 }, "0x80 100 0"],
])("the crop %o of 100 x 80 is %s", (options, expected) => {
  expect(String(resolveCropOptions(options, new Dimension(100, 80)))).toBe(expected);
});

describe("image types", () => {
  it("prefer WebP where it can be encoded, and find out once", async () => {
    // The query makes it a copy of our own, which has not tried yet.
    const fresh: typeof import("./encoders") = await import("./encoders?new" as string);
    const { hasWebPEncoder, resolveImageMimeType } = fresh;
    // Two questions but one encoding, because the first answer is kept in the module.
    const encode = vi.spyOn(HTMLCanvasElement.prototype, "toDataURL");
    expect([hasWebPEncoder(), hasWebPEncoder()]).toEqual([true, true]);
    expect(encode).toHaveBeenCalledOnce();
    expect(resolveImageMimeType("image/webp+jpeg")).toBe("image/webp");
    expect(resolveImageMimeType("")).toBeUndefined();
  });

  it("have extensions", () => {
    expect(["image/jpeg", "image/webp+png"].map(getImageExtension)).toEqual(["jpeg", "webp"]);
    expect(() => getImageExtension("image/svg+xml")).toThrow(
      new IllegalArgumentError("No extension known for image mime type 'image/svg+xml'"),
    );
  });
});

describe("types that the host brings", () => {
  // Without this a custom type would stay in force for the tests that follow.
  afterEach(() => {
    vi.unstubAllGlobals();
    resetCustomImageType();
    resetCanvasFactory();
  });

  it("replace those of the platform", () => {
    class HostImage {}
    setCustomImageType(HostImage as unknown as new () => HTMLImageElement);
    // The custom type replaces the platform's instead of joining it, so a real image element no
    // longer counts as an image.
    expect([isImage(new Image()), isImage(new HostImage())]).toEqual([false, true]);
    // With the global gone only the custom type can answer, and once that is reset nothing is left
    // to find.
    vi.stubGlobal("HTMLImageElement", undefined);
    expect(hasImage()).toBe(true);
    resetCustomImageType();
    expect(hasImage()).toBe(false);
    expect(getImageType).toThrow(new UnsupportedOperationError("No image implementation found"));
  });

  it("are taken from what a factory makes", () => {
    class HostCanvas {
      /**
       * A real context is needed here, because setCanvasFactory also reads the classes of the
       * context and of its image data.
       */
      getContext = () => document.createElement("canvas").getContext("2d");
    }
    setCanvasFactory(() => new HostCanvas() as unknown as HTMLCanvasElement);
    expect(isCanvas(document.createElement("canvas"))).toBe(false);
    expect(isCanvas(new HostCanvas())).toBe(true);
  });
});

it("measures an SVG image in pixels", () => {
  const image = document.createElementNS("http://www.w3.org/2000/svg", "image");
  // An inch is 96 CSS pixels, and a length without a unit already counts as pixels.
  image.setAttribute("width", "1in");
  image.setAttribute("height", "10");
  expect(String(getImageSize(image))).toBe("96x10");
  expect([image, new ImageData(1, 1), null].map(isCanvasImageSource)).toEqual([true, false, false]);
});
