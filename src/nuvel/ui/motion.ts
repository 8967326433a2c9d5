/** Milliseconds in which widgets fade in and out. */
export const FADE_TIME = 200;

const reducedMotion = window.matchMedia("(prefers-reduced-motion: reduce)");

/** Whether the system asks for less motion. */
export function isMotionReduced(): boolean {
  return reducedMotion.matches;
}

/** The milliseconds that a motion takes: none where the system asks for less motion. */
export function getMotionTime(milliseconds: number): number {
  return isMotionReduced() ? 0 : milliseconds;
}
