/*
 * Dispatches synthetic browser events on a scene's canvas and checks which taps, double taps,
 * holds and transforms the node under them reports. Each test gets a fresh element with a single
 * box in its scene, and handlers connected to the box's signals record what arrives. The limits
 * are pinned from both sides, with one value that just passes and one that just fails.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Box, createScene } from "../testing/scene";
import { SceneElement } from "./SceneElement";

let element: SceneElement;
let node: Box;

beforeEach(() => {
  // With no margin, the client coordinates of an event are also its coordinates on the canvas.
  document.body.style.margin = "0";
  element = new SceneElement();
  document.body.replaceChildren(element.valueOf());
  node = new Box("red", 200);
  element.setScene(createScene(node));
  element.update();
});

afterEach(() => {
  // The clock is restored here and not in the hold test, so that a failed expectation there cannot
  // leave later tests with a frozen one.
  element.destroy();
  vi.useRealTimers();
});

interface Press {
  readonly x?: number;
  readonly time?: number;
  readonly id?: number;
  readonly isPrimary?: boolean;
  readonly size?: number;
}

/** A pointer event at a time of our own, since gestures are a matter of time. */
function pointer(type: string, press: Press = {}): void {
  const { x = 0, time = 0, id = 1, isPrimary = true, size = 1 } = press;
  const event = new PointerEvent(type, {
    bubbles: true,
    clientX: 150 + x,
    clientY: 75,
    isPrimary,
    pointerId: id,
    pointerType: "mouse",
    width: size,
    height: size,
  });
  // The timeStamp of an event is read-only and cannot be given to its constructor, so an own
  // property hides the inherited one.
  Object.defineProperty(event, "timeStamp", { value: time });
  element.valueOf().dispatchEvent(event);
}

// The size of the contact widens the allowance: 6 pixels are too far at size 1, while 24.5 still
// pass at size 20. The time limit excludes 400 ms itself.
it.each<[string, Press, Press, number]>([
  ["short and in place", {}, { x: 5, time: 399 }, 1],
  ["too far", {}, { x: 6 }, 0],
  ["as far with a finger", { size: 20 }, { x: 24.5, size: 20 }, 1],
  ["too long", {}, { time: 400 }, 0],
  ["of a second pointer", { isPrimary: false }, { isPrimary: false }, 0],
])("a press %s is a tap or none", (_, down, up, count) => {
  const taps = vi.fn();
  node.onTap.connect(taps);
  pointer("pointerdown", down);
  pointer("pointerup", up);
  expect(taps).toHaveBeenCalledTimes(count);
});

// A tap that comes too late for a pair opens the next one: 501 misses the tap at 0 but pairs with
// 900. A tap that completed a pair opens none, so 200 finds no partner in 100.
it.each<[string, Press[], number[]]>([
  ["within 500 ms", [{}, { time: 500 }], [500]],
  ["a little later", [{}, { time: 501 }, { time: 900 }], [900]],
  ["too far apart", [{}, { x: 7 }], []],
  ["three times", [{}, { time: 100 }, { time: 200 }], [100]],
])("double taps %s", (_, taps, expected) => {
  const times: number[] = [];
  node.onDoubleTap.connect((event) => times.push(event.getTimeStamp()));
  for (const tap of taps) {
    pointer("pointerdown", tap);
    pointer("pointerup", tap);
  }
  expect(times).toEqual(expected);
});

it.each<[string, () => void, number]>([
  ["moves a little", () => pointer("pointermove", { x: 6 }), 1],
  ["strays", () => pointer("pointermove", { x: 7 }), 0],
  ["is released", () => pointer("pointerup"), 0],
  ["is cancelled", () => pointer("pointercancel"), 0],
])("a press that %s is a hold or none", (_, act, count) => {
  // The fake clock must be in place before the press, because the press itself sets the timer of
  // the hold.
  vi.useFakeTimers();
  const holds = vi.fn();
  node.onHold.connect(holds);
  pointer("pointerdown");
  act();
  vi.advanceTimersByTime(400);
  expect(holds).toHaveBeenCalledTimes(count);
  pointer("pointerup");
});

describe("a transform", () => {
  it("takes no third finger, and no wheel meanwhile", () => {
    const starts: number[] = [];
    node.onTransformStart.connect((start) => starts.push(start.getNumPointers()));
    const wheel = () => {
      const event = new WheelEvent("wheel", { clientX: 150, clientY: 75, cancelable: true });
      element.valueOf().dispatchEvent(event);
    };
    for (const id of [1, 2, 3]) pointer("pointerdown", { id });
    wheel();
    expect(starts).toEqual([1, 2]);
    // Finger 3 was never taken in, so its release changes nothing. Releasing 1 leaves 2 alone,
    // which starts a transform of one pointer, and releasing 2 starts none.
    for (const id of [3, 1, 2]) pointer("pointerup", { id });
    expect(starts).toEqual([1, 2, 1]);
    wheel();
    expect(starts).toEqual([1, 2, 1, 1]);
  });

  it("leaves no connection when nobody listens", () => {
    const handler = vi.fn();
    const signals = [node.onTap, node.onDoubleTap, node.onHold, node.onTransformStart];
    for (const signal of signals) signal.connect(handler);
    for (const signal of signals) signal.disconnect(handler);
    expect(node.onPointerDown.isEmpty() && node.onWheel.isEmpty()).toBe(true);
  });
});
