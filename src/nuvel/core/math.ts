const FULL_TURN = 2 * Math.PI;

/** The whole-number part, also of values beyond 32 bits. */
export function toInt(value: unknown): number {
  return Math.trunc(toFloat(value));
}

/** A text counts as far as it reads as a number: "12px" is 12. */
export function toFloat(value: unknown): number {
  return typeof value === "string" ? Number.parseFloat(value) : Number(value);
}

/** Negative numbers are written as the 32-bit values that they are in a checksum or bit mask. */
function toDigits(value: number, base: number): string {
  const whole = toInt(value);
  return (whole < 0 ? whole >>> 0 : whole).toString(base);
}

export function toHex(value: number): string {
  return toDigits(value, 16);
}

export function toBinary(value: number): string {
  return toDigits(value, 2);
}

export function toOctal(value: number): string {
  return toDigits(value, 8);
}

export function toDegrees(radians: number): number {
  return (radians * 180) / Math.PI;
}

export function toRadians(degrees: number): number {
  return (degrees * Math.PI) / 180;
}

/** The same direction from 0 up to, but not including, 360. */
export function normalizeDegrees(degrees: number): number {
  return intoTurn(degrees, 360);
}

/** The same direction from 0 up to, but not including, 2π. */
export function normalizeRadians(radians: number): number {
  return intoTurn(radians, FULL_TURN);
}

function intoTurn(angle: number, turn: number): number {
  const rest = ((angle % turn) + turn) % turn;
  return rest === turn ? 0 : rest;
}

/** The shortest way from the first angle to the second, from −π to π. */
export function getAngleDelta(from: number, to: number): number {
  const delta = normalizeRadians(to - from);
  return delta > Math.PI ? delta - FULL_TURN : delta;
}

export function clamp(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value));
}

export function signum(value: number): number {
  return Math.sign(value);
}

export function equals(epsilon: number, a: number, b: number): boolean {
  return Math.abs(a - b) <= epsilon;
}
