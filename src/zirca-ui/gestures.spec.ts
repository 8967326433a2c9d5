/*
 * Checks how raw pointer, wheel and touch input becomes taps, double taps, holds, wheel deltas and
 * pinches. Most tests send synthetic pointer events to a child of one shared element and let them
 * bubble up, with times set by hand or by fake timers, so that each limit can be tested exactly.
 * The wheel and pinch tests build their event objects directly. The last group sends input through
 * the browser instead, which covers the path from device event to signal.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Signal } from "@/zirca/Signal";
import { Element } from "./Element";
import { PinchContext, PinchEvent, WheelEvent } from "./gestures";
import { PointerEvent } from "./PointerEvent";
import { type MouseOptions, type MouseType, sendMouse, sendTouch } from "./testing/input";

let element: Element;

beforeEach(() => {
  document.body.style.margin = "0";
  // The size matters to the wheel test, where a page is 300 by 200 pixels. Without touch-action:
  // none the browser could take a touch for panning or zooming and cancel its pointer events.
  document.body.innerHTML =
    "<div style='width: 300px; height: 200px; touch-action: none'><b>inner</b></div>";
  element = Element.from(document.body.firstElementChild as HTMLElement);
});

afterEach(() => element.destroy());

interface Press {
  readonly x?: number;
  readonly time?: number;
  readonly isPrimary?: boolean;
}

/** A pointer event at a time of our own, since gestures are a matter of time. */
function pointer(type: string, { x = 0, time = 0, isPrimary = true }: Press = {}): void {
  // With a contact of 1 by 1 the tap radius is 5 + 1 = 6 pixels, on which the distances in the
  // tables below rest.
  const event = new globalThis.PointerEvent(type, {
    bubbles: true,
    clientX: x,
    isPrimary,
    pointerId: 77,
    pointerType: "mouse",
    width: 1,
    height: 1,
  });
  // An event's timeStamp is read-only and set by the browser; an own property on the object hides
  // it.
  Object.defineProperty(event, "timeStamp", { value: time });
  element.valueOf().firstElementChild!.dispatchEvent(event);
}

/**
 * Down and up share place and time, so the press itself is within both limits of a tap.
 */
function tap(press: Press = {}): void {
  pointer("pointerdown", press);
  pointer("pointerup", press);
}

describe("a tap", () => {
  // Both limits are exclusive: 5 pixels and 399 ms still make a tap, 6 pixels or 400 ms don't. A
  // pointer that isn't primary is dropped at its pointerdown.
  it.each<[string, Press, Press, number]>([
    ["short and in place", {}, { x: 5, time: 399 }, 1],
    ["too far", {}, { x: 6, time: 10 }, 0],
    ["too long", {}, { time: 400 }, 0],
    ["of a second pointer", { isPrimary: false }, { isPrimary: false }, 0],
  ])("%s", (_, down, up, count) => {
    const taps = vi.fn();
    element.onTap.connect(taps);
    pointer("pointerdown", down);
    pointer("pointerup", up);
    expect(taps).toHaveBeenCalledTimes(count);
  });

  it("is over when it is cancelled", () => {
    const taps = vi.fn();
    element.onTap.connect(taps);
    pointer("pointerdown");
    pointer("pointercancel");
    // This release comes after the press has ended, so it must not be paired with the earlier
    // pointerdown.
    pointer("pointerup");
    expect(taps).not.toHaveBeenCalled();
  });

  it("can be kept from the elements around", () => {
    const outerTaps = vi.fn();
    element.onTap.connect(outerTaps);
    const inner = element.querySelector("b")!;
    // The recognizer of the outer element looks at isPropagationStopped on the release, so a stop
    // made on the inner tap has to show there too.
    inner.onTap.connect((event) => event.stopPropagation());
    tap();
    // The shared afterEach calls destroy on the outer element only.
    inner.destroy();
    expect(outerTaps).not.toHaveBeenCalled();
  });
});

