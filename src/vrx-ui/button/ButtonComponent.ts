import { booleanAttribute, ChangeDetectionStrategy, Component, Input } from "@angular/core";
import { darkenColor, lightenColor } from "../branding/colors";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import { type StyleRecord, WITH_MOUSE } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { VERY_FAST } from "../durations";
import { iconColor } from "../icon/iconColor";
import { blockDisabledClicks } from "./blockDisabledClicks";

/** The plain, the flat and the raised button. Screens put `(uiTap)` on it. */
@Component({
  selector: "button[uiButton], button[uiFlatButton], button[uiRaisedButton]",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    "[style.background-color]": "backgroundColor",
    "[class.disabled]": "disabled",
    "[attr.aria-disabled]": "disabled || null",
    "[attr.title]": "tooltip || null",
  },
  template: `
    <ng-content select="[uiIconLeft]" />
    <ng-content />
    <ng-content select="[uiIconRight]" />
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      justify-content: center;
      min-height: 44px;
      padding: 4px 12px;
      border-radius: var(--r-button, 2px);
      font-family: inherit;
      font-weight: 500;
      cursor: pointer;
    }
    :host([uiRaisedButton]) { padding: 4px 16px; box-shadow: 0 1px 3px -1px rgb(0 0 0 / 33%); }
    :host([uiRaisedButton]:active) { box-shadow: none; }
    :host(.disabled), :host([disabled]) {
      box-shadow: none;
      opacity: 0.6;
      pointer-events: none;
      -webkit-user-select: none;
      user-select: none;
    }
  `,
})
export class ButtonComponent implements BrandingComponent {
  @Input() backgroundColor?: string | null;
  @Input({ transform: booleanAttribute }) disabled = false;
  @Input() tooltip?: string | null;

  readonly scaleFactor = 1.2;

  constructor() {
    createBrandingDirective(this);
    blockDisabledClicks(this);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    const highlighted = { backgroundColor: lightenColor(theme.uiSelectionColor, 0.9) };
    return {
      "": {
        border: `1px solid ${darkenColor(theme.uiButtonColor, 0.1)}`,
        backgroundColor: theme.uiButtonColor,
        color: theme.uiFontColorDark,
        fontSize: theme.uiCommonFontSize,
        transition: `background-color ${VERY_FAST}, box-shadow ${VERY_FAST}, opacity ${VERY_FAST}`,
      },
      "&:where([uiFlatButton])": { border: 0, backgroundColor: "transparent" },
      "&.disabled, &[disabled]": { backgroundColor: theme.uiButtonColor },
      "&:active": highlighted,
      "ui-svg-icon": { ...iconColor(theme.uiIconColorDark), transition: `transform ${VERY_FAST}` },
      [WITH_MOUSE]: {
        "&:hover": highlighted,
        "&:hover ui-svg-icon:first-of-type": { transform: `scale(${this.scaleFactor})` },
      },
    };
  }
}
