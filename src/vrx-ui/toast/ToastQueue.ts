/*
 * Keeps waiting toasts in order and puts the first on screen when the active one reports that it
 * has closed, so closing is what drives the queue forward.
 */
import type { ToastRef } from "./ToastRef";

/** Shows toasts one at a time. */
export class ToastQueue {
  private queuedToastRefs: ToastRef[] = [];
  activeToastRef: ToastRef | null = null;

  get queuedToasts(): readonly ToastRef[] {
    return this.queuedToastRefs;
  }

  queue(toast: ToastRef): void {
    toast.onClosed().subscribe(() => {
      if (toast === this.activeToastRef) this.next();
      else this.queuedToastRefs = this.queuedToastRefs.filter((other) => other !== toast);
    });
    if (toast.getConfig().immediate) {
      this.queuedToastRefs.unshift(toast);
      this.activeToastRef?.close(true);
    } else {
      this.queuedToastRefs.push(toast);
    }
    if (!this.activeToastRef) this.next();
  }

  next(): void {
    this.activeToastRef = this.queuedToastRefs.shift() ?? null;
    this.activeToastRef?.getToastContainerInstance().show();
  }

  cancelAllToasts(): void {
    // `splice(0)` empties the queue before anything closes, so the active toast's close finds no
    // successor to show.
    for (const waiting of this.queuedToastRefs.splice(0)) waiting.close(true);
    this.activeToastRef?.close();
  }
}
