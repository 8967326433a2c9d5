import type { Executor } from "@/nuvel/core/async/cancelable-promise";
import type { TimeParts } from "@/nuvel/core/async/progress-time";
import { register } from "@/nuvel/core/registry";
import { CancelableProgress, type ProgressRecord } from "./cancelable-progress";

/** What screens show of a step. Shares of work are percent. */
export interface StepEvent {
  /** Part of the keys of the step's texts. */
  readonly id: string;
  readonly hasProgress: boolean;
  readonly hasSubProgress: boolean;
  readonly hasPicture: boolean;
  readonly picture: HTMLImageElement | null;
  /** "upload", "process", "download" or "finalize", for example. */
  readonly action: string | null;
  readonly progress: number | null;
  readonly remaining: TimeParts | null;
  /** Of the item on which the step is working now. */
  readonly subProgress: number | null;
  /** How many are still to come, the present one among them; null where nobody counts them. */
  readonly itemsLeft: number | null;
}

type StepListener = (event: StepEvent) => void;

/** One step of a longer work. It has one listener of each kind. */
export class ProgressStep<T = unknown> extends CancelableProgress<T> {
  static {
    register(this, "qem.progress.ProgressStep");
  }

  private event: StepEvent;
  private subTotal = 0;
  private progressListener: StepListener | null = null;
  private subProgressListener: StepListener | null = null;
  private pictureListener: StepListener | null = null;
  private actionListener: StepListener | null = null;

  constructor(
    work: Executor<T>,
    id: string,
    hasSubProgress = false,
    hasPicture = false,
    size: number | null = null,
  ) {
    super(work, size);
    const hasProgress = size !== null && size > 0;
    this.event = {
      id,
      hasProgress,
      hasSubProgress,
      hasPicture,
      picture: null,
      action: null,
      progress: null,
      remaining: null,
      subProgress: null,
      itemsLeft: null,
    };
    if (hasProgress) this.setProgress(0);
  }

  getEvent(): StepEvent {
    return this.event;
  }

  setAction(action: string): void {
    this.event = { ...this.event, action };
    this.actionListener?.(this.event);
  }

  setPicture(picture: HTMLImageElement): void {
    this.event = { ...this.event, picture };
    this.pictureListener?.(this.event);
  }

  /** Shown with the next news of the step. */
  setItemsLeft(itemsLeft: number): void {
    this.event = { ...this.event, itemsLeft };
  }

  /** Begins the next item of the step, in any unit. */
  startSubStep(total: number): void {
    this.subTotal = total;
    this.setSubProgress(0);
  }

  setSubProgress(amount: number): void {
    const subProgress = this.subTotal > 0 ? Math.min(100, (100 * amount) / this.subTotal) : 100;
    this.event = { ...this.event, subProgress };
    this.subProgressListener?.(this.event);
  }

  onProgress(listener: StepListener): this {
    this.progressListener = listener;
    return this;
  }

  onSubProgress(listener: StepListener): this {
    this.subProgressListener = listener;
    return this;
  }

  onPicture(listener: StepListener): this {
    this.pictureListener = listener;
    return this;
  }

  onAction(listener: StepListener): this {
    this.actionListener = listener;
    return this;
  }

  protected override setEventProgress({ percentDone, remaining }: ProgressRecord): boolean {
    const isChanged = this.event.progress !== percentDone;
    this.event = { ...this.event, progress: percentDone, remaining };
    return isChanged;
  }

  protected override fireOnProgress(): void {
    this.progressListener?.(this.event);
  }
}
