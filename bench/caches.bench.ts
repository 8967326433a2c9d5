import { bench, describe } from "vitest";
import { cacheResult, resetResultCache } from "@/zirca/cache";
import { LRUMap } from "@/zirca/LRUMap";

/** A word of a text, measured twice, changed and measured again. */
class Word {
  constructor(public length: number) {}

  @cacheResult
  getWidth(): number {
    return this.length * 7;
  }

  change(): void {
    this.length++;
    resetResultCache(this.getWidth, this);
  }
}

const widths = new WeakMap<object, number>();

class WeakMapWord {
  constructor(public length: number) {}

  getWidth(): number {
    let width = widths.get(this);
    if (width === undefined) {
      width = this.length * 7;
      widths.set(this, width);
    }
    return width;
  }

  change(): void {
    this.length++;
    widths.delete(this);
  }
}

function layOut(Kind: typeof Word | typeof WeakMapWord): number {
  let sum = 0;
  for (let i = 0; i < 10_000; i++) {
    const word = new Kind(i);
    sum += word.getWidth() + word.getWidth();
    word.change();
    sum += word.getWidth();
  }
  return sum;
}

// Compare the minima: the mean of the weak map holds a few long pauses of the garbage collector.
describe("the remembered results of 10,000 short-lived objects", () => {
  bench("cacheResult", () => {
    layOut(Word);
  });
  bench("a weak map", () => {
    layOut(WeakMapWord);
  });
});

/** The obvious alternative: a map keeps its order, so a used entry is taken out and put back. */
class ReinsertingMap {
  private readonly entries = new Map<string, number>();

  constructor(private readonly maxSize: number) {}

  get(key: string): number | undefined {
    const value = this.entries.get(key);
    if (value !== undefined) {
      this.entries.delete(key);
      this.entries.set(key, value);
    }
    return value;
  }

  set(key: string, value: number): void {
    this.entries.delete(key);
    if (this.entries.size >= this.maxSize) {
      this.entries.delete(this.entries.keys().next().value!);
    }
    this.entries.set(key, value);
  }
}

/** Low numbers are asked for more often, as thumbnails near the start of a list are. */
const keys = Array.from({ length: 100_000 }, (_, i) => {
  const random = (i * 48271) % 65537;
  return `picture ${Math.floor((random % 1500) * ((random % 997) / 997))}`;
});

function useCache(cache: LRUMap<string, number> | ReinsertingMap): void {
  for (const [i, key] of keys.entries()) {
    if (cache.get(key) === undefined) {
      cache.set(key, i);
    }
  }
}

describe("100,000 uses of a map that holds 500 entries", () => {
  const lru = new LRUMap<string, number>(500);
  const reinserting = new ReinsertingMap(500);

  bench("LRUMap", () => {
    useCache(lru);
  });
  bench("a map that reinserts what is used", () => {
    useCache(reinserting);
  });
});
