import { cdp } from "vitest/browser";

// Input as a device gives it, at page coordinates.

/** In those of the whole browser tab, in which the tests have a scaled frame. */
function toTab(x: number, y: number) {
  const frame = window.frameElement!.getBoundingClientRect();
  const scale = frame.width / window.innerWidth;
  return { x: frame.x + x * scale, y: frame.y + y * scale };
}

let timestamp = Date.now() / 1000;

/** Each event 50 ms after the last, however slowly a busy machine sends them. */
function nextTimestamp(): number {
  timestamp += 0.05;
  return timestamp;
}

export type TouchType = "touchStart" | "touchMove" | "touchEnd";
export type Finger = readonly [id: number, x: number, y: number];

export async function sendTouch(type: TouchType, ...fingers: readonly Finger[]): Promise<void> {
  await cdp().send("Input.dispatchTouchEvent", {
    type,
    timestamp: nextTimestamp(),
    touchPoints: fingers.map(([id, x, y]) => ({ id, ...toTab(x, y) })),
  });
}

export type MouseType = "mouseMoved" | "mousePressed" | "mouseReleased" | "mouseWheel";

export interface MouseOptions {
  readonly pointerType?: "mouse" | "pen";
  readonly deltaX?: number;
  readonly deltaY?: number;
}

export async function sendMouse(
  type: MouseType,
  x: number,
  y: number,
  options: MouseOptions = {},
): Promise<void> {
  await cdp().send("Input.dispatchMouseEvent", {
    type,
    timestamp: nextTimestamp(),
    button: type === "mousePressed" || type === "mouseReleased" ? "left" : "none",
    clickCount: 1,
    ...toTab(x, y),
    ...options,
  });
}
