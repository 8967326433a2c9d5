const interval = 8000;

/** Asks for the next picture once the present one has had its time. */
export class AutoSlider {
  private timer?: number;

  constructor(private readonly advance: () => void) {}

  start(): void {
    this.stop();
    this.timer = window.setTimeout(this.advance, interval);
  }

  stop(): void {
    clearTimeout(this.timer);
  }
}
