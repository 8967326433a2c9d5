import { beforeEach, describe, expect, it, vi } from "vitest";
import { ImageCache } from "@/imagecache/ImageCache";
import { sleep } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { Cropping } from "./Cropping";
import { EditablePicture } from "./EditablePicture";
import { NegativeFilter } from "./filters/kinds";
import { Html5Picture } from "./Html5Picture";
import { HybridPicture } from "./HybridPicture";
import { Picture } from "./Picture";
import type { QemPicture } from "./QemPicture";
import { createImageFile, describeImage } from "./testing/imageFiles";
import { loadShop } from "./testing/olderLibraries";

const shop = await loadShop();
const { LegacyPicture } = await import("./LegacyPicture");
shop.useShop();

beforeEach(async () => {
  await shop.clearFaults();
  for (const level of ["log", "warn"] as const) vi.spyOn(console, level).mockReturnValue();
});

const createPhoto = async (type = "image/jpeg", orientation = 6) =>
  Html5Picture.create(await createImageFile(type, 400, 300, orientation));

/** Uploads like an order does: first the smaller copy, of that length in pixels. */
async function upload(photo: Picture, size = 1000): Promise<number[]> {
  const adapter = new LegacyPicture(photo);
  await new Promise<void>((resolve, reject) => adapter.prepareForUpload(size, resolve, reject));
  const shares: number[] = [];
  await new nuvel.io.UploadManager().upload([adapter], [], ({ fileUploaded, fileTotal }) =>
    shares.push(fileUploaded / fileTotal),
  );
  return shares;
}

const load = async (picture: Picture) =>
  describeImage(await picture.loadImage(128, { cache: new ImageCache() }));

it.each([
  ["image/jpeg", 6],
  ["image/png", 6],
  ["image/webp", 0],
])("%s has the same crop and look when it is on the server", async (type, orientation) => {
  const photo = await createPhoto(type, orientation);
  const picture = new EditablePicture(photo);
  const manager = new TransactionManager();
  picture.setTransactionManager(manager);
  picture.setCropping(new Cropping(0.5, 0.25, 1, 0.5));
  picture.getFilters().add(new NegativeFilter());
  manager.commit();
  const look = await load(picture);

  expect(await upload(photo)).toContain(1);
  expect(picture.getOriginal()).toBeInstanceOf(HybridPicture);
  expect(picture.getLocalId()).toBe(photo.getId());
  const revived = Picture.fromJSON(JSON.parse(JSON.stringify(picture))) as EditablePicture;
  expect(revived.toJSON()).toEqual(JSON.parse(JSON.stringify(picture)));
  expect(revived.getLocalId()).toBe(photo.getId());
  expect([await load(picture), await load(revived)]).toEqual([look, look]);

  manager.undo();
  expect(picture.getCropping().hasEffect() || picture.getFilters().hasEffect()).toBe(false);
});

it.each([
  ["is cut off", { drop: "before" }],
  ["is refused", { status: 500 }],
  ["gets no answer", { drop: "after" }],
  ["arrives, but can't be seen at once", { method: "GET", status: 500 }],
] as const)("an upload that %s ends with the smaller file", async (_, fault) => {
  const photo = await createPhoto();
  const replacements: Picture[] = [];
  photo.onReplace.connect((picture) => replacements.push(picture));
  // Passes the registration, whose path begins the same.
  await shop.addFault({ path: "qem/upload/register" });
  await shop.addFault({ path: "qem/upload", ...fault });
  await upload(photo, 200);

  expect(replacements).toHaveLength(1);
  const serverPicture = (replacements[0] as HybridPicture).getRemotePicture() as QemPicture;
  expect([serverPicture.getWidth(), serverPicture.getHeight()]).toEqual([150, 200]);
  expect((await serverPicture.getBlob()).size).toBe(serverPicture.getFileSize());
});

it("tells how far a photo is prepared", async () => {
  const adapter = new LegacyPicture(await createPhoto());
  const shares: number[] = [];
  await new Promise<void>((resolve, reject) => {
    adapter.prepareForUpload(200, resolve, reject, (share) => shares.push(share));
  });
  expect(shares[0]).toBe(0);
  expect(shares.length).toBeGreaterThan(1);
  expect(shares).toEqual([...shares].sort());
});

