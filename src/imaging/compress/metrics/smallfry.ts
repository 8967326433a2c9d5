const BLOCK_SIZE = 8;

/** A weighted sum of the noise and of the steps that compression leaves at its blocks' edges. */
export function smallfry_metric(
  reference: Uint8Array,
  compared: Uint8Array,
  width: number,
  height: number,
): number {
  let max = 0;
  for (const sample of reference) if (sample > max) max = sample;
  const noise = getNoiseFactor(reference, compared, max);
  const blocking = getBlockingFactor(reference, compared, width, height, max);
  return 37.1891885161239 * noise + 78.5328607296973 * blocking;
}

function getNoiseFactor(reference: Uint8Array, compared: Uint8Array, max: number): number {
  let sum = 0;
  for (let i = 0; i < reference.length; i++) sum += (reference[i] - compared[i]) ** 2;
  const ratio = 10 * Math.log10((255 * 255 * reference.length) / sum);
  // The divisor of dark references is negative, so that noise never counts in their favour.
  const factor = ratio / (max > 128 ? 50 : 0.0016 * max * max - (0.38 * max + 72.5));
  return Math.min(Math.max(factor, 0), 1);
}

function getBlockingFactor(
  reference: Uint8Array,
  compared: Uint8Array,
  width: number,
  height: number,
  max: number,
): number {
  const difference = (i: number) => Math.abs(reference[i] - compared[i]);
  /** How far the step from sample `i` to the next stands out among those around it: 0 to 1. */
  const getEdge = (i: number, stride: number) => {
    const [before, after] = [difference(i), difference(i + stride)];
    const next = i + 2 * stride;
    const stepBefore = Math.abs(difference(i - stride) - before);
    // An edge beside the image's end has no second neighbour and counts as level behind it.
    const stepAfter = next < reference.length ? Math.abs(after - difference(next)) : 0;
    const ratio = Math.abs(before - after) / ((stepBefore + stepAfter + 0.0001) / 2);
    if (ratio > 5) return 1;
    return ratio > 2 ? (ratio - 2) / 3 : 0;
  };

  let count = 0;
  let sum = 0;
  for (let y = 0; y < height; y++) {
    for (let x = BLOCK_SIZE - 1; x < width - 1; x += BLOCK_SIZE) {
      count++;
      sum += getEdge(y * width + x, 1);
    }
  }
  for (let y = BLOCK_SIZE - 1; y < height - 1; y += BLOCK_SIZE) {
    for (let x = 0; x < width; x++) {
      count++;
      sum += getEdge(y * width + x, width);
    }
  }

  const darkness = max > 128 ? 0.65 : 0.65 + (0.35 * (128 - max)) / 128;
  return (1 - sum / count) * Math.max(darkness, Math.min(1, 0.25 + (1000 * count) / sum));
}
