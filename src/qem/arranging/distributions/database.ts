import type { LayoutTypeSequences } from "../sequences/layout-type-sequence";
import type { Distribution } from "./distribution";
import { type AvailabilitiesOf, Generator, type RunShape } from "./generator";

/** Keeps the distributions of every shape, made once. */
export class Database {
  private readonly generator: Generator;
  private readonly shapes = new Map<string, Distribution[][]>();

  constructor(
    private readonly sequences: LayoutTypeSequences,
    availabilities: AvailabilitiesOf,
  ) {
    this.generator = new Generator(availabilities);
  }

  get(shape: RunShape, pictureCount: number, generate = true): readonly Distribution[] {
    const sequence = this.sequences.getSequence(shape.step);
    if (!sequence) return [];
    const start = sequence.normalizeSinglePageIndex(shape.pageCount, shape.start);
    const key = [shape.step, shape.pageCount, start, shape.single, shape.double].join();
    if (generate && !this.shapes.get(key)?.length) {
      this.shapes.set(key, this.generator.generate(sequence, pictureCount, { ...shape, start }));
    }
    return this.shapes.get(key)?.[pictureCount] ?? [];
  }
}
