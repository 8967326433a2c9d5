import * as fullscreen from "@/zirca-ui/fullscreen";
import type { DialogService } from "../../services/dialog/DialogService";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { RequestFullscreenDialog } from "./RequestFullscreenDialog";

/** Browsers that know only WebKit's name for it are not asked. */
const requests = ["requestFullscreen", "mozRequestFullScreen", "msRequestFullscreen"];

/** Gives an editor in a phone's browser the whole display. */
@service()
@inject("DialogService", "vrxApp")
export class FullscreenService {
  constructor(
    private readonly dialogs: Pick<DialogService, "openWithPromise">,
    private readonly vrxApp: Pick<VistrelXApp, "platform">,
  ) {
    fullscreen.onFullscreenChange.connect(() => this.updateTouchAction());
    // The page works all the same.
    fullscreen.onFullscreenError.connect(() =>
      console.warn("The browser has refused to switch full screen"),
    );
  }

  fullScreenAPIAvailable(): boolean {
    const { platform } = this.vrxApp;
    const isInBrowser = platform === "browser" || platform === "lumora";
    return isInBrowser && requests.some((name) => Reflect.get(document.documentElement, name));
  }

  /** Browsers switch only on a tap, hence the dialog. Rejects when the user cancels it. */
  async openRequestFullscreenDialog(): Promise<void> {
    if (!this.fullScreenAPIAvailable() || this.isInFullscreen()) return;
    await this.dialogs.openWithPromise({
      template: "RequestFullscreenDialog.ng.html",
      controller: RequestFullscreenDialog,
      controllerAs: "RequestFullscreenDialog",
      className: "RequestFullscreenDialog",
      center: true,
      closeByDocument: false,
      // Declining leads back one step already: only its buttons answer.
      closeByEscape: false,
    });
  }

  isInFullscreen(): boolean {
    return fullscreen.isFullscreen();
  }

  requestFullscreen(): void {
    if (!this.isInFullscreen()) fullscreen.requestFullscreen();
  }

  exitFullscreen(): void {
    if (this.isInFullscreen()) fullscreen.exitFullscreen();
  }

  private updateTouchAction(): void {
    if (document.body) document.body.style.touchAction = this.isInFullscreen() ? "none" : "";
  }
}
