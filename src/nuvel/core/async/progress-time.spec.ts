/*
 * Feeds ProgressTimeCalculator with byte counts while a fake clock moves on, so speeds and
 * remaining times come out as round numbers.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ProgressTimeCalculator } from "./progress-time";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("estimates the rest from the mean speed", () => {
  const progress = new ProgressTimeCalculator(100_000);
  progress.update(0);
  expect(progress.getTimeRemaining()).toBeNull();
  vi.advanceTimersByTime(1000);
  progress.update(10_000);
  expect([progress.getSpeed(), progress.getSpeedDeviation()]).toEqual([10, 0]);
  expect(progress.getTimeRemaining()).toBe(9000);
  vi.advanceTimersByTime(1000);
  // The mean grows by (30,000 - 10 * 1000) / 2000 = 10 to 20 bytes per millisecond, which leaves
  // 60,000 / 20 = 3000 milliseconds.
  progress.update(30_000);
  expect([progress.getSpeed(), progress.getPercentDone()]).toEqual([20, 40]);
  expect(progress.getTimeRemaining()).toBe(3000);
  // Momentary speeds of 10 and 30 around a mean that went from 0 over 10 to 20.
  expect(progress.getSpeedDeviation()).toBeCloseTo(Math.sqrt(200));
  expect(progress.getTimeRemainingDeviation()).toBeCloseTo((60_000 * Math.sqrt(200)) / 400);
  expect(progress.getTimeRemainingObject()).toEqual({ hours: 0, minutes: 0, seconds: 3 });
});

it("loses no bytes that arrive at the same moment", () => {
  const progress = new ProgressTimeCalculator(3000);
  vi.advanceTimersByTime(100);
  progress.update(1000);
  // No time has passed since the last update, so these bytes raise the size at once but the speed
  // only with the next update: 2000 bytes in 100 milliseconds move the mean from 10 to 15.
  progress.update(1000);
  expect(progress.getSize()).toBe(2000);
  vi.advanceTimersByTime(100);
  progress.update(1000);
  expect([progress.getSpeed(), progress.getTimeRemaining()]).toEqual([15, 0]);
});
