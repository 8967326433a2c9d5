import { type Bounds, NativePopupWindow, type Triggers } from "../common/popup-window";
import { plugins } from "./plugins";

/** The screen below may change while the customer pays. */
class Backdrop extends nuvel.ui.Popup {
  override end(by: nuvel.ui.LayerEnd): nuvel.ui.LayerAnswer {
    return by === "leave" ? "stays" : super.end(by);
  }
}

/** The container's browser above the page, which a tap beside it closes. */
export class PhonePopupWindow extends NativePopupWindow {
  override open(url: string, bounds: Bounds, features?: string | null, triggers?: Triggers): void {
    const kinds = [nuvel.Rectangle, nuvel.Dimension, nuvel.Insets];
    if (!kinds.some((kind) => bounds instanceof kind)) {
      throw new nuvel.IllegalArgumentError("No rectangleOrDimensionOrInsets found");
    }
    super.open(url, bounds, features, triggers);
  }

  protected override openImpl(
    url: string,
    left: number,
    top: number,
    width: number,
    height: number,
    _features?: string | null,
    triggers?: Triggers,
  ): void {
    const { browser } = plugins();
    const hasTrigger = triggers?.successTrigger || triggers?.failureTrigger;
    const pattern = hasTrigger ? this.getMatchPattern(triggers) : "";
    const closeBrowser = () => browser.close();
    const backdrop = new Backdrop().setModal(true).setAutoClose(true);
    backdrop.one("popupClose", closeBrowser).open();

    const end = (address: string | null) => {
      backdrop.off("popupClose", closeBrowser).close().destroy();
      if (!address) this.endByUser();
      else if (this.isTrigger(address, triggers)) this.endAt(address, triggers);
    };
    browser.open(url, pattern, left, top, width, height, true).then(end, (error) => {
      // The backdrop must not stay over a browser that never came.
      console.error("The browser could not be opened", error);
      end(null);
    });
  }
}
