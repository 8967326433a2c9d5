import { type Bounds, NativePopupWindow, type Triggers } from "../common/popup-window";
import { osx } from "./container";

const CLOSED_BY_USER = 0;

/** A window of the container, which places it and measures in CSS pixels. */
export class OSXPopupWindow extends NativePopupWindow {
  override open(url: string, bounds: Bounds, _features?: string | null, triggers?: Triggers): void {
    const area = qem.popupwindow.getWindowArea(bounds);
    osx().webview.open(
      url,
      this.getMatchPattern(triggers),
      area.getWidth(),
      area.getHeight(),
      (address) =>
        this.isTrigger(address, triggers) ? this.endAt(address, triggers) : this.endByUser(),
      (code) => {
        if (code !== CLOSED_BY_USER) console.error(`The popup failed: ${code}`);
        // Whoever waits for a window that never came would wait for ever.
        this.endByUser();
      },
    );
  }
}
