/*
 * Runs filters on the processor and on the graphics card and compares the resulting pixels, then
 * checks blurs against a slow reference and lists of filters for undo, copying and storage. The
 * helpers change the given image in place and return its data, so each comparison starts from a
 * fresh picture. The tests on the graphics card need a browser with WebGL.
 */
import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { Config } from "@/zirca/Config";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { AdjustmentFilter } from "./AdjustmentFilter";
import { BloomFilter, BlurFilter, SharpenFilter } from "./BlurFilter";
import { defaultFilters } from "./defaultFilters";
import type { Filter } from "./Filter";
import { FilterSpline, FilterSplinePoint } from "./FilterSpline";
import { Filters } from "./Filters";
import { GrayscaleFilter, HueShiftFilter, NegativeFilter, SepiaFilter } from "./kinds";
import { ShaderFilter } from "./ShaderFilter";
import { isWebGLSupported } from "./webgl";

const config = new Config("picture.filters");

/** Every mixture of light and dark, and pixels that let the ground show through. */
function createColors(width = 64, height = 64): ImageData {
  const image = new ImageData(width, height);
  for (let i = 0; i < width * height; i++) {
    // Three hexadecimal digits of i become the colour: pixel 291, or 0x123, gets 51, 34 and 17.
    // The default 64 × 64 pixels hold each of the 4096 mixtures once.
    const levels = [i % 16, (i >> 4) % 16, (i >> 8) % 16].map((level) => 17 * level);
    // Every fifth pixel takes its alpha from a cycle: pixel 0 gets 0, pixel 5 gets 255, pixel 10
    // gets 204.
    image.data.set([...levels, i % 5 === 0 ? 51 * (i % 6) : 255], 4 * i);
  }
  return image;
}

async function apply(filters: Filter | readonly Filter[], image = createColors()) {
  await new Filters([filters].flat()).apply(image);
  return image.data;
}

async function applyOnProcessor(filters: Filter | readonly Filter[], image = createColors()) {
  config.setBoolean("accelerated", false);
  try {
    // Without the await, the finally block would remove the setting as soon as the promise exists,
    // while the filters are still at work.
    return await apply(filters, image);
  } finally {
    config.removeValue("accelerated");
  }
}

function getLargestDifference(a: ArrayLike<number>, b: ArrayLike<number>): number {
  // Reduces pair by pair, since spreading over a million values into one Math.max call can exceed
  // the limit on arguments.
  return Array.from(a, (value, i) => Math.abs(value - b[i])).reduce((x, y) => Math.max(x, y));
}

// Several tests spy on browser prototypes, which would otherwise stay replaced for the tests that
// follow.
afterEach(() => vi.restoreAllMocks());

describe("on the processor", () => {
  // The result becomes a plain array, so that it can equal the lists in the table.
  const color = (filter: Filter, ...pixel: number[]) =>
    applyOnProcessor(filter, new ImageData(Uint8ClampedArray.from(pixel), 1, 1)).then(Array.from);

  it.each([
    ["grey stays grey", new GrayscaleFilter(), [128, 128, 128, 255], [128, 128, 128, 255]],
    ["white turns yellowish", new SepiaFilter(), [255, 255, 255, 255], [255, 255, 239, 255]],
    ["clear pixels change too", new NegativeFilter(), [51, 102, 153, 0], [204, 153, 102, 0]],
    [
      "red turns to cyan",
      new HueShiftFilter().setOption("shift", 50),
      [255, 0, 0, 255],
      [0, 255, 255, 255],
    ],
  ])("%s", async (_, filter, pixel, expected) => {
    expect(await color(filter, ...pixel)).toEqual(expected);
  });

  it("lets other tasks run while it works", async () => {
    let tasks = 0;
    const timer = setInterval(() => tasks++);
    await applyOnProcessor(new SepiaFilter(), createColors(4, 1000));
    clearInterval(timer);
    // At 64 rows a step, 1000 rows leave room for 15 pauses. The bound is lower because the timer
    // need not fire in each of them.
    expect(tasks).toBeGreaterThan(5);
  });
});

