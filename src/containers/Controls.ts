export type Activity = "transfer" | "update" | "text" | "analysis";

/** Stopped on purpose: by the application, the user or a test. */
export class Cancelled extends Error {}

/** Lets tests hold up or fail what the device does. Long work asks here when it is half done. */
export class Controls {
  private readonly holds = new Map<Activity, { readonly over: Promise<void>; end(): void }>();
  private readonly failures = new Map<Activity, Error>();

  hold(activity: Activity): void {
    let end = () => {};
    const over = new Promise<void>((resolve) => {
      end = resolve;
    });
    if (!this.holds.has(activity)) this.holds.set(activity, { over, end });
  }

  /** Ends the hold, and the failures too. */
  release(activity: Activity): void {
    this.failures.delete(activity);
    this.holds.get(activity)?.end();
    this.holds.delete(activity);
  }

  /** The work that is held fails, and so does all that follows until the release: callers may try again. */
  fail(activity: Activity, failure = new Error("L’appareil signale une erreur.")): void {
    this.release(activity);
    this.failures.set(activity, failure);
  }

  /** Likewise, as when the user stops it in the system's own display. */
  cancel(activity: Activity): void {
    this.fail(activity, new Cancelled("L’opération a été annulée sur l’appareil."));
  }

  async pass(activity: Activity, signal?: AbortSignal): Promise<void> {
    signal?.throwIfAborted();
    await new Promise<void>((resolve, reject) => {
      signal?.addEventListener("abort", () => reject(signal.reason));
      void Promise.resolve(this.holds.get(activity)?.over).then(resolve);
    });
    const failure = this.failures.get(activity);
    if (failure) throw failure;
  }
}
