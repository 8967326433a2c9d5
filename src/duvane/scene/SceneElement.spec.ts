/*
 * Puts a SceneElement of 200 by 100 pixels into the page's corner and checks it through pixels,
 * draw calls and the events that nodes receive. Tests of the canvas change a scene, wait for
 * animation frames and read colours back. Tests of input send mouse and touch input and poll for
 * the outcome, because events may arrive after the sending has completed. Scene coordinates start
 * at the canvas's centre, pixel and page coordinates at its corner.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { ImageLoader } from "@/imagecache/ImageLoader";
import {
  type Finger,
  type MouseOptions,
  type MouseType,
  sendMouse,
  sendTouch,
  type TouchType,
} from "@/zirca-ui/testing/input";
import { Path } from "../geometry/Path";
import { ImageNode } from "../shape/ImageNode";
import { Box, createScene } from "../testing/scene";
import { ClipNode } from "./ClipNode";
import type { ScenePointerEvent, SceneTransformEvent } from "./events";
import { Layer } from "./Layer";
import { Scene } from "./Scene";
import { SceneElement } from "./SceneElement";
import type { SceneNode } from "./SceneNode";

let element: SceneElement;
/**
 * The tests count on a redraw that was requested earlier being done when this resolves.
 */
const frame = () => new Promise(requestAnimationFrame);

beforeEach(() => {
  document.body.style.margin = "0";
  element = new SceneElement();
  // Added to the text, since assigning cssText afresh would drop the touch-action that the
  // constructor has set.
  element.getStyle().cssText += "display: block; width: 200px; height: 100px";
  // Also takes away what an earlier test has left on the page, such as the tall paragraph of the
  // touch test.
  document.body.replaceChildren(element.valueOf());
});

afterEach(() => {
  if (!element.isDestroyed()) element.destroy();
});

async function show(...nodes: SceneNode[]): Promise<Scene> {
  const scene = createScene(...nodes);
  element.setScene(scene);
  await frame();
  return scene;
}

describe("the canvas of a scene", () => {
  const colorAt = (x: number, y: number) =>
    element.valueOf().getContext("2d")!.getImageData(x, y, 1, 1).data.join(" ");

  it("has the scene's origin at its centre and follows its changes", async () => {
    const box = new Box("red", 20);
    await show(box);
    // The centre is at pixel 100, so the box covers 90 to 110. Moved by -20 it covers 70 to 90,
    // and the two samples swap.
    expect([colorAt(91, 50), colorAt(89, 50)]).toEqual(["255 0 0 255", "0 0 0 0"]);
    box.translate(-20, 0);
    await frame();
    expect([colorAt(91, 50), colorAt(89, 50)]).toEqual(["0 0 0 0", "255 0 0 255"]);
  });

  it("is drawn only when something changes, and every frame while something runs", async () => {
    const box = new Box("red", 20);
    const scene = await show(box);
    const drawn = vi.spyOn(scene, "draw");
    await frame();
    await frame();
    expect(drawn).not.toHaveBeenCalled();
    const animation = { update: () => {} };
    box.addAnimation(animation);
    for (let i = 0; i < 3; i++) await frame();
    expect(drawn).toHaveBeenCalledTimes(3);
    box.removeAnimation(animation);
    await frame();
    await frame();
    // The third draw still found the animation and asked for another frame. That fourth one
    // finishes, and nothing asks for a fifth.
    expect(drawn).toHaveBeenCalledTimes(4);
  });

  it("asks again for an image that has failed once the connection may be back", async () => {
    const image = Object.assign(document.createElement("canvas"), { width: 1, height: 1 });
    image.getContext("2d")!.fillRect(0, 0, 1, 1);
    const load = vi.fn().mockRejectedValue(new Error("offline"));
    class TestLoader extends ImageLoader<string> {
      getImageId = (source: string) => source;
      getSizes = () => [];
      loadFinalImage = load;
    }
    const scene = new Scene();
    scene.getRootNode().appendChild(new ImageNode(40, 40, new TestLoader(), "a"));
    element.setScene(scene);
    const countLoads = async () => {
      for (let i = 0; i < 3; i++) await frame();
      return load.mock.calls.length;
    };
    // Six frames, but one load: the failure is remembered, not tried again in each frame. retry()
    // then makes the element drop it from the scene's cache and draw again.
    expect([await countLoads(), await countLoads()]).toEqual([1, 1]);
    GlobalImageCache.getInstance().retry();
    expect(await countLoads()).toBe(2);
    load.mockResolvedValue(image);
    GlobalImageCache.getInstance().retry();
    expect(await countLoads()).toBe(3);
    expect(colorAt(100, 50)).toBe("0 0 0 255");
  });

  it("keeps its last picture without a scene", async () => {
    const scene = await show(new Box("red", 20));
    element.setScene(null);
    expect(scene.onInvalidate.isEmpty()).toBe(true);
    await frame();
    // Without a scene, redraw returns before it clears the canvas.
    expect(colorAt(100, 50)).toBe("255 0 0 255");
  });

  it("lets go of its scene when it is destroyed", async () => {
    const scene = await show(new Box("red", 20));
    // Leaves a frame requested, which must come to nothing after destroy().
    scene.invalidate();
    element.destroy();
    const drawn = vi.spyOn(scene, "draw");
    await frame();
    expect(drawn).not.toHaveBeenCalled();
    expect(scene.onInvalidate.isEmpty()).toBe(true);
  });

  it("draws on after a node has failed once", async () => {
    const box = new Box("red", 20);
    const scene = await show(box);
    const { draw } = box;
    box.draw = () => {
      throw new Error("broken");
    };
    scene.invalidate();
    // The context is restored even when drawing throws. Otherwise the next frame would move the
    // origin by another (100, 50), to the canvas's corner, and pixel 80, 50 would stay empty.
    expect(() => element.redraw()).toThrow("broken");
    box.draw = draw;
    box.translate(-20, 0);
    await frame();
    expect(colorAt(80, 50)).toBe("255 0 0 255");
  });
});

