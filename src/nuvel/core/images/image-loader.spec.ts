/*
 * Checks the image loader together with the plain and the limited image cache. The loader tests
 * use a subclass whose loads are mocks, so each test decides how the alternate and the final image
 * arrive, and getPromise waits for the outcome. The cache tests create images directly and read
 * their order, which runs from the least to the most recently used. Those of the limited cache
 * need fake timers, because expiry depends on both the clock and a scheduled check.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "../async/cancelable-promise";
import { loadRetry } from "../async/load-retry";
import { CachedImageError } from "../errors";
import type { DecodedImage } from "./cached-image";
import { ImageCache } from "./image-cache";
import { ImageLoader } from "./image-loader";
import { LimitedImageCache } from "./limited-image-cache";

function picture(width: number, height = width): HTMLCanvasElement {
  return Object.assign(document.createElement("canvas"), { width, height });
}

/** A loader whose loads end when the test says so. */
class TestLoader extends ImageLoader<string> {
  readonly final = vi.fn((size: number) => Promise.resolve<DecodedImage>(picture(size)));
  readonly priorities: number[] = [];
  readonly alternate = vi.fn(() => Promise.resolve<DecodedImage | null>(null));
  protected override getImageId(source: string): string {
    return source;
  }
  /**
   * Here 100 and 200 both become 256 and share a cache entry, while 1000 becomes 1024 and is an
   * image of its own.
   */
  protected override normalizeSize(size: number): number {
    return size <= 256 ? 256 : 1024;
  }
  protected override loadAlternateImage() {
    return this.alternate();
  }
  protected override loadFinalImage(
    _: string,
    size: number,
    priority: number,
  ): PromiseLike<DecodedImage> {
    this.priorities.push(priority);
    return this.final(size);
  }
}

/**
 * A timer runs after the pending promise callbacks, so awaiting this lets chains of already
 * settled promises run to their end.
 */
const tick = () => new Promise((resolve) => setTimeout(resolve));

describe("an image loader", () => {
  let cache: ImageCache;
  let loader: TestLoader;
  beforeEach(() => {
    cache = new ImageCache();
    loader = new TestLoader();
  });

  it("loads an image once for all sizes that mean the same", async () => {
    const image = loader.loadImage("a", 100, cache);
    expect(loader.loadImage("a", 200, cache)).toBe(image);
    expect([image.isLoading(), image.isReady()]).toEqual([true, false]);
    expect(await image.getPromise()).toBe(image.getImage());
    expect(image.isFinal()).toBe(true);
    expect(loader.final).toHaveBeenCalledOnce();
  });

  it("shows the alternate image first, then the final one", async () => {
    const [preview, final] = [picture(10), picture(256)];
    loader.alternate.mockResolvedValue(preview);
    loader.final.mockResolvedValue(final);
    const shown: (DecodedImage | null)[] = [];
    const image = loader.loadImage("a", 100, cache);
    image.onUpdate().add(() => shown.push(image.getImage()));
    await image.getPromise();
    expect(shown).toEqual([preview, final]);
  });

  it("lets another size stand in instead of loading an alternate", async () => {
    const small = await loader.loadImage("a", 100, cache).getPromise();
    const large = loader.loadImage("a", 1000, cache);
    // The finished 256 version is set before loadImage returns, so the large image can be drawn at
    // once although it isn't final.
    expect([large.getImage(), large.isFinal()]).toEqual([small, false]);
    expect(((await large.getPromise()) as HTMLCanvasElement).width).toBe(1024);
    expect(loader.alternate).toHaveBeenCalledOnce();
  });

  it("loads with the priority that the caller then sets, also behind a stand-in", async () => {
    for (const size of [100, 1000]) {
      const image = loader.loadImage("a", size, cache);
      image.setPriority(size);
      await image.getPromise();
    }
    expect(loader.priorities).toEqual([100, 1000]);
  });

  it("goes on without an alternate that fails", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    loader.alternate.mockRejectedValue(new Error("no preview"));
    const image = loader.loadImage("a", 100, cache);
    await image.getPromise();
    expect(warn.mock.calls[0]![0]).toBe(
      "Unable to load alternate image, continuing with final image: a",
    );
    warn.mockRestore();
  });

  it("keeps the error of a final image that fails", async () => {
    // Throws at once instead of returning a rejected promise; the loader must turn both into the
    // same kind of error.
    loader.final.mockImplementation(() => {
      throw new Error("gone");
    });
    const image = loader.loadImage("a", 100, cache);
    for (const promise of [image.getPromise(), image.getPromise()]) {
      await expect(promise).rejects.toThrow(CachedImageError);
      await expect(promise).rejects.toThrow("gone");
    }
    expect([image.isError(), image.getError()]).toEqual([true, "gone"]);
  });

  it("stops when the last one who waits gives up, and loads anew when asked again", async () => {
    const noteFailure = vi.spyOn(loadRetry, "noteFailure");
    const stop = vi.fn((confirm: () => void) => confirm());
    loader.final.mockReturnValueOnce(new CancelablePromise<DecodedImage>(() => stop));
    const image = loader.loadImage("a", 100, cache);
    const [first, second] = [image.getPromise(), image.getPromise()];
    // Lets the empty alternate pass, so that the final load is the one in progress when the
    // waiters give up.
    await tick();
    // The second waiter's listener is still on the image, so cancelling the first leaves the load
    // running.
    expect(await first.cancel()).toBe(true);
    expect(stop).not.toHaveBeenCalled();
    await second.cancel();
    await tick();
    expect(stop).toHaveBeenCalledOnce();
    expect(noteFailure).not.toHaveBeenCalled();
    const again = loader.loadImage("a", 100, cache);
    // The cache still held the canceled image and drops it on this request, which makes way for a
    // new one.
    expect(again).not.toBe(image);
    expect(await again.getPromise()).toBe(again.getImage());
  });
});

