const FULL_TURN = 2 * Math.PI;

export function toRadians(angle: number): number {
  return (angle * Math.PI) / 180;
}

export function toDegrees(angle: number): number {
  return (180 * angle) / Math.PI;
}

/** The signed turn from `source` to `dest` in radians; half a turn counts as -π. */
export function getAngleDelta(source: number, dest: number): number {
  let delta = (dest - source) % FULL_TURN;
  if (source > dest) delta += FULL_TURN;
  return delta >= Math.PI ? delta - FULL_TURN : delta;
}

/** Halves go up: 2.5 gives 3, -2.5 gives -2. Negative `decimals` round to tens, hundreds and so on. */
export function round(number: number, decimals = 0): number {
  const factor = 10 ** decimals;
  return Math.round(number * factor) / factor;
}

/** 0 also for NaN and -0, unlike `Math.sign`. */
export function signum(value: number): -1 | 0 | 1 {
  return value > 0 ? 1 : value < 0 ? -1 : 0;
}

/** The tolerance comes first, so that it can be bound. */
export function equals(precision: number, a: number, b: number): boolean {
  return Math.abs(a - b) <= precision;
}

/** The same angle in [0, 360). */
export function normalizeDegrees(angle: number): number {
  return ((angle % 360) + 360) % 360;
}

/** The same angle in [0, 2π). */
export function normalizeRadians(angle: number): number {
  return ((angle % FULL_TURN) + FULL_TURN) % FULL_TURN;
}

/**
 * Limits `value` to [min, max]; `min` wins when the two cross. With a step the result is one of
 * min, min + step, min + 2 · step and so on.
 */
export function clamp(value: number, min: number, max: number, step?: number | null): number {
  let upper = Math.max(min, max);
  let wanted = value;
  if (step != null) {
    upper = min + Math.floor((upper - min) / step) * step;
    wanted = min + Math.round((value - min) / step) * step;
  }
  return Math.min(Math.max(wanted, min), upper);
}

/** The greatest common divisor, of fractions too: 1.5 and 1 give 0.5. */
export function gcd(a: number, b: number): number {
  let divisor = Math.abs(a);
  let rest = Math.abs(b);
  while (rest > 0 && !Number.isNaN(divisor)) {
    const next = divisor % rest;
    divisor = rest;
    rest = next;
  }
  return divisor;
}
