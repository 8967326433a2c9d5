import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "../core/async/cancelable-promise";
import { config } from "../core/config";
import { setMessages } from "../core/text/messages";
import { get } from "../ui/component";
import { type Toast, toastQueue } from "../ui/popup/toast";
import { createJpeg } from "./testing/jpeg";
import { type BatchProgress, UploadManager } from "./upload-manager";
import type { UploadError } from "./upload-request";
import { Uploader } from "./uploader";
import { UploaderPicture } from "./uploader-files";

async function createFiles(count: number, size = 16): Promise<File[]> {
  const jpeg = await createJpeg(size, size, (context) =>
    context.strokeRect(2, 2, size / 2, size / 3),
  );
  return Array.from({ length: count }, (_, i) => new File([jpeg], `${i}.jpg`, { type: jpeg.type }));
}

/** As a user does in the system's file chooser. */
function choose(uploader: Uploader, files: readonly File[]): void {
  const transfer = new DataTransfer();
  for (const file of files) {
    transfer.items.add(file);
  }
  const input = document.getElementById(uploader.getRuntimeId() ?? "") as HTMLInputElement;
  input.files = transfer.files;
  input.dispatchEvent(new Event("change"));
}

setMessages({
  "nuvel.io.refusedPhotos": "Refused: {0}",
  "nuvel.io.unreadableFiles": "Unreadable: {0}",
});

const getToast = () => document.querySelector(".nuvel-ui-toast")?.textContent;

let uploader: Uploader;

beforeEach(() => {
  document.body.innerHTML = '<button id="pick" data-upload-url="/qem/upload">Pick</button>';
  uploader = new Uploader("pick");
});
afterEach(() => {
  uploader.destroy();
  vi.restoreAllMocks();
});

describe("a selection of files", () => {
  const changes: [number, number, number][] = [];

  beforeEach(() => {
    changes.length = 0;
    uploader.getFileSystem().on("change", (_, pictures, chunk, count) => {
      changes.push([(pictures as unknown[]).length, chunk as number, count as number]);
    });
  });

  it("arrives in chunks, without the files that are no pictures", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const files = await createFiles(45);
    files[3] = new File(["broken"], "broken.jpg", { type: "image/jpeg" });
    files[4] = new File([files[4]], "saved.jfif", { type: "image/jpeg" });
    files[5] = new File([files[5]], "misnamed.png", { type: "image/png" });
    choose(uploader, [...files, new File(["text"], "readme.txt")]);
    expect(document.querySelector(".nuvel-ui-toast")).toBeNull();
    await expect.poll(() => changes).toHaveLength(3);
    expect(changes).toEqual([
      [19, 1, 3],
      [20, 2, 3],
      [5, 3, 3],
    ]);
    expect(warn).toHaveBeenCalledOnce();
    expect(getToast()).toBe("Unreadable: broken.jpg");
    toastQueue.drop(get(document.querySelector(".nuvel-ui-toast")) as Toast);
  });

  it.each([
    ["begins with the oldest on a phone that offers the newest first", "phone", "Android", "210"],
    ["keeps the order of the taps on an iPhone", "phone", "iPhone", "012"],
    ["keeps its order on a desktop", "desktop", "Windows", "012"],
  ])("%s, whichever photo is read first", async (_, device, system, expected) => {
    config.setValue("qem.device.id", device);
    vi.spyOn(navigator, "userAgent", "get").mockReturnValue(`Mozilla/5.0 (${system})`);
    const names: string[] = [];
    uploader.getFileSystem().on("change", (_, pictures) => {
      names.push(...(pictures as UploaderPicture[]).map((picture) => picture.getName()));
    });
    const reading = vi.spyOn(UploaderPicture.prototype, "loadMetaData");
    const readOthers = async () => {
      await Promise.resolve();
      await Promise.all(reading.mock.results.slice(1).map(({ value }) => value));
    };
    reading.mockImplementationOnce(function (this: UploaderPicture) {
      return CancelablePromise.fromPromise(readOthers().then(() => this));
    });
    choose(uploader, await createFiles(3));
    await expect.poll(() => names).toEqual([...expected].map((name) => `${name}.jpg`));
  });

  it("names the photos of other kinds that it leaves out", async () => {
    choose(uploader, [new File([], "a.webp", { type: "image/webp" }), new File([], "b.HEIC")]);
    await expect.poll(getToast).toBe("Refused: a.webp, b.HEIC");
  });

  it("is silenced by a newer one", async () => {
    const files = await createFiles(45);
    choose(uploader, files);
    choose(uploader, files.slice(0, 2));
    await expect.poll(() => changes).toEqual([[2, 1, 1]]);
  });

  it("keeps photos that Android reads only once", async () => {
    vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Mozilla/5.0 (Android)");
    // The first is on the device.
    const files = await createFiles(3);
    for (const file of files.slice(1)) {
      const bytes = await file.arrayBuffer();
      vi.spyOn(file, "slice").mockReturnValue(file);
      vi.spyOn(file, "arrayBuffer").mockRejectedValue("Changed").mockResolvedValueOnce(bytes);
    }
    const kept: Promise<boolean>[] = [];
    uploader.on("selectFiles", (_, picture) => kept.push((picture as UploaderPicture).exists()));
    await uploader.addFiles(files);
    expect(await Promise.all(kept)).toEqual([true, true, true]);
  });
});

