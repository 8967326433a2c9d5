/*
 * Holds the colour formulas of the shader filters, each as GLSL text for the graphics card and as
 * a function for the processor. ShaderFilter picks an entry by its id and feeds both forms from
 * the same options, whose names must match the uniforms in the text and the names read in
 * createOperation(). A picture may be finished on the processor after the card is lost, so a
 * change to one form has to be made in the other too, or the parts would differ.
 */
import { hslToRGB, rgbToHSL } from "@/zirca/color/conversion";
import type { FilterSpline } from "./FilterSpline";

export type ShaderOptions = Readonly<Record<string, number | FilterSpline>>;

/** Red, green and blue from 0 to 1, changed in place. What leaves the range is cut when stored. */
export type PixelOperation = (color: Float64Array) => void;

/**
 * A formula that changes each pixel by its own colour alone, written twice: for the graphics card,
 * and for the processor. Both must give the same colours. Alpha never changes.
 */
export interface Shader {
  /**
   * WebGLScope finds compiled programs by this text, so it must not contain option values: each
   * new value would compile another program. Those go into uniforms.
   */
  readonly source: string;
  /**
   * Reads the options once; the function it returns runs for every pixel and should create no
   * objects.
   */
  readonly createOperation: (options: ShaderOptions) => PixelOperation;
}

/**
 * The clamp works on the corners alone, which lie at -1 and 1: they become 0 and 1, and the card
 * interpolates between them. The middle of the drawing thus gets 0.5, not the 0 that clamping its
 * own position would give.
 */
export const vertexShader = `
attribute vec2 pos;
varying vec2 texturePosition;

void main() {
  gl_Position = vec4(pos, 0.0, 1.0);
  texturePosition = clamp(pos, 0.0, 1.0);
}
`;

/** Medium precision, the least that cards offer, is too coarse for the middle of a large texture. */
const HEADER = `
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif

uniform sampler2D image;
varying vec2 texturePosition;
`;

/** The table's entries lie in the middle of their texels. */
const LOOKUP = `
float lookUp(sampler2D spline, float level) {
  return texture2D(spline, vec2((level * 255.0 + 0.5) / 256.0, 0.5)).r;
}
`;

/**
 * The same steps as in hsl.ts. Greys return early, as d would be 0 and a divisor. Orange (1, 0.5,
 * 0) has l = 0.5, d = 1 and s = 1, and its hue is 0.5 / 6, about 0.083. Back again, q is 1 and p
 * is 0, which gives 1, 0.5 and 0.
 */
const HSL = `
vec3 rgbToHsl(vec3 c) {
  float high = max(max(c.r, c.g), c.b);
  float low = min(min(c.r, c.g), c.b);
  float l = (high + low) / 2.0;
  if (high == low) return vec3(0.0, 0.0, l);
  float d = high - low;
  float s = l > 0.5 ? d / (2.0 - high - low) : d / (high + low);
  float h;
  if (high == c.r) h = (c.g - c.b) / d + (c.g < c.b ? 6.0 : 0.0);
  else if (high == c.g) h = (c.b - c.r) / d + 2.0;
  else h = (c.r - c.g) / d + 4.0;
  return vec3(h / 6.0, s, l);
}

float toChannel(float p, float q, float turn) {
  float t = turn < 0.0 ? turn + 1.0 : (turn > 1.0 ? turn - 1.0 : turn);
  if (t < 0.166667) return p + (q - p) * 6.0 * t;
  if (t < 0.5) return q;
  if (t < 0.666667) return p + (q - p) * (0.666667 - t) * 6.0;
  return p;
}

vec3 hslToRgb(vec3 c) {
  if (c.y == 0.0) return vec3(c.z);
  float q = c.z < 0.5 ? c.z * (1.0 + c.y) : c.z + c.y - c.z * c.y;
  float p = 2.0 * c.z - q;
  return vec3(
    toChannel(p, q, c.x + 0.333333),
    toChannel(p, q, c.x),
    toChannel(p, q, c.x - 0.333333)
  );
}
`;

/** A program from its declarations and the statements that change the colour `c`. */
function program(declarations: string, statements: string): string {
  // Declarations stand outside main(), where GLSL requires functions and uniforms. The statements
  // find the colour in `c` and must leave the result there; the names `c` and `pixel` are taken.
  return `${HEADER}${declarations}
void main() {
  vec4 pixel = texture2D(image, texturePosition);
  vec3 c = pixel.rgb;
  ${statements}
  gl_FragColor = vec4(c, pixel.a);
}
`;
}

/**
 * The casts check nothing. A missing number would be undefined and turn the colours into NaN, so
 * the filter's getShaderOptions() has to supply each name.
 */
const number = (options: ShaderOptions, name: string) => options[name] as number;
const spline = (options: ShaderOptions, name: string) => options[name] as FilterSpline;

/**
 * The arguments are computed before the first component is written, so they may be formed from the
 * same colour.
 */
function set(color: Float64Array, red: number, green: number, blue: number): void {
  color[0] = red;
  color[1] = green;
  color[2] = blue;
}

