import { Injectable } from "@angular/core";
import { BrandingService } from "@/vrx-ui/branding/BrandingService";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** Gives the widget kit the retailer's branding. */
@Injectable()
export class VrxUiBrandingService extends BrandingService {
  constructor(vrxApp: VistrelXApp) {
    super();
    const value = (group: string, key: string, defaultValue?: string) =>
      vrxApp.getBrandingValue([group, key], defaultValue);
    this.addBranding({
      uiPrimaryColor: value("colors", "primary-color"),
      uiSecondaryColor: value("colors", "secondary-color"),
      uiSelectionColor: value("colors", "selection-color", "#397af2"),
      uiBackgroundColor: value("body", "body-bg"),
      uiBackgroundColorLight: value("body", "body-bg-lighter"),
      uiFontColorDark: value("body", "body-font-color"),
      uiFontColorLight: value("body", "body-font-color-alt"),
      uiIconColorDark: value("body", "body-font-color"),
      uiCommonFontSize: value("fonts", "common-font-size", "16px"),
      uiInactiveColor: "#bbb",
      // The kit's own greys would stand out beside the buttons, fields and toasts of the older toolkit.
      uiButtonColor: value("body", "body-bg-lighter"),
      uiBorderColor: value("controls", "box-border-color"),
      uiToastBackgroundColor: value("body", "body-font-color"),
      uiToastFontColor: value("body", "body-bg-lighter"),
    });
  }
}
