/*
 * Tests the quality search of `compressJPEG` and `recompressJPEG`, and `compareImage`, without a
 * real codec. The `search` helper plays encoder and decoder: a candidate carries its quality in
 * its bytes, and decodes to the original's grey or to a much darker one. The tests then check
 * which qualities were tried, in what order, and what came out.
 */
import { describe, expect, it, vi } from "vitest";
import type { Bytes } from "../Bytes";
import { ComparisonMethod } from "./ComparisonMethod";
import { compareImage } from "./compareImage";
import {
  type CompressOptions,
  type CompressProgress,
  compressJPEG,
  recompressJPEG,
} from "./compressJPEG";

const SIZE = 16;

/**
 * Fills all four channels with the value, alpha too.
 */
function gray(value: number, size = SIZE): ImageData {
  return new ImageData(new Uint8ClampedArray(size * size * 4).fill(value), size, size);
}

/**
 * Runs a search in which a candidate equals the original from the quality `good` on. A candidate is
 * one byte with its quality, in as many bytes as `getSize` says.
 */
async function search(
  good: number,
  options: CompressOptions = {},
  getSize: (quality: number) => number = (quality) => quality,
) {
  const tried: number[] = [];
  const finals: boolean[] = [];
  const result = await compressJPEG(
    gray(200),
    async (candidate: Bytes) => gray(candidate[0] >= good ? 200 : 90),
    async (_image, share, final) => {
      // Undoes the division by 100, whose result may be off by a rounding error.
      const quality = Math.round(share * 100);
      tried.push(quality);
      finals.push(final);
      return new Uint8Array(getSize(quality)).fill(quality);
    },
    options,
  );
  // The first byte of the result tells which candidate was returned.
  return { tried, finals, quality: result ? result[0] : null };
}

describe("the search for the lowest good quality", () => {
  // With bounds 60 and 99 the first try is 79, the middle 79.5 cut off. When good from 85 on, 79
  // fails and the range is 80 to 99, 89 passes and it is 80 to 88, then 84 and 86 leave just 85.
  it.each([
    ["never good enough", 101, [79, 89, 94, 97, 98, 99]],
    ["always good enough", 0, [79, 69, 64, 61, 60]],
    ["good enough from 85 on", 85, [79, 89, 84, 86, 85]],
  ])("gives the last candidate when %s", async (_, good, tried) => {
    // Candidates have at most 99 bytes here, so their size doesn't end the search.
    const found = await search(good, { originalSize: 1000 });
    expect(found.tried).toEqual(tried);
    expect(found.quality).toBe(tried.at(-1));
    // The first `final` is also the last call, whether the attempts ran out or the bounds met.
    expect(found.finals.indexOf(true)).toBe(tried.length - 1);
  });

  it("searches the other way round for the pixel error", async () => {
    const options = { method: ComparisonMethod.MPE };
    // A bad copy has an error far above the target and a good one has 0, so the same qualities are
    // tried as with `SSIM`.
    expect((await search(85, options)).tried).toEqual([79, 89, 84, 86, 85]);
  });

  // Candidates have as many bytes as their quality, so the one at 94 is the first to reach a file
  // of 94 bytes.
  it.each<[string, CompressOptions, number[]]>([
    ["a bad candidate is no smaller than the file", { originalSize: 94 }, [79, 89, 94]],
    ["there are no attempts", { attempts: 0 }, []],
    ["the image is too small to be compared", { method: ComparisonMethod.MS_SSIM }, [79]],
  ])("ends with nothing when %s", async (_, options, tried) => {
    expect(await search(101, options)).toMatchObject({ quality: null, tried });
  });

  it("ends with nothing when the last candidate is no smaller than the file", async () => {
    // Good candidates may be too large along the way, since a lower quality could still be
    // smaller. Size counts against them at the last one.
    const found = await search(0, { originalSize: 50 }, () => 50);
    expect(found).toMatchObject({ quality: null, tried: [79, 69, 64, 61, 60] });
  });

  it("knows the size of a file that it gets as bytes", async () => {
    const recompress = (size: number) =>
      recompressJPEG(
        new Uint8Array(size),
        async () => gray(200),
        async () => new Uint8Array(50),
      );
    // The source's length stands in for `originalSize`: 50 bytes beat 51, but an equal size is
    // refused.
    expect(await recompress(51)).toHaveLength(50);
    expect(await recompress(50)).toBeNull();
  });

  it("encodes once when the bounds meet", async () => {
    const options = { jpegMin: 70, jpegMax: 70 };
    // Even a bad candidate is returned, as no original size is known to hold it against.
    expect(await search(101, options)).toMatchObject({ quality: 70, tried: [70] });
  });

  it("refuses impossible options before it encodes", async () => {
    const encode = vi.fn();
    // Typed as `object` to let values outside the enums through to the checks at run time.
    const run = (options: object) => compressJPEG(gray(1), async () => gray(1), encode, options);
    await expect(run({ jpegMin: 90, jpegMax: 80 })).rejects.toThrow(
      "Maximum JPEG quality must not be smaller than minimum JPEG quality!",
    );
    await expect(run({ method: 9 })).rejects.toThrow("Unknown comparison method: 9");
    await expect(run({ preset: 7 })).rejects.toThrow(
      "Unknown quality preset '7' for comparison method 'SSIM'",
    );
    expect(encode).not.toHaveBeenCalled();
  });

  it("reports the start and each attempt with the bounds that it had", async () => {
    const reports: CompressProgress[] = [];
    await search(85, { onProgress: (progress) => reports.push(progress) });
    // A report comes before the bounds move, so 79 still shows 60 to 99. The attempts drop from 2
    // to 0 because the bounds have met at 85.
    expect(reports.map((r) => [r.attemptsLeft, r.quality, r.minQuality, r.maxQuality])).toEqual([
      [6, 0, 60, 99],
      [5, 79, 60, 99],
      [4, 89, 80, 99],
      [3, 84, 80, 88],
      [2, 86, 85, 88],
      [0, 85, 85, 85],
    ]);
  });
});

describe("the comparison of two images", () => {
  const decode = async (source: ImageData) => source;

  it("measures the second against the first", async () => {
    const error = compareImage(gray(10), gray(14), decode, ComparisonMethod.MPE);
    // Each pixel differs by 14 - 10, so the mean is 4.
    expect(await error).toBe(4);
  });

  it("refuses different sizes", async () => {
    const comparison = compareImage(gray(1), gray(1, 8), decode, ComparisonMethod.SSIM);
    await expect(comparison).rejects.toThrow("Images have different size");
  });
});
