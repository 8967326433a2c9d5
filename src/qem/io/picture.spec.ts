import { beforeEach, describe, expect, it, vi } from "vitest";
import { Dimension, Rectangle } from "@/nuvel/core/geometry";
import { Picture as AnyPicture } from "@/nuvel/io/files";
import { setBaseUrl } from "../core/urls";
import { PictureLocation } from "../records/pictures";
import { Cropping } from "./cropping";
import { Picture, type PictureRecord } from "./picture";
import { PictureTransformations } from "./transformations";

const record = (members: Partial<PictureRecord> = {}): PictureRecord => ({
  id: "17",
  location: PictureLocation.SERVER,
  title: "beach.jpg",
  fileSize: 1000,
  lastModified: 1234,
  logicalSize: { width: 4000, height: 3000 },
  mimeType: "image/jpeg",
  url: "https://shop.example/pic/17",
  ...members,
});
const picture = (members?: Partial<PictureRecord>) => Picture.fromObject(record(members));
const operations = (imageOperation: string) => ({
  transformations: { imageOperation, physicalSize: { width: 4000, height: 3000 } },
});

beforeEach(() => setBaseUrl("https://shop.example/"));

describe("the address of a picture", () => {
  it.each([
    ["without operations", {}, "/pic/17/300x300"],
    ["with a filter", operations("filter=sepia"), "/pic/17/300x300@filter%3Dsepia"],
    [
      "below the server's pictures",
      { url: "https://shop.example/qem/picture/a", ...operations("a=é€") },
      "/qem/picture/a?size=300x300&transformations=a%3D%E9%u20AC",
    ],
  ])("%s", (_, members, path) => {
    expect(picture(members).getAbsoluteUrl(300)).toBe(`https://shop.example${path}`);
  });

  it("keeps places for sizes that are still unknown", () => {
    expect(picture().getAbsoluteUrl()).toBe("https://shop.example/pic/17/%WIDTH%x%HEIGHT%");
    expect(picture().getAbsoluteUrl(299.5, 200)).toContain("/300x200");
  });

  it("leads to a thumbnail that is large enough, and never changes at other stores", () => {
    const url = "https://store.example/a.jpg";
    const thumbnails = [{ size: 320, url: "https://store.example/small.jpg" }];
    const remote = picture({ location: PictureLocation.REMOTE, url, thumbnails });
    expect(remote.getAbsoluteUrl(320, 200)).toBe("https://store.example/small.jpg");
    expect(remote.getAbsoluteUrl(400)).toBe(url);
  });

  it.each([
    [
      "https://shop.example/",
      "https://old.example/20240101/v3/pic/1",
      "https://shop.example/pic/1",
    ],
    ["https://shop.example/", "http://old.example:8080/pic/1", "https://shop.example/pic/1"],
    [
      "https://shop.example/photo/",
      "https://shop.example/photo/v3/pic/1",
      "https://shop.example/photo/pic/1",
    ],
  ])("points to the server %s", (baseUrl, url, expected) => {
    setBaseUrl(baseUrl);
    expect(picture({ url }).getUrl()).toBe(expected);
  });
});

describe("a stored picture", () => {
  it("comes back equal from both forms, with its orientation from one", () => {
    const original = picture({ orientation: 6, groupId: "g", ...operations("filter=grayscale") });
    const revived = AnyPicture.fromObject(
      JSON.parse(JSON.stringify(original.toObject())),
    ) as Picture;
    expect(revived.equals(original)).toBe(true);
    expect(revived.getOrientation()).toBe(6);
    const json = JSON.parse(JSON.stringify(original));
    expect(json).toMatchObject({ jsonClassName: "qem.io.Picture", width: 4000, height: 3000 });
    expect(Picture.fromJSON(json).equals(original)).toBe(true);
    expect(json).not.toHaveProperty("orientation");
    expect(picture({ orientation: 0 }).toObject()).not.toHaveProperty("orientation");
  });

  it.each([
    ["location", "Data does not describe a valid QEM picture"],
    ["title", "title must be set"],
    ["mimeType", "mimeType must be set"],
  ])("needs its %s", (name, message) => {
    expect(() => picture({ [name]: undefined })).toThrow(message);
  });

  it("is copied with a time and operations of its own", () => {
    vi.spyOn(Date, "now").mockReturnValue(9999);
    const original = picture({ url: "https://shop.example/pic/17/1234" });
    const copy = original.clone();
    vi.restoreAllMocks();
    expect(copy.getUrl()).toBe("https://shop.example/pic/17/9999");
    copy.getTransformations().setColorMode(PictureTransformations.COLORMODE_SEPIA);
    expect(original.getAbsoluteUrl(10)).not.toContain("@");
  });
});

