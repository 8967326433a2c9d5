/*
 * Checks how an image node asks its loader for an image, what it draws before and after the
 * answer, and how it reports loading and failure. The test loader leaves each request open until
 * the test finishes it with an image or an error. Drawing a picture of the scene or preloading it
 * is what makes the node ask, so the tests do one of these first and finish the load afterwards.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import { ImageLoader } from "@/imagecache/ImageLoader";
import { createCanvasContext2D, loadImage } from "@/zirca/graphics";
import { createScene, Picture } from "../testing/scene";
import { ImageNode } from "./ImageNode";

/** Loads images when the test says so. */
class TestLoader extends ImageLoader<string> {
  private resolve!: (image: DrawableImage | Promise<never>) => void;
  cachedImage: CachedImage | null = null;

  getImageId(source: string): string {
    return source;
  }

  getSizes(): number[] {
    return [];
  }

  loadFinalImage(_source: string, _size: number, cachedImage: CachedImage): Promise<DrawableImage> {
    // Set in the same call as the resolver below, so once this is not null the request can also be
    // answered.
    this.cachedImage = cachedImage;
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  async finish(image: DrawableImage | Error): Promise<void> {
    // The request may come later than the drawing that caused it, so this waits until it has been
    // made.
    await expect.poll(() => this.cachedImage).not.toBeNull();
    // Resolving with a rejected promise makes the request fail, so one stored function serves both
    // outcomes.
    this.resolve(image instanceof Error ? Promise.reject(image) : image);
    // The wait lets the cached image settle before the test goes on. Its failure is swallowed
    // here, since the tests look for it at the node or the scene.
    await this.cachedImage!.getPromise().catch(() => {});
  }
}

let loader: TestLoader;

beforeEach(() => {
  loader = new TestLoader();
});

function redCanvas(size: number): HTMLCanvasElement {
  const context = createCanvasContext2D(size, size);
  context.fillStyle = "red";
  context.fillRect(0, 0, size, size);
  return context.canvas;
}

describe("an image node", () => {
  // The size asked for is the longer side in final pixels: 200 × 2 × 1.5 = 600, and 200 × 0.5 × 1
  // = 100. Mirroring with -2 must not make it negative.
  it.each([
    [2, 1.5, 600],
    [-2, 1.5, 600],
    [0.5, 1, 100],
  ])("scaled by %d asks at the image scale %d for the size %d", async (scale, imageScale, size) => {
    const node = new ImageNode(200, 100, loader, "a");
    node.scale(scale, Math.abs(scale));
    const scene = createScene(node);
    scene.setImageScale(imageScale);
    new Picture(scene);
    await loader.finish(redCanvas(1));
    expect(loader.cachedImage?.getSize()).toBe(size);
  });

  it("goes on until its image is there, and fills its size with it", async () => {
    const node = new ImageNode(20, 10, loader, "a");
    const loading = vi.fn();
    node.onLoading.connect(loading);
    const scene = createScene(node);
    expect(new Picture(scene).finished).toBe(false);
    await loader.finish(redCanvas(3));
    const picture = new Picture(scene);
    expect(picture.finished).toBe(true);
    // The node is centred on the origin and 10 high, so row -5 is its first and row -6 lies just
    // outside.
    expect([picture.at(-10, -5), picture.at(-10, -6)]).toEqual(["255 0 0 255", "0 0 0 0"]);
    expect(loading).toHaveBeenCalledExactlyOnceWith(false);
  });

  it("shows a failure, and tells of it", async () => {
    const node = new ImageNode(20, 20, loader, "a");
    const failed = vi.fn();
    node.onError.connect(failed);
    const scene = createScene(node);
    const preloaded = scene.preload(40, 40);
    await loader.finish(new Error("no such picture"));
    await expect(preloaded).rejects.toThrow("no such picture");
    const picture = new Picture(scene);
    expect(picture.finished).toBe(true);
    expect(picture.at(5, 0)).toBe("255 204 204 255");
    // Something is drawn over the pale red here, so a failure is more than a plain area.
    expect(picture.at(5, 5)).not.toBe("255 204 204 255");
    expect(failed).toHaveBeenCalledExactlyOnceWith("no such picture");

    node.setSource("b");
    // Forgetting the first request makes finish wait for the one for the new source.
    loader.cachedImage = null;
    new Picture(scene);
    await loader.finish(redCanvas(1));
    // The first picture asks for the new image; this one is drawn once it is there, and by then
    // the error has been withdrawn.
    new Picture(scene);
    expect(failed).toHaveBeenLastCalledWith(null);
  });

  it("without an area or a source asks for nothing", () => {
    const scene = createScene(new ImageNode(0, 100, loader, "a"), new ImageNode(9, 9, loader));
    expect(new Picture(scene).finished).toBe(true);
    expect(loader.cachedImage).toBeNull();
  });

  it("leaves a vector image as large as it was", async () => {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="2" height="2"><circle r="1" cx="1" cy="1"/></svg>`;
    const image = await loadImage(`data:image/svg+xml,${encodeURIComponent(svg)}`);
    const node = new ImageNode(4, 4, loader, "a").setResizeImage(true);
    // The node now covers -20 to 20 on both axes, so the circle touches the middle of the top edge
    // and leaves the corners empty.
    node.scale(10);
    const scene = createScene(node);
    new Picture(scene);
    await loader.finish(image);
    const picture = new Picture(scene);
    // A picture of two by two pixels would be grey all over.
    expect([picture.at(0, -19), picture.at(-19, -19)]).toEqual(["0 0 0 255", "0 0 0 0"]);
    // Drawing it larger must not alter the loaded image itself.
    expect(image.width).toBe(2);
  });
});