describe("on the graphics card", () => {
  // Without WebGL, the comparisons below could end up setting the processor's result against
  // itself.
  beforeAll(() => expect(isWebGLSupported()).toBe(true));

  /** The shaders that no kind of filter uses yet. */
  class TintFilter extends ShaderFilter {
    constructor() {
      super("tint");
    }
    override getShaderOptions() {
      return { red: 0.2, green: 0.8, blue: 0.4, tint: 0.3 };
    }
  }
  class ColorSelectionFilter extends ShaderFilter {
    constructor() {
      super("colorselection");
    }
    override getShaderOptions() {
      // Without handles, the two points give a straight falling line that turns level 64 into 191,
      // so a curve that is ignored would show in the picture.
      const points = [new FilterSplinePoint(0, 1), new FilterSplinePoint(1, 0)];
      return { hue: 0.9, intensify: 0.2, hueSpline: new FilterSpline(points) };
    }
  }

  it.each([
    ...Object.entries(defaultFilters),
    ["tint", new TintFilter()] as const,
    ["color selection", new ColorSelectionFilter()] as const,
  ])("%s looks the same", async (_, filter) => {
    const draw = vi.spyOn(WebGLRenderingContext.prototype, "drawArrays");
    const drawn = await apply(filter);
    // Blurs and the kinds derived from them must not draw, and all others must. This proves which
    // way the picture took, which equal pixels alone would not.
    expect(draw.mock.calls.length > 0).toBe(!(filter instanceof BlurFilter));
    // Both ways round differently, so two levels of difference are allowed.
    expect(getLargestDifference(drawn, await applyOnProcessor(filter))).toBeLessThanOrEqual(2);
  });

  it("applies a chain in order to a picture of several blocks", async () => {
    // The blur in the middle is not drawn by the card, so the chain has to leave the card and
    // return to it. The differences add up over the chain, hence the wider tolerance.
    const filters = ["warmer", "dramatic", "blur", "cinematic"].map((name) => defaultFilters[name]);
    const image = () => createColors(700, 401);
    const expected = await applyOnProcessor(filters, image());
    expect(getLargestDifference(await apply(filters, image()), expected)).toBeLessThanOrEqual(4);
  });

  it.each([
    ["gets another", 2],
    ["is refused another", 1],
  ])("ends in a correct picture when it loses its context and %s", async (_, contexts) => {
    const filters = [new SepiaFilter(), new NegativeFilter()];
    // Runs once before the spies are set, so that a context already exists when getContext may
    // start to return null, and so that these reads are not counted.
    await apply(filters);
    const { readPixels } = WebGLRenderingContext.prototype;
    const read = vi.spyOn(WebGLRenderingContext.prototype, "readPixels");
    // The first read succeeds and the second loses the context just before reading, so the loss
    // comes when part of the picture is already done.
    read.mockImplementationOnce(readPixels).mockImplementationOnce(function (
      this: WebGLRenderingContext,
      ...args: unknown[]
    ) {
      this.getExtension("WEBGL_lose_context")!.loseContext();
      Reflect.apply(readPixels, this, args);
    });
    if (contexts === 1) {
      vi.spyOn(HTMLCanvasElement.prototype, "getContext").mockReturnValue(null);
    }
    const drawn = await apply(filters, createColors(512, 1000));
    // Counts the distinct contexts that were read from: two if a new one took over, one if the
    // rest had to be done without the card.
    expect(new Set(read.mock.contexts).size).toBe(contexts);

    const expected = await applyOnProcessor(filters, createColors(512, 1000));
    expect(getLargestDifference(drawn, expected)).toBeLessThanOrEqual(1);
  });
});

describe("a blur", () => {
  /** The plain definition: one window after another. */
  function blur({ width, height, data }: ImageData, windowWidth: number, windowHeight: number) {
    // Mapping a clamped byte array yields another one, so means are rounded on storing just as in
    // an image.
    return data.map((value, i) => {
      if (i % 4 === 3) return value;
      // The same window as in the filter: 4 pixels at x = 10 cover 9 to 12. At a corner a 4 × 4
      // window keeps 3 × 3 pixels, and the mean is taken over those 9.
      const left = Math.floor(((i >> 2) % width) - windowWidth / 2) + 1;
      const top = Math.floor(Math.floor((i >> 2) / width) - windowHeight / 2) + 1;
      let sum = 0;
      let count = 0;
      for (let y = Math.max(top, 0); y < Math.min(top + windowHeight, height); y++) {
        for (let x = Math.max(left, 0); x < Math.min(left + windowWidth, width); x++) {
          sum += data[4 * (width * y + x) + (i % 4)];
          count++;
        }
      }
      return sum / count;
    });
  }

  it.each([
    [40, 20, 4, 4],
    [1, 33, 1, 2],
    [21, 1, 3, 1],
  ])("of %i × %i pixels mixes windows of %i × %i, twice", async (width, height, x, y) => {
    const image = createColors(width, height);
    // Inverts the filter's window formula: 4 pixels at a width of 40 need a size of 30. For 2
    // pixels at a height of 33, the 12.12 is rounded to 12 by the option, and the filter's
    // rounding up still gives 2.
    const size = (pixels: number) => ((pixels - 1) * 100) / (0.25 * Math.max(width, height));
    const filter = new BlurFilter().setOptionValues({ sizeX: size(x), sizeY: size(y) });
    // Has to be computed before the filter runs, which overwrites the image.
    const once = new ImageData(blur(image, x, y), width, height);
    expect(await apply(filter, image)).toEqual(blur(once, x, y));
  });

  it("only lightens when it blooms", async () => {
    const { data } = createColors();
    const bloomed = await apply(defaultFilters["bloom"]);
    // An unchanged picture would also pass the next check, so a change is required first.
    expect(bloomed).not.toEqual(data);
    expect(bloomed.every((value, i) => value >= data[i])).toBe(true);
  });
});

