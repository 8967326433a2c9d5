/*
 * Runs LoadRetry on fake timers, which makes the moment of each retry exact.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { LoadRetry } from "./load-retry";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("waits longer while loads go on failing, but not once the device is online again", () => {
  const start = Date.now();
  const times: number[] = [];
  let isDown = true;
  const retry = new LoadRetry();
  retry.onRetry().add(() => {
    times.push((Date.now() - start) / 1000);
    if (isDown) retry.noteFailure();
  });
  retry.noteFailure();
  vi.advanceTimersByTime(200_000);
  // The gaps are 3, 6, 12, 24, 48 and then 60 seconds, the longest delay.
  expect(times).toEqual([3, 9, 21, 45, 93, 153]);
  isDown = false;
  window.dispatchEvent(new Event("online"));
  vi.advanceTimersByTime(200_000);
  retry.noteFailure();
  vi.advanceTimersByTime(200_000);
  // Going online fires the pending retry at 200. The failure at 400 comes long after it, so the
  // delay is 3 again.
  expect(times.slice(6)).toEqual([200, 403]);
});
