/** Milliseconds in which widgets fade in and out. */
export const FADE_TIME = 200;

const systemWantsStillness = window.matchMedia("(prefers-reduced-motion: reduce)");

export function getFadeTime(): number {
  return systemWantsStillness.matches ? 0 : FADE_TIME;
}
