/*
 * Builds each toast in full before it is shown: an overlay pane, a container in it, a ref to the
 * container, then the content component. The finished ref goes to the queue, which decides when to
 * show it. The other show methods only choose a component, a config and data for `showToast`, and
 * the close methods act on the queue's active toast or on all.
 */
import {
  createGlobalPositionStrategy,
  createRepositionScrollStrategy,
  OverlayRef,
} from "@angular/cdk/overlay";
import { ComponentPortal } from "@angular/cdk/portal";
import { Injectable, Injector, inject, type Provider, type Type } from "@angular/core";
import { createOverlay } from "../overlay/createOverlay";
import { SimpleMessageToastComponent } from "./SimpleMessageToastComponent";
import { SimpleUndoToastComponent } from "./SimpleUndoToastComponent";
import { createToastConfig, TOAST_DATA, TOAST_DURATION, type ToastConfig } from "./ToastConfig";
import {
  DISPLAY_NONE_CLASS_NAME,
  TOAST_CONFIG,
  TOAST_PANE_CLASS_NAME,
  ToastContainerComponent,
} from "./ToastContainerComponent";
import { ToastQueue } from "./ToastQueue";
import { ToastRef } from "./ToastRef";

/**
 * Shows short messages at the top of the screen, one at a time. Each module that imports `UiModule` has a
 * toaster of its own; screens that import single widgets share one.
 */
@Injectable({ providedIn: "root" })
export class ToasterService {
  private readonly injector = inject(Injector);
  private readonly toasts = new ToastQueue();

  readonly DURATION = TOAST_DURATION;

  /**
   * The active toast isn't counted.
   */
  get queuedToastsCount(): number {
    return this.toasts.queuedToasts.length;
  }

  showToast<T>(component: Type<T>, partial?: Partial<ToastConfig>): ToastRef<T> {
    const config = createToastConfig(partial);
    // The pane starts with the display-none class, so a toast that has to wait is attached but
    // takes no room.
    const overlay = createOverlay(this.injector, {
      positionStrategy: createGlobalPositionStrategy(this.injector).centerHorizontally().top("0"),
      scrollStrategy: createRepositionScrollStrategy(this.injector),
      maxWidth: "100%",
      panelClass: [TOAST_PANE_CLASS_NAME, DISPLAY_NONE_CLASS_NAME],
    });
    const container = overlay.attach(
      this.createPortal(ToastContainerComponent, [
        { provide: TOAST_CONFIG, useValue: config },
        { provide: OverlayRef, useValue: overlay },
      ]),
    ).instance;
    const toast = new ToastRef<T>(container);
    // After the ref, because the content's injector hands it out, and before queueing, because an
    // empty queue shows the toast at once.
    container.attachToastComponent(
      this.createPortal(component, [
        { provide: ToastRef, useValue: toast },
        { provide: TOAST_DATA, useValue: config.data },
      ]),
    );
    this.toasts.queue(toast);
    return toast;
  }

  showSimpleMessageToast(message: string, duration?: number, immediate?: boolean): ToastRef {
    // Omitted arguments reach `createToastConfig` as keys holding `undefined`, not as missing
    // keys.
    return this.showToast(SimpleMessageToastComponent, { duration, immediate, data: { message } });
  }

  showFailureToast(message: string): ToastRef {
    const data = { message, isFailure: true };
    return this.showToast(SimpleMessageToastComponent, { duration: TOAST_DURATION.LONG, data });
  }

  showSimpleUndoToast(
    message: string,
    onUndoClick: (() => void) | undefined,
    undoMessage: string,
    duration?: number,
    immediate = true,
  ): ToastRef {
    // `||` also turns a duration of 0 into the extra long one. As `immediate` defaults to true, an
    // undo toast displaces the active one instead of waiting.
    return this.showToast(SimpleUndoToastComponent, {
      duration: duration || TOAST_DURATION.EXTRA_LONG,
      immediate,
      data: { message, onUndoClick, undoMessage },
    });
  }

  getActiveToast(): ToastRef | null {
    return this.toasts.activeToastRef;
  }

  closeCurrentToast(immediate = false): void {
    this.toasts.activeToastRef?.close(immediate);
  }

  closeAllToasts(): void {
    this.toasts.cancelAllToasts();
  }

  /**
   * The component finds `providers` first and all else through the injector that made this
   * service.
   */
  private createPortal<T>(component: Type<T>, providers: Provider[]): ComponentPortal<T> {
    return new ComponentPortal(
      component,
      null,
      Injector.create({ parent: this.injector, providers }),
    );
  }
}
