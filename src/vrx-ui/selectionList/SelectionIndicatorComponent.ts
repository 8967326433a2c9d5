/*
 * Draws a white check mark on a disc whose colour tells the state: grey when neither input is set,
 * the theme's selection colour otherwise. Both inputs become classes on the branded element, and
 * getBrandingStyle supplies the matching rules.
 */
import { Component, forwardRef, Input } from "@angular/core";
import { AssetUrlPipe } from "../AssetUrlPipe";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import type { BrandingComponent } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { SvgIconComponent } from "../icon/SvgIconComponent";

/** The round check mark on a tile. */
@Component({
  selector: "ui-selection-indicator",
  imports: [AssetUrlPipe, BrandingDirective, SvgIconComponent],
  providers: [
    { provide: BRANDING_COMPONENT, useExisting: forwardRef(() => SelectionIndicatorComponent) },
  ],
  template: `
    <div uiBranding [class.selected]="selected" [class.semiSelected]="semiSelected">
      <ui-svg-icon color="#fff" [imageUrl]="'images/accept' | uiAssetUrl" />
    </div>
  `,
  styles: `
    :host { display: block; border-radius: 50%; }
    div { position: relative; width: 100%; height: 100%; border-radius: 50%; box-shadow: 0 0 2px rgb(0 0 0 / 50%); }
    ui-svg-icon { position: absolute; inset: 15%; }
  `,
})
export class SelectionIndicatorComponent implements BrandingComponent {
  @Input() selected = false;
  /** Shows what a click would do. */
  @Input() semiSelected = false;

  /**
   * The faded look needs semiSelected without selected. With both set, as when a selected tile is
   * also marked for a possible click, the `:not` keeps the disc at full opacity, so a real
   * selection never looks tentative.
   */
  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      "": { backgroundColor: "#d5d6d7" },
      "&.selected, &.semiSelected": { backgroundColor: theme.uiSelectionColor },
      "&.semiSelected:not(.selected)": { opacity: 0.6 },
    };
  }
}
