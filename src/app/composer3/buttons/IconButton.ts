import { Component, inject, input, output } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";

/** A flat button of an icon and a text. */
@Component({
  selector: "icon-button",
  imports: [SvgIconComponent, TapDirective],
  template: `
    <button type="button" [disabled]="disabled()" [style.font-size]="fontSize" (uiTap)="onTap()">
      <ui-svg-icon [imageUrl]="imageUrl()" [size]="24" />
      {{ text() }}
    </button>
  `,
  styles: `
    :host { flex: none; display: inline-block; }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    button { display: flex; align-items: center; gap: 6px; min-height: 44px; padding: 0 var(--s2); border-radius: var(--r-s); }
    @media (hover: hover) { button:hover { background: var(--accent-tint); } }
  `,
  host: { "[class.disabled]": "disabled()" },
})
export class IconButton {
  readonly disabled = input(false);
  readonly imageUrl = input("");
  readonly text = input("click");
  readonly onSelect = output();
  protected readonly fontSize = growingFontSize(inject(BrandingService), "medium");

  onTap(): void {
    if (!this.disabled()) this.onSelect.emit();
  }
}
