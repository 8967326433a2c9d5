/*
 * Drives the gestures with simulated pointers on real elements and checks which of them report,
 * and how often. Time is faked throughout: a case presses, advances the clock and moves or lifts,
 * so limits can be tested to the millisecond. The timestamps of events are tied to the same clock,
 * because the gestures compare these as well as running timers. Later cases take PointerEvent away
 * to test touch and mouse events, and read wheel events in their various units.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { config } from "../../core/config";
import { type Component, get } from "../component";
import type { PinchEvent } from "../events/gesture-events";
import { type PointerDownEvent, setDragContextFactory } from "../events/pointer-down-event";
import { UiWheelEvent } from "../events/wheel-event";
import { clearStage, show, TestPointer } from "../testing/pointer";
import type { PinchContext } from "./pinch-gesture";
import { ScrollGesture } from "./scroll-gesture";

/**
 * A contact without extent adds nothing to the tolerances, which leaves the plain 5 pixels to test
 * against.
 */
const touch = { pointerType: "touch", width: 0, height: 0 };

let component: Component;
beforeEach(() => {
  vi.useFakeTimers();
  const timeStamps = new WeakMap<Event, number>();
  // The browser stamps events by its real clock, which the fake timers do not move. An event gets
  // the fake time when it is first asked and keeps it, so a later read of the same event does not
  // make it younger.
  vi.spyOn(Event.prototype, "timeStamp", "get").mockImplementation(function (this: Event) {
    const timeStamp = timeStamps.get(this) ?? performance.now();
    timeStamps.set(this, timeStamp);
    return timeStamp;
  });
  component = get(show('<div style="width: 100px; height: 100px"></div>'))!;
});
afterEach(() => {
  clearStage();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe("a pointer down", () => {
  it("is followed to its end, wherever it goes", () => {
    const log: unknown[] = [];
    component.onPointerDown().add((down) => {
      down.onPointerMove().add((move) => log.push([move.getDelta().x, move.getDelta().y]));
      down.onPointerUp().add((up) => log.push(`up ${up.getPointerCount()}`));
      down.onPointerCancel().add(() => log.push("cancel"));
    });
    const [pointer, other] = [new TestPointer(), new TestPointer()];
    pointer.down(component.element, 10, 10).move(15, 30);
    // Moves of another pointer, and those after the lift, must leave no trace in the log.
    other.move(50, 50).up(50, 50);
    pointer.up(15, 30).move(20, 20);
    new TestPointer().down(component.element).cancel();
    expect(log).toEqual([[5, 20], "up 0", "cancel"]);
  });
});

describe("taps", () => {
  const tap = (duration: number, distance: number, init?: PointerEventInit) => {
    const pointer = new TestPointer(init).down(component.element, 10, 10);
    vi.advanceTimersByTime(duration);
    pointer.up(10 + distance, 10);
  };

  // The durations lie on both sides of the 500 ms limit and the distances on both sides of 5
  // pixels. The thick finger passes because 20 is less than 5 + 16.
  it.each<[string, number, number, PointerEventInit, number]>([
    ["short and near", 499, 4, {}, 1],
    ["too long", 500, 0, {}, 0],
    ["too far", 100, 5, {}, 0],
    ["near for a thick finger", 100, 20, { ...touch, width: 16 }, 1],
    ["of a second finger", 100, 0, { ...touch, isPrimary: false }, 0],
    ["with the secondary button", 100, 0, { button: 2 }, 1],
  ])("%s", (_, duration, distance, init, count) => {
    const tapped = vi.fn();
    component.onTap().add(tapped);
    tap(duration, distance, init);
    expect(tapped).toHaveBeenCalledTimes(count);
    if (count) {
      expect(tapped.mock.calls[0]![0].getButton()).toBe(init.button ?? 0);
    }
  });

  it("double when they follow soon, the third beginning anew", () => {
    const tapped = vi.fn();
    component.onDoubleTap().add(tapped);
    // The lifts come 150 ms apart, well within the 400 ms of a double tap. The second tap
    // completes one pair, the third begins anew and the fourth completes another: two calls, where
    // overlapping pairs would give three.
    for (const pause of [100, 100, 100, 1000]) {
      tap(50, 0);
      vi.advanceTimersByTime(pause);
    }
    expect(tapped).toHaveBeenCalledTimes(2);
  });
});

it.each([
  [5, 1],
  [6, 0],
])("holds when moved by %i pixels: %i", (distance, count) => {
  const held = vi.fn();
  component.onHold().add(held);
  const pointer = new TestPointer(touch).down(component.element, 10, 10).move(10 + distance, 10);
  // One millisecond short of the default of 750 nothing may have been reported yet.
  vi.advanceTimersByTime(749);
  expect(held).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(held).toHaveBeenCalledTimes(count);
  pointer.up(10, 10);
  // A press that is lifted at once must take its timer with it, so the count stays the same after
  // the long wait.
  new TestPointer(touch).down(component.element).up(0, 0);
  vi.advanceTimersByTime(1000);
  expect(held).toHaveBeenCalledTimes(count);
});

describe("drags on a list that scrolls vertically", () => {
  let list: Component;
  const dragged = vi.fn();
  beforeEach(() => {
    setDragContextFactory((event) => ({ event }));
    // The mock is shared by the cases of this block and would otherwise carry its calls from one
    // to the next.
    dragged.mockClear();
    list = get(
      show(
        '<div style="width: 100px; height: 100px; overflow: auto"><p style="height: 900px"></p></div>',
      ),
    )!;
    // ScrollGesture needs this listener too: it leaves components alone that do not listen for
    // drags.
    list.onDragDetect().add(dragged);
  });

  // The small move is exactly 5 pixels long, as 3 and 4 are the sides of a right triangle, and the
  // limit must be exceeded. The late move comes after the 750 ms in which a drag may start.
  it.each<[string, PointerEventInit, number, number, number, number]>([
    ["a finger along the axis scrolls", touch, 5, 30, 0, 0],
    ["a finger across the axis drags", touch, 30, 5, 0, 1],
    ["a mouse drags anywhere", {}, 5, 30, 0, 1],
    ["a small move is none", {}, 3, 4, 0, 0],
    ["a late move is none", {}, 30, 5, 800, 0],
  ])("%s", (_, init, x, y, delay, count) => {
    const pointer = new TestPointer(init).down(list.element);
    vi.advanceTimersByTime(delay);
    // The move is sent twice to show that one press starts no more than one drag.
    pointer.move(x, y).move(x, y).up(x, y);
    expect(dragged).toHaveBeenCalledTimes(count);
  });

  it("scroll by script with momentum where native panning is off", () => {
    new ScrollGesture(list);
    // Five moves of 10 pixels, 16 ms apart, make 50 pixels in 80 ms: a speed of 625 pixels per
    // second at the lift.
    const fling = () => {
      const pointer = new TestPointer(touch).down(list.element, 0, 90);
      for (let y = 80; y >= 40; y -= 10) {
        vi.advanceTimersByTime(16);
        pointer.move(0, y);
      }
      pointer.up(0, 40);
    };
    fling();
    // The style still allows native panning here, so the script must not scroll.
    expect(list.getScrollY()).toBe(0);
    list.element.style.touchAction = "none";
    fling();
    // No frame has run since the lift, so this is the way of the finger alone, from 90 to 40.
    expect(list.getScrollY()).toBe(50);
    vi.advanceTimersByTime(100);
    // Momentum loses 1500 pixels per second each second, so 100 ms add roughly 55 pixels to the
    // 50; the bound leaves room for the timing of frames.
    expect(list.getScrollY()).toBeGreaterThan(80);
    // The press alone must halt the momentum, without any move.
    const next = new TestPointer(touch).down(list.element);
    const stopped = list.getScrollY();
    vi.advanceTimersByTime(1000);
    expect(list.getScrollY()).toBe(stopped);
    next.cancel();
  });
});

it("pinches with two fingers until one is lifted", () => {
  const log: string[] = [];
  const describePinch = ({ start1, start2, current1, current2 }: PinchEvent<PinchContext>) =>
    `${start1.x}-${start2.x} ${current1.x}-${current2.x}`;
  component.onPinchStart().add((pinch) => {
    log.push(`start ${describePinch(pinch)}`);
    pinch
      .getPinchContext()
      .onChange()
      .add((change) => log.push(describePinch(change)));
    pinch
      .getPinchContext()
      .onEnd()
      .add(() => log.push("end"));
  });
  const [a, b, c] = [new TestPointer(touch), new TestPointer(touch), new TestPointer(touch)];
  // The first finger moves before the second comes down, so the pinch starts with 10 as its start
  // and 12 as its current position.
  a.down(component.element, 10).move(12, 0);
  b.down(component.element, 50);
  // Both places are taken, so neither the press nor the move of the third finger shows in the log.
  c.down(component.element, 90).move(95, 0);
  b.move(70, 0).up(70, 0);
  // The pinch ended with the lift of the other finger, so this move is no longer told.
  a.move(30, 0).up(30, 0);
  c.up(95, 0);
  expect(log).toEqual(["start 10-50 12-50", "10-50 12-70", "end"]);
});

describe("on a web view with touch and mouse events only", () => {
  beforeEach(() => void vi.stubGlobal("PointerEvent", undefined));
  afterEach(() => {
    vi.unstubAllGlobals();
    config.setValue("nuvel.ui.events.emulatedMousePosDelta", null);
  });

  const sendTouch = (type: string, x: number) => {
    const finger = new Touch({ identifier: 1, target: component.element, screenX: x, clientX: x });
    const changedTouches = [finger];
    // `touches` lists the fingers still on the screen, so it is empty at the end, while
    // `changedTouches` still names the lifted one.
    const touches = type === "touchend" ? [] : changedTouches;
    component.element.dispatchEvent(
      new TouchEvent(type, { bubbles: true, changedTouches, touches }),
    );
  };
  const pressMouse = (x: number) => {
    const init = { bubbles: true, cancelable: true, screenX: x };
    const down = new MouseEvent("mousedown", init);
    component.element.dispatchEvent(down);
    component.element.dispatchEvent(new MouseEvent("mouseup", init));
    return down.defaultPrevented;
  };

  // The last value tells whether the mouse press counts as a pointer of its own. With a delta of 5
  // a press 10 pixels away counts, with 8192 one 80 pixels away does not; after 3000 ms even the
  // same place counts.
  it.each([
    ["soon at the same place", 5, 300, 10, false],
    ["soon at another place", 5, 300, 20, true],
    ["much later", 5, 3000, 10, true],
    ["soon at another place of a phone", 8192, 300, 90, false],
  ])("a mouse press %s after a touch", (_, delta, delay, x, counts) => {
    config.setValue("nuvel.ui.events.emulatedMousePosDelta", delta);
    const downs: PointerDownEvent[] = [];
    component.onPointerDown().add((down) => downs.push(down));
    const tapped = vi.fn();
    component.onTap().add(tapped);
    sendTouch("touchstart", 10);
    sendTouch("touchend", 10);
    expect(tapped).toHaveBeenCalledOnce();
    vi.advanceTimersByTime(delay);
    // A mouse press that does not count is expected to be cancelled as well, not merely passed
    // over.
    expect(pressMouse(x)).toBe(!counts);
    expect(downs.map((down) => down.isTouch())).toEqual(counts ? [true, false] : [true]);
    // The next case starts when this touch is forgotten.
    vi.advanceTimersByTime(5000);
  });
});

// Fractions are cut off, so 7.9 gives 7. Three lines give 54, thus 18 each, and a page is the 100
// pixels of the component's height. The older `wheelDelta` runs the other way, and its 120 equals
// three lines.
it.each<[string, object, number]>([
  ["pixels", { deltaMode: 0, deltaY: 7.9 }, 7],
  ["lines", { deltaMode: 1, deltaY: 3 }, 54],
  ["pages", { deltaMode: 2, deltaY: -1 }, -100],
  ["a notch of older events", { wheelDelta: 120 }, -54],
])("reads a wheel that counts in %s", (_, event, delta) => {
  expect(new UiWheelEvent(component, event as WheelEvent).getDelta()).toBe(delta);
});
