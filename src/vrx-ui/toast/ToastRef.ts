/*
 * Forwards each call to the toast's container and holds no state itself, so the queue, callers and
 * content all work on the same container.
 */
import type { Observable } from "rxjs";
import type { ToastConfig } from "./ToastConfig";
import type { ToastContainerComponent } from "./ToastContainerComponent";

/** The handle of one toast. The toast's own component can inject it. */
export class ToastRef<T = unknown> {
  constructor(private readonly container: ToastContainerComponent) {}

  close(immediate = false): Promise<void> {
    return this.container.close(immediate);
  }

  onClosed(): Observable<void> {
    return this.container.closed$;
  }

  onShown(): Observable<void> {
    return this.container.shown$;
  }

  getConfig(): ToastConfig {
    return this.container.config;
  }

  getToastContainerInstance(): ToastContainerComponent {
    return this.container;
  }

  getToastComponentInstance(): T {
    // The cast is unchecked: `T` is right only if the ref's creator named the attached component's
    // class.
    return this.container.getAttachedToastComponent() as T;
  }
}
