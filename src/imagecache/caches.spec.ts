import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CancelToken } from "@/zirca/async";
import { CachedImage } from "./CachedImage";
import { GlobalImageCache } from "./GlobalImageCache";
import { ImageCache } from "./ImageCache";
import { LimitedImageCache } from "./LimitedImageCache";

const MINUTE = 60_000;

function canvas(width: number, height = width): HTMLCanvasElement {
  return Object.assign(document.createElement("canvas"), { width, height });
}

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

describe("a cached image", () => {
  it("counts the room that it will need, then that of its final image", () => {
    const image = new CachedImage("a", 256);
    expect(image.getByteSize()).toBe(256 * 256 * 4);
    image.ready(canvas(10));
    expect(image.getByteSize()).toBe(256 * 256 * 4);
    image.finalize(canvas(200, 150));
    expect(image.getByteSize()).toBe(120000);
  });

  it("completes with the final image, not with a stand-by one", async () => {
    const image = new CachedImage("a", 1);
    const resolved = vi.fn();
    const promise = image.getPromise().then(resolved);
    image.ready(canvas(1));
    await Promise.resolve();
    expect(resolved).not.toHaveBeenCalled();
    const final = canvas(2);
    image.finalize(final);
    await promise;
    expect(resolved).toHaveBeenCalledWith(final);
    expect(await image.getPromise()).toBe(final);
  });

  it("completes also when it was canceled and its load ended all the same", async () => {
    const image = new CachedImage("a", 1);
    image.cancel();
    const promise = image.getPromise();
    image.ready(canvas(1)).abort("too late");
    await expect(promise).rejects.toMatchObject({ name: "CachedImageError", message: "too late" });
    await expect(image.getPromise()).rejects.toThrow("too late");
  });

  it("is canceled only when the last one who waits gives up", async () => {
    const image = new CachedImage("a", 1);
    const stop = vi.fn();
    image.setLoadingCancel(stop);
    const [first, second] = [CancelToken.source(), CancelToken.source()];
    const waiting = [image.getPromise(first.token), image.getPromise(second.token)];

    first.cancel("enough");
    await expect(waiting[0]).rejects.toMatchObject({ message: "enough" });
    expect(stop).not.toHaveBeenCalled();
    second.cancel();
    await expect(waiting[1]).rejects.toBeDefined();
    expect(stop).toHaveBeenCalledOnce();
    expect(image.isCanceled()).toBe(true);
  });

  it("refuses to go back from its end", () => {
    const final = new CachedImage("a", 1).finalize(canvas(1));
    expect(() => final.ready(canvas(1))).toThrow("Can't mark finalized image as ready");
    expect(() => final.finalize(canvas(1))).toThrow("Can't finalize already finalized image");
    expect(() => final.abort("x")).toThrow("Can't abort finalized image");
    const failed = new CachedImage("a", 1).abort("x");
    expect(() => failed.ready(canvas(1))).toThrow("Can't mark aborted image as ready");
    expect(() => failed.finalize(canvas(1))).toThrow("Can't finalize aborted image");
    expect(() => failed.abort("x")).toThrow("Can't abort already aborted image");
    expect(() => failed.getImage()).toThrow("No image loaded yet");
  });
});

describe("a cache with a parent", () => {
  it("shares the parent's images and creates new ones there", () => {
    const parent = new ImageCache();
    const child = new ImageCache(parent);
    const image = parent.create("a", 1);
    expect(child.get("a", 1)).toBe(image);
    const created = child.create("b", 2);
    expect(parent.get("b", 2)).toBe(created);
  });

  it("keeps what it found when the parent forgets it", () => {
    const parent = new ImageCache();
    const child = new ImageCache(parent);
    const image = child.create("a", 1);
    parent.clear();
    expect(child.get("a", 1)).toBe(image);
  });

  it("replaces a canceled image, and refuses a second one for the same key", () => {
    const cache = new ImageCache();
    const canceled = cache.create("a", 1).cancel();
    expect(cache.get("a", 1)).toBeNull();
    expect(cache.create("a", 1)).not.toBe(canceled);
    expect(() => cache.create("a", 1)).toThrow("Cached image already present");
  });

  it("holds nothing while disabled", () => {
    const cache = new ImageCache().setEnabled(false);
    expect(cache.create("a", 1).getId()).toBe("a");
    expect(cache.isEmpty()).toBe(true);
  });
});

