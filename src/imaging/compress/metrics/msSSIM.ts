import { symmetricKernel } from "./convolve";
import { _iqa_decimate } from "./decimate";
import { GAUSSIAN_LEN, getWindow, measureSSIM, type SSIMReducer } from "./ssim";

/** One corner of the low-pass filter between two scales, which is symmetric in both directions. */
const LOW_PASS_CORNER = [
  [0.000714, -0.00045, -0.00209, 0.007132, 0.016114],
  [-0.00045, 0.000283, 0.001316, -0.00449, -0.010146],
  [-0.00209, 0.001316, 0.006115, -0.020867, -0.047149],
  [0.007132, -0.00449, -0.020867, 0.071207, 0.160885],
  [0.016114, -0.010146, -0.047149, 0.160885, 0.363505],
];
const LOW_PASS_LEN = 9;
const LOW_PASS_FILTER = symmetricKernel(
  Array.from({ length: LOW_PASS_LEN * LOW_PASS_LEN }, (_, i) => {
    const mirror = (position: number) => Math.min(position, LOW_PASS_LEN - 1 - position);
    return LOW_PASS_CORNER[mirror(Math.floor(i / LOW_PASS_LEN))][mirror(i % LOW_PASS_LEN)];
  }),
  LOW_PASS_LEN,
);

export interface MSSSIMParameters {
  /** Uses the stabilising constants of the single-scale measure. */
  readonly wang?: boolean;
  readonly gaussian?: boolean;
  readonly scales?: number;
  /** The exponents of luminance, contrast and structure at each scale, finest first. */
  readonly alphas?: readonly number[];
  readonly betas?: readonly number[];
  readonly gammas?: readonly number[];
}

const ALPHAS = [0, 0, 0, 0, 0.1333];
const BETAS = [0.0448, 0.2856, 0.3001, 0.2363, 0.1333];

/**
 * The structural similarity of two grey images over several scales: 1 when they are equal, positive
 * infinity when they are too small for the coarsest scale.
 */
export function iqa_ms_ssim(
  reference: Uint8Array,
  compared: Uint8Array,
  width: number,
  height: number,
  stride: number,
  parameters: MSSSIMParameters = {},
): number {
  const {
    wang = false,
    gaussian = true,
    scales = 5,
    alphas = ALPHAS,
    betas = BETAS,
    gammas = BETAS,
  } = parameters;
  const smallest = Math.min(width, height) >> (scales - 1);
  if (smallest < (gaussian ? GAUSSIAN_LEN : LOW_PASS_LEN)) return Number.POSITIVE_INFINITY;

  const window = getWindow(gaussian);
  const K1 = wang ? 0.01 : 0;
  const K2 = wang ? 0.03 : 0;
  const ssimParameters = { K1, K2, L: 255, alpha: 1, beta: 1, gamma: 1 };

  let scaled1 = toFloat(reference, width, height, stride);
  let scaled2 = toFloat(compared, width, height, stride);
  let size = [width, height];
  let result = 1;
  for (let scale = 0; scale < scales; scale++) {
    if (scale > 0) {
      const [w, h] = size;
      scaled1 = _iqa_decimate(scaled1, w, h, 2, LOW_PASS_FILTER);
      scaled2 = _iqa_decimate(scaled2, w, h, 2, LOW_PASS_FILTER, undefined, (...small) => {
        size = small;
      });
    }
    const reducer = new ScaleReducer(alphas[scale], betas[scale], gammas[scale]);
    const [w, h] = size;
    result *= measureSSIM(scaled1.slice(), scaled2.slice(), w, h, window, ssimParameters, reducer);
    if (result === Number.POSITIVE_INFINITY) break;
  }
  return result;
}

function toFloat(image: Uint8Array, width: number, height: number, stride: number): Float32Array {
  const result = new Float32Array(width * height);
  for (let y = 0; y < height; y++) {
    result.set(image.subarray(y * stride, y * stride + width), y * width);
  }
  return result;
}

class ScaleReducer implements SSIMReducer {
  private luminance = 0;
  private contrast = 0;
  private structure = 0;

  constructor(
    private readonly alpha: number,
    private readonly beta: number,
    private readonly gamma: number,
  ) {}

  map(luminance: number, contrast: number, structure: number): void {
    this.luminance += luminance;
    this.contrast += contrast;
    this.structure += structure;
  }

  reduce(width: number, height: number): number {
    const count = width * height;
    return (
      (this.luminance / count) ** this.alpha *
      (this.contrast / count) ** this.beta *
      Math.abs(this.structure / count) ** this.gamma
    );
  }
}
