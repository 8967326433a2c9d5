import { afterEach, describe, expect, it, vi } from "vitest";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { Bytes } from "./Bytes";
import { JPEGImage } from "./jpeg/JPEGImage";
import { workerFunctions } from "./workerFunctions";

const { decodeImage, encodeImage, optimizeJPEG, orientImage, resizeImage } = workerFunctions;

/** Pixels that all differ from each other. */
function createPixels(width: number, height: number): ImageData {
  const imageData = new ImageData(width, height);
  new Uint32Array(imageData.data.buffer).forEach((_, i, words) => {
    words[i] = 0xff000000 + i * 0x010305;
  });
  return imageData;
}

const toWords = ({ data }: ImageData) => new Uint32Array(data.buffer);

const encode = (width: number, height: number, type = "image/png", quality?: number) =>
  encodeImage(createPixels(width, height), { encoderType: type, encoderOptions: quality });

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

describe("turning pixels", () => {
  it.each([2, 3, 4, 5, 6, 7, 8])("puts each where the orientation %d shows it", async (value) => {
    const [width, height] = [5, 3];
    const source = createPixels(width, height);
    const turned = await orientImage(source, value);
    const transform = ExifOrientation.toTransform(value, width, height);
    const { m00, m01, m10, m11, dx, dy } = transform;
    for (let y = 0; y < height; y++) {
      for (let x = 0; x < width; x++) {
        const [cx, cy] = [x + 0.5, y + 0.5];
        const column = Math.floor(m00 * cx + m10 * cy + dx);
        const row = Math.floor(m01 * cx + m11 * cy + dy);
        expect(toWords(turned)[row * turned.width + column]).toBe(toWords(source)[y * width + x]);
      }
    }
  });

  it("leaves upright images alone", async () => {
    const source = createPixels(2, 1);
    expect(await orientImage(source, ExifOrientation.NORMAL)).toBe(source);
    expect(await orientImage(source, ExifOrientation.UNDEFINED)).toBe(source);
    expect(toWords(await orientImage(source, 9 as ExifOrientation))).toEqual(toWords(source));
  });
});

describe("decoding", () => {
  it("crops and resizes the stored image, and turns it last", async () => {
    const image = await decodeImage(await encode(4, 2), {
      width: 4,
      height: 2,
      cropX: 2,
      cropWidth: 2,
      resizeWidth: 2,
      orientation: ExifOrientation.ROTATE_90,
    });
    const stored = toWords(createPixels(4, 2));
    expect([...toWords(image)]).toEqual([stored[6], stored[2], stored[7], stored[3]]);
  });

  it("crops by the stored size when the result is made smaller", async () => {
    const canvas = new OffscreenCanvas(400, 200);
    const context = canvas.getContext("2d")!;
    context.fillStyle = "#f00";
    context.fillRect(300, 0, 100, 200);
    const data = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
    const size = { width: 400, height: 200 };
    const image = await decodeImage(data, { ...size, cropX: 300, resizeWidth: 10 });
    expect([image.width, image.height]).toEqual([10, 20]);
    expect([...image.data.subarray(0, 4)]).toEqual([255, 0, 0, 255]);
  });
});

describe("encoding", () => {
  it("works without offscreen canvases", async () => {
    vi.stubGlobal("OffscreenCanvas", undefined);
    const data = await encode(3, 2);
    vi.unstubAllGlobals();
    expect(toWords(await decodeImage(data))).toEqual(toWords(createPixels(3, 2)));
  });

  it("makes another size of another kind", async () => {
    const options = { resizeWidth: 20, encoderType: "image/jpeg" };
    const image = new JPEGImage(await resizeImage(await encode(40, 30), options));
    expect([image.getWidth(), image.getHeight()]).toEqual([20, 15]);
  });
});

describe("optimizing a JPEG file", () => {
  const createPhoto = () => encode(80, 60, "image/jpeg", 1);

  it.each([
    ["a fixed quality without fewer pixels", { compressionQuality: 0.1 }],
    [
      "a fixed quality and a larger result",
      { compressionQuality: 1, resizeMode: "exact", resizeWidth: 400, resizeHeight: 400 },
    ],
    ["another size than the file tells", { originalWidth: 60, originalHeight: 80 }],
  ] as const)("gives nothing with %s", async (_, options) => {
    expect(await optimizeJPEG(await createPhoto(), options)).toBeNull();
  });

  it("doesn't decode a photo that would keep its pixels and get a fixed quality", async () => {
    const photo = await createPhoto();
    const decode = vi.spyOn(window, "createImageBitmap");
    const size = { originalWidth: 80, originalHeight: 60 };
    const options = { ...size, compressionQuality: 0.1, resizeWidth: 80 };
    expect(await optimizeJPEG(photo, options)).toBeNull();
    expect(decode).not.toHaveBeenCalled();
  });

  it.each([
    ["black photo when the platform refuses a canvas", "drawImage", () => {}],
    [
      "photo of noise when the browser hides what is drawn",
      "getImageData",
      (_x: number, _y: number, width: number, height: number) => {
        const pixels = new ImageData(width, height);
        // By chance, all may be nearly opaque.
        pixels.data.fill(200);
        return pixels;
      },
    ],
  ] as const)("fails rather than giving a %s", async (_, method, answer) => {
    const photo = await createPhoto();
    vi.spyOn(OffscreenCanvasRenderingContext2D.prototype, method).mockImplementation(
      answer as never,
    );
    const close = vi.spyOn(ImageBitmap.prototype, "close");
    await expect(optimizeJPEG(photo, { resizeWidth: 40 })).rejects.toThrow("blank");
    // The photo's and its copy's.
    expect(close).toHaveBeenCalledTimes(2);
  });

  it("makes a photo as small as a pixel", async () => {
    const options = { compressionQuality: 0.5, resizeWidth: 1, resizeHeight: 1 };
    const copy = new JPEGImage((await optimizeJPEG(await createPhoto(), options))!);
    expect([copy.getWidth(), copy.getHeight()]).toEqual([1, 1]);
  });

  it("gives nothing without bitmaps", async () => {
    const photo = await createPhoto();
    vi.stubGlobal("ImageBitmap", undefined);
    expect(await optimizeJPEG(photo)).toBeNull();
  });

  it("uses the fixed quality for fewer pixels, else searches for one", async () => {
    const photo = await createPhoto();
    const qualityOf = (data: Bytes | null) => new JPEGImage(data!).getQuality();
    const resized = await optimizeJPEG(photo, { compressionQuality: 0.5, resizeWidth: 40 });
    expect(qualityOf(resized)).toBe(0.5);
    const onProgress = vi.fn();
    const found = await optimizeJPEG(photo, { jpegMax: 70, onProgress });
    expect(qualityOf(found)).toBeGreaterThanOrEqual(0.6);
    expect(qualityOf(found)).toBeLessThanOrEqual(0.7);
    expect(onProgress).toHaveBeenCalledWith(
      expect.objectContaining({ originalSize: photo.length }),
    );
  });
});
