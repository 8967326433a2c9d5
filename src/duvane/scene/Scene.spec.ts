/*
 * Draws scenes as test pictures, without a SceneElement, and checks what a scene does for its
 * owner: when it asks for a frame, which layers it draws, how long it holds images and canvases,
 * and how it preloads. Nodes get their own draw, preload or drawAll to steer or record a run. The
 * clock is tested apart, on fake timers, so that its figures are exact.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ImageCache } from "@/imagecache/ImageCache";
import { createCanvasContext2D } from "@/zirca/graphics";
import { Box, createScene, Picture } from "../testing/scene";
import { Scene } from "./Scene";
import { SceneNode } from "./SceneNode";
import { Time } from "./Time";

describe("a scene", () => {
  it("asks for one frame, and says when it is drawn", async () => {
    const scene = createScene();
    const requested = vi.fn();
    scene.onInvalidate.connect(requested);
    const drawn = scene.invalidate();
    expect(scene.invalidate()).toBe(drawn);
    expect(requested).toHaveBeenCalledExactlyOnceWith(scene);
    expect(scene.isValid()).toBe(false);

    new Picture(scene);
    expect(scene.isValid()).toBe(true);
    expect(await drawn).toBe(scene);
  });

  it("draws the layers that are both used and visible, from the lowest up", () => {
    const node = new Box("red", 1);
    node.setLayers(4);
    const scene = createScene(node);
    const passes: number[] = [];
    const { drawAll } = SceneNode.prototype;
    // Set on the root node alone, so passes gets one entry for each call that the scene makes
    // itself. The fourth argument is the layer.
    scene.getRootNode().drawAll = function (...args) {
      passes.push(args[3]);
      return drawAll.apply(this, args);
    };
    new Picture(scene);
    scene.hideLayers(1);
    new Picture(scene);
    scene.showLayers(3);
    // Layer 2 is visible, but nothing is on it: 5 & ~4 leaves just the pass for layer 1.
    scene.hideLayers(4);
    new Picture(scene);
    expect(passes).toEqual([1, 4, 4, 1]);
  });

  it("keeps its images until a frame is finished", () => {
    const parent = new ImageCache();
    const scene = new Scene(parent);
    const node = new SceneNode();
    scene.getRootNode().appendChild(node);
    // This puts the image in the parent cache too, which still has it after the scene has cleared
    // its own.
    scene.getImageCache().create("a", 1);
    node.draw = () => false;
    new Picture(scene);
    expect(scene.getImageCache().isEmpty()).toBe(false);
    node.draw = () => true;
    new Picture(scene);
    expect(scene.getImageCache().isEmpty()).toBe(true);
    expect(parent.isEmpty()).toBe(false);
  });
});

describe("preloading", () => {
  it("raises the first failure once everything has settled", async () => {
    const [first, second, third] = [new SceneNode(), new SceneNode(), new SceneNode()];
    second.hide();
    first.appendChild(second);
    const scene = createScene(first, third);
    const log: string[] = [];
    const settle = async (name: string, ms: number, isFailure: boolean) => {
      await new Promise((resolve) => setTimeout(resolve, ms));
      log.push(name);
      if (isFailure) throw new Error(name);
    };
    first.preload = (_transform, _cache, promises) => void promises.push(settle("first", 5, false));
    second.preload = (_transform, _cache, promises) =>
      void promises.push(settle("second", 10, true));
    third.preload = (_transform, _cache, promises) => void promises.push(settle("third", 0, true));
    // third fails first, after 0 ms, but failures are searched in the order of the promises, where
    // second comes earlier. second is hidden, so hidden nodes are preloaded as well.
    await expect(scene.preload()).rejects.toThrow("second");
    expect(log).toEqual(["third", "first", "second"]);
  });

  it("places the nodes before and after, when it knows the size", async () => {
    const scene = createScene();
    const update = vi.spyOn(scene.getRootNode(), "update");
    await scene.preload(0, 0);
    expect(update).not.toHaveBeenCalled();
    await scene.preload(800, 600);
    expect(update.mock.calls.map(([, ...size]) => size)).toEqual([
      [800, 600],
      [800, 600],
    ]);
  });
});

describe("the clock", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it("counts the frames of each full second", () => {
    const time = new Time();
    // The first three steps make 1000 ms, so the rate becomes 3 at the third. 999 ms more leave it
    // there, and the last 1 ms completes a second with 2 frames.
    const rates = [400, 400, 200, 999, 1].map((ms) => {
      vi.advanceTimersByTime(ms);
      time.update();
      return time.getFPS();
    });
    expect(rates).toEqual([0, 0, 3, 3, 2]);
    expect(time.getDiff()).toBe(1);
    expect(time.getNow() - time.getStart()).toBe(2000);
  });
});

it("reuses the canvases of groups, and gives them up when there are none", () => {
  const groups = [1, 2, 3].map(() => {
    const [group, child] = [new SceneNode(), new Box("red", 10)];
    child.setCompositeOperation("source-atop");
    group.appendChild(child);
    return group;
  });
  const scene = createScene(...groups);
  const created = vi.spyOn(document, "createElement");
  const context = createCanvasContext2D(40, 40);
  // The canvas of the context itself must not count.
  created.mockClear();
  for (let i = 0; i < 3; i++) new Picture(scene, 40, context);
  expect(created).toHaveBeenCalledTimes(1);
  // Nine group drawings have shared one canvas. A frame without groups lets it go, so the next
  // group has to create a second.
  scene.getRootNode().clear();
  new Picture(scene, 40, context);
  scene.getRootNode().appendChild(groups[0]);
  new Picture(scene, 40, context);
  expect(created).toHaveBeenCalledTimes(2);
  created.mockRestore();
});
