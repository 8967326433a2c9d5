import { REPETITION_RATING, UNEVENNESS_RATING } from "../constants";
import { sum } from "../sequences/layout-type-sequence";
import type { LayoutMapping } from "../smartpage/layout-mapping";

/** How often each layout is suggested in a book. */
export class MappingUsageStatistics {
  private readonly counts = new Map<string, number>();
  private total = 0;

  registerMapping(mapping: LayoutMapping): void {
    this.counts.set(mapping.getLayoutId(), this.getUsageCount(mapping) + 1);
    this.total++;
  }

  getUsageCount(mapping: LayoutMapping): number {
    return this.counts.get(mapping.getLayoutId()) ?? 0;
  }

  getAverageUsageCount(): number {
    return this.total / this.counts.size;
  }

  /** Lets frequent layouts lose against rare ones, so that a book varies. */
  adjustBeautyRatings(mappings: readonly LayoutMapping[]): void {
    const average = this.getAverageUsageCount();
    if (!average) return;
    for (const mapping of mappings) {
      const usage = this.getUsageCount(mapping);
      const deviation = nuvel.math.clamp(Math.abs(usage - average) / average, 0.2, 1);
      const factor = 1 - (0.25 * (deviation - 0.2)) / 0.8;
      const rating = mapping.getBeautyRating();
      mapping.setBeautyRating(usage >= average ? rating / factor : rating * factor);
    }
  }
}

/** For each page of a distribution, the suggested mappings. */
export type Suggestions = readonly (readonly LayoutMapping[])[];

/** The mappings of the distribution that looks best after the pages before it. */
export function constructChapterArrangement(
  candidates: readonly Suggestions[],
  before: readonly (LayoutMapping | null)[],
): LayoutMapping[] {
  const choices = candidates.map((pages) => {
    const recent = before.slice(-2).map((mapping) => mapping?.getLayoutId());
    const rated = pages.map((suggestions) => {
      const ratings = suggestions.map((mapping) => {
        const id = mapping.getLayoutId();
        const repeats = Number(id === recent.at(-1)) + Number(id === recent.at(-2)) / 2;
        return mapping.getBeautyRating() + REPETITION_RATING * repeats;
      });
      const rating = Math.min(...ratings);
      const mapping = suggestions[ratings.indexOf(rating)];
      recent.push(mapping.getLayoutId());
      return { mapping, rating };
    });
    const counts = rated.map(({ mapping }) => mapping.getPictureIds().length);
    const mean = sum(counts, (count) => count) / counts.length;
    // Weighed by pictures, or crowding the misfits onto one page would pay.
    const beauty = sum([...counts.keys()], (i) => rated[i].rating * counts[i]);
    return {
      rated,
      total: beauty + UNEVENNESS_RATING * sum(counts, (count) => (count - mean) ** 2),
    };
  });
  const best = choices.reduce((a, b) => (b.total < a.total ? b : a));
  return best.rated.map(({ mapping }) => mapping);
}
