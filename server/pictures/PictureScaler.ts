import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";
import type { SizeRecord } from "../../src/qem/records/values";
import { type PictureInfo, readPictureInfo } from "./readPictureInfo";

/** What the thread's script is asked to do. It answers with a file, or with null when it can't read the picture. */
export interface ScalingTask {
  readonly file: Uint8Array;
  readonly mimeType: PictureInfo["mimeType"];
  readonly size: SizeRecord;
  readonly filters: readonly string[];
}

/** Where a new file takes the colour profile of the old one: behind its first part. */
const PROFILE_PLACE = { "image/jpeg": 2, "image/png": 33, "image/webp": 0 };

/** Scales each picture in a thread of its own: a large photo would hold up all other requests. */
export class PictureScaler {
  #freeThreads = Math.min(4, availableParallelism());
  readonly #waiting: (() => void)[] = [];

  constructor(private readonly script: URL) {}

  /**
   * The picture fitted into `box`, its stored rows and columns kept and no orientation in the file:
   * clients turn it themselves. What can't be read here comes as it is, for browsers can read more.
   */
  async fit(file: Buffer, box: SizeRecord, filters: readonly string[]): Promise<Uint8Array> {
    const info = readPictureInfo(file);
    if (!info) throw new Error("The stored file is no picture");
    const { mimeType, size, profile = [] } = info;
    const factor = Math.min(1, box.width / size.width, box.height / size.height);
    if (factor === 1 && filters.length === 0) return withoutOrientation(file, info);

    const width = Math.max(1, Math.round(size.width * factor));
    const height = Math.max(1, Math.round(size.height * factor));
    const scaled = await this.#run({ file, mimeType, size: { width, height }, filters });
    if (!scaled) return withoutOrientation(file, info);
    // Without its profile a picture of a phone would look pale.
    const place = PROFILE_PLACE[mimeType];
    return Buffer.concat([scaled.subarray(0, place), ...profile, scaled.subarray(place)]);
  }

  async #run(task: ScalingTask): Promise<Uint8Array | null> {
    if (this.#freeThreads > 0) this.#freeThreads--;
    else await new Promise<void>((resolve) => this.#waiting.push(resolve));
    try {
      return await new Promise((resolve, reject) => {
        // Of its own the decoder would write to our output what it dislikes in a picture.
        const thread = new Worker(this.script, { workerData: task, stderr: true });
        thread.once("message", resolve);
        thread.once("error", reject);
        thread.once("exit", () => reject(new Error("The thread ended without a picture")));
      });
    } finally {
      const next = this.#waiting.shift();
      if (next) next();
      else this.#freeThreads++;
    }
  }
}

function withoutOrientation(bytes: Buffer, { exif, exifChunk }: PictureInfo): Buffer {
  if (exifChunk) {
    return Buffer.concat([bytes.subarray(0, exifChunk.start), bytes.subarray(exifChunk.end)]);
  }
  if (!exif?.orientationAt) return bytes;
  const copy = Buffer.from(bytes);
  copy[exif.orientationAt] = 1;
  return copy;
}
