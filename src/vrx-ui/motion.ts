// The widgets move by the browser's own animations, so that none waits for Angular's animation engine to load.

export function prefersReducedMotion(): boolean {
  return matchMedia("(prefers-reduced-motion: reduce)").matches;
}

/** Brings an element from the given look to its own. */
export function enter(element: Element | null, away: Keyframe, duration: string): Promise<void> {
  return play(element, [{ ...away, offset: 0 }], duration, { easing: "ease-out" });
}

/** Takes an element to the given look, in which it stays until it is removed. */
export function leave(element: Element | null, away: Keyframe, duration: string): Promise<void> {
  return play(element, [away], duration, { easing: "ease-in", fill: "forwards" });
}

/** Ends by a timer: an animation's own end doesn't come while the page is in the background. */
function play(
  element: Element | null,
  keyframes: Keyframe[],
  time: string,
  options: KeyframeAnimationOptions,
): Promise<void> {
  const duration = prefersReducedMotion() ? 0 : 1000 * Number.parseFloat(time);
  element?.animate(keyframes, { ...options, duration });
  return new Promise((resolve) => setTimeout(resolve, duration));
}