// Here the limits are inclusive, 500 ms and 6 pixels. A tap that comes too late becomes the first
// of a new pair: 501 fails against 0, then 900 is 399 ms after 501 and counts. A recognized pair
// is used up, so the third of three quick taps starts over instead of making a second double tap.
it.each<[string, Press[], number[]]>([
  ["within 500 ms", [{}, { time: 500 }], [500]],
  ["a little later", [{}, { time: 501 }, { time: 900 }], [900]],
  ["at the edge of the radius", [{}, { x: 6 }], [0]],
  ["too far apart", [{}, { x: 7 }], []],
  ["three times", [{}, { time: 100 }, { time: 200 }], [100]],
])("double taps %s", (_, taps, expected) => {
  const times: number[] = [];
  element.onDoubleTap.connect((event) => times.push(event.getTimeStamp()));
  taps.forEach(tap);
  expect(times).toEqual(expected);
});

describe("a hold", () => {
  const stray = (...places: number[]) => {
    for (const x of places) pointer("pointermove", { x });
  };

  // Fake timers have to be in place before the pointerdown, as that is when the hold's timeout is
  // set.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // A move of exactly 6 pixels is still in place, while 7 clears the timeout for good: coming back
  // to 0 doesn't start it again.
  it.each<[string, () => void, number]>([
    ["moves a little", () => stray(6), 1],
    ["strays and returns", () => stray(7, 0), 0],
    ["is released", () => pointer("pointerup"), 0],
    ["is cancelled", () => pointer("pointercancel"), 0],
  ])("that %s", (_, act, count) => {
    const holds = vi.fn();
    element.onHold.connect(holds);
    pointer("pointerdown");
    act();
    // One millisecond short of the 400 ms delay nothing may have fired; the next step completes
    // it.
    vi.advanceTimersByTime(399);
    expect(holds).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(holds).toHaveBeenCalledTimes(count);
    pointer("pointerup");
  });

  it("can be kept from the elements around", () => {
    const holds = vi.fn();
    // The recognizer reads the stopped flag when the timeout fires, not at the pointerdown, so the
    // order in which the handlers run doesn't matter.
    element.onPointerDown.connect((down) => down.stopPropagation());
    element.onHold.connect(holds);
    pointer("pointerdown");
    vi.advanceTimersByTime(400);
    pointer("pointerup");
    expect(holds).not.toHaveBeenCalled();
  });
});

describe("the wheel", () => {
  const deltasOf = (event: object) => {
    // Built from a plain object rather than dispatched, so that legacy fields can be given without
    // the modern ones.
    const wheel = new WheelEvent(element, event as Event);
    return [wheel.getDeltaX(), wheel.getDeltaY(), wheel.getDeltaZ(), wheel.getDelta()];
  };

  // Fractions are cut towards zero, a line counts 18 pixels and a page the size of the element.
  // Legacy deltas have the opposite sign, and -7 gives as many pixels as 120. The single delta is
  // the one of larger size; in both ties, -5 with 5 and 54 with -54, it is the positive one.
  it.each([
    ["pixels", { deltaMode: 0, deltaX: 2.7, deltaY: -5.2, deltaZ: 0 }, [2, -5, 0, -5]],
    ["lines", { deltaMode: 1, deltaX: 0, deltaY: 3, deltaZ: 0 }, [0, 54, 0, 54]],
    ["pages", { deltaMode: 2, deltaX: 1, deltaY: -1, deltaZ: 0 }, [300, -200, 0, 300]],
    ["a tie", { deltaMode: 0, deltaX: -5, deltaY: 5, deltaZ: 0 }, [-5, 5, 0, 5]],
    ["one legacy delta", { wheelDelta: 120 }, [0, -54, 0, -54]],
    ["legacy deltas", { wheelDeltaX: -7, wheelDeltaY: 120 }, [54, -54, 0, 54]],
  ])("in %s", (_, event, expected) => {
    // Adding 0 turns -0 into 0, which toEqual would tell apart.
    expect(deltasOf(event).map((delta) => delta + 0)).toEqual(expected);
  });
});

