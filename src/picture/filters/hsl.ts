// The conversions of zirca's colours for loops over pixels, which must not create a list a pixel.

/** Three components from 0 to 1; a hue is a fraction of a full turn. */
export type Components = number[] | Float64Array;

/** Input and output may be the same list. */
export function rgbToHsl(rgb: Readonly<Components>, out: Components = [0, 0, 0]): Components {
  const r = rgb[0];
  const g = rgb[1];
  const b = rgb[2];
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const l = (max + min) / 2;
  out[2] = l;
  if (max === min) {
    out[0] = 0;
    out[1] = 0;
    return out;
  }
  const d = max - min;
  out[1] = d / (l > 0.5 ? 2 - max - min : max + min);
  if (max === r) out[0] = ((g - b) / d + (g < b ? 6 : 0)) / 6;
  else if (max === g) out[0] = ((b - r) / d + 2) / 6;
  else out[0] = ((r - g) / d + 4) / 6;
  return out;
}

/** Input and output may be the same list. */
export function hslToRgb(hsl: Readonly<Components>, out: Components = [0, 0, 0]): Components {
  const h = hsl[0];
  const s = hsl[1];
  const l = hsl[2];
  if (s === 0) {
    out[0] = l;
    out[1] = l;
    out[2] = l;
    return out;
  }
  const q = l < 0.5 ? l * (1 + s) : l + s - l * s;
  const p = 2 * l - q;
  out[0] = toChannel(p, q, h + 1 / 3);
  out[1] = toChannel(p, q, h);
  out[2] = toChannel(p, q, h - 1 / 3);
  return out;
}

function toChannel(p: number, q: number, turn: number): number {
  const t = turn < 0 ? turn + 1 : turn > 1 ? turn - 1 : turn;
  if (t < 1 / 6) return p + (q - p) * 6 * t;
  if (t < 1 / 2) return q;
  return t < 2 / 3 ? p + (q - p) * (2 / 3 - t) * 6 : p;
}
