import { type ListenerList, listOf } from "../listener-list";
import { register } from "../registry";

/** Work in steps, with the event loop getting its turn between them. */
export class Thread {
  static {
    register(this, "nuvel.Thread");
  }

  private timer = 0;
  private running = false;

  constructor(
    /** Returns true when the work is finished. */
    private readonly step: () => unknown,
    /** Milliseconds from one step to the next. */
    private readonly period = 0,
  ) {}

  /** Triggered with the thread when it is finished or stopped. */
  onStop(): ListenerList<Thread> {
    return listOf(this, "onStop");
  }

  isRunning(): boolean {
    return this.running;
  }

  start(): this {
    if (!this.running) {
      this.running = true;
      this.run();
    }
    return this;
  }

  stop(): this {
    if (this.running) {
      this.running = false;
      window.clearTimeout(this.timer);
      this.onStop().trigger(this);
    }
    return this;
  }

  private run(): void {
    let isFinished = true;
    try {
      isFinished = this.step() === true;
    } finally {
      // A step that raises ends the thread too: whoever waits for it must not wait for ever.
      if (isFinished) {
        this.stop();
      }
    }
    if (this.running) {
      this.timer = window.setTimeout(() => this.run(), this.period);
    }
  }

  /** Calls the function once the thread is not running. */
  static wait(thread: Thread | null | undefined, callback: () => void): void {
    if (thread?.running) {
      thread.onStop().addOnce(() => callback());
    } else {
      callback();
    }
  }
}
