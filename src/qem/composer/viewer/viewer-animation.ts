import type { Viewer } from "./viewer";

/** Milliseconds. */
const STEP = 25;

/** Moves a viewer's scroll position and zoom evenly over time. */
export class ViewerAnimation {
  private timer = 0;

  constructor(private readonly viewer: Viewer) {}

  /** Resolves at the target; never when the animation is replaced or stopped. */
  start(scrollX: number, scrollY: number, zoom: number, duration: number): Promise<void> {
    this.stop();
    const { viewer } = this;
    const source = [viewer.getScrollX(), viewer.getScrollY(), viewer.getZoom()];
    const target = [scrollX, scrollY, zoom];
    if (source.every((value, i) => nuvel.math.equals(1e-6, value, target[i])))
      return Promise.resolve();
    const startTime = Date.now();
    return new Promise((resolve) => {
      const step = () => {
        const elapsed = Date.now() - startTime;
        const isDone = elapsed >= duration;
        const [x, y, z] = isDone
          ? target
          : source.map((value, i) => value + ((target[i] - value) * elapsed) / duration);
        this.timer = isDone ? 0 : window.setTimeout(step, STEP);
        viewer.setScrollAndZoom(x, y, z);
        if (isDone) resolve();
      };
      step();
    });
  }

  stop(): void {
    window.clearTimeout(this.timer);
    this.timer = 0;
  }

  isRunning(): boolean {
    return this.timer !== 0;
  }
}
