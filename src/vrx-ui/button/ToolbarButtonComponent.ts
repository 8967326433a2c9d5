import { booleanAttribute, Component, forwardRef, Input, inject, ViewChild } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { BRANDING_COMPONENT } from "../branding/BrandingDirective";
import { lightenColor } from "../branding/colors";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import { type StyleRecord, WITH_MOUSE } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { VERY_FAST } from "../durations";
import { injectHostElement } from "../hostElement";
import { iconColor } from "../icon/iconColor";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { PopoverComponent } from "../overlay/PopoverComponent";
import { onHostTap } from "../pointer/TapDirective";
import { isTouchDevice$ } from "../responsive/Breakpoint";
import { BreakpointObserverService } from "../responsive/BreakpointObserverService";
import { blockDisabledClicks } from "./blockDisabledClicks";

/** An icon with a label that only the desktop layout has room for. */
@Component({
  selector: "button[uiToolbarButton]",
  imports: [PopoverComponent, SvgIconComponent],
  providers: [
    { provide: BRANDING_COMPONENT, useExisting: forwardRef(() => ToolbarButtonComponent) },
  ],
  host: {
    "[class.desktop]": "responsiveMode() === 'desktop'",
    "[class.disabled]": "disabled",
    "[attr.aria-disabled]": "disabled || null",
    "[attr.title]": "tooltip || null",
    "(mouseenter)": "openConnectedOverlay()",
    "(mouseleave)": "closeConnectedOverlay()",
  },
  template: `
    <span
      class="iconContainer"
      [class.circle]="circleStyle"
      [style.width.px]="circleStyle ? circleStyleContainerSize : null"
      [style.height.px]="circleStyle ? circleStyleContainerSize : null"
    >
      <ui-svg-icon [imageUrl]="imageUrl" [size]="iconSizePX" />
    </span>
    <span
      class="label"
      [class.noWrap]="circleStyle || !wordWrap"
      ><ng-content
    /></span>
    @if (instantTooltip) {
      <span class="name">{{ instantTooltip }}</span>
    }
    <ui-popover
      [uiConnectedOverlayHasBackdrop]="false"
      [uiPopoverDirections]="popoverDirections"
      [panelOffset]="1"
    >
      <span class="instantTooltip">{{ instantTooltip }}</span>
    </ui-popover>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      min-width: 44px;
      height: 100%;
      min-height: 44px;
      padding: 0 10px;
      border: 0;
      border-radius: var(--r-s, 0);
      font-family: inherit;
      cursor: pointer;
      outline-offset: -2px;
    }
    :host(.disabled), :host([disabled]) { opacity: 0.4; cursor: default; pointer-events: none; }
    .iconContainer { display: grid; flex: none; place-items: center; transition: all ${VERY_FAST}; }
    .circle {
      margin-bottom: 5px;
      border-radius: 50%;
      background: #fff;
      box-shadow: 0 1px 3px rgb(0 0 0 / 20%);
    }
    ui-svg-icon { transition: all ${VERY_FAST}; }
    .label { line-height: 1.4; text-align: center; }
    .noWrap { white-space: nowrap; }
    /* Out of sight, the words still name the button for screen readers. */
    .name, :host(:not(.desktop)) .label {
      position: absolute;
      width: 1px;
      height: 1px;
      overflow: hidden;
      clip-path: inset(50%);
    }
    .label:not(:empty) + .name { display: none; }
    .instantTooltip { padding: 0 4px; font-size: 14px; }
  `,
})
export class ToolbarButtonComponent implements BrandingComponent {
  private readonly host = injectHostElement();
  @ViewChild(PopoverComponent, { static: true }) private popover!: PopoverComponent;

  @Input({ transform: booleanAttribute }) disabled = false;
  @Input() tooltip = "";
  /** Shown as soon as the mouse is on the button. */
  @Input() instantTooltip = "";
  @Input() circleStyle = false;
  @Input() wordWrap = true;
  @Input() imageUrl = "";
  @Input() iconSizePX = 24;

  readonly popoverDirections = ["top", "bottom"];
  protected readonly responsiveMode = toSignal(inject(BreakpointObserverService).responsiveMode$);

  constructor() {
    createBrandingDirective(this);
    blockDisabledClicks(this);
    onHostTap(() => this.closeConnectedOverlay());
  }

  /** The circle around the icon's square. */
  get circleStyleContainerSize(): number {
    return Math.SQRT2 * this.iconSizePX;
  }

  openConnectedOverlay(): void {
    if (this.instantTooltip && !isTouchDevice$.value && !this.popover.open) {
      this.popover.openAtElement(this.host);
    }
  }

  closeConnectedOverlay(): void {
    this.popover.close();
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      "": { background: "none", transition: `background-color ${VERY_FAST}` },
      "ui-svg-icon": iconColor(theme.uiIconColorDark),
      ".label": { fontSize: Number.parseInt(theme.uiCommonFontSize, 10) - 2 },
      [WITH_MOUSE]: {
        "&:hover:not(:active)": { backgroundColor: lightenColor(theme.uiSelectionColor, 0.9) },
        "&:hover ui-svg-icon": { transform: "scale(1.2)" },
      },
    };
  }
}
