/*
 * Plays transitions on a node under a fake clock and compares what the node has after each frame
 * with values worked out by hand. The helper adds the transition to the node, advances the clock
 * and draws a picture for each step, then reads the node. The easings are checked as plain
 * functions, without a scene.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { createScene, Picture } from "../testing/scene";
import { easings } from "./easings";
import { SceneNode } from "./SceneNode";
import { OpacityTransition, TransformTransition, type Transition } from "./transitions";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** What a node looks like in frames after these times. */
function play<T>(node: SceneNode, transition: Transition, times: number[], read: () => T): T[] {
  const scene = createScene(node);
  node.addAnimation(transition);
  // Each number is a step from the frame before, so 0, 125, 125, 125 gives frames at 0, 125, 250
  // and 375 ms.
  return times.map((ms) => {
    vi.advanceTimersByTime(ms);
    new Picture(scene);
    return read();
  });
}

describe("an opacity transition", () => {
  it.each([
    ["from what the node has", 0.8, new OpacityTransition(250), [0.8, 0.4, 0, 0]],
    ["up from a faint node", 0.2, new OpacityTransition(250), [0.2, 0.6, 1, 1]],
    ["after a delay", 1, new OpacityTransition(250).setDelay(125), [1, 1, 0.5, 0]],
    ["beyond the range", 1, new OpacityTransition(250, () => 2), [0, 0, 0, 0]],
    ["at once", 1, new OpacityTransition(0), [0, 0, 0, 0]],
    [
      "between given values",
      1,
      new OpacityTransition(250).setFromValue(-1).setToValue(0.5),
      [0, 0.25, 0.5, 0.5],
    ],
  ])("%s", (_, opacity, transition, expected) => {
    const node = new SceneNode();
    node.setOpacity(opacity);
    const values = play(node, transition, [0, 125, 125, 125], () => node.getOpacity());
    // Rounding removes the floating-point noise of the interpolation before the exact comparison.
    expect(values.map((value) => Number(value.toFixed(5)))).toEqual(expected);
  });

  it("is over once, and does not hold up the others", () => {
    const node = new SceneNode();
    const done = vi.fn();
    const [short, long] = [
      new OpacityTransition(100),
      new TransformTransition(ImmutableAffineTransform.createScale(2), 200),
    ];
    short.setOnDone(done);
    node.addAnimation(short);
    const scales = play(node, long, [0, 100, 100, 100], () => node.getTransform().m00);
    // The frame at 100 ms removes the short transition from the node's animations, and the long
    // one must still get its turn in it: halfway from 1 to 2 is 1.5.
    expect(scales).toEqual([1, 1.5, 2, 2]);
    expect(done).toHaveBeenCalledExactlyOnceWith(short);
    expect(node.getAnimations()).toEqual([]);
  });
});

it("easings begin at 0, end at 1 and pass the middle without a jump", () => {
  for (const [name, easing] of Object.entries(easings)) {
    expect(easing(0), name).toBeCloseTo(0);
    expect(easing(1), name).toBeCloseTo(1);
    if (name.startsWith("easeInOut")) {
      expect(easing(0.5), name).toBeCloseTo(0.5);
      // The two halves mirror each other about the middle, so values equally far from both ends
      // add up to 1.
      expect(easing(0.2) + easing(0.8), name).toBeCloseTo(1);
    }
  }
});
