import { describe, expect, it, vi } from "vitest";
import { Config } from "@/zirca/Config";
import type { DrawableImage } from "./CachedImage";
import { ImageCache } from "./ImageCache";
import { ImageLoader } from "./ImageLoader";
import { UrlImageLoader } from "./UrlImageLoader";

interface Source {
  id: string;
}

const image = () => document.createElement("canvas");

interface Load {
  resolve(image: DrawableImage): void;
  reject(reason: unknown): void;
}

class TestLoader extends ImageLoader<Source> {
  readonly finals: Load[] = [];
  alternate = async (): Promise<DrawableImage | null> => null;

  getImageId(source: Source): string {
    return source.id;
  }

  getSizes(): number[] {
    return [256, 1024];
  }

  override loadAlternateImage(): Promise<DrawableImage | null> {
    return this.alternate();
  }

  loadFinalImage(): Promise<DrawableImage> {
    return new Promise((resolve, reject) => this.finals.push({ resolve, reject }));
  }

  /** The oldest load that waits for its end. */
  async next(): Promise<Load> {
    await expect.poll(() => this.finals).not.toHaveLength(0);
    return this.finals.shift()!;
  }

  async finish(result = image()): Promise<void> {
    (await this.next()).resolve(result);
  }
}

describe("a loader", () => {
  it.each([
    [100, 256],
    [300, 1024],
    [5000, 1024],
  ])("offers the size %d as %d", (size, expected) => {
    expect(new TestLoader().normalizeSize(size, { id: "a" })).toBe(expected);
  });

  it("loads an image once for all who ask for it", async () => {
    const loader = new TestLoader();
    const cache = new ImageCache();
    const cachedImage = loader.loadImage({ id: "a" }, 200, cache);
    expect(loader.loadImage({ id: "a" }, 250, cache)).toBe(cachedImage);
    const final = image();
    await loader.finish(final);
    expect(await cachedImage.getPromise()).toBe(final);
    expect(loader.finals).toHaveLength(0);
  });

  it("shows another size at once, and no preview then", async () => {
    const loader = new TestLoader();
    const cache = new ImageCache();
    const large = loader.loadImage({ id: "a" }, 1024, cache);
    await loader.finish();
    await large.getPromise();

    loader.alternate = vi.fn();
    const small = loader.loadImage({ id: "a" }, 256, cache);
    expect(small.getImage()).toBe(large.getImage());
    expect(small.isFinal()).toBe(false);
    await loader.finish();
    expect(await small.getPromise()).not.toBe(large.getImage());
    expect(loader.alternate).not.toHaveBeenCalled();
  });

  it.each([
    ["a plain source", { id: "a" }],
    ["a source that is copied for the load", { id: "a", clone: () => ({ id: "a" }) }],
  ])("shows what %s was before it changed", async (_, source: Source) => {
    const loader = new TestLoader();
    const cache = new ImageCache();
    const before = loader.loadImage(source, 256, cache);
    await loader.finish();
    await before.getPromise();
    source.id = "b";
    expect(loader.loadImage(source, 256, cache).getImage()).toBe(before.getImage());
  });

  it("goes on when the preview fails", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const loader = new TestLoader();
    const failure = new Error("no preview");
    loader.alternate = () => Promise.reject(failure);
    const cachedImage = loader.loadImage({ id: "a" }, 256, new ImageCache());
    await loader.finish();
    expect(await cachedImage.getPromise()).toBeDefined();
    const message = "Unable to load alternate image, continuing with final image: a";
    expect(warn).toHaveBeenCalledWith(message, failure);
    warn.mockRestore();
  });

  it.each([
    ["its message", new Error("gone"), "gone"],
    ["a general text when it has no message", new Error(), "Unable to load image"],
    ["a general text when it is no error", "cancelled", "Unable to load image"],
  ])("reports a failure with %s", async (_, failure, expected) => {
    const loader = new TestLoader();
    const failed = vi.fn();
    loader.onError.connect(failed);
    const cachedImage = loader.loadImage({ id: "a" }, 256, new ImageCache());
    (await loader.next()).reject(failure);
    await expect(cachedImage.getPromise()).rejects.toThrow(expected);
    expect(failed).toHaveBeenCalledExactlyOnceWith(cachedImage);
  });
});

describe("the URL loader", () => {
  const createSource = (width: number, height: number, ...thumbs: number[]) => ({
    getUrl: () => "original",
    getThumbUrls: () => Object.fromEntries(thumbs.map((size) => [size, `thumb ${size}`])),
    getWidth: () => width,
    getHeight: () => height,
  });

  it.each([
    ["a thumbnail when the original is too large", [3000, 2000, 256, 1024], 2000, "thumb 1024"],
    ["the original when it is the next size", [1600, 1200, 256, 1024], 1200, "original"],
    ["the original in place of a thumbnail of its size", [900, 1024, 256, 1024], 999, "original"],
    ["the original when there is nothing else", [3000, 2000], 100, "original"],
  ] as const)("takes %s", (_, [width, height, ...thumbs], size, expected) => {
    const source = createSource(width, height, ...thumbs);
    expect(new UrlImageLoader().getBestImageUrl(source, size)).toBe(expected);
  });

  it("takes any original without a limit", () => {
    const config = new Config("imagecache");
    config.setString("maxImageSize", "0");
    expect(new UrlImageLoader().getSizes(createSource(9000, 10, 256))).toEqual([256, 9000]);
    config.setString("maxImageSize", null);
  });

  it("loads the image of its URL", async () => {
    const url = image().toDataURL();
    const source = { ...createSource(300, 150), getUrl: () => url };
    const cachedImage = new UrlImageLoader().loadImage(source, 100, new ImageCache());
    expect(await cachedImage.getPromise()).toMatchObject({ naturalWidth: 300, src: url });
  });
});
