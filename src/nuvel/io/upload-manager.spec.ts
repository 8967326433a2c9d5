/*
 * Runs the UploadManager against made-up files whose file system answers each attempt with the
 * next letter of a script. Every attempt is logged with the file's id and token in one shared
 * list, from which the tests read the order, the retries and whether each file kept its own
 * parameters. The manager remembers files between calls, so each test gets a new one, along with
 * an emptied list and a silenced console.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "../core/async/cancelable-promise";
import { ListenerList } from "../core/listener-list";
import type { FileSystem, NuvelFile, UploadParameters } from "./files";
import { type BatchProgress, UploadManager } from "./upload-manager";

/** Each letter is the outcome of one attempt: success, failure, unsupported format, waits for a cancel. */
type Outcomes = string;

const sent: string[] = [];

function createFile(id: string, outcomes: Outcomes = "s"): NuvelFile {
  // Used up letter by letter, also across several uploads of the same file. Once it is empty,
  // further attempts fail.
  const rest = [...outcomes];
  const progress = new ListenerList<number>();
  const fileSystem: FileSystem = {
    upload(_, { token }: UploadParameters, onProgress) {
      sent.push(`${id}:${token}`);
      // Half of the 100 bytes are reported before the outcome is known, so even a failing attempt
      // gives one report.
      onProgress({ uploaded: 50, total: 100 });
      switch (rest.shift()) {
        case "s":
          return CancelablePromise.resolve();
        case "u":
          // Not an Error but an object with error data, which is how the retry test tells a
          // refusal from a failure.
          return CancelablePromise.reject({
            getErrorData: () => ({ type: "uploadFileUnsupportedFormat" }),
          });
        case "w":
          // Never settles by itself and confirms a cancel immediately.
          return new CancelablePromise(() => (confirm) => confirm());
        default:
          return CancelablePromise.reject(new Error(`${id} failed`));
      }
    },
  };
  return {
    getId: () => id,
    getName: () => id,
    getSize: () => 100,
    getLastModified: () => 0,
    getFileSystem: () => fileSystem,
    isPicture: () => true,
    onProgress: () => progress,
  };
}

const createParameters = (...ids: string[]) => ids.map((token) => ({ token }));

describe("the upload manager", () => {
  let manager: UploadManager;
  let warn: ReturnType<typeof vi.spyOn>;

  beforeEach(() => {
    manager = new UploadManager();
    sent.length = 0;
    warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  });
  afterEach(() => warn.mockRestore());

  it("uploads one file after another and counts", async () => {
    const reports: BatchProgress[] = [];
    const files = [createFile("a"), createFile("b")];
    // In the second report 150 is the whole first file of 100 bytes and half of the second.
    await manager.upload(files, createParameters("1", "2"), (report) => reports.push(report));
    expect(sent).toEqual(["a:1", "b:2"]);
    expect(reports).toEqual([
      {
        fileUploaded: 50,
        fileTotal: 100,
        uploaded: 50,
        fileIndex: 0,
        fileCount: 2,
        file: files[0],
      },
      {
        fileUploaded: 50,
        fileTotal: 100,
        uploaded: 150,
        fileIndex: 1,
        fileCount: 2,
        file: files[1],
      },
    ]);
  });

  // The second call is rejected because of the repeated file, yet the other file still goes out,
  // with token 3: parameters stay with their file when one before it drops out. After the upload
  // the id remains known, and only the last argument lets it through again.
  it("refuses a repeated file and leaves the others their own parameters", async () => {
    const file = createFile("a", "ss");
    const first = manager.upload([file], createParameters("1"));
    await expect(
      manager.upload([file, createFile("b")], createParameters("2", "3")),
    ).rejects.toThrow("file with id a is already in the upload queue");
    await first;
    await expect(manager.upload([file])).rejects.toThrow(
      "file with id a has been uploaded to the server already",
    );
    await manager.upload([file], createParameters("4"), undefined, true);
    expect(sent).toEqual(["a:1", "b:3", "a:4"]);
  });

  // The numbers are the attempts and the warnings. Two failures and a success make three attempts
  // and two warnings; with failures only, the third attempt is the last and gives no warning of
  // its own.
  it.each([
    ["after two failures", "ffs", 3, 2, "b done"],
    ["never more than twice", "ffff", 3, 2, "a failed"],
    ["not for a format that the server refuses", "u", 1, 0, "refused"],
  ])("tries again: %s", async (_, outcomes, attempts, warnings, expected) => {
    const result = await manager
      .upload([createFile("a", outcomes), createFile("b")], createParameters("1", "2"))
      .then(
        () => "b done",
        (error: unknown) => (error instanceof Error ? error.message : "refused"),
      );
    expect(result).toBe(expected);
    // Polled because the call may be rejected before the second file has been sent. That file must
    // go out whatever became of the first.
    await expect.poll(() => sent).toEqual([...Array(attempts).fill("a:1"), "b:2"]);
    expect(warn).toHaveBeenCalledTimes(warnings);
  });

  it("can be stopped in a file and while waiting, and takes the same files again", async () => {
    // The first attempt hangs until it is cancelled, the second succeeds.
    const [a, b, c] = [createFile("a", "ws"), createFile("b"), createFile("c")];
    const running = manager.upload([a, b], createParameters("1", "2"));
    const waiting = manager.upload([c], createParameters("3"));
    const last = manager.upload([createFile("d")], createParameters("4"));
    // Waits until the first file is under way, so that the cancel below hits a running upload and
    // not a waiting one.
    await expect.poll(() => sent).toEqual(["a:1"]);

    expect(await waiting.cancel()).toBe(true);
    expect(await running.cancel()).toBe(true);
    await expect(running).rejects.toBe(CancelablePromise.PROMISE_CANCELED);
    // The queue must move on to the next call after both cancels.
    await last;
    await manager.upload([a, b, c], createParameters("5", "6", "7"));
    // Tokens 2 and 3 are missing, as those files were cancelled before their turn. All three are
    // accepted again, so a cancelled file counts neither as queued nor as uploaded.
    expect(sent).toEqual(["a:1", "d:4", "a:5", "b:6", "c:7"]);
  });
});
