/*
 * Hands short messages to the toaster of the current runtime, which is looked up at each call, and
 * gathers the exports of this folder.
 */
import { Runtime } from "../core/runtime";
import { ToastDuration, ToastType } from "./toaster";

export { Notification, NotificationType } from "./notification";
export { NuvelUiToaster } from "./nuvel-ui-toaster";
export { ToastDuration, ToastType } from "./toaster";

/** Shows a short message where the current container shows such. */
export function showSimpleToast(
  message: string,
  duration?: ToastDuration | null,
): Promise<unknown> {
  return Runtime.get().getToaster().showSimpleToast(message, duration);
}

export function showFailureToast(
  message: string,
  duration: ToastDuration = ToastDuration.LONG,
): Promise<unknown> {
  // Goes through toast, because showSimpleToast has no way to mark a message as a failure.
  return Runtime.get().getToaster().toast(ToastType.SIMPLE, { message, isFailure: true }, duration);
}

export type { ToastContent, Toaster } from "./toaster";
