/** All components are fractions of their range; a hue is a fraction of a full turn. */
export type RGB = readonly [red: number, green: number, blue: number];
export type HSL = readonly [hue: number, saturation: number, lightness: number];
export type CMYK = readonly [cyan: number, magenta: number, yellow: number, black: number];

/** The components of one colour, for loops over pixels, which must not create a list a pixel. */
export type PixelColor = [number, number, number] | Float64Array;

export function rgbToHSL(rgb: RGB): HSL;
/** Writes into `out`, which may be the input itself. */
export function rgbToHSL<Out extends PixelColor>(rgb: RGB | PixelColor, out: Out): Out;
export function rgbToHSL(rgb: RGB | PixelColor, out: PixelColor = [0, 0, 0]): HSL | PixelColor {
  // All components are read before set writes the first one; otherwise an `out` that is the input
  // would spoil the later reads.
  const red = rgb[0];
  const green = rgb[1];
  const blue = rgb[2];
  const max = Math.max(red, green, blue);
  const min = Math.min(red, green, blue);
  const lightness = (max + min) / 2;
  const span = max - min;
  // A grey has no hue, and going on would divide by a span of 0.
  if (span === 0) return set(out, 0, 0, lightness);
  // The divisor is the widest span possible at this lightness. For 1, 0.5, 0 the lightness is 0.5,
  // the saturation 1 / 1 and the hue 0.5 / 6, which is 30 degrees.
  const saturation = span / (lightness > 0.5 ? 2 - max - min : max + min);
  return set(out, getSixths(red, green, blue, max, span) / 6, saturation, lightness);
}

function getSixths(red: number, green: number, blue: number, max: number, span: number): number {
  // Between blue and red the quotient is negative, and the 6 brings it into the turn: 1, 0, 0.5
  // gives -0.5 + 6 = 5.5 sixths, or 330 degrees.
  if (max === red) return (green - blue) / span + (green < blue ? 6 : 0);
  return max === green ? (blue - red) / span + 2 : (red - green) / span + 4;
}

export function hslToRGB(hsl: HSL): RGB;
/** Writes into `out`, which may be the input itself. */
export function hslToRGB<Out extends PixelColor>(hsl: HSL | PixelColor, out: Out): Out;
/** The algorithm of CSS Color Level 3. */
export function hslToRGB(hsl: HSL | PixelColor, out: PixelColor = [0, 0, 0]): RGB | PixelColor {
  const hue = hsl[0];
  const saturation = hsl[1];
  const lightness = hsl[2];
  if (saturation === 0) return set(out, lightness, lightness, lightness);
  // The largest channel; low is the smallest, and the lightness is their mean. Hue 1/12,
  // saturation 1 and lightness 0.5 give high 1, low 0 and the channels 1, 0.5, 0.
  const high =
    lightness < 0.5
      ? lightness * (1 + saturation)
      : lightness + saturation - lightness * saturation;
  const low = 2 * lightness - high;
  return set(
    out,
    getChannel(low, high, hue + 1 / 3),
    getChannel(low, high, hue),
    getChannel(low, high, hue - 1 / 3),
  );
}

function getChannel(low: number, high: number, turn: number): number {
  // One step of wrapping is enough, because a hue from 0 to 1 is shifted by a third at most.
  const t = turn < 0 ? turn + 1 : turn > 1 ? turn - 1 : turn;
  // Over the turn a channel rises for a sixth, stays high until the half, falls until two thirds
  // and then stays low.
  if (t < 1 / 6) return low + 6 * (high - low) * t;
  if (t < 1 / 2) return high;
  return t < 2 / 3 ? low + (high - low) * (2 / 3 - t) * 6 : low;
}

function set(color: PixelColor, first: number, second: number, third: number): PixelColor {
  color[0] = first;
  color[1] = second;
  color[2] = third;
  return color;
}

export function rgbToCMYK([red, green, blue]: RGB): CMYK {
  const black = Math.min(1 - red, 1 - green, 1 - blue);
  // Full black leaves no light to divide by, so the inks are set to 0.
  if (black >= 1) return [0, 0, 0, 1];
  const light = 1 - black;
  // The brightest channel gets no ink. For 0.5, 0.25, 0 black is 0.5 and the inks are 0, 0.5 and
  // 1.
  return [
    (1 - red - black) / light,
    (1 - green - black) / light,
    (1 - blue - black) / light,
    black,
  ];
}

/**
 * Each channel equals (1 - ink) * (1 - black). Going back may give other inks: 0.5, 0.5, 0.5, 0
 * becomes a grey of 0.5, which rgbToCMYK returns as 0, 0, 0, 0.5.
 */
export function cmykToRGB([cyan, magenta, yellow, black]: CMYK): RGB {
  const light = 1 - black;
  return [1 - cyan * light - black, 1 - magenta * light - black, 1 - yellow * light - black];
}
