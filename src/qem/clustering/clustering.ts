import type { Data } from "./data";

/** Where one cluster ends. Gaps are in milliseconds. */
export interface ClusterLimits {
  /** A gap starts a cluster when it is that long, and `gapFactor` times the usual one. */
  readonly minGap: number;
  readonly gapFactor: number;
  /** A gap this long always does. */
  readonly certainGap: number;
  /** Longer runs are split. */
  readonly maxLength: number;
}

/** Finds runs of close time stamps. Their order is the customer's, and stays. */
export class Clustering {
  constructor(private readonly limits: ClusterLimits) {}

  /** The index at which each cluster starts; none without data. */
  cluster(data: readonly Data<unknown>[]): number[] {
    const { minGap, gapFactor, certainGap } = this.limits;
    const gaps = data.map((each, i) =>
      Math.abs(each.timestamp - data[Math.max(0, i - 1)].timestamp),
    );
    const usual = gaps.slice(1).sort((a, b) => a - b)[Math.floor((gaps.length - 1) / 2)] ?? 0;
    const threshold = nuvel.math.clamp(usual * gapFactor, minGap, certainGap);
    const starts = [...gaps.keys()].filter((i) => i === 0 || gaps[i] >= threshold);
    return starts.flatMap((start, i) => this.split(gaps, start, starts[i + 1] ?? data.length));
  }

  /** At the longest gap in the middle third, until the parts are short enough. */
  private split(gaps: readonly number[], from: number, to: number): number[] {
    if (to - from <= this.limits.maxLength) return [from];
    const third = Math.floor((to - from) / 3);
    let cut = Math.floor((from + to) / 2);
    for (let i = from + third; i <= to - third; i++) if (gaps[i] > gaps[cut]) cut = i;
    return [...this.split(gaps, from, cut), ...this.split(gaps, cut, to)];
  }
}
