/*
 * Tests the progress classes by running real steps through real timers and comparing the events
 * that listeners receive. CountingStep supplies the predictable work: it reports an action,
 * sub-progress and progress for each unit of its size. Further tests cover weighting, failure,
 * cancelling, empty work and the wording of times.
 */
import { describe, expect, it, vi } from "vitest";
import { CancelablePromise, type Resolve } from "@/nuvel/core/async/cancelable-promise";
import { setMessages } from "@/nuvel/core/text/messages";
import { ProgressStep } from "./progress-step";
import { StepwiseProgress } from "./stepwise-progress";
import { TimeStringFormat } from "./time-string-format";

/** A step that counts to its size, one task after the other. */
class CountingStep extends ProgressStep<string> {
  /**
   * Set only after the super call returns. The step can read it because its work starts in a later
   * task, and the same delay lets the executor use "this".
   */
  private readonly word = "done";

  constructor(id: string, size: number) {
    super(
      (resolve) => {
        this.setAction("count");
        void this.count(1, size, resolve);
      },
      id,
      true,
      false,
      size,
    );
  }

  private async count(from: number, to: number, resolve: Resolve<string>): Promise<void> {
    for (let i = from; i <= to; i++) {
      this.startSubStep(2);
      this.setSubProgress(1);
      // Gives way to other tasks between units, so each progress value is reported in a task of
      // its own.
      await new Promise((next) => setTimeout(next));
      this.setProgress(i);
    }
    resolve(this.word);
  }
}

describe("a stepwise progress", () => {
  it("grows over all steps up to the end, and tells what each does", async () => {
    // Index 0 yields a plain promise, which is not watched and gets no step index. So "step1" is
    // step 0 of the 2 that are counted, and null at index 3 ends the sequence.
    const progress = new StepwiseProgress(2, (index) =>
      index === 0
        ? Promise.resolve("not worth showing")
        : index < 3
          ? new CountingStep(`step${index}`, 2)
          : null,
    );
    const percents: number[] = [];
    const steps: unknown[] = [];
    const actions = vi.fn();
    const subProgress = vi.fn();
    progress.onProgress().add((event) => percents.push(event.progress));
    progress.onStep().add(({ stepIndex, step }) => steps.push([stepIndex, step?.id]));
    progress.onStepAction().add(({ step }) => actions(step?.action));
    progress.onStepSubProgress().add(({ step }) => subProgress(step?.subProgress));
    expect(await progress).toBe("done");
    // Each step has 2 units and counts for half: the first unit of the second step gives (1 + 0.5)
    // / 2 = 75 percent. Finishing adds no second 100, because progress that doesn't grow is not
    // reported again.
    expect(percents).toEqual([25, 50, 75, 100]);
    expect(steps).toEqual([
      [0, "step1"],
      [1, "step2"],
    ]);
    expect(actions.mock.calls).toEqual([["count"], ["count"]]);
    // Each unit starts a sub-step of 2 at 0 percent and then reports 1 of 2, which is 50.
    expect(subProgress.mock.calls.slice(0, 2)).toEqual([[0], [50]]);
  });

  it("counts each step by the time that it takes", async () => {
    class Upload extends StepwiseProgress {
      /**
       * This field replaces the empty default after the base constructor has run, still before the
       * first step begins.
       */
      protected override stepSeconds = [9, 1];
    }
    const percents: number[] = [];
    const progress = new Upload(2, (index) => (index < 2 ? new CountingStep("step", 1) : null));
    progress.onProgress().add((event) => percents.push(event.progress));
    await progress;
    // The first step carries 9 of 10 seconds, so its end already makes 90 percent.
    expect(percents).toEqual([90, 100]);
  });

  it("of promises alone ends whole", async () => {
    const progress = new StepwiseProgress(0, (index) => (index < 2 ? Promise.resolve() : null));
    const [onStep, onProgress] = [vi.fn(), vi.fn()];
    progress.onStep().add(onStep);
    progress.onProgress().add(onProgress);
    await progress;
    expect(onStep).not.toHaveBeenCalled();
    // No step reports anything here, so the 100 comes from the finish of the whole work. The step
    // count of 0 is never divided by.
    expect(onProgress).toHaveBeenLastCalledWith(expect.objectContaining({ progress: 100 }));
  });

  it("ends with the first failure", async () => {
    const createStep = vi.fn(() => Promise.reject(new Error("No room")));
    await expect(new StepwiseProgress(2, createStep)).rejects.toThrow("No room");
    // After the rejection the factory is not asked for a second step.
    expect(createStep).toHaveBeenCalledOnce();
  });

  it("can be stopped before it starts and during a step", async () => {
    const createStep = vi.fn();
    const early = new StepwiseProgress(1, createStep);
    // The work is still waiting for its timer, so cancelling clears that timer and createStep is
    // never called, as the last line of the test checks.
    expect(await early.cancel()).toBe(true);
    await expect(early).rejects.toBe(CancelablePromise.PROMISE_CANCELED);

    const stopped = vi.fn((confirm: () => void) => confirm());
    const endless = new StepwiseProgress(1, () => new ProgressStep(() => stopped, "wait"));
    await new Promise((resolve) => endless.onStep().add(resolve));
    // onStep fires when the step is created, but the step's own work starts one task later.
    // Without this wait its cancel function would not exist yet and "stopped" would not be called.
    await new Promise((resolve) => setTimeout(resolve));
    expect(await endless.cancel()).toBe(true);
    expect(stopped).toHaveBeenCalledOnce();
    expect(createStep).not.toHaveBeenCalled();
  });
});

// A size of 0 resolves with undefined and skips the work, unlike a null size, which runs it
// without measuring.
it("does not run a step over nothing", async () => {
  const work = vi.fn();
  await expect(new ProgressStep(work, "none", false, false, 0)).resolves.toBeUndefined();
  expect(work).not.toHaveBeenCalled();
});

it("words the remaining time roughly", () => {
  const about = "qem.progress.time.about.";
  setMessages({
    [`${about}minute`]: "{0} minute",
    [`${about}minutes`]: "{0} minutes",
    [`${about}moreThanHours`]: "more than {0} hours",
  });
  const format = new TimeStringFormat();
  // The values sit on the limits, which are exclusive: 89,999 ms is just below 1.5 minutes, 90,000
  // ms is exactly 1.5 and takes the next text, and 150 minutes falls past the last finite limit.
  const times = [89_999, 90_000, 150 * 60_000].map((time) => format.format(time));
  expect(times).toEqual(["1 minute", "2 minutes", "more than 2 hours"]);
});
