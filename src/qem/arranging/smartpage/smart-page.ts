import {
  BASE_RATING,
  DISORDER_RATING,
  EMPTY_FRAME_RATING,
  LOW_RESOLUTION_RATING,
  SUGGESTION_BASE,
} from "../constants";
import type { Filter, Layout } from "./layout";
import { LayoutAvailabilities } from "./layout-availabilities";
import { LayoutMapping } from "./layout-mapping";
import type { OrientedPictureDescriptor } from "./picture-descriptor";
import { RandomGenerator } from "./random-generator";

type Pictures = readonly OrientedPictureDescriptor[];
/** One for each placeholder; null leaves it empty. */
type Slots = readonly (OrientedPictureDescriptor | null)[];

const MAX_SUBSETS = 120;
const MIN_GAIN = 0.0001;
const PARTNER_OFFSETS = [-1, 1, -2, 2];

/** Matches pictures to the frames of layouts. */
export class SmartPage {
  private readonly matches = new Map<string, readonly LayoutMapping[]>();

  constructor(
    /** Dots per metre. */
    private readonly resolution: number,
    private readonly layouts: readonly Layout[],
  ) {}

  getLayoutAvailabilities(filter: Filter): LayoutAvailabilities {
    const admitted = this.layouts.filter((layout) => filter.admits(layout));
    return new LayoutAvailabilities(admitted.map((layout) => layout.getPlaceholderCount()));
  }

  /** Up to `count` suggestions, the best first. They are copies, which the caller may rate anew. */
  match(count: number, pictures: Pictures, filter: Filter): LayoutMapping[] {
    const key = filter + pictures.join("");
    let ranked = this.matches.get(key);
    if (!ranked) {
      const mappings = this.internalMatch(pictures, filter).sort(layoutMappingBeautyRatingCompare);
      ranked = mappings.slice(0, SUGGESTION_BASE - 1);
      this.matches.set(key, ranked);
    }
    return suggest(count, ranked, computeSeed(pictures)).map((mapping) => mapping.clone());
  }

  private internalMatch(pictures: Pictures, filter: Filter): LayoutMapping[] {
    const count = this.getLayoutAvailabilities(filter).findNextAvailability(pictures.length);
    return this.layouts
      .filter((layout) => layout.getPlaceholderCount() === count && filter.admits(layout))
      .map((layout) => this.internalMap(layout, pictures));
  }

  /** Of more pictures than frames it takes those that suit best. */
  map(layoutId: string, pictures: Pictures): LayoutMapping {
    const layout = this.layouts.find((each) => each.getId() === layoutId);
    if (!layout) {
      throw new nuvel.IllegalArgumentError(`Layout with id ${layoutId} could not be found!`);
    }
    return pictures.length > layout.getPlaceholderCount()
      ? this.fixMapTooManyPictures(layout, pictures)
      : this.internalMap(layout, pictures);
  }

  private fixMapTooManyPictures(layout: Layout, pictures: Pictures): LayoutMapping {
    const size = layout.getPlaceholderCount();
    // The count of subsets grows picture by picture; factorials would overflow.
    let count = size;
    for (let subsets = 1; count < pictures.length; count++) {
      subsets = (subsets * (count + 1)) / (count + 1 - size);
      if (subsets > MAX_SUBSETS) break;
    }
    const [best] = enumSubsets(pictures.slice(0, count), size)
      .map((subset) => this.internalMap(layout, subset))
      .sort(layoutMappingBeautyRatingCompare);
    if (!best) throw new nuvel.NotFoundError("No subsets available.");
    return best;
  }

  private internalMap(layout: Layout, pictures: Pictures): LayoutMapping {
    const slots = layout.placeholders.map((_, i) => pictures[i] ?? null);
    const order = this.improveOrder(layout, slots);
    const links = new Map<number, number>();
    let total = 0;
    slots.forEach((picture, slot) => {
      const position = order.indexOf(slot);
      total += this.rate(layout, slots, slot, position);
      if (picture) links.set(picture.getId(), layout.placeholders[position].index);
    });
    return new LayoutMapping(layout.getId(), links, total / Math.max(1, slots.length));
  }

  /** For each placeholder the index of its picture, after swaps between near neighbours. */
  improveOrder(layout: Layout, slots: Slots): number[] {
    const order = [...slots.keys()];
    // A swap changes the ratings of its two positions only.
    const restrictedRateMapping = (a: number, b: number, isSwapped: boolean) =>
      this.rate(layout, slots, order[a], isSwapped ? b : a) +
      this.rate(layout, slots, order[b], isSwapped ? a : b);
    for (let here = 0; here < order.length; here++) {
      let [partner, bestGain] = [here, 0];
      for (const there of PARTNER_OFFSETS.map((offset) => here + offset)) {
        if (there < 0 || there >= order.length) continue;
        const gain =
          restrictedRateMapping(here, there, false) - restrictedRateMapping(here, there, true);
        if (gain > bestGain + MIN_GAIN) [partner, bestGain] = [there, gain];
      }
      [order[here], order[partner]] = [order[partner], order[here]];
    }
    return order;
  }

  /** What the picture of a slot loses in the frame at a position: by cropping, by enlarging, by leaving its order. */
  private rate(layout: Layout, slots: Slots, slot: number, position: number): number {
    const size = slots[slot]?.uprightSize;
    const frame = layout.placeholders[position].size;
    if (!size || size.isEmpty() || frame.isEmpty()) return EMPTY_FRAME_RATING;
    const cropping = Math.abs(Math.log2(size.getAspectRatio() / frame.getAspectRatio()));
    const density = Math.min(
      size.getWidth() / frame.getWidth(),
      size.getHeight() / frame.getHeight(),
    );
    const lack = Math.max(0, 1 - (density * 1000) / this.resolution);
    const disorder = Math.abs(slot - position);
    return BASE_RATING + cropping + LOW_RESOLUTION_RATING * lack + DISORDER_RATING * disorder;
  }
}

const layoutMappingBeautyRatingCompare = (a: LayoutMapping, b: LayoutMapping) =>
  a.getBeautyRating() - b.getBeautyRating();

const computeSeed = (pictures: Pictures) => nuvel.string.crc32(pictures.join(""));

/** The best of the ranked mappings, and others by chance. */
function suggest(
  count: number,
  ranked: readonly LayoutMapping[],
  seed: number,
): readonly LayoutMapping[] {
  if (ranked.length <= count) return ranked;
  const candidates = [...ranked];
  const suggestions = candidates.splice(0, Math.min(1, count));
  const random = new RandomGenerator(seed);
  while (suggestions.length < count) {
    // Squared, so that the better ones come more often.
    suggestions.push(...candidates.splice(Math.floor(random.random() ** 2 * candidates.length), 1));
  }
  return suggestions;
}

function enumSubsets<T>(values: readonly T[], size: number): T[][] {
  if (size === 0) return [[]];
  return values
    .slice(0, values.length - size + 1)
    .flatMap((first, i) =>
      enumSubsets(values.slice(i + 1), size - 1).map((rest) => [first, ...rest]),
    );
}
