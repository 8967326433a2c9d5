/** In milliseconds. */
const COUNTING_WINDOW = 1000;

/** The clock of a scene, which stands still between updates. All times are in milliseconds. */
export class Time {
  private readonly start = Date.now();
  private now = this.start;
  private diff = 0;
  private fps = 0;
  private nextFpsUpdate = this.start + COUNTING_WINDOW;
  private fpsCounter = 0;

  update(): void {
    const now = Date.now();
    this.diff = now - this.now;
    this.now = now;
    this.fpsCounter++;
    if (now >= this.nextFpsUpdate) {
      this.fps = this.fpsCounter;
      this.fpsCounter = 0;
      this.nextFpsUpdate = now + COUNTING_WINDOW;
    }
  }

  /** When the scene was created, in milliseconds since 1970. */
  getStart(): number {
    return this.start;
  }

  /** The latest update, in milliseconds since 1970. */
  getNow(): number {
    return this.now;
  }

  /** Between the latest two updates. */
  getDiff(): number {
    return this.diff;
  }

  /** Updates in the latest full second. */
  getFPS(): number {
    return this.fps;
  }
}
