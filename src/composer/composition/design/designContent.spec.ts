/*
 * Checks how stickers, backgrounds and frames are read from records and written back, and which
 * sizes frames allow their elements. Most cases build an object with fromJSON from a small record,
 * then compare a URL, a written record or a number. Local factories fill in the parts of a record
 * that a case doesn't care about. The one setting that is changed gets reset when its test ends.
 */
import { describe, expect, it, onTestFinished } from "vitest";
import { Config } from "@/zirca/Config";
import { Dimension } from "@/zirca/math/Dimension";
import {
  addPicture,
  createBackgroundImage,
  createSheet,
  createSlicedFrame,
} from "../../testing/designs";
import { Background } from "../background/Background";
import { ImageBackground } from "../background/ImageBackground";
import { Frame } from "../frame/Frame";
import { UniformFrame, type UniformFrameJSON } from "../frame/UniformFrame";
import { Sticker, type StickerJSON } from "./Sticker";

const sticker = (more: Partial<StickerJSON> = {}) =>
  Sticker.fromJSON(
    {
      id: "a",
      type: "Sticker",
      locales: [],
      url: "a.png",
      previewUrl: "{SIZE}/a.png",
      originalSize: { width: 300, height: 200 },
      ...more,
    },
    "https://host/content/all.json",
  );

describe("a sticker", () => {
  it.each([
    [{}, 64, "64/a.png"],
    [{}, 300, "512/a.png"],
    [{}, 5000, "2048/a.png"],
    [{ previewUrl: "small.png" }, 300, "small.png"],
    [{ mimeType: "image/svg+xml" }, 300, "a.png"],
  ])("%j, stored and read again, at %d pixels loads %s", (more, size, path) => {
    // The second reading gets no base URI, so it passes only if toJSON has written absolute URLs.
    // A size between two previews takes the larger, 300 becoming 512, and 5000 stops at 2048.
    const reopened = Sticker.fromJSON(sticker(more).toJSON());
    expect(reopened.getImageUrl(size)).toBe(`https://host/content/${path}`);
  });

  it("goes to print from its original", () => {
    const config = new Config("picture").setBoolean("production", true);
    // Runs even when the expectation fails, so the production setting can't leak into later tests.
    onTestFinished(() => void config.setBoolean("production", null));
    expect(sticker().getImageUrl(64)).toBe("https://host/content/a.png");
  });

  // An empty list means every locale. The range "de" takes in the narrower "de_DE", but a sticker
  // for plain "de" doesn't meet the range "de-DE".
  it.each([
    [[], "en", true],
    [["de_DE", "fr"], "de", true],
    [["de"], "de-DE", false],
  ])("for %j is offered in %s: %s", (locales, range, isOffered) => {
    expect(sticker({ locales }).hasLocale(range)).toBe(isOffered);
  });
});

describe("a background", () => {
  it("of a bare gradient record runs from black down to white", () => {
    expect(Background.fromJSON({ type: "gradient" }).toJSON()).toEqual({
      type: "gradient",
      startColor: "rgb(0%,0%,0%)",
      endColor: "rgb(100%,100%,100%)",
      direction: 8,
    });
  });

  it("stored by id needs the design content", () => {
    const background = new ImageBackground(createBackgroundImage());
    const json = background.toJSON({ referenceById: true });
    const content = { getBackground: createBackgroundImage };
    expect(Background.fromJSON(json, null, content).equals(background)).toBe(true);
    expect(() => Background.fromJSON(json)).toThrow("design elements must be given");
  });

  it("of an unknown type is refused", () => {
    expect(() => Background.fromJSON({ type: "pattern" })).toThrow(
      "Unknown background type: pattern",
    );
  });
});

describe("frames", () => {
  const element = () => addPicture(createSheet(200, 300), [100, 100, 90, 60]);
  const uniform = (more: Partial<UniformFrameJSON>) =>
    UniformFrame.fromJSON({
      id: "u",
      type: "UniformFrame",
      locales: [],
      uniformFrameResources: [{ originalSize: { width: 300, height: 200 }, padding: 0 }],
      ...more,
    });
  const distorted = { allowDistortion: true, distortionLimit: 0.1 };

  it("that are sliced go with the page's size and the frame scale", () => {
    const framed = element().setFrame(createSlicedFrame());
    framed.setFrameScale(2);
    // Half of the 40 that frame scale 1 would give, since the frame scale is a divisor.
    expect(createSlicedFrame().getMinWidth(framed)).toBeCloseTo(20);
    expect(createSlicedFrame().getEffectivePadding(framed).getTop()).toBeCloseTo(2.5);
  });

  it.each([
    [1, undefined],
    [3, 3],
    [5, undefined],
  ])("write an initial scale of %d back as %s", (initialScale, written) => {
    // Uniform frame records have no initialScale, so the first entry gives the destructuring a key
    // that exists for both kinds. Reading drops 1, and 5 is the default, so neither is written.
    const { initialScale: result } = {
      initialScale: undefined,
      ...Frame.fromJSON({ ...createSlicedFrame().toJSON(), initialScale }).toJSON(),
    };
    expect(result).toBe(written);
  });

  // The resource's ratio is 1.5. A square of 100 keeps its area of 10000, so its width becomes
  // sqrt(10000 * 1.5) = 122.474, or sqrt(10000 * 1.35) = 116.19 when a tenth of distortion is
  // allowed.
  it.each([
    [{}, 100, 100, 122.474],
    [{ allowAutoRotation: true }, 100, 150, 100],
    [distorted, 100, 100, 116.19],
    [{ allowDistortion: true, distortionLimit: 0 }, 100, 100, 100],
  ])("that are uniform with %j give %d by %d a width of %d", (more, width, height, valid) => {
    const size = uniform(more).getValidSize(new Dimension(width, height));
    expect(size.getWidth()).toBeCloseTo(valid);
    expect(size.getArea()).toBeCloseTo(width * height);
  });

  it("that are uniform limit resizing", () => {
    const frame = uniform(distorted);
    // At height 50 the undistorted width is 75. The valid width ends at 75 / 0.9, the maximum is
    // 75 * 1.1 and the minimum 75 * 0.9.
    expect(frame.getValidWidth(element(), 100, 50)).toBeCloseTo(83.333);
    expect(frame.getMaxWidth(element(), 50)).toBeCloseTo(82.5);
    expect(frame.getMinWidth(element(), 50)).toBeCloseTo(67.5);
    expect(frame.getMinHeight(element(), 150)).toBeCloseTo(90);
    // Height 1 gives a width of 1.35, which is below the required 5, so no candidate is left.
    expect(frame.getMinWidth(element(), 1, 5)).toBe(Number.POSITIVE_INFINITY);
  });
});
