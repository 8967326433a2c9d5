import { _iqa_filter_pixel, type Kernel, type SizeReceiver } from "./convolve";

/** Odd sides keep one sample more, whatever the factor. */
function getDecimatedSize(size: number, factor: number): number {
  return Math.floor(size / factor) + (size % 2);
}

/** Filters the image and keeps every `factor`-th sample of every `factor`-th row. */
export function _iqa_decimate(
  image: ArrayLike<number>,
  width: number,
  height: number,
  factor: number,
  kernel: Kernel,
  target?: Float32Array,
  onSize?: SizeReceiver,
): Float32Array {
  const targetWidth = getDecimatedSize(width, factor);
  const targetHeight = getDecimatedSize(height, factor);
  const result = target ?? new Float32Array(targetWidth * targetHeight);

  let position = 0;
  for (let y = 0; y < targetHeight; y++) {
    for (let x = 0; x < targetWidth; x++) {
      result[position++] = _iqa_filter_pixel(
        image,
        width,
        height,
        x * factor,
        y * factor,
        kernel,
        1,
      );
    }
  }
  onSize?.(targetWidth, targetHeight);
  return result;
}