describe("an upload that fails for good", () => {
  const fail = async (photo: Picture): Promise<nuvel.Exception> =>
    upload(photo).then(
      () => expect.unreachable(),
      (error) => error,
    );

  it("names the photo whose file is gone, and leaves the design what copy there is", async () => {
    vi.spyOn(nuvel, "message").mockImplementation((...words) => words.join(" "));
    const folder = await navigator.storage.getDirectory();
    const handle = await folder.getFileHandle("beach.png", { create: true });
    const stream = await handle.createWritable();
    await stream.write(await createImageFile("image/png"));
    await stream.close();
    const photo = await Html5Picture.create(await handle.getFile());
    const copies: Picture[] = [];
    photo.onReplace.connect((copy) => copies.push(copy));
    await upload(photo);
    await folder.removeEntry("beach.png");
    const placed = new EditablePicture(copies[0]);
    for (const picture of [photo, copies[0]]) {
      const error = await fail(picture);
      expect(error).toBeInstanceOf(nuvel.io.FileNotFoundException);
      expect(error.message).toBe("nuvel.io.missingFile beach.png");
    }
    expect(placed.getOriginal()).toBe((copies[0] as HybridPicture).getRemotePicture());
  });

  it("notices a connection that is lost without a word", async () => {
    const photo = await createPhoto();
    const config = new Config("picture").setNumber("upload.longestSilence", 200);
    await shop.addFault({ path: "qem/upload/register", times: 0 });
    await shop.addFault({ path: "qem/upload", delay: 60_000, times: 0 });
    expect(qem.error.isNetworkFailure(await fail(photo))).toBe(true);
    config.removeValue("upload.longestSilence");
  });

  it("tells a lost connection from the server's reason", async () => {
    const photo = await createPhoto();
    await shop.addFault({ path: "qem/upload/register" });
    await shop.addFault({ path: "qem/upload", drop: "before", times: 0 });
    expect(qem.error.isNetworkFailure(await fail(photo))).toBe(true);
    await shop.clearFaults();

    await shop.addFault({ path: "qem/upload/register" });
    const body = { error: { type: "uploadFileUnsupportedFormat", message: "Trop lourde" } };
    await shop.addFault({ path: "qem/upload", status: 413, body });
    const refusal = (await fail(photo)) as InstanceType<typeof nuvel.io.UploadError>;
    expect(refusal.getErrorData()).toMatchObject({ message: "Trop lourde", responseStatus: 413 });
  });
});

it("stays on the device when its upload is cancelled", async () => {
  const photo = await createPhoto();
  const replace = vi.spyOn(photo, "replace");
  const adapter = new LegacyPicture(photo);
  const uploading = adapter.getFileSystem().upload(adapter);
  expect(await uploading.cancel()).toBe(true);
  await expect(uploading).rejects.toBe(nuvel.CancelablePromise.PROMISE_CANCELED);
  expect(replace).not.toHaveBeenCalled();
});

it("stays on the device when its upload is cancelled on the way", async () => {
  const photo = await createPhoto();
  const transfer = vi.spyOn(photo, "upload");
  const loadPicture = vi.spyOn(qem.io.Upload.prototype, "loadPicture");
  const adapter = new LegacyPicture(photo);
  const uploading = adapter.getFileSystem().upload(adapter, {}, () => void uploading.cancel());
  await expect(uploading).rejects.toBe(nuvel.CancelablePromise.PROMISE_CANCELED);
  // What is on its way arrives, and must not matter any more.
  await transfer.mock.results[0].value;
  await sleep();
  expect(loadPicture).not.toHaveBeenCalled();
});

it("tells the older library what it needs", async () => {
  const photo = await createPhoto();
  const adapter = new LegacyPicture(photo);
  expect([`${adapter.getDimension()}`, adapter.getOrientation()]).toEqual(["400x300", 6]);
  expect(describeImage(await adapter.loadImage(80))).toBe("80x60 red green blue black");
  expect(adapter.isLocal()).toBe(true);
  await upload(photo);
});
