import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "../core/cancelable-promise";
import { CRC32 } from "../core/crc32";
import { toArrayBuffer } from "./blob";
import { createJpeg } from "./jpeg-fixture";
import type { UploadError } from "./upload-request";
import { Uploader } from "./uploader";
import type { UploaderPicture } from "./uploader-files";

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

let uploader: Uploader;

beforeEach(() => {
  document.body.innerHTML = '<button id="pick" data-upload-url="/upload">Pick</button>';
  uploader = new Uploader("pick");
});
afterEach(() => {
  uploader.destroy();
  vi.unstubAllGlobals();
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
    choose(uploader, [...files, new File(["text"], "readme.txt")]);
    await vi.waitFor(() => expect(changes).toHaveLength(3));
    expect(changes).toEqual([
      [19, 1, 3],
      [20, 2, 3],
      [5, 3, 3],
    ]);
    expect(warn).toHaveBeenCalledTimes(2);
  });

  it("is silenced by a newer one", async () => {
    const files = await createFiles(45);
    choose(uploader, files);
    choose(uploader, files.slice(0, 2));
    await vi.waitFor(() => expect(changes).toEqual([[2, 1, 1]]));
  });
});

describe("an upload", () => {
  const requests: FakeRequest[] = [];

  class FakeRequest {
    status = 200;
    responseText = '{"ok":true}';
    readonly upload: { onprogress?: (event: { loaded: number }) => void } = {};
    onload?: () => void;
    onabort?: () => void;
    url = "";
    form = new FormData();

    open(_: string, url: string) {
      this.url = url;
    }

    send(form: FormData) {
      this.form = form;
      requests.push(this);
    }

    abort() {
      this.onabort?.();
    }
  }

  async function start(onProgress?: () => void) {
    vi.stubGlobal("XMLHttpRequest", FakeRequest);
    const [file] = await createFiles(1, 400);
    const picture = (await uploader.getFileSystem().createFile(file)) as UploaderPicture;
    await new Promise<void>((resolve, reject) => picture.prepareForUpload(100, resolve, reject));
    const upload = uploader.upload(picture, { uploadToken: "t", checksum: "NOCHECK" }, onProgress);
    upload.catch(() => {});
    await vi.waitFor(() => expect(requests).toHaveLength(1));
    return { file, upload, request: requests.pop()! };
  }

  it("sends the prepared picture with the checksum of its bytes", async () => {
    const onProgress = vi.fn();
    const { file, upload, request } = await start(onProgress);
    const sent = request.form.get("file") as File;
    const checksum = new CRC32().updateArrayBuffer(await toArrayBuffer(sent)).getChecksum();
    expect(sent.size).toBeLessThan(file.size);
    expect(Object.fromEntries(request.form)).toEqual({
      uploadToken: "t",
      checksum: checksum.toString(16).padStart(8, "0"),
      filename: "0.jpg",
      file: sent,
    });
    request.upload.onprogress?.({ loaded: 10 });
    request.onload?.();
    expect(await upload).toEqual({ ok: true });
    expect(request.url).toBe("/upload");
    expect(onProgress).toHaveBeenCalledWith({ uploaded: 10, total: sent.size });
  });

  it("fails with what the server says", async () => {
    const { upload, request } = await start();
    request.status = 400;
    request.responseText = '{"error":{"type":"uploadFileUnsupportedFormat"}}';
    request.onload?.();
    const error = await upload.catch((reason) => reason);
    expect((error as UploadError).getErrorData()).toEqual({
      type: "uploadFileUnsupportedFormat",
      responseStatus: 400,
    });
  });

  it("can be stopped", async () => {
    const { upload } = await start();
    expect(await upload.cancel()).toBe(true);
    await expect(upload).rejects.toBe(CancelablePromise.PROMISE_CANCELED);
  });
});
