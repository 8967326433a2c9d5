/** Picture counts, both ends included. */
export type CountRange = readonly [low: number, high: number];

export const ALL: CountRange = [0, Number.POSITIVE_INFINITY];

/** By the number of ranges to offer; the last one is open. */
const CANDIDATES: Readonly<Record<number, readonly CountRange[]>> = {
  3: [
    [1, 2],
    [3, 4],
    [5, ALL[1]],
  ],
  4: [
    [1, 2],
    [3, 4],
    [5, 6],
    [7, ALL[1]],
  ],
  5: [
    [1, 1],
    [2, 2],
    [3, 3],
    [4, 5],
    [6, ALL[1]],
  ],
  6: [
    [1, 1],
    [2, 2],
    [3, 3],
    [4, 4],
    [5, 6],
    [7, ALL[1]],
  ],
};

const distributions = new Map<string, readonly CountRange[]>();

/** The histogram holds the number of layouts for each picture count. The answer may be shared between calls. */
export function computeRanges(
  histogram: readonly number[],
  includeAll = true,
  maximum = 6,
  groupFrom = 8,
  damp = true,
): readonly CountRange[] {
  if (!nuvel.config.getBoolean("qem.composer.layoutFilter.useDynamicDistribution", false))
    return lookUp(histogram, includeAll, maximum);
  const key = [histogram, includeAll, maximum, groupFrom, damp].join("|");
  const ranges =
    distributions.get(key) ?? distribute(histogram, includeAll, maximum, groupFrom, damp);
  distributions.set(key, ranges);
  return ranges;
}

const getCounts = (histogram: readonly number[]) =>
  [...histogram.keys()].filter((count) => histogram[count] > 0);

function lookUp(histogram: readonly number[], includeAll: boolean, maximum: number): CountRange[] {
  const wanted = maximum - Number(includeAll);
  const candidates =
    CANDIDATES[Math.max(3, wanted)] ?? Array.from({ length: wanted }, (_, i) => [i + 1, i + 1]);
  const ranges = includeAll ? [ALL] : [];
  for (const [low, high] of candidates) {
    const counts = getCounts(histogram).filter((count) => count >= low && count <= high);
    if (counts.length > 0 && ranges.length < maximum)
      ranges.push([counts[0], counts[counts.length - 1]]);
  }
  const [low, high] = ranges.pop() ?? ALL;
  return [...ranges, [low, Math.max(high, histogram.length - 1)]];
}

function distribute(
  histogram: readonly number[],
  includeAll: boolean,
  maximum: number,
  groupFrom: number,
  damp: boolean,
): CountRange[] {
  const wanted = maximum - Number(includeAll);
  const all = getCounts(histogram);
  const largest = all[all.length - 1];
  const head = includeAll ? [ALL] : [];
  if (all.length <= 1 || wanted < 2)
    return includeAll || all.length === 0 ? head : [[all[0], largest]];
  const counts: number[] = [];
  const weights: number[] = [];
  for (const count of all) {
    const weight = damp ? Math.ceil(histogram[count] * 0.9 ** count) : histogram[count];
    if (counts.length > 0 && counts[counts.length - 1] >= groupFrom) {
      weights[weights.length - 1] += weight;
    } else {
      counts.push(count);
      weights.push(weight);
    }
  }
  const starts = counts.length <= wanted ? [...counts.keys()] : splitEvenly(weights, wanted);
  return [
    ...head,
    ...starts.map(
      (start, i): CountRange => [
        counts[start],
        i + 1 < starts.length ? counts[starts[i + 1] - 1] : largest,
      ],
    ),
  ];
}

/** Where the groups start whose weights differ least. Of equal splits that with the latest starts wins. */
function splitEvenly(weights: readonly number[], groups: number): number[] {
  let best = { starts: [0], spread: Number.POSITIVE_INFINITY };
  const search = (later: readonly number[]) => {
    const missing = groups - 1 - later.length;
    if (missing > 0) {
      for (let start = (later[0] ?? weights.length) - 1; start >= missing; start--)
        search([start, ...later]);
      return;
    }
    const starts = [0, ...later];
    const sums = starts.map((start, i) =>
      weights.slice(start, starts[i + 1]).reduce((a, b) => a + b),
    );
    const spread = Math.max(...sums) - Math.min(...sums);
    if (spread < best.spread) best = { starts, spread };
  };
  search([]);
  return best.starts;
}

/** The index of the offered range that lies most within the current one. */
export function findBestRange(
  ranges: readonly CountRange[],
  [currentLow, currentHigh]: CountRange,
): number {
  const matches = ranges.map(
    ([low, high]) =>
      (1 + Math.min(high, currentHigh) - Math.max(low, currentLow)) /
      (1 + Math.min(high - low, 100)),
  );
  return matches.indexOf(Math.max(...matches));
}

export function getRangeLabel([low, high]: CountRange): string {
  if (low <= 0 && high === ALL[1]) return nuvel.message("qem.composer.layoutFilter.allPageCounts");
  return low === high ? String(low) : `${low}-${high}`;
}
