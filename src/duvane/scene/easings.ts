/** From the progress of an animation, 0 to 1, to its eased progress, which may overshoot. */
export type Easing = (progress: number) => number;

const { PI, cos, sin, sqrt } = Math;

/** Robert Penner's easing equations. */
export const easings = {
  linear: (t) => t,

  easeInSine: (t) => 1 - cos((PI * t) / 2),
  easeOutSine: (t) => sin((PI * t) / 2),
  easeInOutSine: (t) => 0.5 - cos(PI * t) / 2,

  easeInQuad: (t) => t ** 2,
  easeOutQuad: (t) => t * (2 - t),
  // Both halves give 0.5 at the middle, so there is no jump; the other in-out curves join there
  // too.
  easeInOutQuad: (t) => (t < 0.5 ? 2 * t ** 2 : 1 - 2 * (1 - t) ** 2),

  easeInCubic: (t) => t ** 3,
  easeOutCubic: (t) => 1 - (1 - t) ** 3,
  easeInOutCubic: (t) => (t < 0.5 ? 4 * t ** 3 : 1 - 4 * (1 - t) ** 3),

  easeInQuart: (t) => t ** 4,
  easeOutQuart: (t) => 1 - (1 - t) ** 4,
  easeInOutQuart: (t) => (t < 0.5 ? 8 * t ** 4 : 1 - 8 * (1 - t) ** 4),

  easeInQuint: (t) => t ** 5,
  easeOutQuint: (t) => 1 - (1 - t) ** 5,
  easeInOutQuint: (t) => (t < 0.5 ? 16 * t ** 5 : 1 - 16 * (1 - t) ** 5),

  // The power alone would start at 2 ** -10, about 0.001, so the start is pinned to exactly 0.
  easeInExpo: (t) => (t <= 0 ? 0 : 2 ** (10 * t - 10)),
  easeOutExpo: (t) => (t >= 1 ? 1 : 1 - 2 ** (-10 * t)),
  easeInOutExpo(t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    return t < 0.5 ? 2 ** (20 * t - 10) / 2 : 1 - 2 ** (10 - 20 * t) / 2;
  },

  // Progress must stay within 0 to 1: at 1.5 the root of a negative number gives NaN.
  easeInCirc: (t) => 1 - sqrt(1 - t ** 2),
  easeOutCirc: (t) => sqrt(2 * t - t ** 2),
  easeInOutCirc: (t) => (t < 0.5 ? 0.5 - sqrt(0.25 - t ** 2) : (sqrt(4 * t * (2 - t) - 3) + 1) / 2),

  // Dips to about -0.1 near 0.42 before it rises; easeOutBack mirrors this and overshoots to about
  // 1.1.
  easeInBack: (t) => 2.70158 * t ** 3 - 1.70158 * t ** 2,
  easeOutBack: (t) => 2.70158 * t ** 3 - 6.40316 * t ** 2 + 4.70158 * t,
  easeInOutBack: (t) =>
    t < 0.5
      ? 14.379638 * t ** 3 - 5.189819 * t ** 2
      : 14.379638 * t ** 3 - 37.949095 * t ** 2 + 32.759276 * t - 8.189819,

  easeInElastic(t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    // The sine swings once per 0.3 of progress while the power makes it grow, ending at exactly 1.
    return -(2 ** (10 * t - 10)) * sin(PI * ((20 * t) / 3 - 43 / 6));
  },
  easeOutElastic(t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    return 2 ** (-10 * t) * sin(PI * ((20 * t) / 3 - 0.5)) + 1;
  },
  easeInOutElastic(t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    // At 0.5 the wave is -1, which makes both branches 0.5.
    const wave = sin(PI * ((80 * t) / 9 - 89 / 18));
    return t < 0.5 ? (-(2 ** (20 * t - 10)) / 2) * wave : (2 ** (10 - 20 * t) / 2) * wave + 1;
  },

  // Plays the bounce backwards and upside down. The helper below can be used here because function
  // declarations are hoisted.
  easeInBounce: (t) => 1 - bounce(1 - t),
  easeOutBounce: bounce,
  easeInOutBounce: (t) => (t < 0.5 ? (1 - bounce(1 - 2 * t)) / 2 : bounce(2 * t - 1) / 2 + 0.5),
} as const satisfies Readonly<Record<string, Easing>>;

/** Four parabolas, one after each touch of the ground. */
function bounce(t: number): number {
  // The ground is 1, first reached at 4 / 11. The later parabolas fall back to 0.75, 0.9375 and
  // 0.984375, and each ends at 1 again.
  if (t < 4 / 11) return (121 * t ** 2) / 16;
  if (t < 8 / 11) return (121 * t ** 2) / 16 - (33 * t) / 4 + 3;
  if (t < 10 / 11) return (121 * t ** 2) / 16 - (99 * t) / 8 + 6;
  return (121 * t ** 2) / 16 - (231 * t) / 16 + 63 / 8;
}
