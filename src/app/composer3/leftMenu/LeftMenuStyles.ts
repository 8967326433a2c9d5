import { Directive, inject } from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";

/** Marks its host as a design panel, and hands the branding's sizes and selection colour to its style sheet. */
@Directive({ host: { class: "leftMenu", "[style]": "variables" } })
export class LeftMenuStyles {
  private readonly branding = inject(BrandingService);

  protected readonly variables = {
    "--font-small": growingFontSize(this.branding, "small"),
    "--font-medium": growingFontSize(this.branding, "medium"),
    "--font-large": growingFontSize(this.branding, "large"),
    "--ring": `0 0 0 3px ${this.branding.getBrandingValue<string>(["colors", "secondary-color"], "#3fa6fa")}`,
  };
}
