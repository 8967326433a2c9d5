import { ASYM_DIFF_CORRECTION, OVERLAP_PERCENTAGE } from "../constants";
import type { LayoutAvailabilities } from "../smartpage/layout-availabilities";

const LEVELS = [0, 1, 2];

interface CountWindow {
  readonly min: number;
  readonly max: number;
}

/** Tells what few, some and many pictures on a page are, by the layouts that there are. */
export class PictureCountComputer {
  static readonly FEW_PICTURES_PER_PAGE = 0;
  static readonly MEDIUM_PICTURES_PER_PAGE = 1;
  static readonly MANY_PICTURES_PER_PAGE = 2;

  constructor(private readonly layouts: LayoutAvailabilities) {}

  /** By level: the mean over the layouts of its window. */
  computePicturesPerPage(): number[] {
    return LEVELS.map((level) => {
      const window = this.computePicturesPerPageByIntegral(level);
      const { min, max } = this.adjustPicturesPerPage(level, window.min, window.max);
      let pictures = 0;
      for (let count = min; count <= max; count++) pictures += count * this.layouts.get(count);
      return pictures / this.layouts.accumulateLayoutCount(min, max) || min;
    });
  }

  computePicturesPerPageByIntegral(level: number): CountWindow {
    const { layouts } = this;
    const total = layouts.accumulateLayoutCount(1);
    if (total === 0) return { min: -1, max: -1 };
    // A share on the favoured side of the quantile widens the window.
    const findNearest = (quantile: number, favouredSide: number) => {
      const distances = Array.from({ length: layouts.getMaxPictureCount() }, (_, i) => {
        const offset = layouts.accumulateLayoutCount(1, i + 1) / total - quantile;
        return Math.abs(offset) / (Math.sign(offset) === favouredSide ? ASYM_DIFF_CORRECTION : 1);
      });
      return distances.indexOf(Math.min(...distances)) + 1;
    };
    const overlap = 1 + OVERLAP_PERCENTAGE;
    return {
      min: findNearest(Math.max(0, level / LEVELS.length / overlap), -1),
      max: findNearest(Math.min(1, ((level + 1) / LEVELS.length) * overlap), 1),
    };
  }

  /** Widens the window until it holds a third of the layouts. */
  adjustPicturesPerPage(level: number, from: number, to: number): CountWindow {
    const { layouts } = this;
    let [min, max] = from === -1 || to === -1 ? [1, 1] : [from, to];
    while (layouts.accumulateLayoutCount(min, max) < layouts.accumulateLayoutCount(1) / 3) {
      if (!LEVELS.includes(level)) throw new nuvel.IllegalArgumentError("unhandled case");
      const lowers = level !== PictureCountComputer.FEW_PICTURES_PER_PAGE && min > 1;
      const raises =
        level !== PictureCountComputer.MANY_PICTURES_PER_PAGE && max < layouts.getMaxPictureCount();
      if (!lowers && !raises) throw new nuvel.ConfigurationError("invalid layout configuration");
      if (lowers) min--;
      if (raises) max++;
    }
    return { min, max };
  }
}