/** By the id of the filter that uses each, followed by "Filter". */
export const shaders = {
  noFilter: {
    source: program("", ""),
    // The outer function creates the operation, the inner one is the operation and leaves the
    // colour alone.
    createOperation: () => () => {},
  },

  negativeFilter: {
    source: program("", "c = 1.0 - c;"),
    createOperation: () => (c) => set(c, 1 - c[0], 1 - c[1], 1 - c[2]),
  },

  tintFilter: {
    source: program(
      "uniform float red, green, blue, tint;",
      "c = mix(c, vec3(red, green, blue), tint);",
    ),
    // Written out, this is GLSL's mix(). A red of 1 with a tint of 0.4 turns a component of 0.5
    // into 0.5 * 0.6 + 1 * 0.4 = 0.7.
    createOperation: (options) => {
      const [red, green, blue, tint] = ["red", "green", "blue", "tint"].map((name) =>
        number(options, name),
      );
      const rest = 1 - tint;
      return (c) =>
        set(c, c[0] * rest + red * tint, c[1] * rest + green * tint, c[2] * rest + blue * tint);
    },
  },

  hueshiftFilter: {
    source: program(
      `${HSL}uniform float shift;`,
      `vec3 hsl = rgbToHsl(c);
  hsl.x += shift;
  if (hsl.x > 1.0) hsl.x -= 1.0;
  c = hslToRgb(hsl);`,
    ),
    createOperation: (options) => {
      const shift = number(options, "shift");
      return (c) => {
        rgbToHSL(c, c);
        c[0] += shift;
        // Hue and shift are at most 1 each, so taking off one turn is enough: 0.8 + 0.5 = 1.3
        // becomes 0.3.
        if (c[0] > 1) c[0] -= 1;
        hslToRGB(c, c);
      };
    },
  },

  nighttimeFilter: {
    // A power of a negative number, as rounding can leave it, is undefined.
    source: program(
      `${HSL}uniform float saturationFactor, luminanceFactor, redGreenFactor;`,
      `vec3 hsl = rgbToHsl(c);
  c = hslToRgb(vec3(hsl.x, hsl.y * saturationFactor, pow(hsl.z, luminanceFactor)));
  c.rg = pow(max(c.rg, 0.0), vec2(redGreenFactor));`,
    ),
    createOperation: (options) => {
      const saturationFactor = number(options, "saturationFactor");
      const luminanceFactor = number(options, "luminanceFactor");
      const redGreenFactor = number(options, "redGreenFactor");
      // Saturation and lightness change first, then red and green are darkened in the result. Blue
      // is left out of that last step, which shifts the picture towards blue.
      return (c) => {
        rgbToHSL(c, c);
        c[1] *= saturationFactor;
        c[2] **= luminanceFactor;
        hslToRGB(c, c);
        // Rounding may leave a component just below 0, and a negative base with a fractional
        // exponent gives NaN.
        c[0] = Math.max(c[0], 0) ** redGreenFactor;
        c[1] = Math.max(c[1], 0) ** redGreenFactor;
      };
    },
  },

  grayscaleFilter: {
    source: program("", "c = vec3(dot(c, vec3(0.299, 0.587, 0.114)));"),
    createOperation: () => (c) => {
      // The weights add up to 1, so white stays white and greys keep their level. Pure green
      // becomes 0.587, stored as 150.
      const level = 0.299 * c[0] + 0.587 * c[1] + 0.114 * c[2];
      set(c, level, level, level);
    },
  },

  sepiaFilter: {
    source: program(
      "",
      `c = vec3(
    dot(c, vec3(0.393, 0.769, 0.189)),
    dot(c, vec3(0.349, 0.686, 0.168)),
    dot(c, vec3(0.272, 0.534, 0.131))
  );`,
    ),
    createOperation: () => (c) => {
      const r = c[0];
      const g = c[1];
      const b = c[2];
      // The weights for red and green add up to more than 1. White gives 1.351, 1.203 and 0.937,
      // which are stored as 255, 255 and 239.
      set(
        c,
        0.393 * r + 0.769 * g + 0.189 * b,
        0.349 * r + 0.686 * g + 0.168 * b,
        0.272 * r + 0.534 * g + 0.131 * b,
      );
    },
  },

  cinematicFilter: {
    source: program(
      `${LOOKUP}uniform float intensity, restIntensity;
uniform sampler2D redSpline, greenSpline, blueSpline;`,
      `vec3 toned = vec3(lookUp(redSpline, c.r), lookUp(greenSpline, c.g), lookUp(blueSpline, c.b));
  c = restIntensity * c + intensity * toned;`,
    ),
    // Each channel has a curve of its own, and the toned value is then mixed with the original. At
    // full intensity the rest is 0 and only the curves count.
    createOperation: (options) => {
      const intensity = number(options, "intensity");
      const rest = number(options, "restIntensity");
      const red = spline(options, "redSpline");
      const green = spline(options, "greenSpline");
      const blue = spline(options, "blueSpline");
      return (c) =>
        set(
          c,
          rest * c[0] + intensity * red.getReal(c[0]),
          rest * c[1] + intensity * green.getReal(c[1]),
          rest * c[2] + intensity * blue.getReal(c[2]),
        );
    },
  },

  adjustmentFilter: {
    source: program(
      `${LOOKUP}${HSL}uniform sampler2D contrastSpline, brightnessSpline, saturationSpline;`,
      `c = vec3(lookUp(contrastSpline, c.r), lookUp(contrastSpline, c.g), lookUp(contrastSpline, c.b));
  vec3 hsl = rgbToHsl(c);
  c = hslToRgb(vec3(hsl.x, lookUp(saturationSpline, hsl.y), lookUp(brightnessSpline, hsl.z)));`,
    ),
    createOperation: (options) => {
      const contrast = spline(options, "contrastSpline");
      const brightness = spline(options, "brightnessSpline");
      const saturation = spline(options, "saturationSpline");
      return (c) => {
        // Contrast comes first and uses one curve for all three channels. Saturation and lightness
        // are taken from its result, so another order would give other colours.
        set(c, contrast.getReal(c[0]), contrast.getReal(c[1]), contrast.getReal(c[2]));
        rgbToHSL(c, c);
        c[1] = saturation.getReal(c[1]);
        c[2] = brightness.getReal(c[2]);
        hslToRGB(c, c);
      };
    },
  },

  colorizeFilter: {
    source: program(
      `${HSL}uniform float hue, tint, restTint;`,
      `vec3 hsl = rgbToHsl(c);
  c = restTint * c + tint * hslToRgb(vec3(hue, hsl.yz));`,
    ),
    createOperation: (options) => {
      const hue = number(options, "hue");
      const tint = number(options, "tint");
      const rest = number(options, "restTint");
      return (c) => {
        // Kept aside because the conversions overwrite the colour, while the mix below still needs
        // the original.
        const r = c[0];
        const g = c[1];
        const b = c[2];
        rgbToHSL(c, c);
        // Saturation and lightness stay those of the pixel, so a grey remains grey whatever the
        // hue.
        c[0] = hue;
        hslToRGB(c, c);
        set(c, rest * r + tint * c[0], rest * g + tint * c[1], rest * b + tint * c[2]);
      };
    },
  },

  colorselectionFilter: {
    source: program(
      `${LOOKUP}${HSL}uniform float hue, intensify;
uniform sampler2D hueSpline;`,
      `vec3 hsl = rgbToHsl(c);
  float distance = abs(hsl.x - hue);
  float factor = lookUp(hueSpline, distance > 0.5 ? 1.0 - distance : distance);
  hsl.y = factor * (hsl.y + intensify * (1.0 - hsl.y));
  c = hslToRgb(hsl);`,
    ),
    createOperation: (options) => {
      const hue = number(options, "hue");
      const intensify = number(options, "intensify");
      const hues = spline(options, "hueSpline");
      return (c) => {
        rgbToHSL(c, c);
        const distance = Math.abs(c[0] - hue);
        // Hues lie on a circle: 0.95 and 0.05 differ by 0.9 one way but by 0.1 the other. The
        // shorter way is at most 0.5, so the upper half of the spline is not read.
        const factor = hues.getReal(distance > 0.5 ? 1 - distance : distance);
        // Moves the saturation towards 1 before it is scaled. A saturation of 0.4 with `intensify`
        // 0.5 becomes 0.7, and a factor of 0.5 then makes it 0.35; a factor of 0 leaves grey.
        c[1] = factor * (c[1] + intensify * (1 - c[1]));
        hslToRGB(c, c);
      };
    },
  },

  isolatecolorFilter: {
    source: program(
      `${LOOKUP}${HSL}uniform sampler2D saturationSpline;`,
      `vec3 hsl = rgbToHsl(c);
  c = hslToRgb(vec3(hsl.x, lookUp(saturationSpline, hsl.y), hsl.z));`,
    ),
    createOperation: (options) => {
      const saturation = spline(options, "saturationSpline");
      return (c) => {
        rgbToHSL(c, c);
        // Hue and lightness are left as they are; only the curve decides how much colour remains.
        c[1] = saturation.getReal(c[1]);
        hslToRGB(c, c);
      };
    },
  },

  temperatureFilter: {
    source: program(
      `${LOOKUP}uniform sampler2D redSpline, greenSpline, blueSpline;`,
      "c = vec3(lookUp(redSpline, c.r), lookUp(greenSpline, c.g), lookUp(blueSpline, c.b));",
    ),
    createOperation: (options) => {
      const red = spline(options, "redSpline");
      const green = spline(options, "greenSpline");
      const blue = spline(options, "blueSpline");
      // No conversion to HSL is needed, since each channel is looked up by itself.
      return (c) => set(c, red.getReal(c[0]), green.getReal(c[1]), blue.getReal(c[2]));
    },
  },
} satisfies Record<string, Shader>;

/**
 * `satisfies` checks the entries but keeps their own keys, so this is the union of the names and
 * not just string. ShaderFilter derives its permitted ids from it, which is why a key has to end
 * with "Filter" to be usable there.
 */
export type ShaderName = keyof typeof shaders;
