import { register } from "./registry";

/** The integers from `start` to `end`, both included. */
export class Range {
  static {
    register(this, "nuvel.Range");
  }

  constructor(
    readonly start: number,
    readonly end: number,
  ) {}

  /** The parts of this range that the other does not cover. */
  sub(other: Range): Range[] {
    if (other.start > this.end || other.end < this.start) {
      return [this];
    }
    return [new Range(this.start, other.start - 1), new Range(other.end + 1, this.end)].filter(
      ({ start, end }) => start <= end,
    );
  }
}
