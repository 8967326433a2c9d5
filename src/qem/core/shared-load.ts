/** Loads something once for all who ask. A failed load may be tried again; a cleared one must change nothing. */
export class SharedLoad<T> {
  private running: Promise<T> | null = null;

  /** `isCurrent` tells the load whether it still counts. */
  get(load: (isCurrent: () => boolean) => Promise<T>): Promise<T> {
    if (this.running) return this.running;
    const isCurrent = () => this.running === started;
    const started: Promise<T> = load(isCurrent);
    this.running = started;
    started.catch(() => {
      if (isCurrent()) this.running = null;
    });
    return started;
  }

  clear(): void {
    this.running = null;
  }
}
