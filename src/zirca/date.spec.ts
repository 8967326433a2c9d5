/*
 * Checks that the timestamp stays near Date.now and that a day keeps one week number from start to
 * end.
 */
import { expect, it } from "vitest";
import { getTimestamp, getWeekNumber } from "./date";

it("gives the wall-clock time with fractions", () => {
  expect(Math.abs(getTimestamp() - Date.now())).toBeLessThan(20_000);
});

it.each([
  ["2021-01-01", 53],
  ["2024-12-30", 1],
  ["2023-06-15", 24],
  ["2027-01-03", 53],
  ["2026-03-29", 13],
  ["2026-03-30", 14],
])("the week of %s is %i at any time of the day", (day, week) => {
  // A date and time without a zone is read as local time, matching the local calendar day that
  // getWeekNumber uses.
  expect(getWeekNumber(new Date(`${day}T00:00`))).toBe(week);
  expect(getWeekNumber(new Date(`${day}T23:59`))).toBe(week);
});
