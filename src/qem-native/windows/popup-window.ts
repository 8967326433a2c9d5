import { NativePopupWindow, type Triggers } from "../common/popup-window";
import { win32 } from "./container";

/** A window of the container, which places it. */
export class WindowsPopupWindow extends NativePopupWindow {
  protected override openImpl(
    url: string,
    _left: number,
    _top: number,
    width: number,
    height: number,
    _features?: string | null,
    triggers?: Triggers,
  ): void {
    const { popup } = win32();
    popup.openPopup(url, this.getMatchPattern(triggers), width, height).then(
      ({ reason, url: address = "" }) => {
        if (reason === popup.CloseSuccessReason.CLOSE_CALLED) this.endByUser();
        else if (reason === popup.CloseSuccessReason.CLOSED_BY_TRIGGER)
          this.endAt(address, triggers);
      },
      (error) => {
        // First, since whoever waits for a window that never came would wait for ever.
        this.endByUser();
        if (error?.reason !== popup.CloseErrorReason.POPUP_CLOSED_BY_USER) throw error;
      },
    );
  }
}
