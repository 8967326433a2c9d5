import type { CancelToken } from "@/zirca/async";

export interface CopyJob<T> {
  /** Read again for every slice. */
  readonly sourceItems: readonly T[];
  readonly targetItems: T[];
  readonly batchSize: number;
  /** The pause between slices in milliseconds. */
  readonly waitInterval?: number;
  readonly onBatchAdded?: (items: T[]) => void;
  readonly onFinish?: () => void;
  readonly cancelToken?: CancelToken | null;
}

/** Fills a rendered list a slice at a time, so that its first items show at once and the screen stays responsive. */
export class Batcher<T> {
  private timer?: number;

  constructor(private readonly job: CopyJob<T>) {
    job.cancelToken?.promise.then(() => clearTimeout(this.timer));
  }

  /** The first slice is copied before this returns. */
  static copyItems<T>(job: CopyJob<T>): void {
    new Batcher(job).copyItems(0);
  }

  get canceled(): boolean {
    return this.job.cancelToken?.reason !== undefined;
  }

  copyItems(startIndex: number): void {
    if (this.canceled) return;
    const { sourceItems, targetItems, batchSize, waitInterval = 1 } = this.job;
    const items = sourceItems.slice(startIndex, startIndex + batchSize);
    if (items.length === 0) {
      this.job.onFinish?.();
      return;
    }
    targetItems.push(...items);
    this.job.onBatchAdded?.(items);
    this.timer = window.setTimeout(() => this.copyItems(startIndex + items.length), waitInterval);
  }
}