describe("a pinch", () => {
  const at = (x: number, y: number) =>
    new PointerEvent(element, new MouseEvent("x", { clientX: x, clientY: y }));
  const pinch = (...[x1, y1, x2, y2]: number[]) => {
    const fingers = [at(x1, y1), at(x2, y2)] as const;
    // The same pair goes in for both finger arguments, so nothing has moved and the scale is 1.
    return new PinchEvent(element, new Event("x"), new PinchContext(), fingers, fingers);
  };

  // Halves round up, also below zero: 1.5 becomes 2, 0.5 becomes 1 and -1.5 becomes -1.
  it.each([
    [[0, 0, 3, 1], "2 1"],
    [[-3, 0, 0, 0], "-1 0"],
  ])("between %j has its centre at %s", (fingers, center) => {
    expect(String(pinch(...fingers).getCenter())).toBe(center);
  });

  it("has its centre counted from the corner of an element", () => {
    const corner = document.body.appendChild(document.createElement("div"));
    corner.style.cssText = "position: fixed; left: 10px; top: 30px";
    // The centre is at 20 50 in the window, and the corner at 10 30 is taken off.
    expect(String(pinch(10, 40, 30, 60).getCenter(new Element(corner)))).toBe("10 20");
    corner.remove();
  });

  it("of fingers on one spot has a scale", () => {
    // The distance between the fingers is 0, and dividing it by itself would give NaN.
    expect(pinch(4, 4, 4, 4).getScale()).toBe(1);
  });
});

describe("real input", () => {
  const mouse = (type: MouseType, options?: MouseOptions) => sendMouse(type, 50, 50, options);

  /** Everything that a signal emits, in words. */
  function listen<T>(signal: Signal<T>, log: string[], describe: (value: T) => string): void {
    signal.connect((value) => log.push(describe(value)));
  }

  it("of a mouse, a pen and a finger is one kind of tap", async () => {
    const log: string[] = [];
    listen(element.onTap, log, (event) => `${event.getPointerType()} ${event.getPointerCount()}`);
    await mouse("mousePressed");
    await mouse("mouseReleased");
    await mouse("mousePressed", { pointerType: "pen" });
    await mouse("mouseReleased", { pointerType: "pen" });
    await sendTouch("touchStart", [1, 50, 50]);
    await sendTouch("touchEnd");
    await expect.poll(() => log).toEqual(["mouse 0", "pen 0", "touch 0"]);
  });

  it("of two fingers is a pinch, until one of them lifts", async () => {
    const log: string[] = [];
    // The change and end signals belong to the context of this one pinch, so they are connected
    // once it has started.
    listen(element.onPinchStart, log, (start) => {
      const context = start.getContext();
      listen(context.onPinchEnd, log, (end) => `end ${end.getScale().toFixed(1)}`);
      listen(context.onPinchChange, log, (change) => `change ${change.getScale().toFixed(1)}`);
      return `start ${start.getScale()} at ${start.getCenter(element)}`;
    });
    await sendTouch("touchStart", [1, 100, 100]);
    await sendTouch("touchStart", [1, 100, 100], [2, 140, 100]);
    // The fingers go from 40 to 80 pixels apart, hence the scale of 2.
    await sendTouch("touchMove", [1, 100, 100], [2, 180, 100]);
    await sendTouch("touchEnd", [1, 100, 100]);
    await sendTouch("touchStart", [2, 180, 100], [3, 60, 100]);
    await sendTouch("touchEnd");
    await expect.poll(() => log.at(-1)).toBe("end 2.0");
    // The whole log is compared, so the touches sent after the first lift may add neither another
    // start nor another change.
    expect(log).toEqual(["start 1 at 120 100", "change 2.0", "end 2.0"]);
  });

  it("of the wheel can be kept from scrolling the page", async () => {
    // Makes the page tall enough to scroll; otherwise scrollY would be 0 whatever the handler did.
    // Assigning a string to style sets its cssText.
    document.body.append(Object.assign(document.createElement("p"), { style: "height: 5000px" }));
    const log: string[] = [];
    listen(element.onWheel, log, (event) => {
      event.preventDefault();
      return `${event.getDelta()} ${event.isDefaultPrevented()}`;
    });
    await mouse("mouseWheel", { deltaX: 0, deltaY: 120 });
    await expect.poll(() => log).toEqual(["120 true"]);
    expect(window.scrollY).toBe(0);
  });
});
