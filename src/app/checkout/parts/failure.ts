import { ToastRef } from "@/vrx-ui/toast/ToastRef";

let shown: unknown;

/** Tells why an order goes no further. On whichever page that is, it stays no longer than until the next attempt. */
export function showFailure(
  toaster: { showFailureToast(text: string): unknown },
  text: string,
): void {
  hideFailure();
  shown = toaster.showFailureToast(text);
}

export async function hideFailure(): Promise<void> {
  const toast = await shown;
  // A container shows messages of its own, which can't be taken back.
  if (toast instanceof nuvel.ui.Toast) toast.hide();
  if (toast instanceof ToastRef) toast.close();
}
