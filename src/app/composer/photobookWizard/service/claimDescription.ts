import type { WizardStep } from "./WizardStep";

/** 180 days, in milliseconds. */
const PAUSE = 15_552_000_000;

/** Whether the step is to be described now. If so, the caller has to do it: it then counts as done. */
export function claimDescription(step: WizardStep, now = Date.now()): boolean {
  const key = `vrx.wizard.hideTutorial.${step}`;
  const isDue = Number.parseInt(nuvel.config.getString(key, "0"), 10) + PAUSE < now;
  if (isDue) nuvel.config.setValue(key, now, true);
  return isDue;
}
