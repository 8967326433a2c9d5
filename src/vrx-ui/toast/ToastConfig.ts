import { InjectionToken } from "@angular/core";

/** In milliseconds. */
export enum TOAST_DURATION {
  SHORT = 3500,
  LONG = 7500,
  EXTRA_LONG = 13000,
}

export interface ToastConfig {
  /** In milliseconds from when the toast is shown. */
  readonly duration: number;
  /** Pushes the toast on screen away, and goes ahead of those that wait. */
  readonly immediate: boolean;
  readonly data: object | null;
}

/** Under this token a toast's component receives the `data` of its configuration. */
export const TOAST_DATA = new InjectionToken<unknown>("UiToastData");

export function createToastConfig(partial: Partial<ToastConfig> = {}): ToastConfig {
  return {
    duration: partial.duration || TOAST_DURATION.SHORT,
    immediate: partial.immediate || false,
    data: partial.data || null,
  };
}
