/*
 * Runs copies in batches of 20 on a fake clock and compares the recorded callbacks and the filled
 * target with each row, cancelling after the first batch in one of them.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { CancelToken } from "@/zirca/async";
import { Batcher } from "./Batcher";

it.each([
  [0, false, ["done"]],
  [45, false, [20, 20, 5, "done"]],
  [45, true, [20]],
])("copies %i items (cancelled: %s) as %j", (length, isCancelled, expected) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { token, cancel } = CancelToken.source();
  const steps: unknown[] = [];
  const sourceItems = Array.from({ length }, (_, index) => index);
  const targetItems: number[] = [];
  Batcher.copyItems({
    sourceItems,
    targetItems,
    batchSize: 20,
    cancelToken: token,
    onBatchAdded: (items) => steps.push(items.length),
    onFinish: () => steps.push("done"),
  });
  // Still before any timer runs: the first slice of 20, or "done" at once for an empty source.
  expect(steps).toHaveLength(1);
  if (isCancelled) cancel();
  vi.runAllTimers();
  expect(steps).toEqual(expected);
  expect(targetItems).toEqual(sourceItems.slice(0, isCancelled ? 20 : length));
});
