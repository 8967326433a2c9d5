/** The mean absolute difference of two images' samples. */
export function meanPixelError(
  reference: ArrayLike<number>,
  compared: ArrayLike<number>,
  width: number,
  height: number,
  components: number,
): number {
  const count = width * height * components;
  let sum = 0;
  for (let i = 0; i < count; i++) {
    sum += Math.abs(reference[i] - compared[i]);
  }
  return sum / count;
}
