import { describe, expect, it } from "vitest";
import { _iqa_convolve, KBND_SYMMETRIC, type Kernel, symmetricKernel } from "./convolve";
import { _iqa_decimate } from "./decimate";
import { defish } from "./defish";
import { grayscale } from "./grayscale";
import { meanPixelError } from "./meanPixelError";
import { iqa_ms_ssim } from "./msSSIM";
import { smallfry_metric } from "./smallfry";
import { g_gaussian_window, iqa_ssim } from "./ssim";

/** A picture with edges, slopes and some grain; `shift` makes another one that resembles it. */
function texture(width: number, height: number, shift = 0): Uint8Array {
  return Uint8Array.from({ length: width * height }, (_, i) => {
    const [x, y] = [i % width, Math.floor(i / width)];
    return 90 + 60 * Math.sin(x / 9) * Math.cos(y / 7) + ((x * 31 + y * 17) % 11) + (x & 1) * shift;
  });
}

const flat = (width: number, height: number, value: number) =>
  new Uint8Array(width * height).fill(value);

describe("SSIM", () => {
  const ssim = (a: Uint8Array, b: Uint8Array, w: number, h: number) =>
    iqa_ssim(a, b, w, h, w, false);

  it.each([
    [64, 48],
    [520, 400],
    [801, 770],
  ])("is 1 for equal images of %d by %d and falls with the difference", (w, h) => {
    const image = texture(w, h);
    expect(ssim(image, texture(w, h), w, h)).toBeCloseTo(1, 6);
    const near = ssim(image, texture(w, h, 4), w, h);
    const far = ssim(image, texture(w, h, 16), w, h);
    expect(near).toBeLessThan(1);
    expect(far).toBeLessThan(near);
  });

  it("compares flat images by their luminance alone", () => {
    const C1 = 2.55 ** 2;
    const expected = (2 * 100 * 140 + C1) / (100 ** 2 + 140 ** 2 + C1);
    expect(ssim(flat(20, 20, 100), flat(20, 20, 140), 20, 20)).toBeCloseTo(expected, 5);
  });

  it("has no value for an image smaller than its window", () => {
    expect(ssim(flat(3, 3, 9), flat(3, 3, 9), 3, 3)).toBeNaN();
  });

  it("gives the same with the parameters that it has by default", () => {
    const [a, b] = [texture(40, 40), texture(40, 40, 9)];
    const parameters = { K1: 0.01, K2: 0.03, L: 255, alpha: 1, beta: 1, gamma: 1 };
    expect(iqa_ssim(a, b, 40, 40, 40, false, parameters)).toBeCloseTo(ssim(a, b, 40, 40), 5);
  });
});

describe("MS-SSIM", () => {
  const image = texture(180, 176);

  it("is 1 for equal images and falls with the difference", () => {
    expect(iqa_ms_ssim(image, image, 180, 176, 180)).toBeCloseTo(1, 5);
    const near = iqa_ms_ssim(image, texture(180, 176, 8), 180, 176, 180);
    const far = iqa_ms_ssim(image, texture(180, 176, 40), 180, 176, 180);
    expect(near).toBeLessThan(1);
    expect(far).toBeLessThan(near);
  });

  it("is infinite below 176 pixels", () => {
    expect(iqa_ms_ssim(image, image, 175, 176, 180)).toBe(Number.POSITIVE_INFINITY);
  });
});

describe("SmallFry", () => {
  it("gives both weights for equal light images and only the second for dark ones", () => {
    const light = texture(40, 40);
    expect(smallfry_metric(light, light, 40, 40)).toBeCloseTo(115.722, 3);
    const dark = flat(40, 40, 100);
    expect(smallfry_metric(dark, dark, 40, 40)).toBeCloseTo(78.5328607296973, 10);
  });

  it("punishes steps at the edges of the 8-pixel blocks, also in the last row", () => {
    const image = flat(17, 17, 200);
    const withStepsAt = (offset: number) =>
      image.map((value, i) => value + ((((i % 17) + offset) >> 3) & 1) * 9);
    const blocky = smallfry_metric(image, withStepsAt(0), 17, 17);
    expect(blocky).toBeLessThan(smallfry_metric(image, withStepsAt(4), 17, 17) - 5);
  });
});

describe("the tools of the metrics", () => {
  it("turn colours into grey and ignore alpha", () => {
    const data = new Uint8ClampedArray([128, 128, 128, 0, 255, 255, 255, 255, 255, 0, 0, 9]);
    expect([...grayscale(new ImageData(data, 3, 1))]).toEqual([128, 255, 76]);
  });

  it("measure the mean pixel error", () => {
    expect(meanPixelError([1, 2, 3, 4], [1, 4, 0, 5], 2, 1, 2)).toBe(1.5);
  });

  it("have a Gaussian window with the published values", () => {
    expect(g_gaussian_window[60]).toBe(0.070762);
    expect(g_gaussian_window[0]).toBe(0.000001);
  });

  it("convolve only where the whole kernel lies inside, scaled by its sum", () => {
    const image = Float32Array.from([1, 2, 3, 4, 5, 6, 7, 8, 9]);
    const kernel: Kernel = { ...symmetricKernel([1, 0, 0, 3], 2), normalized: false };
    const sizes: number[] = [];
    _iqa_convolve(image, 3, 3, kernel, image, (...size) => sizes.push(...size));
    expect(sizes).toEqual([2, 2]);
    expect([...image.subarray(0, 4)]).toEqual([4, 5, 7, 8]);
  });

  it("decimate with a mirrored border and one sample more on odd sides", () => {
    const image = Array.from({ length: 81 }, (_, i) => i % 9);
    const box = symmetricKernel(new Array(9).fill(1 / 9), 3);
    const result = _iqa_decimate(image, 9, 9, 3, box);
    expect(result).toHaveLength(16);
    // Around column 0 lie the columns 0, 0 and 1; around column 9 the columns 8, 8 and 7.
    for (const [i, expected] of [1 / 3, 3, 6, 23 / 3].entries()) {
      expect(result[i]).toBeCloseTo(expected, 5);
    }
  });

  it("reflect positions outside the image into it", () => {
    const row = [5, 6, 7];
    expect(KBND_SYMMETRIC(row, 3, 1, -1, 0, 0)).toBe(5);
    expect(KBND_SYMMETRIC(row, 3, 1, 3, 0, 0)).toBe(7);
  });

  it("defish towards the middle and leave the centre and a strength of nearly 0 in place", () => {
    const width = 9;
    const input = Uint8Array.from({ length: 81 }, (_, i) => (i % width) * 20);
    const output = new Uint8ClampedArray(81);
    defish(input, output, width, 9, 1, 3, 1);
    // The exact centre of an odd side lies half a sample beyond its middle one.
    expect(output[40]).toBe(90);
    expect(output[36]).toBeGreaterThan(10);
    defish(input, output, width, 9, 1, 1e-6, 1);
    expect([...output.subarray(0, 9)]).toEqual([10, 30, 50, 70, 90, 110, 130, 150, 160]);
  });
});
