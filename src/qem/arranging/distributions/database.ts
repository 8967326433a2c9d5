import type { LayoutTypeSequences } from "../sequences/layout-type-sequence";
import type { Distribution } from "./distribution";
import { type AvailabilitiesOf, Generator, type RunShape } from "./generator";

/** Keeps the distributions by the shape of their run and their picture count. */
export class Database {
  private readonly generator: Generator;
  private readonly leaves = new Map<string, readonly Distribution[]>();

  constructor(
    private readonly sequences: LayoutTypeSequences,
    availabilities: AvailabilitiesOf,
  ) {
    this.generator = new Generator(availabilities);
  }

  /** Runs with the same pages share their distributions, wherever they start. */
  get(run: RunShape, pictureCount: number, generate = true): readonly Distribution[] {
    const sequence = this.sequences.getSequence(run.step);
    if (!sequence) return [];
    const shape = { ...run, start: sequence.normalizeSinglePageIndex(run.pageCount, run.start) };
    const key = toKey(shape, pictureCount);
    // An empty leaf is an answer too: generating again would only double the other counts' lists.
    if (generate && !this.leaves.has(key)) {
      this.generator.generate(sequence, pictureCount, shape).forEach((distributions, count) => {
        this.add(distributions, shape, count);
      });
    }
    return this.leaves.get(key) ?? [];
  }

  /** The start of the shape has to be normalized. */
  add(distributions: readonly Distribution[], shape: RunShape, pictureCount: number): void {
    const key = toKey(shape, pictureCount);
    this.leaves.set(key, [...(this.leaves.get(key) ?? []), ...distributions]);
  }
}

function toKey({ step, pageCount, start, single, double }: RunShape, pictureCount: number): string {
  return [pictureCount, step, pageCount, start, single, double].join();
}
