import moduleUrl from "@cwasm/jpeg-turbo/jpeg-turbo.wasm?url";
import { type DecodedJpeg, type DecodingTask, decodeJpeg } from "./decode-jpeg";
import workerUrl from "./jpeg-decoder-worker?worker&url";

/** Hands out a decoded picture line by line. */
export interface Scanlines {
  readonly width: number;
  readonly height: number;
  /** Bytes a pixel: 1 for grey, 3 for colour. */
  readonly components: 1 | 3;
  /** Writes the next line into the buffer; false when there are none left. */
  next(line: Uint8Array): boolean;
}

/** What the decoder leaves of the lines that a cut-off file no longer has. */
const MISSING = 128;

/** After a larger picture the worker ends, which frees the decoder's memory at once. */
const SMALL_PICTURE_BYTES = 4 << 20;
/** Milliseconds for which a worker waits for the next picture. */
const SPARE_LIFETIME = 2000;

let spare: { readonly worker: Worker; readonly timer: number } | null = null;
let compiled: Promise<WebAssembly.Module> | null = null;

async function compile(): Promise<WebAssembly.Module> {
  compiled ??= fetch(moduleUrl)
    .then((response) => response.arrayBuffer())
    .then((bytes) => WebAssembly.compile(bytes));
  try {
    return await compiled;
  } catch (error) {
    // The next picture may find the network again.
    compiled = null;
    throw error;
  }
}

/** Whether this page may run the decoder: its security policy can forbid it. */
export async function isJpegDecoderAvailable(): Promise<boolean> {
  try {
    await compile();
    return true;
  } catch (error) {
    console.warn("The JPEG decoder is not available: %o", error);
    return false;
  }
}

/** Scales a picture down while it is decoded, which is much cheaper than afterwards. */
export async function decodeScanlines(file: ArrayBuffer, size: number): Promise<DecodedLines> {
  const task = { module: await compile(), file, size };
  return new DecodedLines((await decodeInWorker(task)) ?? (await decodeJpeg(task)));
}

/** Null where no worker starts: its script may be of another origin, or out of reach by now. */
async function decodeInWorker(task: DecodingTask): Promise<DecodedJpeg | null> {
  let worker: Worker | undefined;
  const answer = await new Promise<DecodedJpeg | string>((resolve, reject) => {
    worker = takeWorker();
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = reject;
    worker.postMessage(task);
  }).catch(() => null);
  if (typeof answer === "string") {
    worker?.terminate();
    throw new Error(answer);
  }
  if (worker && answer && answer.pixels.length <= SMALL_PICTURE_BYTES) {
    keepWorker(worker);
  } else {
    worker?.terminate();
  }
  return answer;
}

function takeWorker(): Worker {
  const kept = spare;
  spare = null;
  clearTimeout(kept?.timer);
  return kept?.worker ?? new Worker(workerUrl, { type: "module" });
}

/** Thumbnails come in runs, and starting a worker takes about as long as decoding one. */
function keepWorker(worker: Worker): void {
  if (spare) {
    worker.terminate();
  } else {
    spare = { worker, timer: window.setTimeout(() => takeWorker().terminate(), SPARE_LIFETIME) };
  }
}

class DecodedLines implements Scanlines {
  readonly width: number;
  readonly height: number;
  readonly numerator: number;
  readonly components: 1 | 3;
  private readonly pixels: Uint8Array;
  private readonly pitch: number;
  private readonly count: number;
  private index = 0;

  constructor({ pixels, width, height, numerator, hasFlaws }: DecodedJpeg) {
    this.pixels = pixels;
    this.width = width;
    this.height = height;
    this.numerator = numerator;
    this.pitch = pixels.length / height;
    this.components = this.pitch === width ? 1 : 3;
    this.count = hasFlaws ? this.countFilledLines() : height;
  }

  next(line: Uint8Array): boolean {
    if (this.index >= this.count) {
      return false;
    }
    const start = this.index++ * this.pitch;
    line.set(this.pixels.subarray(start, start + this.pitch));
    return true;
  }

  /** The gap begins somewhere in a line and reaches to the end of the picture. */
  private countFilledLines(): number {
    let count = this.height;
    while (count > 0 && this.endsEmpty(count)) {
      count--;
    }
    return count;
  }

  private endsEmpty(lineCount: number): boolean {
    const end = lineCount * this.pitch;
    return this.pixels.subarray(end - this.components, end).every((value) => value === MISSING);
  }
}
