/*
 * Takes container pictures through storing, image loading, optimizing and the check for deletion,
 * with image data behind a blob URL or addresses that do or don't answer. `create` fills in a
 * complete record, and a test overrides just the members it cares about.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import camera from "@/imaging/jpeg/samples/camera.jpg?url";
import { ContainerPicture, type ContainerPictureJSON } from "./ContainerPicture";
import { Picture } from "./Picture";
import { createImageFile, describeImage } from "./testing/imageFiles";

let url: string;
beforeAll(async () => {
  url = URL.createObjectURL(await createImageFile("image/jpeg", 400, 300, 6));
});
afterAll(() => URL.revokeObjectURL(url));

const create = (members: Partial<ContainerPictureJSON> = {}) =>
  ContainerPicture.fromJSON({
    type: "container",
    id: "c1",
    name: "IMG.jpg",
    relativePath: url,
    baseUrl: location.origin,
    width: 400,
    height: 300,
    size: 10,
    date: "2020-01-02T03:04:05.678Z",
    transform: [0, 1, -1, 0, 300, 0],
    ...members,
  });

it("is stored, and found under the container's new address", () => {
  const picture = create({ relativePath: "a/b.jpg", localId: "local" });
  picture.setBaseUrl("http://localhost:81/store/");
  expect(picture.getUrl()).toBe("http://localhost:81/store/a/b.jpg");
  const json = picture.toJSON();
  expect(json).toMatchObject({ localId: "local", mimeType: "image/jpeg" });
  // Going through both the record and a clone shows that each keeps the new base URL, the local id
  // and the transform.
  expect(Picture.fromJSON(json).clone().toJSON()).toEqual(json);
});

it("is shown upright", async () => {
  const picture = create();
  // The transform makes the stored 400 by 300 picture 300 by 400, and fitted into 100 that is 75
  // by 100. The limit of 1000 below does not enlarge the picture.
  expect(describeImage(await picture.loadImage(100))).toBe("75x100 black red green blue");
  expect(describeImage(await picture.loadImage(1000, { untransformed: true }))).toBe(
    "400x300 red green blue black",
  );
});

it("sends a smaller file, which its copies lack", async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  const picture = create();
  await picture.optimize({ resizeWidth: 100, resizeHeight: 100 });
  // The clone starts without the optimized file, so it downloads the full one from the URL.
  const [optimized, original] = [await picture.getBlob(), await picture.clone().getBlob()];
  expect([optimized.name, original.name]).toEqual(["IMG.jpg", "IMG.jpg"]);
  expect(optimized.size).toBeLessThan(original.size);
});

it("is gone only when the container says so", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const deletions = vi.fn();
  const check = async (relativePath: string) => {
    const picture = create({ relativePath });
    picture.onDelete.connect(deletions);
    return [await picture.update(), deletions.mock.calls.length];
  };
  expect(await check(camera)).toEqual([false, 0]);
  expect(await check("http://localhost:1/a.jpg")).toEqual([false, 0]);
  expect(await check("/qem/nothing.jpg")).toEqual([true, 1]);
  // The one warning comes from the address that can't be reached. A missing file is an answer too,
  // so it leads to the deletion signal and not to a warning.
  expect(warn).toHaveBeenCalledTimes(1);
  await expect(create({ relativePath: "/qem/nothing.jpg" }).getFile()).rejects.toThrow(
    "Error loading picture IMG.jpg, error ",
  );
});
