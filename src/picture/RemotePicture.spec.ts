import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { Config } from "@/zirca/Config";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Picture } from "./Picture";
import { PictureImageLoader } from "./PictureImageLoader";
import { RemotePicture, type RemotePictureJSON } from "./RemotePicture";
import { Thumbnails } from "./Thumbnails";
import { createImageFile, describeImage } from "./testing/imageFiles";

const config = new Config("picture");
const ROTATE_90 = ExifOrientation.toTransform(ExifOrientation.ROTATE_90, 4000, 3000);

const JSON_RECORD: RemotePictureJSON = {
  type: "remote",
  id: "p1",
  name: "IMG.jpg",
  url: "full.jpg",
  width: 1500,
  height: 1000,
  size: 10,
  date: "2020-01-02T03:04:05.678Z",
  thumbnails: [
    { size: 800, url: "800.jpg" },
    { size: 40, url: "https://cdn.example/40.jpg" },
    { size: 150, url: "150.jpg" },
  ],
};

describe("a stored picture at an address", () => {
  it("has its addresses resolved and its gaps filled", () => {
    const picture = Picture.fromJSON(JSON_RECORD, "https://shop.example/a/");
    const json = picture.toJSON() as RemotePictureJSON;
    expect(json).toEqual({
      ...JSON_RECORD,
      localId: "p1",
      mimeType: "image/jpeg",
      url: "https://shop.example/a/full.jpg",
      thumbnails: [
        { size: 40, url: "https://cdn.example/40.jpg" },
        { size: 150, url: "https://shop.example/a/150.jpg" },
        { size: 800, url: "https://shop.example/a/800.jpg" },
      ],
    });
    expect(Picture.fromJSON(json).toJSON()).toEqual(json);
  });

  it("keeps its transform", () => {
    const json = { ...JSON_RECORD, transform: ROTATE_90.toJSON() };
    const picture = Picture.fromJSON(json).clone();
    expect([picture.getWidth(), picture.getWidth(true)]).toEqual([1000, 1500]);
    expect(picture.getCacheId(true)).toBe("remote-picture:p1:untransformed");
    expect(picture.toJSON()).toMatchObject({ transform: ROTATE_90.toJSON() });
  });
});

it.each([
  [100, 150],
  [150, 150],
  [2000, 800],
  [0, 40],
])("a thumbnail for %i pixels has %i", (size, expected) => {
  const thumbnails = Thumbnails.fromJSON(JSON_RECORD.thumbnails);
  expect(thumbnails.getThumbnail(size).size).toBe(expected);
});

describe("the images", () => {
  let small: string;
  let full: string;
  beforeAll(async () => {
    small = URL.createObjectURL(await createImageFile("image/jpeg", 80, 60, 6));
    full = URL.createObjectURL(await createImageFile("image/jpeg", 400, 300, 6));
  });
  afterAll(() => {
    URL.revokeObjectURL(small);
    URL.revokeObjectURL(full);
  });

  const create = () => {
    const thumbnails = new Thumbnails([{ size: 80, url: small }]);
    const date = new Date();
    return new RemotePicture(
      "",
      "",
      full,
      4000,
      3000,
      1,
      date,
      "image/jpeg",
      thumbnails,
      ROTATE_90,
    );
  };

  it("are turned once, and no larger than what is loaded", async () => {
    const picture = create();
    expect(describeImage(await picture.loadImage(100))).toBe("60x80 black red green blue");
    expect(describeImage(await picture.loadImage(100, { untransformed: true }))).toBe(
      "80x60 red green blue black",
    );
  });

  it("are those of the full picture for print", async () => {
    config.setBoolean("production", true);
    const { width } = await create().loadImage(80, { untransformed: true });
    config.removeValue("production");
    expect(width).toBe(400);
  });
});

it.each([
  [1500, 2048, [40, 150, 800, 1500]],
  [2500, 2048, [40, 150, 800]],
  [2500, 0, [40, 150, 800, 2500]],
  [800, 2048, [40, 150, 800]],
])("a picture of %i pixels is loaded in sizes up to a limit of %i", (width, limit, sizes) => {
  config.setInt("maxImageSize", limit);
  const picture = Picture.fromJSON({ ...JSON_RECORD, width, height: 500 } as RemotePictureJSON);
  expect(PictureImageLoader.getInstance().getSizes(picture)).toEqual(sizes);
  config.removeValue("maxImageSize");
});
