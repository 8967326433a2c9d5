import { inject, service } from "../../utils/bridge/marks";
import type { ConfirmService } from "../dialog/ConfirmService";
import type { Runtime } from "../platform/RuntimeService";

type QuitListener = () => unknown;

/** Answers the container's request to close the application. One handler at a time does: this one, or an editor's. */
@service()
@inject("RuntimeService", "ConfirmService")
export class QuitAppService {
  /** Whether the generic handler asks first. */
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
    const handle = () => {
      // What was done in a panel belongs to what the question is about.
      nuvel.ui.layers.leave("quit");
      callback.call(context);
    };
    this.runtime.onCloseRequest().clear().add(handle);
    scope?.$on("$destroy", () => this.removeQuitAppListener());
  }

  /** Puts the generic handler back; with a callback, only while that one is in place. */
  removeQuitAppListener(callback = this.current): void {
    if (callback !== this.current) return;
    this.setQuitAppListener(this.handleCloseRequest, this);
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

  private handleCloseRequest(): void {
    if (!this.showGenericQuitConfirm) {
      this.quitApp();
      return;
    }
    this.confirms
      .confirm(
        nuvel.message("app.quitApp.confirm"),
        undefined,
        nuvel.message("app.confirm.dialog.quit"),
      )
      .then(
        () => this.quitApp(),
        () => undefined,
      );
  }
}
