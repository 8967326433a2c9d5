/*
 * Times two colour filters on an image of 12 megapixels, once with acceleration switched on and
 * once without. Beside the duration it reports the longest task that blocked the page, which an
 * observer collects in a variable that both benchmarks share.
 */
import { bench, describe } from "vitest";
import { AdjustmentFilter } from "@/picture/filters/AdjustmentFilter";
import { Filters } from "@/picture/filters/Filters";
import { TemperatureFilter } from "@/picture/filters/kinds";
import { isWebGLSupported } from "@/picture/filters/webgl";
import { sleep } from "@/zirca/async";
import { Config } from "@/zirca/Config";

// Stops here, as the accelerated case would mean nothing without WebGL.
if (!isWebGLSupported()) throw new Error("The browser has no WebGL");

const config = new Config("picture.filters");
const correction = new Filters([
  new AdjustmentFilter().setOptionValues({ brightness: 12, contrast: 20, saturation: 15 }),
  new TemperatureFilter().setOption("temperature", 10),
]);

const image = new ImageData(4000, 3000);
image.data.forEach((_, i) => {
  image.data[i] = (i * i) % 251;
});

// A task counts as soon as somebody watches, and filling the image was one.
await sleep();

/** The longest time in which the page could do nothing else, in milliseconds. */
let longest = 0;
new PerformanceObserver((list) => {
  for (const task of list.getEntries()) longest = Math.max(longest, task.duration);
}).observe({ type: "longtask" });

describe("brightness, contrast, saturation and a tone curve on 12 megapixels", () => {
  // A time of 0 leaves the count of iterations to decide: one to warm up, five measured.
  const options = (isAccelerated: boolean) => ({
    time: 0,
    iterations: 5,
    warmupTime: 0,
    warmupIterations: 1,
    // Runs before the warm-up and again before the measured run, so tasks of the warm-up are
    // forgotten.
    setup: () => {
      config.setBoolean("accelerated", isAccelerated);
      longest = 0;
    },
    teardown: (_: unknown, mode?: "run" | "warmup") => {
      const answer = longest === 0 ? "none" : `the longest took ${longest} ms`;
      if (mode === "run") console.log(`tasks of more than 50 ms: ${answer}`);
    },
  });

  bench("the graphics card", () => correction.apply(image), options(true));
  bench("the processor", () => correction.apply(image), options(false));
});
