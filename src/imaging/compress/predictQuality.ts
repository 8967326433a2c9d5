/**
 * The lowest quality that should lose no more than is allowed, by what another one loses. The loss grows about with the
 * square of the steps to which an encoder rounds, and these with the distance from quality 100.
 */
export function predictQuality(quality: number, loss: number, allowed: number): number {
  return Math.ceil(100 - (100 - quality) * Math.sqrt(allowed / Math.max(loss, Number.EPSILON)));
}
