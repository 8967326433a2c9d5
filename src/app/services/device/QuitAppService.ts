import { inject, service } from "../../utils/bridge/marks";
import { askToLeave } from "../dialog/askToLeave";
import type { ConfirmService } from "../dialog/ConfirmService";
import type { Runtime } from "../platform/RuntimeService";
import { unsavedWork } from "../unsavedWork";

type QuitListener = () => unknown;

/**
 * Answers the container's request to close the application. Asks first when work would be lost; an editor or an update
 * then decides with a question of its own.
 */
@service()
@inject("RuntimeService", "ConfirmService")
export class QuitAppService {
  /** For callers who know of work that nobody else does. */
  private showGenericQuitConfirm = false;
  private current?: QuitListener;

  constructor(
    private readonly runtime: Runtime,
    private readonly confirms: Pick<ConfirmService, "confirm">,
  ) {
    this.removeQuitAppListener();
  }

  /** Until the scope ends, when one is given. */
  setQuitAppListener(callback: QuitListener, context?: unknown, scope?: angular.IScope): void {
    if (!this.runtime.canQuitApp()) return;
    this.current = callback;
    this.runtime
      .onCloseRequest()
      .clear()
      .add(() => this.handleCloseRequest(() => callback.call(context)));
    scope?.$on("$destroy", () => this.removeQuitAppListener());
  }

  /** Puts the generic handler back; with a callback, only while that one is in place. */
  removeQuitAppListener(callback = this.current): void {
    if (callback !== this.current) return;
    this.setQuitAppListener(this.quitApp, this);
  }

  quitApp(): void {
    if (this.runtime.canQuitApp()) this.runtime.quitApp();
  }

  enableGenericQuitConfirm(): void {
    this.showGenericQuitConfirm = true;
  }

  disableGenericQuitConfirm(): void {
    this.showGenericQuitConfirm = false;
  }

  private handleCloseRequest(proceed: QuitListener): void {
    // What was done in a panel belongs to what the questions are about.
    nuvel.ui.layers.leave("quit");
    const hasEditor = this.current !== this.quitApp;
    const isUnsaved = hasEditor
      ? unsavedWork.exists("screen", "application")
      : unsavedWork.exists();
    if (!this.showGenericQuitConfirm && !isUnsaved) {
      proceed();
      return;
    }
    askToLeave(this.confirms, nuvel.message("app.quitApp.confirm")).then((isMeant) => {
      if (isMeant) proceed();
    });
  }
}
