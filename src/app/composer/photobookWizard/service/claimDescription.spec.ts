import { expect, it, onTestFinished } from "vitest";
import { claimDescription } from "./claimDescription";

const DAY = 86_400_000;
const now = Date.UTC(2030, 0, 1);

it.each([
  ["is described at the first visit", null, true],
  ["is not described again after 180 days", now - 180 * DAY, false],
  ["is described again a moment later", now - 180 * DAY - 1, true],
  ["is not described when its time can't be read", "never", false],
])("a step %s", (_, shownAt, isDue) => {
  const key = "vrx.wizard.hideTutorial.COVER_SELECTION";
  nuvel.config.setValue(key, shownAt);
  onTestFinished(() => nuvel.config.setValue(key, null, true));
  expect([1, 2].map(() => claimDescription("COVER_SELECTION", now))).toEqual([isDue, false]);
});
