import { Queue } from "@/zirca/async";
import { fetch } from "@/zirca/fetch";
import { readFileAsArrayBuffer } from "@/zirca/file";
import { isBlob } from "@/zirca/graphics";
import { PoolFunctionClient } from "@/zirca/worker/PoolFunctionClient";
import { hasWorker } from "@/zirca/worker/threads";
import { WorkerFunctionClient } from "@/zirca/worker/WorkerFunctionClient";
import type { Bytes } from "./Bytes";
import type { DecodedImage, EncoderOptions } from "./DecodedImage";
import { type ConvertOptions, EncodedImage } from "./EncodedImage";
import { remote } from "./remote";
// Each registers its kind of file, the more frequent one first.
import "./jpeg/JPEGImage";
import "./png/PNGImage";

const DEFAULT_QUEUE_SIZE = 8;

let queue = new Queue(DEFAULT_QUEUE_SIZE);

/** Runs an operation when there are not too many others already at work. */
export function queueImageOperation<Result>(operation: () => Promise<Result>): Promise<Result> {
  return queue.add(() => operation());
}

/** Operations that already wait keep to the old number. */
export function setImagingQueueSize(maxRunning: number): void {
  queue = new Queue(maxRunning);
}

export function getImagingQueueSize(): number {
  return queue.getMaxRunning();
}

export function createEncodedImage(data: Bytes): EncodedImage {
  return EncodedImage.create(data);
}

export async function loadEncodedImage(source: Blob | URL | string): Promise<EncodedImage> {
  const data = isBlob(source)
    ? await readFileAsArrayBuffer(source)
    : await fetch(String(source), "buffer");
  return createEncodedImage(new Uint8Array(data));
}

export function encodeImage(image: DecodedImage, options?: EncoderOptions): Promise<EncodedImage> {
  return image.encode(options);
}

export function convertImage(image: EncodedImage, options?: ConvertOptions): Promise<EncodedImage> {
  return image.convert(options);
}

/** Comes back from the worker, if one is connected. */
export function pingImaging<Message>(message: Message): Promise<Message> {
  return remote.ping(message) as Promise<Message>;
}

export interface ImagingWorkerOptions extends WorkerOptions {
  readonly workers?: number;
  /** How many calls each worker runs at a time; without a limit by default. */
  readonly concurrency?: number;
}

/** Moves the imaging functions into workers; null when the platform has none. */
export function connectImagingWorker(
  url: string | URL,
  options: ImagingWorkerOptions = {},
): PoolFunctionClient | null {
  if (!hasWorker()) return null;
  const { workers: clients, concurrency } = options;
  const pool = new PoolFunctionClient(() => new WorkerFunctionClient(url, options), {
    clients,
    concurrency,
  });
  remote.connect(pool);
  setImagingQueueSize(pool.getMaxRunningCalls());
  return pool;
}

/** Takes the imaging functions back; `terminate` ends the workers with all their calls. */
export function disconnectImagingWorker(terminate: boolean): void {
  remote.disconnect(terminate);
}
