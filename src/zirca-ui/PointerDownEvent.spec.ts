import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { Element } from "./Element";
import type { PointerDownEvent } from "./PointerDownEvent";

// Pointer events are seen with real input elsewhere; here are the browsers that have none.
let element: Element;
let downs: PointerDownEvent[];

beforeAll(() => void vi.useFakeTimers({ toFake: ["performance"] }));
afterAll(() => void vi.useRealTimers());

beforeEach(() => {
  vi.stubGlobal("PointerEvent", undefined);
  document.body.innerHTML = "<div></div>";
  element = Element.from(document.body.firstElementChild as HTMLElement);
  downs = [];
  element.onPointerDown.connect((down) => downs.push(down));
});

afterEach(() => {
  // So that no touch of one case keeps the mouse quiet in the next.
  vi.advanceTimersByTime(5000);
  vi.unstubAllGlobals();
  element.destroy();
});

function touch(type: string, ...points: (Partial<TouchInit> & { identifier: number })[]) {
  const target = element.valueOf();
  const changedTouches = points.map((point) => new Touch({ target, ...point }));
  target.dispatchEvent(new TouchEvent(type, { changedTouches, bubbles: true, cancelable: true }));
}

function mouse(type: string, init: MouseEventInit = {}): MouseEvent {
  const event = new MouseEvent(type, { bubbles: true, cancelable: true, ...init });
  element.valueOf().dispatchEvent(event);
  return event;
}

describe("touches", () => {
  it("are primary only when no other pointer was down", () => {
    touch("touchstart", { identifier: 1 });
    touch("touchstart", { identifier: 2 });
    touch("touchend", { identifier: 1 });
    touch("touchstart", { identifier: 3 });
    expect(downs.map((down) => down.isPrimary())).toEqual([true, false, false]);
    touch("touchcancel", { identifier: 2 }, { identifier: 3 });
    expect(downs[0].getPointerCount()).toBe(0);
  });

  it("are followed each on its own, until they end", () => {
    const log: string[] = [];
    touch("touchstart", { identifier: 1, pageX: 5 }, { identifier: 2, pageX: 50 });
    for (const down of downs) {
      const id = down.getPointerId();
      down.onPointerMove.connect((move) => log.push(`${id} by ${move.getDelta().getX()}`));
      down.onPointerUp.connect((up) => log.push(`${id} up, ${up.getPointerCount()} left`));
      down.onPointerEnd.connect((end) => log.push(`${id} ended ${end.isPropagationStopped()}`));
    }
    downs[0].onPointerUp.connect((up) => up.stopPropagation());
    touch("touchmove", { identifier: 2, pageX: 53 });
    touch("touchend", { identifier: 1 }, { identifier: 2 });
    touch("touchmove", { identifier: 1 });
    // The stop concerns the native event, which both fingers share.
    expect(log).toEqual([
      "2 by 3",
      "1 up, 1 left",
      "1 ended false",
      "2 up, 0 left",
      "2 ended true",
    ]);
  });

  it.each([
    [{}, 7],
    [{ radiusX: 2, radiusY: 3 }, 7],
    [{ radiusX: 10 }, 20],
  ])("with %o are %d pixels wide", (init, width) => {
    touch("touchstart", { identifier: 1, ...init });
    touch("touchend", { identifier: 1 });
    expect([downs[0].getWidth(), downs[0].getPointerType()]).toEqual([width, "touch"]);
    expect([downs[0].getButton(), downs[0].getButtons()]).toEqual([0, undefined]);
  });
});

describe("the mouse", () => {
  it("is followed while its button is held", () => {
    const log: string[] = [];
    mouse("mousedown", { button: 2, clientX: 5 });
    downs[0].onPointerMove.connect((move) => log.push(`to ${move.getX()}`));
    downs[0].onPointerUp.connect(() => log.push("up"));
    mouse("mousemove", { buttons: 4, clientX: 6 });
    mouse("mousemove", { buttons: 2, clientX: 7 });
    mouse("mouseup", { button: 0 });
    mouse("mouseup", { button: 2 });
    mouse("mousemove", { buttons: 2, clientX: 8 });
    expect(log).toEqual(["to 7", "up"]);
    expect([downs[0].getPointerId(), downs[0].getWidth(), downs[0].isPrimary()]).toEqual([
      0,
      1,
      true,
    ]);
  });

  it.each([
    ["3 pixels away after 1500 ms", 3, 1500, false],
    ["5 pixels away", 5, 1500, true],
    ["after 2000 ms", 3, 2000, true],
  ])("is ignored where a finger was, but not %s", (_, distance, time, isHeard) => {
    touch("touchstart", { identifier: 1, pageX: 100 });
    expect(mouse("mousedown", { clientX: 300 }).defaultPrevented).toBe(true);
    touch("touchend", { identifier: 1, pageX: 100 });
    vi.advanceTimersByTime(time);
    const press = mouse("mousedown", { clientX: 100 + distance });
    mouse("mouseup");
    expect([press.defaultPrevented, downs.length]).toEqual([!isHeard, isHeard ? 2 : 1]);
  });
});
