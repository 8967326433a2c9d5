import { DestroyRef, inject, signal } from "@angular/core";
import { Batcher } from "@/vrx-ui/Batcher";
import { type CancelFunction, CancelToken } from "@/zirca/async";

/** A list on screen that fills a slice at a time, for as long as the component being created lives. */
export class StagedList<T> {
  private readonly shown = signal<readonly T[]>([]);
  private readonly owner = inject(DestroyRef);
  private cancel?: CancelFunction;

  readonly items = this.shown.asReadonly();

  constructor() {
    this.owner.onDestroy(() => this.cancel?.());
  }

  show(items: readonly T[], onFinish?: () => void): void {
    this.shown.set([]);
    this.append(items, onFinish);
  }

  /** Stops what is still being filled in; its `onFinish` is not called. */
  append(items: readonly T[], onFinish?: () => void): void {
    this.cancel?.();
    if (this.owner.destroyed) return;
    const { token, cancel } = CancelToken.source();
    this.cancel = cancel;
    Batcher.copyItems({
      sourceItems: items,
      targetItems: [],
      batchSize: 20,
      waitInterval: 10,
      cancelToken: token,
      onBatchAdded: (batch) => this.shown.update((shown) => [...shown, ...batch]),
      onFinish,
    });
  }

  replace(old: T, item: T): void {
    this.shown.update((shown) => shown.map((each) => (each === old ? item : each)));
  }
}
