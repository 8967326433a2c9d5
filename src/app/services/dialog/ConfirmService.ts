import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { ConfirmDialog, type ConfirmDialogData } from "./ConfirmDialog";
import type { Dialog } from "./Dialog";
import type { DialogService } from "./DialogService";

/** Asks plain questions, gives plain notices, and has the browser ask before the page is left. */
@service()
@inject("$window", "DialogService", "vrxApp")
export class ConfirmService {
  private dialog: Dialog | null = null;
  private readonly usesNativeDialogs: boolean;
  private windowUnloadListenerBound = false;
  private windowUnloadMessage = "";

  constructor(
    private readonly window: Window,
    private readonly dialogs: Pick<DialogService, "open">,
    private readonly vrxApp: Pick<VistrelXApp, "platform" | "runtime">,
  ) {
    this.usesNativeDialogs = vrxApp.platform === "osx";
  }

  /**
   * Rejects when the user declines. The answer is the word on the button that agrees. What it asks about may end by itself,
   * and the question goes with it.
   */
  async confirm(
    message: string,
    title?: string,
    answer?: string,
    ended?: PromiseLike<unknown>,
  ): Promise<true> {
    if (!this.usesNativeDialogs) return this.showDialog(message, false, title, answer, ended);
    // The system's buttons only say "OK" and "Cancel".
    const isQuestion = !answer || message.endsWith("?");
    if (this.window.confirm(isQuestion ? message : `${message}\n\n${answer}\u00a0?`)) return true;
    throw false;
  }

  async alert(message: string, title?: string, answer?: string): Promise<true> {
    if (!this.usesNativeDialogs) return this.showDialog(message, true, title, answer);
    this.window.alert(message);
    return true;
  }

  async showDialog(
    message: string,
    alert = false,
    title = nuvel.message("app.confirm.dialog.title"),
    answer = nuvel.message("app.confirm.dialog.ok"),
    ended?: PromiseLike<unknown>,
  ): Promise<true> {
    const data: ConfirmDialogData = { title, message, alert, answer };
    const dialog = this.dialogs.open({
      // Another question may be open, whose answer is none to this one.
      name: `ConfirmDialog ${message}`,
      template: "ConfirmDialog.ng.html",
      controller: ConfirmDialog,
      controllerAs: "ConfirmDialog",
      bindToController: true,
      className: "ConfirmDialog",
      ariaRole: "alertdialog",
      center: true,
      data,
      showClose: false,
      closeByEscape: false,
      closeByDocument: false,
      closeByNavigation: false,
    });
    this.dialog = dialog;
    const close = () => dialog.close();
    ended?.then(close, close);
    const record = await dialog.closePromise;
    if (record.value !== true) throw record;
    return true;
  }

  closeDialog(): void {
    if (!this.usesNativeDialogs) this.dialog?.close();
  }

  /** The web edition's own rule. Elsewhere the list of unsaved work is asked. */
  warnOfUnsavedWork(isUnsaved: boolean): void {
    if (this.vrxApp.platform !== "lumora") return;
    if (isUnsaved) this.addBeforeUnloadHandler(nuvel.message("app.editor.warning.cartItemChanged"));
    else this.removeBeforeUnloadHandler();
  }

  /** The first message stays until the handler is removed. */
  addBeforeUnloadHandler(message: string): void {
    if (this.windowUnloadListenerBound) return;
    this.windowUnloadListenerBound = true;
    this.windowUnloadMessage = message;
    this.window.addEventListener("beforeunload", this.warnBeforeUnload);
  }

  removeBeforeUnloadHandler(): void {
    this.windowUnloadListenerBound = false;
    this.window.removeEventListener("beforeunload", this.warnBeforeUnload);
  }

  private readonly warnBeforeUnload = (event: BeforeUnloadEvent): void => {
    event.preventDefault();
    // Older web views show the text, and ask only when there is one.
    event.returnValue = this.windowUnloadMessage;
  };
}
