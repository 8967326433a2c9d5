import { afterEach, describe, expect, it, vi } from "vitest";
import { config } from "../core/config";
import { CRC32 } from "../core/crc32";
import { setMessages } from "../core/text/messages";
import { toArrayBuffer, toImage } from "./blob";
import { imageService } from "./image-service";
import { removeExifOrientation } from "./metadata/exif-orientation";
import { createExif, createJpeg, createSegment, insertSegments } from "./testing/jpeg";

/** Turned by its EXIF data, with a colour in each corner of the stored picture. */
async function createPhoto(width = 800, height = 600): Promise<File> {
  const jpeg = await createJpeg(width, height, (context) => {
    const colors = ["#d02020", "#20d020", "#2020d0", "#606060"];
    colors.forEach((color, i) => {
      context.fillStyle = color;
      context.fillRect(
        (i % 2) * (width / 2),
        Math.floor(i / 2) * (height / 2),
        width / 2,
        height / 2,
      );
    });
  });
  return insertSegments(jpeg, createSegment(0xe1, "Exif\0\0", createExif({ orientation: 6 })));
}

const getSize = (image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight];

function getColor(image: HTMLImageElement, x: number, y: number): number[] {
  const context = new OffscreenCanvas(1, 1).getContext("2d")!;
  context.drawImage(image, -x, -y);
  return [...context.getImageData(0, 0, 1, 1).data].map((value) => Math.round(value / 16));
}

afterEach(() => {
  vi.restoreAllMocks();
  config.setValue("qem.upload.picture.resize.skipSecondResize", null);
  setMessages({});
});

describe("an image for the screen", () => {
  it.each([
    ["decoded at the very size", 200, [200, 150]],
    ["scaled after decoding", 250, [250, 188]],
    ["never enlarged", 5000, [800, 600]],
    ["as it is", null, [800, 600]],
  ])("is %s and stays as stored", async (_, size, expected) => {
    const image = await imageService.createImage(await createPhoto(), size);
    expect(getSize(image)).toEqual(expected);
    expect(getColor(image, 20, 20)).toEqual([13, 2, 2, 16]);
  });

  it("of a PNG file has a white ground", async () => {
    const canvas = new OffscreenCanvas(300, 100);
    canvas.getContext("2d");
    const file = new File([await canvas.convertToBlob()], "a.png", { type: "image/png" });
    const image = await imageService.createImage(file, 150);
    expect(getSize(image)).toEqual([150, 50]);
    expect(getColor(image, 5, 5)).toEqual([16, 16, 16, 16]);
  });

  it("of a PNG file stays as stored, whatever its EXIF chunk says", async () => {
    const canvas = new OffscreenCanvas(300, 100);
    canvas.getContext("2d");
    const png = await canvas.convertToBlob();
    const content = Uint8Array.of(
      ...new TextEncoder().encode("eXIf"),
      ...createExif({ orientation: 6 }),
    );
    const chunk = Uint8Array.of(0, 0, 0, content.length - 4, ...content, 0, 0, 0, 0);
    new DataView(chunk.buffer).setUint32(
      chunk.length - 4,
      new CRC32().updateArrayBuffer(content).getChecksum(),
    );
    const file = new File([png.slice(0, 33), chunk, png.slice(33)], "a.png", { type: png.type });
    expect(getSize(await toImage(file))).toEqual([100, 300]);
    expect(getSize(await imageService.createImage(file, 150))).toEqual([150, 50]);
  });

  it("is scaled to its size also where uploads are not", async () => {
    config.setValue("qem.upload.picture.resize.skipSecondResize", true);
    expect(getSize(await imageService.createImage(await createPhoto(), 250))).toEqual([250, 188]);
  });

  it("is decoded beside the page, or on it where no worker starts", async () => {
    const instantiate = vi.spyOn(WebAssembly, "instantiate");
    await imageService.createImage(await createPhoto(), 200);
    expect(instantiate).not.toHaveBeenCalled();
    vi.spyOn(Worker.prototype, "postMessage").mockImplementation(function (this: Worker) {
      this.dispatchEvent(new Event("error"));
    });
    await imageService.createImage(await createPhoto(), 200);
    expect(instantiate).toHaveBeenCalledOnce();
  });

  const createPanorama = async () =>
    insertSegments(
      await createJpeg(500, 113, (context) => {
        context.fillStyle = "#000";
        context.fillRect(0, 57, 500, 56);
      }),
    );
  const createOddWidth = async () => {
    const exif = createExif({});
    exif.set([3, 0, 2], 56);
    const plain = await createJpeg(800, 600, (context) => context.clearRect(0, 0, 400, 300));
    return insertSegments(plain, createSegment(0xe1, "Exif\0\0", exif));
  };

  it.each([
    ["a panorama", createPanorama, 128],
    ["a small panorama", createPanorama, 64],
    ["a photo whose width is told in two numbers", createOddWidth, 200],
  ])("of %s is no reason to warn of damage", async (_, create, size) => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    expect((await imageService.createImage(await create(), size)).naturalWidth).toBe(size);
    expect(document.querySelector(".nuvel-ui-toast")).toBeNull();
  });

  it("of a ticket is no reason to warn of damage where a canvas leaves out pixels", async () => {
    const draw = CanvasRenderingContext2D.prototype.drawImage;
    vi.spyOn(CanvasRenderingContext2D.prototype, "drawImage").mockImplementation(function (
      this: CanvasRenderingContext2D,
      ...args: unknown[]
    ) {
      this.imageSmoothingQuality = "low";
      Reflect.apply(draw, this, args);
    });
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const ticket = await createJpeg(3000, 4000, (context) => {
      context.fillStyle = "#000";
      context.font = "26px monospace";
      for (let y = 52; y < 4000; y += 31) context.fillText("CAFE 12345 x2 ".repeat(16), 26, y);
    });
    await imageService.createImage(insertSegments(ticket), 128);
    expect(warn).not.toHaveBeenCalled();
  });

  it("is refused for a file that claims a vast size", async () => {
    const frame = createSegment(0xc0, "\x08\xff\xdc\xff\xdc");
    const file = insertSegments(new Blob([Uint8Array.of(0xff, 0xd8, 0xff, 0xd9)]), frame);
    await expect(imageService.createImage(file, 200)).rejects.toThrow("65500 x 65500 pixels");
  });

  it("names a file that can no longer be read", async () => {
    const folder = await navigator.storage.getDirectory();
    const handle = await folder.getFileHandle("gone.jpg", { create: true });
    await (await createPhoto()).stream().pipeTo(await handle.createWritable());
    const file = await handle.getFile();
    await folder.removeEntry("gone.jpg");
    await expect(imageService.createImage(file, 200)).rejects.toThrow(
      "Unable to open file 'gone.jpg'. Maybe it was deleted?",
    );
  });

  it("shows what there is of files that were cut off, and one toast names them all", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    setMessages({ "nuvel.io.thumbnailLoadingWarning": "{0}" });
    const photo = await createPhoto();
    for (const name of ["a.jpg", "b.jpg"]) {
      const file = new File([photo.slice(0, photo.size * 0.7)], name, { type: photo.type });
      const image = await imageService.createImage(file, 200);
      expect(getSize(image)).toEqual([200, 150]);
      expect(getColor(image, 20, 20)).toEqual([13, 2, 2, 16]);
    }
    expect(warn).toHaveBeenCalled();
    const toasts = [...document.querySelectorAll(".nuvel-ui-toast")];
    expect(toasts.map((toast) => toast.textContent)).toEqual(["a.jpg, b.jpg"]);
  });
});