describe("an upload to the platform server", () => {
  const manager = new UploadManager();
  let csrf: Record<string, string>;

  beforeAll(async () => {
    await fetch("/test/shop", { method: "POST" });
    const state = await (await fetch("/qem/session/state")).json();
    csrf = { [state.csrfHeaderName]: state.csrfToken };
  }, 60_000);

  const addFault = (fault: object) =>
    fetch("/test/faults", {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ path: "qem/upload", method: "POST", ...fault }),
    });

  async function register(): Promise<string> {
    const answer = await fetch("/qem/upload/register", { method: "POST", headers: csrf });
    return (await answer.json()).token;
  }

  /** The first photo that the user picks, made smaller. */
  async function pick(): Promise<UploaderPicture> {
    const picked = new Promise<UploaderPicture>((resolve) => {
      uploader
        .getFileSystem()
        .on("selectFiles", (_, picture) => resolve(picture as UploaderPicture));
    });
    choose(uploader, await createFiles(1, 400));
    const picture = await picked;
    await new Promise<void>((resolve, reject) => picture.prepareForUpload(100, resolve, reject));
    return picture;
  }

  it("sends the smaller photo with its own checksum, also after failures", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const [picture, uploadToken] = [await pick(), await register()];
    await addFault({ status: 500 });
    await addFault({ drop: "before" });
    const reports: BatchProgress[] = [];
    // The server refuses a file whose checksum is wrong.
    const parameters = { uploadToken, checksum: "00000000" };
    await manager.upload([picture], [parameters], (report) => reports.push(report));

    const { size } = picture.getUploadData();
    expect(size).toBeLessThan(picture.getSize());
    expect(reports.at(-1)).toMatchObject({ uploaded: size, fileTotal: size, fileCount: 1 });
    expect(warn).toHaveBeenCalledTimes(2);
    const stored = await (await fetch(`/qem/upload/${uploadToken}/picture`)).json();
    expect(stored).toMatchObject({
      title: "0.jpg",
      fileSize: size,
      logicalSize: { width: 100, height: 100 },
    });
  });

  it("fails with what the server says of a file that it can't use", async () => {
    const file = await uploader.getFileSystem().createFile(new File(["text"], "readme.txt"));
    const upload = manager.upload([file], [{ uploadToken: await register() }]);
    const error = await upload.catch((reason) => reason);
    expect((error as UploadError).getErrorData()).toMatchObject({
      type: "uploadFileUnsupportedFormat",
      responseStatus: 415,
    });
  });

  it("can be stopped on its way, and begun again", async () => {
    const [picture, uploadToken] = [await pick(), await register()];
    await addFault({ delay: 60_000 });
    const onProgress = vi.fn();
    const upload = manager.upload([picture], [{ uploadToken }], onProgress);
    await expect.poll(() => onProgress).toHaveBeenCalled();
    expect(await upload.cancel()).toBe(true);
    await expect(upload).rejects.toBe(CancelablePromise.PROMISE_CANCELED);
    await manager.upload([picture], [{ uploadToken }]);
  });
});
