import { DOUBLE, EMPTY, LEFT, type PageType, RIGHT } from "./page-types";

export const LAYOUT_USAGE_SINGLEPAGES = "SINGLEPAGES";
export const LAYOUT_USAGE_DOUBLEPAGES = "DOUBLEPAGES";
/** Only right pages carry pictures. */
export const LAYOUT_USAGE_ONESIDED_PAGES = "ONESIDED_PAGES";
export type LayoutUsage =
  | typeof LAYOUT_USAGE_SINGLEPAGES
  | typeof LAYOUT_USAGE_DOUBLEPAGES
  | typeof LAYOUT_USAGE_ONESIDED_PAGES;

export type PageOperation = (type: PageType) => number;

/** A number of pictures for a single page and one for a double page. */
export interface PerPage {
  readonly single: number;
  readonly double: number;
}

export function countPictures({ single, double }: PerPage): PageOperation {
  return (type) => (type.isDouble() ? double : type.isEmpty() ? 0 : single);
}

/** The page types of a book with a given number of single pages, its page step. */
export class LayoutTypeSequence {
  static readonly operationSinglePageCount = countPictures({ single: 1, double: 0 });
  static readonly operationDoublePageCount = countPictures({ single: 0, double: 1 });

  private readonly sequence: readonly PageType[];
  private readonly positions: readonly number[];

  constructor(
    readonly totalSinglePageCount: number,
    usage: LayoutUsage,
    start: PageType,
  ) {
    this.sequence = LayoutTypeSequence.computeSequence(totalSinglePageCount, usage, start);
    this.positions = this.sequence.flatMap((type, i) => (type.isDouble() ? [i, i + 0.5] : i));
  }

  static getPictureCountOperation(detect: (type: PageType) => boolean, value: number) {
    return (type: PageType) => (detect(type) ? value : 0);
  }

  static computeSequence(count: number, usage: LayoutUsage, start: PageType): PageType[] {
    if (!(count >= 1)) throw new nuvel.IllegalArgumentError("Invalid singlepage count.");
    const alternate = (left: PageType) =>
      Array.from({ length: count }, (_, i) => ((i % 2 === 0) === start.isLeft() ? left : RIGHT));
    if (usage === LAYOUT_USAGE_SINGLEPAGES) return alternate(LEFT);
    if (usage === LAYOUT_USAGE_ONESIDED_PAGES) return alternate(EMPTY);
    if (usage !== LAYOUT_USAGE_DOUBLEPAGES) {
      throw new nuvel.IllegalArgumentError("Unhandled LayoutUsage.");
    }
    const first = start.isLeft() ? DOUBLE : RIGHT;
    const rest = Math.max(0, count - first.getSinglePageCount());
    return [first, ...Array(Math.floor(rest / 2)).fill(DOUBLE), ...Array(rest % 2).fill(LEFT)];
  }

  getData(): readonly PageType[] {
    return this.sequence;
  }

  /** The position of the page that holds a single page; half a step further for the second of a double page. */
  mapSinglePageIndex(index: number): number {
    return this.positions[index];
  }

  /** The pages that hold a run of single pages. */
  getRun(start: number, count: number): PageType[] {
    const [from, to] = [start, start + count - 1].map((i) => Math.trunc(this.positions[i]));
    return this.sequence.slice(from, to + 1);
  }

  /** Both ends are included. */
  computeInterval(operation: PageOperation, from: number, to: number): number {
    return sum(this.sequence.slice(Math.trunc(from), Math.trunc(to) + 1), operation);
  }

  compute(operation: PageOperation): number {
    return sum(this.sequence, operation);
  }

  /** The earliest start at which a run has the same pages. */
  normalizeSinglePageIndex(count: number, start: number): number {
    if (start + count >= this.totalSinglePageCount) return start;
    let position = Math.trunc(this.mapSinglePageIndex(start));
    let index = start;
    while (position > 1) {
      const type = this.sequence[position];
      position -= type.isDouble() ? 1 : 2;
      if (!type.equals(this.sequence[position])) break;
      index -= 2;
    }
    return index;
  }
}

export function sum<T>(values: readonly T[], measure: (value: T) => number): number {
  return values.reduce((total, value) => total + measure(value), 0);
}

export const rising = (steps: readonly number[]) => [...steps].sort((a, b) => a - b);

/** The sequences of several page steps. */
export class LayoutTypeSequences {
  private readonly sequences: ReadonlyMap<number, LayoutTypeSequence>;

  constructor(steps: readonly number[], usage: LayoutUsage, start: PageType) {
    this.sequences = new Map(
      steps.map((step) => [step, new LayoutTypeSequence(step, usage, start)]),
    );
  }

  getSequence(step: number): LayoutTypeSequence | null {
    return this.sequences.get(step) ?? null;
  }

  compute(steps: readonly number[], operation: PageOperation): number[] {
    return steps.map((step) => this.getSequence(step)?.compute(operation) ?? 0);
  }

  /** The step that holds most nearly that many pictures. */
  findNearestPageStep(
    steps: readonly number[],
    pictureCount: number,
    single: number,
    double: number,
  ) {
    if (single <= 0 && double <= 0) {
      throw new nuvel.IllegalArgumentError(
        "At least one of the given picture counts needs to be positive!",
      );
    }
    const distances = this.compute(steps, countPictures({ single, double })).map((capacity) =>
      capacity > 0 ? Math.abs(capacity - pictureCount) : Infinity,
    );
    const nearest = Math.min(...distances);
    return Number.isFinite(nearest) ? steps[distances.indexOf(nearest)] : null;
  }

  /** The steps from min to max, outward from the centre, the larger one first. */
  static computeSurroundingSinglePageSteps(
    center: number,
    min: number,
    max: number,
    steps: readonly number[],
  ): number[] {
    const sorted = rising(steps);
    const index = sorted.indexOf(center);
    if (index < 0) {
      throw new nuvel.IllegalArgumentError("Center has to be part of the page steps list.");
    }
    const result: number[] = [];
    for (let distance = 0; ; distance++) {
      const pair = new Set([sorted[index + distance], sorted[index - distance]]);
      const taken = [...pair].filter((step) => step >= min && step <= max);
      if (taken.length === 0) return result;
      result.push(...taken);
    }
  }
}
