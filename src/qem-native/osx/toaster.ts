import { osx } from "./container";

const { ToastDuration, ToastType } = qem.notification;
type Duration = qem.notification.ToastDuration | null;

const SECONDS_PER_WORD = 0.25;

/** Has the container show toasts. Durations are seconds. */
export class OSXToaster implements qem.notification.Toaster {
  static readonly DURATION_SHORT = 2;
  static readonly DURATION_LONG = 5;

  async toast(
    type: qem.notification.ToastType,
    { message }: qem.notification.ToastContent,
    duration?: Duration,
  ): Promise<void> {
    if (type !== ToastType.SIMPLE) {
      throw new nuvel.IllegalArgumentError(`Unsupported toast type: ${type}`);
    }
    osx().general.showNotification(message, toSeconds(message, duration), "toast");
  }

  showSimpleToast(message: string, duration?: Duration): Promise<void> {
    return this.toast(ToastType.SIMPLE, { message }, duration);
  }
}

function toSeconds(message: string, duration?: Duration): number {
  if (duration === ToastDuration.LONG) return OSXToaster.DURATION_LONG;
  if (duration === ToastDuration.SHORT) return OSXToaster.DURATION_SHORT;
  const words = message.split(/\s+/).length;
  return Math.max(OSXToaster.DURATION_SHORT, Math.ceil(SECONDS_PER_WORD * words));
}