describe("a file for the upload", () => {
  it("is smaller and keeps the metadata", async () => {
    const photo = await createPhoto();
    const file = await imageService.resizeImageBlob(photo, 250, 0.9);
    const metaData = await imageService.readMetaData(file);
    expect(metaData.getDimension()?.toObject()).toEqual({ width: 250, height: 188 });
    expect(metaData.getOrientation()).toBe(6);
    expect(getSize(await toImage(file))).toEqual([188, 250]);
  });

  it("stays as it is when nothing would be gained or too much decoded", async () => {
    const photo = await createPhoto();
    const png = new File(["..."], "a.png", { type: "image/png" });
    expect(await imageService.resizeImageBlob(photo, 790)).toBe(photo);
    expect(await imageService.resizeImageBlob(photo, 400, 0.9, 400 * 300)).toBe(photo);
    expect(await imageService.resizeImageBlob(png, 10)).toBe(png);
  });

  it.each([
    ["black", "BLACK_IMAGE"],
    ["yellow", "CANVAS_ERROR"],
  ])("stays as it is when scaling leaves it %s", async (color, code) => {
    const photo = await createPhoto();
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    vi.spyOn(CanvasRenderingContext2D.prototype, "drawImage").mockImplementation(function (
      this: CanvasRenderingContext2D,
    ) {
      this.fillStyle = color;
      this.fillRect(0, 0, 1000, 1000);
    });
    expect(await imageService.resizeImageBlob(photo, 250)).toBe(photo);
    expect(log).toHaveBeenCalledOnce();
    expect(warn.mock.calls[0]?.[1]).toBe(`VRX_RESIZE_BEFORE_UPLOAD_${code}`);
  });

  it("stays as it is when it is damaged, after a second try", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const photo = await createPhoto();
    const file = new File([photo.slice(0, photo.size * 0.7)], "a.jpg", { type: photo.type });
    expect(await imageService.resizeImageBlob(file, 200)).toBe(file);
    const codes = warn.mock.calls
      .map(([, code]) => code)
      .filter((code) => /^VRX/.test(String(code)));
    expect(codes).toEqual([
      "VRX_RESIZE_BEFORE_UPLOAD_INCOMPLETE_IMAGE_RETRY",
      "VRX_RESIZE_BEFORE_UPLOAD_INCOMPLETE_IMAGE",
    ]);
  });
});

describe("the EXIF orientation", () => {
  it.each([
    ["of a turned picture", { orientation: 6 }, true],
    ["in big-endian data", { orientation: 8, bigEndian: true }, true],
    ["of an upright picture", { orientation: 1 }, false],
  ])("%s is neutral afterwards", async (_, values, hasChanged) => {
    const exif = (orientation = 1) =>
      createSegment(0xe1, "Exif\0\0", createExif({ ...values, orientation }));
    const jpeg = await createJpeg(4, 3);
    const fill = Uint8Array.of(0xff);
    const toBytes = async (segment: Uint8Array<ArrayBuffer>) =>
      new Uint8Array(await toArrayBuffer(insertSegments(jpeg, fill, segment)));
    const bytes = await toBytes(exif(values.orientation));
    expect(removeExifOrientation(bytes)).toBe(hasChanged);
    expect(bytes).toEqual(await toBytes(exif()));
    expect(removeExifOrientation(bytes)).toBe(false);
  });

  it("is only looked for in JPEG data", () => {
    expect(removeExifOrientation(Uint8Array.of(0x89, 0x50, 0x4e, 0x47))).toBe(false);
  });
});
