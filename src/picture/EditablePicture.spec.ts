import { beforeAll, describe, expect, it, vi } from "vitest";
import { cdp } from "vitest/browser";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { ImageCache } from "@/imagecache/ImageCache";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { Cropping } from "./Cropping";
import { EditablePicture } from "./EditablePicture";
import { BlurFilter } from "./filters/BlurFilter";
import { Filters } from "./filters/Filters";
import { NegativeFilter } from "./filters/kinds";
import { Html5Picture } from "./Html5Picture";
import { Picture } from "./Picture";
import { RemotePicture } from "./RemotePicture";
import { Thumbnails } from "./Thumbnails";
import { createImageFile, describeImage } from "./testing/imageFiles";

/** Its stored sides are swapped, for it is shown turned. */
let photo: Html5Picture;
beforeAll(async () => {
  photo = await Html5Picture.create(await createImageFile("image/jpeg", 400, 300, 6));
});

function createRemote(width = 1000, height = 1000): RemotePicture {
  const thumbnails = new Thumbnails([{ size: 100, url: "a.jpg" }]);
  const date = new Date(0);
  return new RemotePicture("p1", "", "b.jpg", width, height, 1, date, "image/jpeg", thumbnails);
}

it("is not kept in memory by its photo, which outlives the pages that were only tried out", async () => {
  const remote = createRemote();
  const heard = vi.fn();
  /** Hears of the picture as the element of a page does. */
  const place = () => {
    const element = { picture: new EditablePicture(remote), heard };
    element.picture.onChange.connect(element.heard, element);
    return element;
  };
  const kept = place();
  const forgotten = new WeakRef(place());
  await expect
    .poll(async () => {
      await cdp().send("HeapProfiler.collectGarbage");
      return forgotten.deref();
    })
    .toBeUndefined();
  remote.onChange.emit(remote);
  expect(heard.mock.contexts).toEqual([kept]);
});

describe("a crop", () => {
  it.each([
    ["too wide", [0.5, 0.5, 2, 1], "1x0.5 0.5 0.5 0"],
    ["over the edge", [0.9, 0.5, 0.5, 0.5], "0.5x0.5 0.75 0.5 0"],
    ["inside", [0.3, 0.3, 0.2, 0.2], "0.2x0.2 0.3 0.3 0"],
    ["turned back", [0.5, 0.5, 0.5, 0.5, -Math.PI / 2], `0.5x0.5 0.5 0.5 ${1.5 * Math.PI}`],
  ])("%s", (_, args, expected) => {
    const cropping = new Cropping(...args).fitIntoSize(1000, 1000);
    expect(`${cropping}`).toBe(expected);
    expect(`${Cropping.fromJSON(JSON.parse(JSON.stringify(cropping)))}`).toBe(expected);
  });
});

it("a crop along the edge stays as it is when it is fitted again", () => {
  const cropping = new Cropping(0.9, 0.5, 0.7, 0.7, 0.1).fitIntoSize(4000, 3000);
  expect(cropping.fitIntoSize(4000, 3000)).toBe(cropping);
});

describe("an edited picture", () => {
  it("is stored as little as it differs from its original", () => {
    const picture = new EditablePicture(createRemote());
    expect(Object.keys(picture.toJSON())).toEqual(["type", "original"]);
    expect(picture.getCacheId()).toBe("editable:remote-picture:p1:1x1 0.5 0.5 0;");
    expect(picture.getCacheId(true)).toBe("editable:remote-picture:p1;");

    picture.setCropping(new Cropping(0.5, 0.5, 0.5, 0.5, Math.PI / 2));
    picture.getFilters().set([new NegativeFilter(), new BlurFilter()]);
    const json = JSON.parse(JSON.stringify(picture));
    expect(json.cropping.rotation).toBe(90);
    const revived = Picture.fromJSON(json);
    expect(revived.toJSON()).toEqual(picture.toJSON());
    expect([revived.getWidth(), revived.getTransform().equals(picture.getTransform())]).toEqual([
      500,
      true,
    ]);
  });

  it("undoes its crops and filters", () => {
    const picture = new EditablePicture(createRemote());
    const manager = new TransactionManager();
    manager.setMergeThreshold(0);
    picture.setTransactionManager(manager);
    const changes = vi.fn();
    picture.onChange.connect(changes);

    picture.setCropping(new Cropping(0.5, 0.5, 0.5, 0.5));
    picture.setCropping(new Cropping(0.5, 0.5, 0.5, 0.5));
    manager.commit();
    // As drawing does, which must not take part in the history.
    const copy = picture.clone(true);
    picture.getFilters().add(new NegativeFilter());
    manager.commit();
    expect([changes.mock.calls.length, copy.getFilters().isEmpty()]).toEqual([2, true]);

    manager.undo();
    expect([picture.getFilters().isEmpty(), picture.getWidth()]).toEqual([true, 500]);
    manager.undo();
    expect(picture.getCropping().hasEffect()).toBe(false);
  });

  it("keeps its crop over a smaller original that takes the place of its own", () => {
    const original = createRemote();
    const picture = new EditablePicture(original, new Cropping(0.25, 0.25, 0.5, 0.5));
    const changes = vi.fn();
    picture.onChange.connect(changes);
    const smaller = createRemote(500, 500);
    original.replace(smaller);
    expect([picture.getOriginal(), changes.mock.calls.length]).toEqual([smaller, 0]);
    const expected = new EditablePicture(smaller, picture.getCropping()).getTransform();
    expect(picture.getTransform().equals(expected)).toBe(true);

    original.onDelete.emit(original);
    smaller.onDelete.emit(smaller);
    expect(picture.getWidth()).toBe(250);
  });
});

describe("the image", () => {
  const load = async (picture: EditablePicture, size: number, untransformed = false) =>
    describeImage(await picture.loadImage(size, { untransformed, cache: new ImageCache() }));

  it("of the whole picture is upright", async () => {
    const picture = new EditablePicture(photo);
    expect(await load(picture, 100)).toBe("75x100 black red green blue");
    expect(await load(picture, 128, true)).toBe("128x96 red green blue black");
  });

  it("of a crop is as sharp as the original allows", async () => {
    // The upper half of the upright picture, turned by a quarter.
    const cropping = new Cropping(0.5, 0.25, 200 / 300, 200 / 400, Math.PI / 2);
    const picture = new EditablePicture(photo, cropping);
    const loadImage = vi.spyOn(Html5Picture.prototype, "loadImage");
    expect(await load(picture, 100)).toBe("100x100 red red black black");
    expect(loadImage).toHaveBeenCalledWith(256, expect.anything());
    expect(await load(picture, 1000)).toBe("200x200 red red black black");
    loadImage.mockRestore();
  });

  it("has its filters", async () => {
    const filters = new Filters([new NegativeFilter()]);
    const picture = new EditablePicture(photo, null, filters);
    const negative = "100x75 green+blue red+blue red+green red+green+blue";
    expect(await load(picture, 100, true)).toBe(negative);
  });

  it("that fails tells why", async () => {
    const picture = new EditablePicture(createRemote());
    await expect(picture.loadImage(100)).rejects.toThrow("Unable to load image");
    GlobalImageCache.getInstance().clear();
  });
});
