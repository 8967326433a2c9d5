import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";
import { getNumerator } from "../../src/nuvel/io/decode-jpeg";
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

/** Pixels held at a time, by all threads together: about half a gigabyte. */
const MAX_PIXELS = 64_000_000;

/** Milliseconds that no real picture takes, however busy the machine. */
const TIME_LIMIT = 60_000;

interface Waiting {
  readonly pixels: number;
  readonly start: () => void;
}

/** Scales each picture in a thread of its own: a large photo would hold up all other requests. */
export class PictureScaler {
  #freeThreads = Math.min(4, availableParallelism());
  #freePixels = MAX_PIXELS;
  readonly #waiting = new Set<Waiting>();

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
    const task = { file, mimeType, size: { width, height }, filters };
    const pixels = countPixels(info, task.size);
    const scaled = pixels > MAX_PIXELS ? null : await this.#run(task, pixels);
    if (!scaled) return withoutOrientation(file, info);
    // Without its profile a picture of a phone would look pale.
    const place = PROFILE_PLACE[mimeType];
    return Buffer.concat([scaled.subarray(0, place), ...profile, scaled.subarray(place)]);
  }

  async #run(task: ScalingTask, pixels: number): Promise<Uint8Array | null> {
    await new Promise<void>((start) => {
      this.#waiting.add({ pixels, start });
      this.#startWaiting();
    });
    try {
      return await this.#runThread(task);
    } finally {
      this.#freeThreads++;
      this.#freePixels += pixels;
      this.#startWaiting();
    }
  }

  /** In turn, but small pictures overtake those that there is no memory for yet. */
  #startWaiting(): void {
    for (const waiting of this.#waiting) {
      if (this.#freeThreads === 0) return;
      if (waiting.pixels > this.#freePixels) continue;
      this.#waiting.delete(waiting);
      this.#freeThreads--;
      this.#freePixels -= waiting.pixels;
      waiting.start();
    }
  }

  async #runThread(task: ScalingTask): Promise<Uint8Array | null> {
    // Keeps what the decoder dislikes in a picture out of the server's own output.
    const thread = new Worker(this.script, { workerData: task, stderr: true });
    let timer: NodeJS.Timeout | undefined;
    try {
      return await new Promise((resolve, reject) => {
        thread.once("message", resolve);
        thread.once("error", reject);
        thread.once("exit", () => reject(new Error("The thread ended without a picture")));
        timer = setTimeout(resolve, TIME_LIMIT, null);
      });
    } finally {
      clearTimeout(timer);
      // Awaited, because the next picture needs its memory.
      await thread.terminate();
    }
  }
}

/** How many pixels are held at a time: the decoder's, and twice the result's, as the encoder needs memory too. */
function countPixels({ size, isSequential }: PictureInfo, made: SizeRecord): number {
  const side = Math.max(made.width, made.height);
  const share = isSequential ? getNumerator(Math.max(size.width, size.height), side) / 8 : 1;
  return size.width * size.height * share ** 2 + 2 * made.width * made.height;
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
