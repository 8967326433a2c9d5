/** Numbers that look random and follow from the seed alone. Its steps decide every book: they must never change. */
export class RandomGenerator {
  constructor(private state: number) {}

  /** From 0 up to, but not including, 1. */
  random(): number {
    this.state = (this.state + 0x9e3779b9) | 0;
    let bits = Math.imul(this.state ^ (this.state >>> 16), 0x21f0aaad);
    bits = Math.imul(bits ^ (bits >>> 15), 0x735a2d97);
    return ((bits ^ (bits >>> 15)) >>> 0) / 2 ** 32;
  }
}
