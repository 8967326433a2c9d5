/**
 * The result of asynchronous work that is done once. Callers share it while it is pending and after it
 * has succeeded; a failure is forgotten, so that the next caller tries again.
 */
export class KeptResult<T> {
  private result: Promise<T> | null = null;

  constructor(private readonly load: () => Promise<T>) {}

  get(): Promise<T> {
    if (this.result) return this.result;
    const result = this.load();
    this.result = result;
    result.catch(() => {
      if (this.result === result) this.reset();
    });
    return result;
  }

  set(value: T): void {
    this.result = Promise.resolve(value);
  }

  reset(): void {
    this.result = null;
  }
}
