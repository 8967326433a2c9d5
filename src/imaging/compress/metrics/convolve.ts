/** Reads the sample at a position that may lie outside the image. */
export type BoundaryFunction = (
  image: ArrayLike<number>,
  width: number,
  height: number,
  x: number,
  y: number,
  constant: number,
) => number;

export interface Kernel {
  /** The coefficients, row by row. */
  readonly kernel: Float64Array;
  readonly w: number;
  readonly h: number;
  /** Whether the coefficients already sum up to 1. */
  readonly normalized: boolean;
  readonly bnd_opt: BoundaryFunction;
  readonly bnd_const: number;
}

/** Mirrors the image at its edges, repeating the edge sample. */
export const KBND_SYMMETRIC: BoundaryFunction = (image, width, height, x, y) =>
  image[reflect(y, height) * width + reflect(x, width)];

function reflect(position: number, size: number): number {
  if (position < 0) return -1 - position;
  return position >= size ? 2 * size - position - 1 : position;
}

export type SizeReceiver = (width: number, height: number) => void;

/** A normalised kernel that mirrors the image at its edges. */
export function symmetricKernel(kernel: ArrayLike<number>, size: number): Kernel {
  return {
    kernel: Float64Array.from(kernel),
    w: size,
    h: size,
    normalized: true,
    bnd_opt: KBND_SYMMETRIC,
    bnd_const: 0,
  };
}

/**
 * Writes the convolution at the positions where the whole kernel lies inside the image, row by row
 * without gaps; it may overwrite the image itself, which it does without a `target`. The size of
 * that smaller result goes to `onSize`.
 */
export function _iqa_convolve(
  image: Float32Array,
  width: number,
  height: number,
  kernel: Kernel,
  target: Float32Array = image,
  onSize?: SizeReceiver,
): void {
  const { kernel: coefficients, w, h } = kernel;
  const targetWidth = width - w + 1;
  const targetHeight = height - h + 1;
  const scale = getScale(kernel);

  let position = 0;
  for (let y = 0; y < targetHeight; y++) {
    let x = 0;
    // Four positions at a time: their sums don't wait for each other, and share what they read.
    for (; x + 4 <= targetWidth; x += 4) {
      let [sum0, sum1, sum2, sum3] = [0, 0, 0, 0];
      let i = 0;
      for (let v = 0; v < h; v++) {
        let next = (y + v) * width + x;
        let sample0 = image[next++];
        let sample1 = image[next++];
        let sample2 = image[next++];
        for (let u = 0; u < w; u++) {
          const sample3 = image[next++];
          const coefficient = coefficients[i++];
          sum0 += sample0 * coefficient;
          sum1 += sample1 * coefficient;
          sum2 += sample2 * coefficient;
          sum3 += sample3 * coefficient;
          sample0 = sample1;
          sample1 = sample2;
          sample2 = sample3;
        }
      }
      target[position++] = sum0 * scale;
      target[position++] = sum1 * scale;
      target[position++] = sum2 * scale;
      target[position++] = sum3 * scale;
    }
    for (; x < targetWidth; x++) {
      const [centerX, centerY] = [x + (w >> 1), y + (h >> 1)];
      target[position++] = _iqa_filter_pixel(image, width, height, centerX, centerY, kernel, scale);
    }
  }
  onSize?.(targetWidth, targetHeight);
}

function getScale({ kernel, normalized }: Kernel): number {
  if (normalized) return 1;
  let sum = 0;
  for (let i = 0; i < kernel.length; i++) sum += kernel[i];
  return sum === 0 ? 1 : 1 / sum;
}

/** The image filtered at one position, around which the kernel is centred. */
export function _iqa_filter_pixel(
  image: ArrayLike<number>,
  width: number,
  height: number,
  x: number,
  y: number,
  kernel: Kernel | null,
  scale: number,
): number {
  if (kernel === null) return image[y * width + x];

  const { kernel: coefficients, w, h, bnd_opt, bnd_const } = kernel;
  const halfWidth = w >> 1;
  const halfHeight = h >> 1;
  const left = x - halfWidth;
  const top = y - halfHeight;
  const isInside = left >= 0 && top >= 0 && x < width - halfWidth && y < height - halfHeight;

  let sum = 0;
  let i = 0;
  if (isInside) {
    for (let row = 0; row < h; row++) {
      const start = (top + row) * width + left;
      for (let j = start; j < start + w; j++) sum += image[j] * coefficients[i++];
    }
  } else {
    for (let v = top; v < top + h; v++) {
      for (let u = left; u < left + w; u++) {
        sum += bnd_opt(image, width, height, u, v, bnd_const) * coefficients[i++];
      }
    }
  }
  return sum * scale;
}
