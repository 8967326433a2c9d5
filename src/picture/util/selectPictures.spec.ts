import { afterEach, expect, it, vi } from "vitest";
import { createImageFile } from "../testing/imageFiles";
import { SortOrder, selectPicturesPromise } from "./selectPictures";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** Lets the browser's file chooser give these files. */
function choose(files: readonly File[]): void {
  vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(function (
    this: HTMLInputElement,
  ) {
    const transfer = new DataTransfer();
    for (const file of files) transfer.items.add(file);
    this.files = transfer.files;
    this.dispatchEvent(new Event(files.length > 0 ? "change" : "cancel"));
  });
}

/** Browsers show it, but the server refuses it. */
const GIF = Uint8Array.from(
  atob("R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7"),
  (byte) => byte.charCodeAt(0),
);

async function createFiles(): Promise<File[]> {
  const image = await createImageFile("image/png");
  const create = (name: string, lastModified: number) => new File([image], name, { lastModified });
  return [
    create("IMG_10.png", 2000),
    new File([GIF], "smile.gif", { type: "image/gif" }),
    create("IMG_2.png", 3000),
    create("img_1.png", 1000),
  ];
}

it.each([
  [SortOrder.NAME, ["img_1.png", "IMG_2.png", "IMG_10.png"]],
  [SortOrder.CREATION_DATE, ["img_1.png", "IMG_10.png", "IMG_2.png"]],
  [SortOrder.UNSORTED, ["IMG_10.png", "IMG_2.png", "img_1.png"]],
])("orders the chosen pictures by %s and skips other files", async (order, expected) => {
  choose(await createFiles());
  const progress: string[] = [];
  const warnings: string[] = [];
  const pictures = await selectPicturesPromise(
    true,
    (index, count) => progress.push(`${index}/${count}`),
    (name, error) => warnings.push(`${name}: ${error}`),
    order,
    (picture) => progress.push(picture.getName()),
  );
  expect(pictures.map((picture) => picture.getName())).toEqual(expected);
  expect(progress).toEqual([
    ...["1/4", "IMG_10.png", "2/4"],
    ...["3/4", "IMG_2.png", "4/4", "img_1.png"],
  ]);
  expect(warnings).toHaveLength(1);
  expect(warnings[0]).toMatch(/^smile\.gif: .*Can not create picture from file: smile\.gif: /);
});

it("ends without pictures when the chooser is closed", async () => {
  choose([]);
  expect(await selectPicturesPromise()).toEqual([]);
});

it("asks the macOS container for files where it runs", async () => {
  const file = await createImageFile("image/jpeg");
  const text = btoa(String.fromCharCode(...new Uint8Array(await file.arrayBuffer())));
  const record = { name: "a.jpg", size: 1, type: "image/jpeg", path: "/a.jpg", lastModified: 1 };
  type Answer = (answer: unknown) => void;
  const openFileSelection = vi.fn(
    (_extensions: string[], _multiple: boolean, success: Answer, _failure: Answer) =>
      success([record]),
  );
  const readBinary = vi.fn((_path, success) => success(text));
  vi.stubGlobal("_osx", { file: { openFileSelection, readBinary } });
  vi.stubGlobal("vrxApp", { platform: "osx" });

  const [picture] = await selectPicturesPromise(true);
  expect([picture.getId(), picture.getWidth()]).toEqual(["/a.jpg", 80]);
  expect(openFileSelection.mock.calls[0].slice(0, 2)).toEqual([["png", "jpg", "jpeg"], true]);

  vi.spyOn(console, "error").mockReturnValue();
  openFileSelection.mockImplementation((...[, , , failure]) => failure(7));
  expect(await selectPicturesPromise()).toEqual([]);
});
