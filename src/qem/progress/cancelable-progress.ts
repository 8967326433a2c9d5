import {
  CancelablePromise,
  type CancelFunction,
  type Executor,
  type Reject,
  type Resolve,
} from "@/nuvel/core/async/cancelable-promise";
import { ProgressTimeCalculator, type TimeParts } from "@/nuvel/core/async/progress-time";
import { defer } from "@/nuvel/core/defer";
import { register } from "@/nuvel/core/registry";

export interface ProgressRecord {
  /** The work done so far, in the units of its total size. */
  readonly size: number;
  readonly percentDone: number;
  readonly remaining: TimeParts | null;
  /** Milliseconds; null while nobody knows, as is the deviation. */
  readonly remainingMs: number | null;
  readonly remainingMsSd: number | null;
}

/** Work that can be stopped and tells how far it is. */
export abstract class CancelableProgress<T = unknown> extends CancelablePromise<T> {
  static {
    register(this, "qem.progress.CancelableProgress");
  }

  /** Logs the speed at the end of every progress. */
  static PRINT_STATISTICS = false;

  private readonly calculator: ProgressTimeCalculator | null;

  /** Work without any size (0 or less) is not run at all; a null size means that nobody knows it. */
  constructor(work: Executor<T>, totalSize: number | null) {
    super((resolve, reject) => startLater(work, totalSize, resolve, reject));
    this.calculator = totalSize === null ? null : new ProgressTimeCalculator(totalSize);
    this.then(
      () => this.finish(),
      () => undefined,
    );
  }

  setProgress(amount: number): void {
    if (this.calculator) this.incProgress(amount - this.calculator.getSize());
  }

  /** Progress never goes back. */
  incProgress(delta: number): void {
    const { calculator } = this;
    if (!calculator) return;
    if (delta > 0) calculator.update(delta);
    else if (calculator.getSize() > 0) return;
    const remainingMs = calculator.getTimeRemaining();
    const isChanged = this.setEventProgress({
      size: calculator.getSize(),
      percentDone: calculator.getPercentDone(),
      remaining: calculator.getTimeRemainingObject(),
      remainingMs: remainingMs === null ? null : Math.round(remainingMs),
      remainingMsSd: calculator.getTimeRemainingDeviation(),
    });
    if (isChanged) this.fireOnProgress();
  }

  /** Returns whether anything changed that is shown. */
  protected abstract setEventProgress(record: ProgressRecord): boolean;

  protected abstract fireOnProgress(): void;

  private finish(): void {
    const { calculator } = this;
    if (!calculator) return;
    this.setProgress(calculator.getTotalSize());
    if (CancelableProgress.PRINT_STATISTICS) {
      const [speed, deviation] = [calculator.getSpeed(), calculator.getSpeedDeviation()];
      console.info(`progress speed ${1000 * speed} ± ${1000 * deviation}`);
    }
  }
}

/** In a later task, when the fields of subclasses are set and their listeners registered. */
function startLater<T>(
  work: Executor<T>,
  totalSize: number | null,
  resolve: Resolve<T>,
  reject: Reject,
): CancelFunction {
  let cancelWork: CancelFunction | null = null;
  const timer = defer(() => {
    cancelWork = () => undefined;
    if (totalSize !== null && totalSize <= 0) {
      resolve(undefined as T);
      return;
    }
    try {
      cancelWork = work(resolve, reject) ?? cancelWork;
    } catch (error) {
      reject(error);
    }
  });
  return (confirm) => {
    if (cancelWork) return cancelWork(confirm);
    window.clearTimeout(timer);
    return confirm();
  };
}
