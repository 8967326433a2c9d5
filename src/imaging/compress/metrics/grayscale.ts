/** One byte a pixel, the weighted sum of the colours rounded half up; alpha is ignored. */
export function grayscale({ data, width, height }: ImageData): Uint8Array {
  const gray = new Uint8Array(width * height);
  for (let i = 0, j = 0; i < gray.length; i++, j += 4) {
    gray[i] = 0.299 * data[j] + 0.587 * data[j + 1] + 0.114 * data[j + 2] + 0.5;
  }
  return gray;
}