describe("the operations of a picture", () => {
  const { COLORMODE_CUSTOM, COLORMODE_GRAYSCALE, COLORMODE_NORMAL, COLORMODE_SEPIA } =
    PictureTransformations;
  const parse = (text: string) => new PictureTransformations(text, new Dimension(4, 3));

  it("are read with their parameters, the first of equal ones", () => {
    expect(parse("filter=adjusthsb,hue=0,hue=5,fast&flip").decompile()).toEqual([
      { name: "filter", value: "adjusthsb", params: { hue: "0", fast: null } },
      { name: "flip", value: null, params: {} },
    ]);
  });

  it.each([
    ["filter=adjusthsb,hue=-1.0", COLORMODE_NORMAL],
    ["filter=adjusthsb,hue=0.3", COLORMODE_CUSTOM],
    ["filter=grayscale&filter=sepia", COLORMODE_SEPIA],
  ])("%s make the colours %s", (text, mode) => {
    expect(parse(text).getColorMode()).toBe(mode);
  });

  it("follow the colour mode and tell of each change once", () => {
    const transformations = parse("filter=adjusthsb,hue=-1.0,saturation=2");
    const listener = vi.fn();
    transformations.onChanged().add(listener);
    const texts = [COLORMODE_CUSTOM, COLORMODE_GRAYSCALE, COLORMODE_NORMAL, COLORMODE_NORMAL].map(
      (mode) => transformations.setColorMode(mode).getImageOperation(),
    );
    expect(texts).toEqual([
      "filter=adjusthsb,hue=0,saturation=2",
      "filter=adjusthsb,saturation=2&filter=grayscale",
      "filter=adjusthsb,saturation=2&filter=noop",
      "filter=adjusthsb,saturation=2",
    ]);
    expect(listener).toHaveBeenCalledTimes(4);
  });
});

describe("a cropping", () => {
  const size = new Dimension(4000, 3000);

  it("is written in pixels and in fractions", () => {
    const cropping = Cropping.fromRectangle(new Rectangle(1000, 0, 2000, 1500), size);
    expect(cropping.toObject()).toEqual({ version: 1, x: 0.5, y: 0.25, width: 0.5, height: 0.5 });
    const pixels = cropping.toObject(0, size);
    expect(pixels).toEqual({ x: 1000, y: 0, width: 2000, height: 1500 });
    expect(Cropping.fromObject(pixels, size)).toEqual(cropping);
    expect(Cropping.fromObject(cropping.toObject())).toEqual(cropping);
    expect(() => cropping.toObject(0)).toThrow("Picture size is needed to convert old factor");
    expect(() => Cropping.fromObject(pixels)).toThrow(
      "Picture size is needed to convert old pixel",
    );
  });

  it("stays within the picture and knows when it shows all of it", () => {
    const rounded = Cropping.fromRectangle(new Rectangle(-1, 0, 4001, 3000), size);
    expect(rounded.toObject(0, size)).toEqual({ x: 0, y: 0, width: 4000, height: 3000 });
    expect(rounded.isUnneeded()).toBe(true);
    expect(new Cropping(0.5, 0.5, 1, 0.9).isUnneeded()).toBe(false);
    expect(() => new Cropping(0.5, Number.NaN, 1, 1)).toThrow("Invalid y: NaN");
  });
});
