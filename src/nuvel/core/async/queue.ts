import { queue } from "../defer";
import { register } from "../registry";
import { CancelablePromise } from "./cancelable-promise";

/** Work that waits for its turn. */
export class QueueJob {
  static {
    register(this, "nuvel.QueueJob");
  }

  constructor(
    /** Resolves when the work has ended, well or badly. */
    readonly start: () => Promise<void>,
    readonly priority: number,
  ) {}
}

/** Runs jobs with a limit on how many run at a time, the most urgent first. */
export class Queue {
  static {
    register(this, "nuvel.Queue");
  }

  /** By falling priority, equal ones in the order of adding. */
  private readonly waiting: QueueJob[] = [];
  private runningCount = 0;

  constructor(private readonly limit = 1) {}

  /** Higher priorities are more urgent; 0 is work without urgency. */
  add<T>(start: () => PromiseLike<T>, priority = 0): CancelablePromise<T> {
    return new CancelablePromise<T>((resolve, reject) => {
      let work: PromiseLike<T> | null = null;
      const job = new QueueJob(async () => {
        try {
          work = start();
          resolve(await work);
        } catch (error) {
          reject(error);
        }
      }, priority);
      this.insert(job);

      return async (confirm) => {
        const index = this.waiting.indexOf(job);
        if (index >= 0) {
          this.waiting.splice(index, 1);
        } else if (work instanceof CancelablePromise) {
          await work.cancel();
        }
        confirm();
      };
    });
  }

  private insert(job: QueueJob): void {
    const index = this.waiting.findIndex(({ priority }) => priority < job.priority);
    this.waiting.splice(index < 0 ? this.waiting.length : index, 0, job);
    queue(this.run, this);
  }

  private run(): void {
    while (this.runningCount < this.limit && this.waiting.length > 0) {
      this.runningCount++;
      // A cancelled job holds its place until its work has ended: the limit is there for the device.
      void this.waiting
        .shift()!
        .start()
        .then(() => {
          this.runningCount--;
          this.run();
        });
    }
  }
}
