import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import type { TimeParts } from "@/nuvel/core/async/progress-time";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import { equals } from "@/nuvel/core/values";
import { CancelableProgress, type ProgressRecord } from "./cancelable-progress";
import { ProgressStep, type StepEvent } from "./progress-step";
import { TimeStringFormat } from "./time-string-format";

/** What screens show of the whole work. */
export interface StepwiseEvent {
  /** Percent. */
  readonly progress: number;
  readonly remaining: TimeParts | null;
  /** A ready text; empty while nobody knows. */
  readonly remainingTime: string;
  readonly stepCount: number;
  /** -1 before the first step. */
  readonly stepIndex: number;
  readonly step: StepEvent | null;
}

/**
 * The next piece of work: a step, a promise that is not worth showing, or nothing at the end. It gets the
 * results so far.
 */
export type StepFactory = (
  index: number,
  results: readonly unknown[],
) => PromiseLike<unknown> | null | undefined;

/** Steps that run one after another. Resolves with the result of the last. */
export class StepwiseProgress<T = unknown> extends CancelableProgress<T> {
  static {
    register(this, "qem.progress.StepwiseProgress");
  }

  static readonly timeFormat = new TimeStringFormat();

  private event: StepwiseEvent;

  /** How long each step takes, roughly, by which it counts for the whole. Without it all count alike. */
  protected stepSeconds: readonly number[] = [];

  constructor(stepCount: number, createStep: StepFactory) {
    super((resolve, reject) => {
      const steps = CancelablePromise.sequence((index, results) => {
        const step = createStep(index, results);
        if (step instanceof ProgressStep) this.watch(step);
        return step;
      });
      const last = steps.then((results) => results.at(-1) as T);
      return CancelablePromise.delegate(last, resolve, reject);
    }, 1);
    this.event = {
      progress: 0,
      remaining: null,
      remainingTime: "",
      stepCount,
      stepIndex: -1,
      step: null,
    };
  }

  /** For a screen that comes when the work has begun. */
  getEvent(): StepwiseEvent {
    return this.event;
  }

  onProgress(): ListenerList<StepwiseEvent> {
    return listOf(this, "onProgress");
  }

  /** Triggered when the next step begins. */
  onStep(): ListenerList<StepwiseEvent> {
    return listOf(this, "onStep");
  }

  onStepProgress(): ListenerList<StepwiseEvent> {
    return listOf(this, "onStepProgress");
  }

  onStepSubProgress(): ListenerList<StepwiseEvent> {
    return listOf(this, "onStepSubProgress");
  }

  onStepAction(): ListenerList<StepwiseEvent> {
    return listOf(this, "onStepAction");
  }

  onStepPicture(): ListenerList<StepwiseEvent> {
    return listOf(this, "onStepPicture");
  }

  /** The share of the whole, from 0 to 1, when the running step has done this fraction of its own. */
  protected calculateProgress(fraction: number, stepIndex: number, stepCount: number): number {
    const { stepSeconds, totalStepSeconds } = this;
    if (!totalStepSeconds) return (stepIndex + fraction) / stepCount;
    const done = sum(stepSeconds.slice(0, stepIndex));
    return (done + fraction * (stepSeconds[stepIndex] ?? 0)) / totalStepSeconds;
  }

  /** Before the first step begins. */
  protected planSteps(stepSeconds: readonly number[]): void {
    this.stepSeconds = stepSeconds;
    this.event = { ...this.event, stepCount: stepSeconds.length };
  }

  protected get totalStepSeconds(): number {
    return sum(this.stepSeconds);
  }

  protected override setEventProgress(record: ProgressRecord): boolean {
    const { percentDone, remaining, remainingMs, remainingMsSd } = record;
    const isKnown = remainingMs !== null && remainingMsSd !== null;
    const remainingTime = isKnown ? StepwiseProgress.timeFormat.format(remainingMs) : "";
    const isChanged =
      this.event.progress !== percentDone ||
      this.event.remainingTime !== remainingTime ||
      !equals(this.event.remaining, remaining);
    if (isChanged) {
      this.event = { ...this.event, progress: percentDone, remaining, remainingTime };
    }
    return isChanged;
  }

  protected override fireOnProgress(): void {
    this.onProgress().trigger(this.event);
  }

  private watch(step: ProgressStep): void {
    const pass = (list: ListenerList<StepwiseEvent>) => (event: StepEvent) => {
      this.event = { ...this.event, step: event };
      list.trigger(this.event);
    };
    const passProgress = pass(this.onStepProgress());
    step
      .onProgress((event) => {
        passProgress(event);
        const { stepIndex, stepCount } = this.event;
        const fraction = (event.progress ?? 0) / 100;
        this.setProgress(this.calculateProgress(fraction, stepIndex, stepCount));
      })
      .onSubProgress(pass(this.onStepSubProgress()))
      .onPicture(pass(this.onStepPicture()))
      .onAction(pass(this.onStepAction()));
    this.event = { ...this.event, stepIndex: this.event.stepIndex + 1, step: step.getEvent() };
    this.onStep().trigger(this.event);
  }
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
