import { register } from "../registry";

export interface TimeParts {
  readonly hours: number;
  readonly minutes: number;
  readonly seconds: number;
}

/** Estimates how long a transfer still takes. Sizes are bytes, times milliseconds. */
export class ProgressTimeCalculator {
  static {
    register(this, "nuvel.ProgressTimeCalculator");
  }

  private readonly startTime = ProgressTimeCalculator.getTime();
  private lastUpdate = this.startTime;
  private size = 0;
  /** Bytes that came with no time in between; they count for the next speed. */
  private unmeasured = 0;
  private speed = 0;
  private squaredDeviations = 0;
  private variance = 0;
  private updateCount = 0;
  private timeRemaining: number | null = null;
  private timeRemainingDeviation: number | null = null;

  constructor(private readonly totalSize: number) {}

  /** Takes the bytes transferred since the last update. */
  update(delta: number): void {
    const now = ProgressTimeCalculator.getTime();
    const duration = now - this.lastUpdate;
    if (delta === 0) {
      return;
    }
    this.size += delta;
    this.unmeasured += delta;
    if (duration === 0) {
      return;
    }
    const amount = this.unmeasured;
    this.unmeasured = 0;
    const oldSpeed = this.speed;
    const momentarySpeed = amount / duration;
    const correction = (amount - oldSpeed * duration) / (now - this.startTime);
    this.speed = Math.max(0, oldSpeed + correction);
    this.squaredDeviations += (momentarySpeed - oldSpeed) * (momentarySpeed - this.speed);
    this.updateCount++;
    this.variance = this.updateCount < 2 ? 0 : this.squaredDeviations / (this.updateCount - 1);
    this.lastUpdate = now;
    this.estimate();
  }

  private estimate(): void {
    const rest = Math.max(0, this.totalSize - this.size);
    const isKnown = this.speed > 0;
    this.timeRemaining = isKnown ? rest / this.speed : null;
    // A deviation of the speed changes the time by the slope of rest / speed.
    this.timeRemainingDeviation = isKnown
      ? (rest * this.getSpeedDeviation()) / this.speed ** 2
      : null;
  }

  getSize(): number {
    return this.size;
  }

  getTotalSize(): number {
    return this.totalSize;
  }

  getPercentDone(): number {
    return this.totalSize > 0 ? Math.min(100, (100 * this.size) / this.totalSize) : 100;
  }

  /** The mean speed in bytes per millisecond. */
  getSpeed(): number {
    return this.speed;
  }

  getSpeedDeviation(): number {
    return Math.sqrt(Math.max(0, this.variance));
  }

  /** Null while it is unknown. */
  getTimeRemaining(): number | null {
    return this.timeRemaining;
  }

  getTimeRemainingDeviation(): number | null {
    return this.timeRemainingDeviation;
  }

  getTimeRemainingObject(): TimeParts | null {
    if (this.timeRemaining === null) {
      return null;
    }
    const seconds = Math.ceil(this.timeRemaining / 1000);
    return {
      hours: Math.floor(seconds / 3600),
      minutes: Math.floor(seconds / 60) % 60,
      seconds: seconds % 60,
    };
  }

  /** A clock that never jumps. */
  static getTime(): number {
    return performance.now();
  }
}
