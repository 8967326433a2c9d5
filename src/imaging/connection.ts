import { Queue } from "@/zirca/async";
import { PoolFunctionClient } from "@/zirca/worker/PoolFunctionClient";
import { hasWorker } from "@/zirca/worker/threads";
import { WorkerFunctionClient } from "@/zirca/worker/WorkerFunctionClient";
import { remote } from "./remote";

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
