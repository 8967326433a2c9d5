import { type ListenerList, listOf } from "../listener-list";
import { register } from "../registry";

/** In milliseconds. The delay doubles while loads go on failing, to spare a server that is down. */
const [FIRST_DELAY, LAST_DELAY] = [3000, 60_000];

/** Knows when what could not be loaded may be asked for again, since the connection may be back. */
export class LoadRetry {
  static {
    register(this, "nuvel.LoadRetry");
  }

  private timer = 0;
  private delay = FIRST_DELAY;
  private lastRetry = Number.NEGATIVE_INFINITY;

  constructor() {
    window.addEventListener("online", () => {
      if (this.timer === 0) return;
      this.retry();
      this.delay = FIRST_DELAY;
    });
  }

  /** Whoever keeps a failure forgets it, and whoever shows one asks again. */
  onRetry(): ListenerList<LoadRetry> {
    return listOf(this, "onRetry");
  }

  /** To be called whenever a load has failed. */
  noteFailure(): void {
    if (this.timer !== 0) return;
    const hasFailedAgain = Date.now() < this.lastRetry + this.delay;
    this.delay = hasFailedAgain ? Math.min(2 * this.delay, LAST_DELAY) : FIRST_DELAY;
    this.timer = window.setTimeout(() => this.retry(), this.delay);
  }

  private retry(): void {
    window.clearTimeout(this.timer);
    this.timer = 0;
    this.lastRetry = Date.now();
    this.onRetry().trigger(this);
  }
}

export const loadRetry = new LoadRetry();
