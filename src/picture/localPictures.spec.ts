import { afterEach, describe, expect, it, vi } from "vitest";
import { fromUTF8 } from "@/zirca/string";
import { AbstractBlobPicture } from "./AbstractBlobPicture";
import { Html5Picture } from "./Html5Picture";
import { LocalPicture } from "./LocalPicture";
import { MacContainerPicture } from "./MacContainerPicture";
import { Picture } from "./Picture";
import { createImageFile, describeImage } from "./testing/imageFiles";

afterEach(() => vi.restoreAllMocks());

const encodeBase64 = async (file: File) =>
  btoa(String.fromCharCode(...new Uint8Array(await file.arrayBuffer())));

describe("a file of the device", () => {
  const upright = "red green blue black";
  const turned = "black red green blue";

  it.each([
    ["image/jpeg", 0, `80x60 ${upright}`, `80x60 ${upright}`],
    ["image/jpeg", 6, `60x80 ${turned}`, `80x60 ${upright}`],
    ["image/jpeg", 3, "80x60 blue black red green", `80x60 ${upright}`],
    ["image/png", 6, `60x80 ${turned}`, `60x80 ${turned}`],
    ["image/webp", 0, `80x60 ${upright}`, `80x60 ${upright}`],
  ])("%s with orientation %i is shown upright", async (type, orientation, displayed, stored) => {
    const file = await createImageFile(type, 80, 60, orientation);
    const text = await encodeBase64(file);
    const picked = await Html5Picture.create(file);
    const pictures: AbstractBlobPicture[] = [picked, picked.clone()];
    if (type !== "image/webp") {
      const { name, size, lastModified } = file;
      const record = { name, size, lastModified, type, path: "/a" };
      pictures.push(await MacContainerPicture.create(record, async () => text));
    }
    for (const picture of pictures) {
      const size = `${picture.getWidth()}x${picture.getHeight()}`;
      expect(displayed).toMatch(size);
      expect(describeImage(await picture.loadImage(80))).toBe(displayed);
      expect(describeImage(await picture.loadImage(80, { untransformed: true }))).toBe(stored);
      expect(picture.getCreationDate()).toEqual(new Date(1000));
    }
  });

  it("gives small images upright too, and reads no more than three files at a time", async () => {
    const picture = await Html5Picture.create(await createImageFile("image/jpeg", 640, 480, 6));
    const file = picture.getFile();
    let [done, most] = [0, 0];
    const getBlob = vi.spyOn(picture, "getBlob").mockImplementation(async () => {
      most = Math.max(most, getBlob.mock.calls.length - done);
      return file;
    });
    const load = () => picture.loadImage(80).finally(() => done++);
    for (const image of await Promise.all(Array.from({ length: 9 }, load))) {
      expect(describeImage(image)).toBe(`60x80 ${turned}`);
    }
    // The caller hears of an image a moment after its place has gone to the next.
    expect(most).toBeLessThanOrEqual(4);
  });

  it("is shown as far as it goes when it was cut off", async () => {
    const whole = await createImageFile("image/jpeg", 640, 480, 6);
    const file = new File([whole.slice(0, 0.6 * whole.size)], "a.jpg", { type: whole.type });
    const picture = await Html5Picture.create(file);
    expect([picture.isCutOff(), (await Html5Picture.create(whole)).isCutOff()]).toEqual([
      true,
      false,
    ]);
    for (const size of [80, 640]) {
      const image = await picture.loadImage(size, { untransformed: true });
      expect(describeImage(image)).toMatch(`${size}x${0.75 * size} red green`);
    }
  });

  it("is taken when only its scan is damaged", async () => {
    const whole = await createImageFile("image/jpeg", 640, 480);
    const bytes = new Uint8Array(await whole.arrayBuffer());
    // Reads as a segment behind whose end no other begins.
    bytes.set([0xff, 0x45, 0, 9], bytes.length >> 1);
    const picture = await Html5Picture.create(new File([bytes], "a.jpg", { type: whole.type }));
    expect([picture.getWidth(), picture.isCutOff()]).toEqual([640, false]);
  });

  it("is turned upright also when its EXIF data names more than there is", async () => {
    const whole = await createImageFile("image/png", 80, 60, 6);
    const bytes = new Uint8Array(await whole.arrayBuffer());
    const start = bytes.findIndex((_, offset) => fromUTF8(bytes, offset, 4) === "eXIf");
    // Where the next directory begins.
    bytes.fill(9, start + bytes[start - 1], start + bytes[start - 1] + 4);
    const picture = await Html5Picture.create(new File([bytes], "a.png", { type: whole.type }));
    expect(describeImage(await picture.loadImage(80))).toBe(`60x80 ${turned}`);
  });

  it.each([0, 16_000])("is refused when it claims %i pixels a side", async (side) => {
    const bytes = await (await createImageFile("image/png")).arrayBuffer();
    for (const offset of [16, 20]) new DataView(bytes).setUint32(offset, side);
    const file = new File([bytes], "a.png", { type: "image/png" });
    await expect(Html5Picture.create(file)).rejects.toThrow("'a.png' can't be used");
  });

  it("is known by its content, or else by the file object", async () => {
    const [file, copy] = [await createImageFile("image/png"), await createImageFile("image/png")];
    const getId = async (source: File, skipHash = false) =>
      (await Html5Picture.create(source, { skipHash })).getId();
    expect(await getId(file)).toMatch(/^[0-9a-f]{64}$/);
    expect(await getId(copy)).toBe(await getId(file));
    expect(await getId(file, true)).toBe(await getId(file, true));
    expect(await getId(copy, true)).not.toBe(await getId(file, true));
    expect(await LocalPicture.createHash(new Uint8Array())).toMatch(/^e3b0c44298fc1c149afbf4c8/);
  });

  it("can't be stored", async () => {
    const picture = await Html5Picture.create(await createImageFile("image/png"));
    expect(() => picture.toJSON()).toThrow("Blob pictures can't be serialized");
    expect(() => Picture.fromJSON({ type: "html5" })).toThrow(
      "HTML 5 pictures can't be deserialized",
    );
    expect(() => Picture.fromJSON({} as never)).toThrow("Unknown picture type: undefined");
  });

  it("gets smaller for its upload", async () => {
    vi.spyOn(console, "log").mockImplementation(() => {});
    const picture = await Html5Picture.create(await createImageFile("image/jpeg", 800, 600, 6));
    const changes = vi.fn();
    picture.onChange.connect(changes);
    await picture.optimize({ resizeWidth: 400, resizeHeight: 400 });
    const optimized = await Html5Picture.create(picture.getFile());
    expect([optimized.getWidth(), optimized.getHeight()]).toEqual([300, 400]);
    expect([picture.getWidth(), changes.mock.calls.length]).toEqual([600, 1]);
  });
});

it.each([
  [1000, 800, [64, 128, 256, 512, 1000]],
  [5000, 3000, [64, 128, 256, 512, 1024, 2048]],
  [50, 40, [50]],
])("a picture of %i × %i pixels comes in the sizes %j", (width, height, sizes) => {
  const picture = new MacContainerPicture("", 1, width, height, new Date(), 0, "image/png", "");
  expect(picture.getThumbnailSizes()).toEqual(sizes);
});
