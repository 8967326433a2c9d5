export const ToastType = { SIMPLE: "SIMPLE" } as const;
export type ToastType = (typeof ToastType)[keyof typeof ToastType];

/** The application passes these numbers. */
export const ToastDuration = { SHORT: 0, LONG: 1 } as const;
export type ToastDuration = (typeof ToastDuration)[keyof typeof ToastDuration];

export interface ToastContent {
  readonly message: string;
  /** Toasters that can show messages of failures in another look. */
  readonly isFailure?: boolean;
}

/** Shows short messages that leave by themselves. */
export interface Toaster {
  toast(
    type: ToastType,
    content: ToastContent,
    duration?: ToastDuration | null,
    priority?: number | null,
  ): Promise<unknown>;
  showSimpleToast(
    message: string,
    duration?: ToastDuration | null,
    priority?: number | null,
  ): Promise<unknown>;
}