describe("a list of filters", () => {
  const ids = (filters: Filters) => filters.getAll().map((filter) => filter.getId());

  it("undoes and redoes its changes and those of its filters", () => {
    const filters = new Filters([new SepiaFilter()]);
    const manager = new TransactionManager();
    filters.setTransactionManager(manager);
    const changes = vi.fn();
    filters.onChange.connect(changes);

    const blur = new BlurFilter();
    filters.set([new GrayscaleFilter(), blur]);
    // Replacing the whole list counts as one change, however many filters it brings.
    expect(changes).toHaveBeenCalledTimes(1);
    manager.commit();
    // The steps below expect each commit to be undone separately, so they must not be merged.
    manager.setMergeThreshold(0);
    blur.setOption("sizeX", 5);
    manager.commit();
    filters.insert(new NegativeFilter(), 0);
    manager.commit();

    // Returns the list together with the size, so each step also shows that the other part stayed
    // as it was. The steps take out the negative filter, set the size from 5 back to 0, then bring
    // back the sepia filter.
    const undo = () => {
      manager.undo();
      return [ids(filters), blur.getOption("sizeX").getValue()];
    };
    expect(undo()).toEqual([["grayscale", "blur"], 5]);
    expect(undo()).toEqual([["grayscale", "blur"], 0]);
    expect(undo()).toEqual([["sepia"], 0]);
    for (let i = 0; i < 3; i++) manager.redo();
    expect(ids(filters)).toEqual(["negative", "grayscale", "blur"]);
  });

  it("leaves its own filters alone when it is copied", () => {
    const manager = new TransactionManager();
    const blur = new BlurFilter();
    const filters = new Filters([blur]);
    filters.setTransactionManager(manager);
    blur.setChannels(1);

    const copy = filters.clone();
    blur.setOption("sizeX", 5);
    // The pending change shows that the original still reaches the manager through its list after
    // the copy was made.
    expect(manager.isCommitted()).toBe(false);
    expect(copy.get(BlurFilter).getOption("sizeX").getValue()).toBe(0);
    expect(copy.get(BlurFilter).getChannels()).toBe(1);
  });

  it("stores what has an effect, and tells all results apart", () => {
    const filters = new Filters([new AdjustmentFilter(), new SepiaFilter()]);
    // The adjustment has only default values and is left out. Sepia has no options and therefore
    // counts as having an effect.
    expect(filters.toJSON()).toEqual([{ id: "sepia", tag: "" }]);
    // The cache id, unlike the stored form, lists filters without effect too, and ends each with a
    // semicolon.
    expect(filters.getCacheId()).toBe("adjustment:brightness=0:saturation=0:contrast=0;sepia;");
    expect(ids(Filters.fromJSON(filters.toJSON()))).toEqual(["sepia"]);
  });

  it("finds and removes the filters of a kind and of those derived from it", () => {
    const filters = new Filters([new BloomFilter(), new SepiaFilter(), new SharpenFilter()]);
    const changes = vi.fn();
    filters.onChange.connect(changes);
    expect(filters.get(BlurFilter)).toBeInstanceOf(BloomFilter);
    expect([filters.removeType(BlurFilter), filters.removeType(BlurFilter)]).toEqual([true, false]);
    // Taking out two filters announces one change, and the second call, which finds none,
    // announces nothing.
    expect([ids(filters), changes.mock.calls.length]).toEqual([["sepia"], 1]);
    expect(() => filters.get(BlurFilter)).toThrow("No filter of specified type found");
  });
});