describe("real input", () => {
  // In scene coordinates, whose origin is the canvas's centre.
  const touch = (type: TouchType, ...fingers: readonly Finger[]) =>
    sendTouch(type, ...fingers.map(([id, x, y]): Finger => [id, x + 100, y + 50]));
  const mouse = (type: MouseType, x: number, y: number, options?: MouseOptions) =>
    sendMouse(type, x + 100, y + 50, options);

  const click = async (x: number, y: number) => {
    await mouse("mousePressed", x, y);
    await mouse("mouseReleased", x, y);
  };

  const describePosition = (event: ScenePointerEvent) => {
    const { x, y } = event.getNodePosition();
    return `${event.getNode()} ${Math.round(x)},${Math.round(y)}`;
  };

  it("reaches the nodes under the pointer, through turned, scaled and clipped parents", async () => {
    const log: string[] = [];
    const [below, parent, child] = [
      new Box("below", 80),
      new Box("parent", 4),
      new Box("child", 20),
    ];
    const clip = new ClipNode(new Path(-10, -10, 20, 10));
    parent.translate(40, 0);
    parent.rotate(Math.PI / 2);
    parent.scale(2);
    parent.appendChild(clip);
    clip.appendChild(child);
    for (const node of [below, child]) {
      node.onTap.connect((tap) => {
        log.push(describePosition(tap));
        if (node === child) tap.stopPropagation();
      });
    }
    await show(below, parent);
    // The parent maps its point (u, v) to (40 - 2v, 2u) in the scene. So (50, 10) is (5, -5) for
    // the child, and (35, 10) is (5, 2.5): within the child's box, but outside the clip, which
    // ends at v = 0.
    await click(50, 10);
    await click(35, 10);
    await expect.poll(() => log).toEqual(["child 5,-5", "below 35,10"]);
  });

  it("is offered from the highest layer down, until a node stops it", async () => {
    const log: string[] = [];
    const [hud, page] = [new Box("hud", 20), new Box("page", 40)];
    // A node on two layers is offered the press once for each. hud comes before page, its later
    // sibling, because layers count first.
    hud.setLayers(Layer.HUD | Layer.GUIDE);
    const scene = await show(hud, page);
    for (const node of [scene.getRootNode(), hud, page]) {
      node.onPointerDown.connect((down) => {
        log.push(`${node} down`);
        down.onPointerUp.connect(() => log.push(`${node} up`));
        down.onPointerCancel.connect(() => log.push(`${node} cancel`));
        // page takes the release for itself, so the root node, which comes last, gets a cancel in
        // its place.
        if (node === page) down.onPointerUp.connect((up) => up.stopPropagation());
      });
    }
    await click(0, 0);
    await expect.poll(() => log).toHaveLength(8);
    expect(log).toEqual([
      ...["hud down", "hud down", "page down", "Scene Node down"],
      ...["hud up", "hud up", "page up", "Scene Node cancel"],
    ]);

    log.length = 0;
    // Ends the offer at hud's first layer, so its second layer, page and the root node get
    // nothing.
    hud.onPointerDown.connect((down) => down.stopPropagation());
    await click(0, 0);
    await expect.poll(() => log).toEqual(["hud down", "hud up"]);
  });

  it("of one finger, then of two, moves a node with them", async () => {
    const log: string[] = [];
    const box = new Box("box", 100);
    const toText = (step: SceneTransformEvent) => {
      const { m00, dx, dy } = step.getTransformation(box.getParent()!);
      return `${m00.toFixed(1)} ${Math.round(dx)},${Math.round(dy)}`;
    };
    box.onTransformStart.connect((start) => {
      log.push(`start ${start.isPinch() ? "pinch" : "pan"}`);
      start.onTransform.connect((step) => log.push(toText(step)));
      start.onTransformEnd.connect(() => log.push("end"));
    });
    await show(box);
    // High enough that the browser would rather scroll.
    document.body.append(Object.assign(document.createElement("p"), { style: "height: 5000px" }));

    // Each change in the number of fingers ends one gesture and starts another, measured from
    // where the fingers are then.
    await touch("touchStart", [1, 0, 0]);
    await touch("touchMove", [1, 0, 30]);
    await touch("touchStart", [1, 0, 30], [2, 20, 30]);
    // The distance grows from 20 to 40, a scale of 2, while finger 1 stays at (0, 30). That takes
    // a dy of -30, as 30 * 2 - 30 = 30.
    await touch("touchMove", [1, 0, 30], [2, 40, 30]);
    await touch("touchEnd", [1, 0, 30]);
    await touch("touchMove", [2, 40, 40]);
    await touch("touchEnd");
    await expect
      .poll(() => log)
      .toEqual([
        ...["start pan", "1.0 0,30", "end"],
        ...["start pinch", "2.0 0,-30", "end"],
        ...["start pan", "1.0 0,10", "end"],
      ]);
    // The page is tall enough to scroll, but touch-action is none on the canvas.
    expect(scrollY).toBe(0);
  });

  it("of the wheel zooms about the pointer", async () => {
    const log: string[] = [];
    const box = new Box("box", 100);
    box.onTransformStart.connect((start) => {
      start.onTransform.connect((step) => {
        const { m00, dx, dy } = step.getTransformation();
        log.push([m00, dx, dy].map((entry) => entry.toFixed(1)).join(" "));
      });
    });
    await show(box);
    await mouse("mouseWheel", 20, 10, { deltaX: 0, deltaY: -120 });
    await mouse("mouseWheel", 20, 10, { deltaX: 0, deltaY: 120 });
    // The point (20, 10) stays in place: 20 * 1.1 - 2 = 20 and 10 * 1.1 - 1 = 10. At 0.9 the
    // offsets are 2 and 1.
    await expect.poll(() => log).toEqual(["1.1 -2.0 -1.0", "0.9 2.0 1.0"]);
  });

  it("of the mouse shows the cursor of what can be seen", async () => {
    const [top, below] = [new Box("top", 20), new Box("below", 40)];
    top.setCursor("move");
    top.setLayers(Layer.HUD);
    below.setCursor("pointer");
    const scene = await show(below, top);
    await mouse("mouseMoved", 0, 0);
    await expect.poll(() => element.getCursor()).toBe("move");
    scene.hideLayers(Layer.HUD);
    // The mouse hasn't moved; the redraw after hideLayers looks the cursor up again at its last
    // position.
    await expect.poll(() => element.getCursor()).toBe("pointer");
    await touch("touchStart", [1, 0, 0]);
    await touch("touchEnd");
    // The touch has made the element forget the mouse, but a press doesn't look the cursor up
    // again. A redraw does.
    scene.invalidate();
    await expect.poll(() => element.getCursor()).toBe("");
  });
});
