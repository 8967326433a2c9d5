import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  EventEmitter,
  Input,
  type OnChanges,
  Output,
  type SimpleChanges,
  signal,
} from "@angular/core";
import { darkenColor, lightenColor } from "../../branding/colors";
import { type BrandingComponent, createBrandingDirective } from "../../branding/HostBranding";
import { type StyleRecord, WITH_MOUSE } from "../../branding/styleClass";
import type { Theme } from "../../branding/theme";
import { FAST, VERY_FAST } from "../../durations";
import { iconColor } from "../../icon/iconColor";
import { SvgIconComponent } from "../../icon/SvgIconComponent";
import { onHostTap } from "../../pointer/TapDirective";
import { blockDisabledClicks } from "../blockDisabledClicks";

/** A round, raised icon button. While it is active its icon is turned, which makes a cross of a plus. */
@Component({
  selector: "button[uiFloatingButton]",
  imports: [SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    "[class.disabled]": "disabled",
    "[class.active]": "isActive",
    "[attr.aria-disabled]": "disabled || null",
    "[attr.aria-pressed]": "animate ? isActive : null",
    "[attr.title]": "title || null",
    "[style.width.px]": "size",
    "[style.height.px]": "size",
    "[style.max-width.px]": "size",
    "[style.max-height.px]": "size",
  },
  template: `
    <ui-svg-icon [class.turned]="isActive && animate" [imageUrl]="imageUrl" [size]="size / 2" />
  `,
  styles: `
    :host {
      z-index: 1;
      display: flex;
      flex: none;
      align-items: center;
      justify-content: center;
      box-sizing: border-box;
      min-width: 20px;
      min-height: 20px;
      padding: 8px;
      border: 0;
      border-radius: 50%;
      box-shadow: 0 1px 3px rgb(0 0 0 / 33%);
      cursor: pointer;
      transition: all ${VERY_FAST};
    }
    :host(.active) { box-shadow: 0 1px 1px rgb(0 0 0 / 10%); }
    :host(.disabled) { cursor: default; filter: saturate(0.5) brightness(1.1); opacity: 0.6; }
    ui-svg-icon { transition: transform ${FAST}; }
    .turned { transform: rotate(45deg); }
  `,
})
export class FloatingButtonComponent implements BrandingComponent, OnChanges {
  private readonly active = signal(false);

  @Input() imageUrl = "";
  @Input({ transform: booleanAttribute }) disabled = false;
  @Input() size = 40;
  @Input() title = "";
  /** Takes the place of the theme's primary colour. */
  @Input() backgroundColor: string | null = null;
  /** Whether a tap switches the active state. */
  @Input() animate = true;
  @Output() readonly isActiveChange = new EventEmitter<boolean>();

  private readonly branding = createBrandingDirective(this);

  constructor() {
    blockDisabledClicks(this);
    onHostTap(() => this.onTap());
  }

  get isActive(): boolean {
    return this.active();
  }

  @Input()
  set isActive(isActive: boolean) {
    this.active.set(isActive);
  }

  ngOnChanges(changes: SimpleChanges): void {
    if ("backgroundColor" in changes) this.branding.updateBranding();
  }

  onTap(_event?: unknown): void {
    if (!this.animate) return;
    this.isActive = !this.isActive;
    this.isActiveChange.emit(this.isActive);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    const color = this.backgroundColor || theme.uiPrimaryColor;
    return {
      "": { backgroundColor: color },
      "&.active:not(.disabled)": { backgroundColor: lightenColor(color, 0.1) },
      [WITH_MOUSE]: { "&:hover:not(.disabled)": { backgroundColor: darkenColor(color, 0.1) } },
      "ui-svg-icon": iconColor(theme.uiFontColorLight),
    };
  }
}
