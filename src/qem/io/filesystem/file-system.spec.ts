import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { config } from "@/nuvel/core/config";
import { Dimension } from "@/nuvel/core/geometry";
import { setMessages } from "@/nuvel/core/text/messages";
import { NuvelFile, type Picture, URLPicture } from "@/nuvel/io/files";
import { createJpeg } from "@/nuvel/io/testing/jpeg";
import type { Uploader } from "@/nuvel/io/uploader";
import { addFault, clearFaults, useShop } from "../../testing/shop";
import "../../runtime/browser-runtime";
import { FileSelector } from "../file-selector";
import { HybridPicture } from "../hybrid";
import { fileSystem, QemFileSystem } from "./qem-file-system";
import { ServerFileSystem } from "./server-file-system";

useShop();

const init = () => new Promise<void>((resolve, reject) => fileSystem.init(resolve, reject));

async function createFile(name = "beach.jpg", width = 60): Promise<File> {
  const jpeg = await createJpeg(width, 40, (context) => context.strokeRect(4, 4, 30, 20));
  return new File([jpeg], name, { type: "image/jpeg" });
}

beforeEach(init);
afterEach(clearFaults);

describe("an upload", () => {
  it("gives the picture its copy on the server, until that is forgotten", async () => {
    const picture = await fileSystem.createPicture(await createFile());
    const progress = vi.fn();
    await fileSystem.upload(picture, {}, progress);

    const uploaded = picture.getUploadedPicture()!;
    expect(picture.getWrappedFile()).toBe(uploaded);
    expect(picture.isLocal()).toBe(false);
    expect(uploaded.getName()).toBe("beach.jpg");
    expect((await uploaded.loadImage(30)).naturalWidth).toBe(30);
    expect(progress).toHaveBeenLastCalledWith({
      uploaded: uploaded.getSize(),
      total: uploaded.getSize(),
    });

    const sameFile = new HybridPicture(picture.getInitialPicture());
    expect(sameFile.isLocal()).toBe(false);
    picture.resetUploadedPicture();
    expect(picture.isLocal()).toBe(true);
    expect(picture.getWrappedFile()).toBe(picture.getInitialPicture());
  });

  it("runs alone, and frees its place also when it fails or is cancelled", async () => {
    const picture = await fileSystem.createPicture(await createFile());
    await addFault({ path: "qem/upload", status: 500, body: { error: { type: "UNEXPECTED" } } });
    const failing = fileSystem.upload(picture);
    await expect(fileSystem.upload(picture)).rejects.toThrow("An upload is already running");
    await expect(failing).rejects.toThrow();

    await addFault({ path: "qem/upload/register", delay: 100 });
    const canceled = fileSystem.upload(picture);
    expect(await canceled.cancel()).toBe(true);
    await expect(canceled).rejects.toBe(CancelablePromise.PROMISE_CANCELED);
    expect(picture.isLocal()).toBe(true);
    await fileSystem.upload(picture);
    expect(picture.isLocal()).toBe(false);
  });

  it("is tried again after an answer was lost", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const picture = await fileSystem.createPicture(await createFile());
    await addFault({ path: "qem/upload", method: "GET", drop: "after" });
    await NuvelFile.upload([picture]);
    expect(picture.isLocal()).toBe(false);
    vi.restoreAllMocks();
  });

  it("takes only the file system's own pictures, once it is ready", async () => {
    const foreign = new URLPicture("a.jpg", new Dimension(1, 1));
    const member = "file is not a member of this filesystem";
    await expect(fileSystem.upload(foreign)).rejects.toThrow(member);
    const picture = await fileSystem.createPicture(await createFile());
    const early = new QemFileSystem().upload(picture);
    await expect(early).rejects.toThrow("File system not initialized yet");
  });
});

it("refuses data that is no picture", async () => {
  const message = "No file system found for this kind of picture data";
  await expect(fileSystem.createPicture("beach.jpg")).rejects.toThrow(message);
});

it("takes the pictures among dropped files and names the others", async () => {
  setMessages({ "nuvel.io.unreadableFiles": "Unreadable: {0}" });
  const text = new File(["text"], "a.txt", { type: "text/plain" });
  expect(await fileSystem.createPictures([text, await createFile()])).toHaveLength(1);
  expect(document.querySelector(".nuvel-ui-toast")?.textContent).toBe("Unreadable: a.txt");
});

it("shows its pictures again in chunks", async () => {
  const files = new ServerFileSystem();
  await new Promise<void>((resolve) => files.init(resolve));
  const pictures = Array.from({ length: 250 }, (_, i) => new URLPicture(`${i}`, Dimension.EMPTY));
  files.getFileSelector().getFileSystem().trigger("change", pictures, 1, 1);
  const changes: unknown[] = [];
  files.on("change", (_, shown, chunk, count) => {
    changes.push([(shown as Picture[]).length, chunk, count]);
  });

  files.regenerate();
  expect(changes.splice(0)).toEqual([[0, 1, 1]]);
  await expect.poll(() => changes).toHaveLength(1);
  // Asked once more before the end, it begins anew with all of them.
  files.regenerate();
  changes.length = 0;
  await expect.poll(() => changes).toHaveLength(3);
  expect(changes.splice(0)).toEqual([
    [100, 1, 3],
    [100, 2, 3],
    [50, 3, 3],
  ]);

  config.setValue("qem.fileSelector.chunking.enabled", false);
  files.regenerate();
  config.setValue("qem.fileSelector.chunking.enabled", null);
  expect(changes).toEqual([
    [0, 1, 1],
    [250, 1, 1],
  ]);
});

describe("the file selectors", () => {
  const choose = (selector: FileSelector, files: readonly File[]) => {
    const transfer = new DataTransfer();
    for (const file of files) transfer.items.add(file);
    const { getRuntimeId } = selector.getFileSelectorComponent() as Uploader;
    const id = getRuntimeId.call(selector.getFileSelectorComponent());
    const input = document.getElementById(id!) as HTMLInputElement;
    input.files = transfer.files;
    input.dispatchEvent(new Event("change", { bubbles: true }));
  };

  it("share one file chooser, which outlives each of them", async () => {
    const hidden = FileSelector.getHiddenFileSelector();
    const element = document.createElement("div");
    document.body.append(element);
    const selector = new FileSelector(element);
    await new Promise((resolve) => selector.onInitialized().addOnce(resolve));
    expect(selector.getFileSelectorComponent().getParent()).toBe(selector);
    selector.destroy();

    const changes: unknown[][] = [];
    const selected: number[] = [];
    hidden.on("change", (_, ...args) => changes.push(args));
    hidden.onFilesSelected().add(({ files }) => selected.push(files.length));
    choose(hidden, [await createFile("a.jpg"), await createFile("b.jpg")]);
    await expect.poll(() => selected).toEqual([2]);
    expect(changes).toHaveLength(1);
    const [pictures, chunk, count] = changes[0]!;
    expect([chunk, count]).toEqual([1, 1]);
    expect((pictures as Picture[]).every((picture) => picture instanceof HybridPicture)).toBe(true);
  });

  it("turn to the online stores where their element says so", () => {
    const element = document.createElement("div");
    element.dataset["remote"] = "";
    const selector = new FileSelector(element);
    expect(() => selector.getFileSelectorComponent()).toThrow("online storage");
    selector.destroy();
  });
});