describe("a limited cache", () => {
  const create = (cache: ImageCache, ...ids: string[]) =>
    ids.map((id) => cache.create(id, 1).finalize(canvas(10)));
  const held = (cache: ImageCache, ...ids: string[]) =>
    ids.filter((id) => cache.get(id, 1) !== null).join("");

  it("forgets the least recently used images when it needs room", () => {
    const cache = new LimitedImageCache(1200);
    create(cache, "a", "b", "c");
    cache.get("a", 1);
    create(cache, "d");
    expect(held(cache, "a", "b", "c", "d")).toBe("acd");
    expect(cache.toString()).toBe(
      [
        "Estimated memory usage: 1200 / 1200 (100.00 %)",
        "Number of images: 3",
        "Freed images: 1 (400)",
        "Expired images: 0 (0)",
      ].join("\n"),
    );
  });

  it("knows its size when images grow, fail and go", () => {
    const cache = new LimitedImageCache(1e6);
    const image = cache.create("a", 10);
    expect(cache.getSize()).toBe(400);
    image.ready(canvas(20));
    expect(cache.getSize()).toBe(1600);
    cache.create("b", 10).abort("broken");
    cache.removeErrors();
    expect(cache.getSize()).toBe(1600);
    cache.remove(0);
    expect(cache.getSize()).toBe(0);
    image.finalize(canvas(30));
    expect(cache.getSize()).toBe(0);
  });

  it("forgets what nobody uses for 15 minutes, and failures after 30 seconds", () => {
    const cache = new LimitedImageCache(1e6);
    create(cache, "a", "b");
    cache.create("x", 1).abort("broken");
    vi.advanceTimersByTime(MINUTE);
    expect(held(cache, "x", "b")).toBe("b");
    vi.advanceTimersByTime(14 * MINUTE);
    expect(cache.getSize()).toBe(800);
    vi.advanceTimersByTime(MINUTE);
    expect(cache.getSize()).toBe(400);
    vi.advanceTimersByTime(MINUTE);
    expect(cache.isEmpty()).toBe(true);
    expect(vi.getTimerCount()).toBe(0);
    create(cache, "c");
    expect(vi.getTimerCount()).toBe(1);
    cache.clear();
    expect(vi.getTimerCount()).toBe(0);
  });

  it("does not move a failed image when it is found", () => {
    const cache = new LimitedImageCache(1200);
    cache.create("x", 10).abort("broken");
    create(cache, "a", "b");
    expect(cache.get("x", 10)).not.toBeNull();
    create(cache, "c");
    expect(cache.get("x", 10)).toBeNull();
    expect(held(cache, "a", "b", "c")).toBe("abc");
  });
});

it("the global cache tells of images that fail, but not of those that nobody wants any more", () => {
  const cache = GlobalImageCache.getInstance();
  const noteFailure = vi.fn();
  cache.onFailure.connect(noteFailure);
  cache.create("unwanted", 10).cancel().abort("Canceled");
  expect(noteFailure).not.toHaveBeenCalled();
  const failed = cache.create("failed", 10).abort("Gone");
  expect(noteFailure).toHaveBeenCalledOnce();
  expect(cache.get("failed", 10)).toBe(failed);
  cache.retry();
  expect(cache.get("failed", 10)).toBeNull();
});

it("there is one global cache of 256 MiB", () => {
  const cache = GlobalImageCache.getInstance();
  expect(GlobalImageCache.getInstance()).toBe(cache);
  expect(cache.getMaxSize()).toBe(268435456);
});
