import { Config } from "@/zirca/Config";
import { type Signal, signal } from "@/zirca/Signal";

export interface Resizable {
  checkResize(): void;
}

/** Runs a command that starts or stops the timer. */
export type IntervalContext = (command: () => void) => void;

const config = new Config("zirca.ui.SizeMonitor");

/**
 * Polls the sizes of all watched elements and the device pixel ratio with one timer, which exists only
 * while something is watched.
 */
export class SizeMonitor {
  private static instance: SizeMonitor | null = null;

  /** Emits the platform's new ratio. */
  @signal(SizeMonitor.prototype.initDevicePixelRatioChange)
  readonly onDevicePixelRatioChange!: Signal<number>;

  private readonly watched = new Set<Resizable>();
  private watchingDPR = false;
  private dpr = window.devicePixelRatio;
  private threadId: number | null = null;
  private intervalContext: IntervalContext | null = null;

  private constructor() {
    window.addEventListener("resize", () => this.checkResize());
  }

  static getInstance(): SizeMonitor {
    SizeMonitor.instance ??= new SizeMonitor();
    return SizeMonitor.instance;
  }

  watch(element: Resizable): void {
    const isFirst = this.watched.size === 0;
    this.watched.add(element);
    if (isFirst && !this.watchingDPR) this.startMonitor();
  }

  unwatch(element: Resizable): void {
    if (!this.watched.delete(element)) return;
    if (this.watched.size === 0 && !this.watchingDPR) this.stopMonitor();
  }

  checkResize(): void {
    if (this.watchingDPR && window.devicePixelRatio !== this.dpr) {
      this.dpr = window.devicePixelRatio;
      this.onDevicePixelRatioChange.emit(this.dpr || 1);
    }
    // Handlers may unwatch elements, which this walk then leaves out.
    for (const element of this.watched) element.checkResize();
  }

  /** Lets the application keep the timer out of its change detection. */
  setIntervalContext(context: IntervalContext | null): void {
    this.intervalContext = context;
  }

  getIntervalContext(): IntervalContext | null {
    return this.intervalContext;
  }

  private initDevicePixelRatioChange(): () => void {
    if (this.watched.size === 0) this.startMonitor();
    this.watchingDPR = true;
    return () => {
      if (this.watched.size === 0) this.stopMonitor();
      this.watchingDPR = false;
    };
  }

  private startMonitor(): void {
    const interval = config.getInt("interval", 250);
    // Without a timer, only a resized window leads to a check.
    if (interval === 0) return;
    this.runInContext(() => {
      this.threadId = window.setInterval(() => this.checkResize(), interval);
    });
  }

  private stopMonitor(): void {
    const { threadId } = this;
    if (threadId === null) return;
    this.runInContext(() => window.clearInterval(threadId));
    this.threadId = null;
  }

  private runInContext(command: () => void): void {
    if (this.intervalContext) this.intervalContext(command);
    else command();
  }
}
