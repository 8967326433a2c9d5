import { booleanAttribute, Component, Input, inject } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";

/** An icon, optionally in a round badge, whose title shows in the desktop layout. Owners put `(uiTap)` on it. */
@Component({
  selector: "toolbar-button",
  imports: [SvgIconComponent],
  template: `
    <span class="icon" [class.circle]="circleStyle">
      <ui-svg-icon [imageUrl]="imageUrl" [size]="24" />
    </span>
    <span
      class="Toolbar-buttonTitle"
      [style.color]="inverted ? null : titleColor"
      [style.font-size]="fontSize"
      [style.white-space]="wordWrapTitle ? null : 'nowrap'"
    >{{ label }}</span>
    @if (word) {
      <span class="word">{{ word }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      min-width: 44px;
      min-height: 44px;
      padding: var(--s1) var(--s2);
      border-radius: var(--r-s);
      color: #3f4245;
      cursor: pointer;
      outline-offset: -2px;
    }
    :host(.inverted) { color: #e8e8e8; }
    :host(.disabled), :host([disabled]) { opacity: 0.3; pointer-events: none; }
    .icon { flex: none; display: grid; place-items: center; transition: scale 150ms; }
    .circle { width: 40px; height: 40px; border-radius: 50%; background: #fff; box-shadow: var(--shadow-1); }
    :host(.inverted) .circle { background: var(--ink-soft); }
    .word { font-size: var(--t12); line-height: 16px; white-space: nowrap; }
    .Toolbar-buttonTitle { display: none; line-height: 1.4; text-align: center; }
    @media (orientation: landscape) and (min-width: 768px) and (min-height: 425px) {
      :host(:not(.verticalAlign)) { justify-content: flex-start; }
      .circle { margin-bottom: 5px; }
      .Toolbar-buttonTitle { display: block; }
    }
    @media (hover: hover) {
      :host(:hover:not(.inverted)) { background: var(--accent-tint); }
      :host(:hover) .icon { scale: 1.1; }
    }
  `,
  host: {
    class: "Toolbar-button",
    role: "button",
    "[attr.tabindex]": "disabled ? -1 : 0",
    "[attr.aria-label]": "label || tooltip",
    "[attr.aria-disabled]": "disabled || null",
    "[attr.title]": "tooltip || null",
    "[class.verticalAlign]": "verticalAlign",
    "[class.disabled]": "disabled",
    "[class.inverted]": "inverted",
  },
})
export class ToolbarButtonComponent {
  @Input() verticalAlign = false;
  @Input({ transform: booleanAttribute }) disabled = false;
  @Input() tooltip = "";
  @Input() wordWrapTitle = true;
  @Input() imageUrl = "";
  @Input() label = "";
  /** Always shows, and is short enough for a phone. */
  @Input() word = "";
  @Input() circleStyle = true;
  /** Light colours, for a dark bar. */
  @Input() inverted = false;

  private readonly branding = inject(BrandingService);
  protected readonly titleColor = this.branding.contentFontColor;
  protected readonly fontSize = growingFontSize(
    this.branding,
    this.branding.device === "phone" ? "tiny" : "small",
  );
}
