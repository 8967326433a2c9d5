import type { DialogService } from "../../common/dialog/DialogService";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { RequestFullscreenDialog } from "./RequestFullscreenDialog";

// The standard name of each part of the interface comes first, then those of older web views.
const requests = ["requestFullscreen", "mozRequestFullScreen", "msRequestFullscreen"];
const exits = ["exitFullscreen", "webkitExitFullscreen", "mozCancelFullScreen", "msExitFullscreen"];
const elements = [
  "fullscreenElement",
  "mozFullScreenElement",
  "webkitFullscreenElement",
  "msFullscreenElement",
];
const changeEvents = [
  "fullscreenchange",
  "mozfullscreenchange",
  "webkitfullscreenchange",
  "MSFullscreenChange",
];

function findMember(owner: object, names: readonly string[]): unknown {
  return names.map((name) => Reflect.get(owner, name)).find(Boolean);
}

/** A browser may refuse, and the page works all the same. */
async function callFirst(owner: object, names: readonly string[]): Promise<void> {
  try {
    await (findMember(owner, names) as (() => unknown) | undefined)?.call(owner);
  } catch (error) {
    console.warn("The browser has refused to switch full screen:", error);
  }
}

/** Gives an editor in a phone's browser the whole display. */
@service()
@inject("DialogService", "vrxApp")
export class FullscreenService {
  constructor(
    private readonly dialogs: Pick<DialogService, "openWithPromise">,
    private readonly vrxApp: Pick<VistrelXApp, "platform">,
  ) {
    for (const name of changeEvents)
      document.addEventListener(name, () => this.updateTouchAction());
  }

  fullScreenAPIAvailable(): boolean {
    const { platform } = this.vrxApp;
    const isInBrowser = platform === "browser" || platform === "lumora";
    return isInBrowser && Boolean(findMember(document.documentElement, requests));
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
    });
  }

  isInFullscreen(): boolean {
    return Boolean(findMember(document, elements));
  }

  requestFullscreen(): void {
    if (!this.isInFullscreen()) callFirst(document.documentElement, requests);
  }

  exitFullscreen(): void {
    if (this.isInFullscreen()) callFirst(document, exits);
  }

  private updateTouchAction(): void {
    if (document.body) document.body.style.touchAction = this.isInFullscreen() ? "none" : "";
  }
}
