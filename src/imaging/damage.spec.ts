/*
 * Damages sample images in three ways and checks that reading them ends in time, with answers or
 * with proper errors. Each test takes one sample and one kind of damage and repeats it with
 * numbers from a seeded generator, so a failure can be repeated. Damaged bytes that neither
 * container accepts are skipped; the others go to `readAll`, which puts its questions to the image
 * one by one.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Bytes } from "./Bytes";
import { EncodedImage } from "./EncodedImage";
import { JPEGImage } from "./jpeg/JPEGImage";
import camera from "./jpeg/samples/camera.jpg?url";
import progressive from "./jpeg/samples/progressive.jpg?url";
import { PNGImage } from "./png/PNGImage";
import palette from "./png/samples/palette.png?url";
import { readSample } from "./testing/readSample";

/**
 * Damaged copies per test; three samples times three kinds of damage make nine tests.
 */
const ROUNDS = 300;

/** The same numbers in each run, from 0 to `limit`. */
function createRandom(seed: number): (limit: number) => number {
  // Kept between calls, so a sequence depends on the seed and on the number of earlier draws.
  let state = seed;
  return (limit) => {
    // `Math.imul` keeps the low 32 bits exactly, and `>>> 0` makes the sum unsigned, so the
    // quotient below stays under 1 and `limit` itself is not reached. Seed 1 gives 1015568748,
    // which is about 0.236 of the range: 60 for a limit of 256.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

/**
 * Each function returns a new array, since one sample serves for all rounds of a test.
 */
const DAMAGES: Readonly<Record<string, (data: Bytes, random: (limit: number) => number) => Bytes>> =
  {
    "cut off": (data, random) => data.slice(0, random(data.length)),
    "with flipped bits": (data, random) => {
      const damaged = data.slice();
      // The condition draws a new number before each pass, so the count of flips varies: at least
      // one, because `random(8)` is never below 0, and at most eight.
      for (let i = 0; i <= random(8); i++) damaged[random(data.length)] ^= 1 << random(8);
      return damaged;
    },
    "with random bytes behind its start": (data, random) =>
      data.map((byte, i) => (i < 12 ? byte : random(256))),
  };

/** Asks for all that a file can tell; each answer may be an error. */
function readAll(data: Bytes): void {
  // Stands outside the `try` below: bytes that were accepted must give an image without an error.
  const image = EncodedImage.create(data);
  // Functions, so that one failing question does not keep the next from being asked.
  const questions: (() => unknown)[] = [
    () => image.getWidth(),
    () => image.getResolutionX(),
    () => image.getExifOrientation(),
    () => image.getCreationDate(),
  ];
  if (image instanceof JPEGImage) {
    questions.push(
      () => image.getSegments().join(),
      () => image.getSupport(),
      () => image.getQuality(),
      () => image.getJFIF(),
      () => image.getComments(),
      () => image.setExifOrientation(6).addComment("damaged"),
    );
  } else if (image instanceof PNGImage) {
    questions.push(
      () => image.getChunks().join(),
      () => image.getSupport(),
      () => image.getTexts(),
      () => image.getChromaticities(),
      () => image.setExifOrientation(6).addText("state", "damaged"),
    );
  }
  for (const question of questions) {
    try {
      question();
    } catch (error) {
      expect(error).toBeInstanceOf(Error);
      // A TypeError from a missing value is an Error too and would pass the line above; its
      // message gives it away.
      expect((error as Error).message).not.toMatch(/undefined|null|not a function/);
    }
  }
}

beforeEach(() => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

afterEach(() => {
  vi.restoreAllMocks();
});

it.each(
  Object.keys(DAMAGES).flatMap((damage) =>
    [camera, progressive, palette].map((url) => [url.replace(/^.*\//, ""), damage, url]),
  ),
)("%s %s is read to an end soon", async (_, damage, url) => {
  const data = await readSample(url);
  // Created before the loop, as a new generator in each round would repeat the same damage.
  const random = createRandom(1);
  for (let round = 0; round < ROUNDS; round++) {
    const damaged = DAMAGES[damage](data, random);
    if (!JPEGImage.accepts(damaged) && !PNGImage.accepts(damaged)) continue;
    const start = performance.now();
    readAll(damaged);
    expect(performance.now() - start).toBeLessThan(20_000);
  }
});
