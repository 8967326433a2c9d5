import { _iqa_convolve, type Kernel, symmetricKernel } from "./convolve";
import { _iqa_decimate } from "./decimate";

export const SQUARE_LEN = 8;
export const g_square_window: readonly number[] = new Array(SQUARE_LEN * SQUARE_LEN).fill(1 / 64);

export const GAUSSIAN_LEN = 11;
/** With a deviation of 1.5; the published table has six decimals. */
export const g_gaussian_window: readonly number[] = createGaussianWindow(GAUSSIAN_LEN, 1.5);

function createGaussianWindow(size: number, deviation: number): number[] {
  const center = (size - 1) / 2;
  const weights = Array.from({ length: size * size }, (_, i) => {
    const x = (i % size) - center;
    const y = Math.floor(i / size) - center;
    return Math.exp(-(x * x + y * y) / (2 * deviation * deviation));
  });
  const sum = weights.reduce((total, weight) => total + weight, 0);
  return weights.map((weight) => Math.round((weight / sum) * 1e6) / 1e6);
}

export function getWindow(gaussian: boolean): Kernel {
  return gaussian
    ? symmetricKernel(g_gaussian_window, GAUSSIAN_LEN)
    : symmetricKernel(g_square_window, SQUARE_LEN);
}

/** Collects luminance, contrast and structure of every position, and makes one value of them. */
export interface SSIMReducer {
  map(luminance: number, contrast: number, structure: number): void;
  reduce(width: number, height: number): number;
}

export interface SSIMParameters {
  readonly K1: number;
  readonly K2: number;
  /** The largest sample value. */
  readonly L: number;
  /** The exponents of luminance, contrast and structure. */
  readonly alpha: number;
  readonly beta: number;
  readonly gamma: number;
  /** Replaces the downsampling factor that follows from the size, unless it is 0. */
  readonly f?: number;
}

/**
 * The mean structural similarity of two grey images: 1 when they are equal. An image smaller than
 * the window cannot be measured and gives NaN.
 */
export function iqa_ssim(
  reference: Uint8Array,
  compared: Uint8Array,
  width: number,
  height: number,
  _stride: number,
  gaussian: boolean,
  parameters?: SSIMParameters,
): number {
  const factor = parameters?.f || Math.max(1, Math.round(Math.min(width, height) / 256));
  const window = getWindow(gaussian);
  const reducer = parameters && new MeanReducer();
  if (factor === 1) {
    return measureSSIM(
      Float32Array.from(reference),
      Float32Array.from(compared),
      width,
      height,
      window,
      parameters,
      reducer,
    );
  }

  const area = factor * factor;
  const box = symmetricKernel(new Array(area).fill(1 / area), factor);
  let size = [width, height];
  const small1 = _iqa_decimate(reference, width, height, factor, box);
  const small2 = _iqa_decimate(compared, width, height, factor, box, undefined, (...small) => {
    size = small;
  });
  return measureSSIM(small1, small2, size[0], size[1], window, parameters, reducer);
}

class MeanReducer implements SSIMReducer {
  private sum = 0;

  map(luminance: number, contrast: number, structure: number): void {
    this.sum += luminance * contrast * structure;
  }

  reduce(width: number, height: number): number {
    return this.sum / (width * height);
  }
}

/**
 * Compares two images at one scale. The images are used as working memory. Parameters need a
 * reducer; without one the result is positive infinity.
 */
export function measureSSIM(
  reference: Float32Array,
  compared: Float32Array,
  imageWidth: number,
  imageHeight: number,
  window: Kernel,
  parameters?: SSIMParameters,
  reducer?: SSIMReducer,
): number {
  if (parameters !== undefined && reducer === undefined) return Number.POSITIVE_INFINITY;
  const width = imageWidth - window.w + 1;
  const height = imageHeight - window.h + 1;
  if (width < 1 || height < 1) return Number.NaN;

  const referenceVariance = multiply(reference, reference);
  const comparedVariance = multiply(compared, compared);
  const covariance = multiply(reference, compared);
  const planes = [reference, compared, referenceVariance, comparedVariance, covariance];
  for (const plane of planes) _iqa_convolve(plane, imageWidth, imageHeight, window);
  const count = width * height;
  for (let i = 0; i < count; i++) {
    referenceVariance[i] -= reference[i] * reference[i];
    comparedVariance[i] -= compared[i] * compared[i];
    covariance[i] -= reference[i] * compared[i];
  }

  const { K1, K2, L } = parameters ?? { K1: 0.01, K2: 0.03, L: 255 };
  const C1 = (K1 * L) ** 2;
  const C2 = (K2 * L) ** 2;

  if (parameters === undefined || reducer === undefined) {
    let sum = 0;
    for (let i = 0; i < count; i++) {
      const mean1 = reference[i];
      const mean2 = compared[i];
      sum +=
        ((2 * mean1 * mean2 + C1) * (2 * covariance[i] + C2)) /
        ((mean1 * mean1 + mean2 * mean2 + C1) * (referenceVariance[i] + comparedVariance[i] + C2));
    }
    return sum / count;
  }

  const { alpha, beta, gamma } = parameters;
  for (let i = 0; i < count; i++) {
    const mean1 = reference[i];
    const mean2 = compared[i];
    // Rounding can leave a flat area with a tiny negative variance.
    const variance1 = Math.max(referenceVariance[i], 0);
    const variance2 = Math.max(comparedVariance[i], 0);
    reducer.map(
      power(getLuminance(mean1, mean2, C1), alpha),
      power(getContrast(variance1, variance2, C2), beta),
      power(getStructure(variance1, variance2, covariance[i], C2 / 2), gamma),
    );
  }
  return reducer.reduce(width, height);
}

function multiply(a: Float32Array, b: Float32Array): Float32Array {
  const product = new Float32Array(a.length);
  for (let i = 0; i < product.length; i++) product[i] = a[i] * b[i];
  return product;
}

function getLuminance(mean1: number, mean2: number, C1: number): number {
  if (C1 === 0 && mean1 === 0 && mean2 === 0) return 1;
  return (2 * mean1 * mean2 + C1) / (mean1 * mean1 + mean2 * mean2 + C1);
}

function getContrast(variance1: number, variance2: number, C2: number): number {
  if (C2 === 0 && variance1 === 0 && variance2 === 0) return 1;
  return (2 * Math.sqrt(variance1 * variance2) + C2) / (variance1 + variance2 + C2);
}

function getStructure(
  variance1: number,
  variance2: number,
  covariance: number,
  C3: number,
): number {
  const deviation = Math.sqrt(variance1 * variance2);
  if (C3 === 0 && deviation === 0) return variance1 === 0 && variance2 === 0 ? 1 : 0;
  return (covariance + C3) / (deviation + C3);
}

/** Keeps the sign of its base. */
function power(base: number, exponent: number): number {
  if (exponent === 1) return base;
  return Math.sign(base) * Math.abs(base) ** exponent;
}
