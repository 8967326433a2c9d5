import { Component, EventEmitter, Input, inject, Output, signal } from "@angular/core";
import { sleep } from "@/zirca/async";
import { darkenColor, lightenColor } from "../../branding/colors";
import { type BrandingComponent, createBrandingDirective } from "../../branding/HostBranding";
import { type StyleRecord, WITH_MOUSE } from "../../branding/styleClass";
import type { Theme } from "../../branding/theme";
import { VERY_FAST } from "../../durations";
import { iconColor } from "../../icon/iconColor";
import { SvgIconComponent } from "../../icon/SvgIconComponent";
import { onHostTap } from "../../pointer/TapDirective";

export const buttonToggleComponentSelector = "ui-button-toggle";

/** Padding and border on both sides of the icon. */
const FRAME = 14;

/** What a toggle needs of the group around it. */
export abstract class ToggleGroup {
  abstract readonly disabled: boolean;
}

/** An icon that can be selected, as one of a group. */
@Component({
  selector: "ui-button-toggle",
  imports: [SvgIconComponent],
  host: {
    role: "radio",
    "[tabIndex]": "isLocked ? -1 : 0",
    "[attr.aria-checked]": "selected",
    "[attr.aria-disabled]": "isLocked || null",
    "[attr.title]": "tooltip || null",
    "[class.selected]": "selected",
    "[class.disabled]": "disabled",
  },
  template: `<ui-svg-icon [imageUrl]="imageUrl" [size]="iconSize" />`,
  styles: `
    :host { display: inline-grid; place-items: center; padding: 6px; cursor: pointer; outline-offset: -2px; }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    @media (pointer: coarse) { :host { box-sizing: border-box; min-width: 44px; min-height: 44px; } }
  `,
})
export class ButtonToggleComponent implements BrandingComponent {
  private readonly group = inject(ToggleGroup, { optional: true });
  private readonly isSelected = signal(false);
  private readonly fittedSize = signal(0);

  @Input() disabled = false;
  @Input() value = "";
  @Input() imageUrl = "";
  @Input() tooltip = "";
  /** Also for what the binding changes, unless the toggle is disabled. */
  @Output() readonly selectedChange = new EventEmitter<boolean>();

  constructor() {
    createBrandingDirective(this);
    onHostTap(() => {
      if (!this.isLocked) this.selected = true;
    });
  }

  get selected(): boolean {
    return this.isSelected();
  }

  @Input()
  set selected(selected: boolean) {
    if (selected === this.selected) return;
    this.isSelected.set(selected);
    if (!this.disabled) this.selectedChange.emit(selected);
  }

  get iconSize(): number {
    return this.fittedSize();
  }

  protected get isLocked(): boolean {
    return this.disabled || (this.group?.disabled ?? false);
  }

  /** Fits the icon into a toggle of this outer size, once the screen's check is over. */
  async matchIconSize(totalSize: number): Promise<void> {
    await sleep();
    this.fittedSize.set(totalSize - FRAME);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    const dark = darkenColor(theme.uiButtonColor, 0.1);
    return {
      "": { border: `1px solid ${dark}`, borderRightWidth: 0 },
      "&:first-of-type": { borderTopLeftRadius: 5, borderBottomLeftRadius: 5 },
      "&:last-of-type": {
        borderRightWidth: 1,
        borderTopRightRadius: 5,
        borderBottomRightRadius: 5,
      },
      "ui-svg-icon": { ...iconColor(theme.uiIconColorDark), transition: `all ${VERY_FAST}` },
      [WITH_MOUSE]: { "&:hover": { backgroundColor: lightenColor(theme.uiSelectionColor, 0.9) } },
      "&:active": { backgroundColor: dark },
      "&.selected": {
        backgroundColor: `var(--accent-tint, ${darkenColor(theme.uiButtonColor, 0.05)})`,
        boxShadow: "inset 0 1px 2px rgba(0, 0, 0, 0.1)",
      },
    };
  }
}
