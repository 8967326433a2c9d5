/*
 * Turns the toaster's numbered durations and types into a page toast and shows it. The simple form
 * goes through the general one, so both share the same checks. Bad arguments reject the returned
 * promise, since the checks run inside an async method.
 */
import { IllegalArgumentError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { Toast } from "@/nuvel/ui/popup/toast";
import { type ToastContent, ToastDuration, type Toaster, ToastType } from "./toaster";

/** Milliseconds. */
const durations: Readonly<Record<ToastDuration, number>> = {
  [ToastDuration.SHORT]: 2500,
  [ToastDuration.LONG]: 5000,
};

/** Shows toasts on the page itself. */
export class NuvelUiToaster implements Toaster {
  static {
    register(this, "qem.notification.NuvelUiToaster");
  }

  async toast(
    type: ToastType,
    content: ToastContent,
    duration?: ToastDuration | null,
    priority?: number | null,
  ): Promise<Toast> {
    // No duration is passed on as null, LONG becomes 5000, and a number outside the table gives
    // undefined, which is refused next. Null and undefined must therefore stay distinct here.
    const milliseconds = duration == null ? null : durations[duration];
    if (milliseconds === undefined) {
      throw new IllegalArgumentError(`Unknown toast duration: ${duration}`);
    }
    if (type !== ToastType.SIMPLE) {
      throw new IllegalArgumentError(`Unknown toast type: ${type}`);
    }
    const toast = Toast.create(content.message, milliseconds);
    if (content.isFailure) toast.addClass("failure");
    if (priority != null) toast.setPriority(priority);
    return toast.show();
  }

  showSimpleToast(
    message: string,
    duration?: ToastDuration | null,
    priority?: number | null,
  ): Promise<Toast> {
    return this.toast(ToastType.SIMPLE, { message }, duration, priority);
  }
}