describe("a cache with a parent", () => {
  it("shares its images and leaves them there", () => {
    const parent = new ImageCache();
    const child = new ImageCache(parent);
    const image = child.create("a", 10);
    expect(parent.get("a", 10)).toBe(image);
    child.clear();
    expect([child.isEmpty(), parent.isEmpty()]).toEqual([true, false]);
    expect(child.get("a", 10)).toBe(image);
  });

  it("tells it of every use", () => {
    const parent = new ImageCache();
    const child = new ImageCache(parent);
    child.create("a", 10);
    parent.create("b", 10);
    // Moves the image to the end in the parent too; otherwise a, created first, would stay in
    // front of b.
    child.get("a", 10);
    expect(parent.getImages().map((image) => image.getId())).toEqual(["b", "a"]);
  });
});

describe("a limited cache", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());
  const bytes = (size: number) => 4 * size * size;

  it("drops what was not used for longest to make room", () => {
    const cache = new LimitedImageCache(bytes(10) * 3);
    cache.create("a", 10);
    cache.create("b", 10);
    cache.create("c", 10);
    // Makes b the least recently used. Three images of 400 bytes fill the limit of 1200, so d
    // pushes out b alone.
    cache.get("a", 10);
    cache.create("d", 10);
    const ids = () => cache.getImages().map((image) => image.getId());
    expect(ids()).toEqual(["c", "a", "d"]);
    // Its 40000 bytes exceed the limit even in an empty cache: the other three go, and it is kept
    // all the same. With b, that makes 4 freed images of 400 bytes.
    cache.create("huge", 100);
    expect(ids()).toEqual(["huge"]);
    expect(cache.toString()).toBe(
      "Estimated memory usage: 39.1 kB / 1.2 kB (3333.33 %)\nNumber of images: 1\n" +
        "Freed images: 4 (1600)\nExpired images: 0 (0)",
    );
  });

  it("forgets failed images soon and others later, then rests", () => {
    const cache = new LimitedImageCache(1e9, 300_000, 30_000);
    cache.create("good", 10).setFinalImage(picture(10));
    cache.create("bad", 10).setError("gone");
    // However often somebody asks for them, also through a cache of his own.
    for (let seconds = 0; seconds < 50; seconds += 10) {
      // Five steps reach 50 seconds. The failed image is past its 30 by then but stays until the
      // check at 60, and asking for it doesn't renew its time.
      vi.advanceTimersByTime(10_000);
      expect(cache.get("bad", 10)?.isError()).toBe(true);
      expect(new ImageCache(cache).get("bad", 10)?.isError()).toBe(true);
    }
    vi.advanceTimersByTime(10_000);
    expect(cache.getImages().map((image) => image.getId())).toEqual(["good"]);
    // At 300 seconds the good image is exactly at its limit and stays; the check at 360 drops it
    // and, with the cache empty, schedules no other.
    vi.advanceTimersByTime(400_000);
    expect(cache.isEmpty()).toBe(true);
    expect(vi.getTimerCount()).toBe(0);
  });
});
