import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";

// In milliseconds.
const DELAY = 300;
const INTERVAL = 100;

/** Repeats an action while a press lasts. Only one repeat runs in the whole application. */
export class IntervalCounter {
  private static currentTimeout?: number;
  private static calcInterval?: number;

  static startDelayedInterval(press: PointerDownEvent, action: () => void): void {
    IntervalCounter.clearTimeouts();
    press.onPointerEnd.connect(() => IntervalCounter.clearTimeouts());
    IntervalCounter.currentTimeout = window.setTimeout(() => {
      IntervalCounter.calcInterval = window.setInterval(action, INTERVAL);
    }, DELAY);
  }

  static clearTimeouts(): void {
    clearTimeout(IntervalCounter.currentTimeout);
    clearInterval(IntervalCounter.calcInterval);
  }
}
