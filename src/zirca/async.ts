/** The value with which cancelled work fails. It is no error: tell it apart with `instanceof`. */
export class Cancel {
  readonly message: string | undefined;

  constructor(message?: unknown) {
    this.message = message === undefined || message === null ? undefined : String(message);
  }

  toString(): string {
    return this.message ? `Cancel: ${this.message}` : "Cancel";
  }
}

export type CancelFunction = (message?: unknown) => void;

/** Tells work that nobody waits for it any more. */
export class CancelToken {
  /** Completes, and never fails, once cancellation is requested. */
  readonly promise: Promise<Cancel>;
  private requested: Cancel | undefined;

  constructor(cancelFn: (cancel: CancelFunction) => void) {
    let complete!: (reason: Cancel) => void;
    this.promise = new Promise((resolve) => {
      complete = resolve;
    });
    cancelFn((message) => {
      if (this.requested !== undefined) return;
      this.requested = new Cancel(message);
      complete(this.requested);
    });
  }

  /** A token together with the operation that cancels it. */
  static source(): { readonly token: CancelToken; readonly cancel: CancelFunction } {
    let cancel!: CancelFunction;
    const token = new CancelToken((cancelFunction) => {
      cancel = cancelFunction;
    });
    return { token, cancel };
  }

  /** A token that is cancelled as soon as the first of the given ones is. */
  static race(tokens: readonly CancelToken[]): CancelToken {
    return new CancelToken((cancel) => {
      const cancelled = tokens.find((token) => token.reason !== undefined);
      if (cancelled) cancel(cancelled.reason?.message);
      for (const token of tokens) void token.promise.then((reason) => cancel(reason.message));
    });
  }

  /** Absent until cancellation is requested. */
  get reason(): Cancel | undefined {
    return this.requested;
  }

  throwIfRequested(): void {
    if (this.requested !== undefined) throw this.requested;
  }
}

/** Completes after a delay. A delay of 0 lets other work run first, which keeps long loops polite. */
export function sleep(ms = 0, cancelToken: CancelToken | null = null): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, ms);
    void cancelToken?.promise.then((reason) => {
      clearTimeout(timer);
      reject(reason);
    });
  });
}

export interface Prioritizable {
  getPriority(): number;
}

interface QueueJob {
  readonly prioritizable: Prioritizable | null;
  start(): Promise<unknown>;
}

/** Runs jobs with a limit of how many run at once: the highest priority first, else in order. */
export class Queue {
  private readonly jobs: QueueJob[] = [];
  private running = 0;
  private isPassRequested = false;

  constructor(private readonly maxRunning = 1) {}

  getMaxRunning(): number {
    return this.maxRunning;
  }

  getRunning(): number {
    return this.running;
  }

  getWaiting(): number {
    return this.jobs.length;
  }

  /**
   * Completes with the runner's result. Cancelling a waiting job drops it; cancelling a running one
   * cancels the token that the runner received, and the job keeps its place until the runner ends.
   */
  add<T>(
    runner: (cancelToken: CancelToken) => T | PromiseLike<T>,
    cancelToken: CancelToken | null = null,
    prioritizable: Prioritizable | null = null,
  ): Promise<T> {
    return new Promise((resolve, reject) => {
      const { token, cancel } = CancelToken.source();
      const job: QueueJob = {
        prioritizable,
        start() {
          const result = Promise.resolve(token).then(runner);
          resolve(result);
          return result;
        },
      };
      this.jobs.push(job);
      void cancelToken?.promise.then((reason) => {
        const index = this.jobs.indexOf(job);
        if (index < 0) {
          cancel(reason.message);
        } else {
          this.jobs.splice(index, 1);
          reject(reason);
        }
      });
      this.requestPass();
    });
  }

  /** Waits for the running work to finish, so that priorities decide among all jobs added by it. */
  private requestPass(): void {
    if (this.isPassRequested) return;
    this.isPassRequested = true;
    setTimeout(() => {
      this.isPassRequested = false;
      this.run();
    });
  }

  private run(): void {
    while (this.jobs.length > 0 && this.running < this.maxRunning) {
      const job = this.takeNext();
      this.running++;
      const end = () => {
        this.running--;
        this.run();
      };
      job.start().then(end, end);
    }
  }

  private takeNext(): QueueJob {
    let next = 0;
    let highest = Number.NEGATIVE_INFINITY;
    this.jobs.forEach((job, index) => {
      const priority = job.prioritizable?.getPriority() ?? 0;
      if (priority > highest) {
        highest = priority;
        next = index;
      }
    });
    return this.jobs.splice(next, 1)[0];
  }
}
