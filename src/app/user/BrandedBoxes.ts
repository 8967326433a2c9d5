import { Directive, inject } from "@angular/core";
import { BrandingService } from "../services/branding/BrandingService";

/** Gives the boxes inside its element the retailer's style. */
@Directive({
  host: {
    "[style.--box-background]": "branding.boxBackgroundColor",
    "[style.--box-border-color]": "branding.boxBorderColor",
    "[style.--box-border-width]": "branding.boxBorderWidth",
    "[style.--box-radius]": "branding.boxBorderRadius",
    "[style.--box-shadow]": "branding.boxShadow",
  },
})
export class BrandedBoxes {
  protected readonly branding = inject(BrandingService);
}
