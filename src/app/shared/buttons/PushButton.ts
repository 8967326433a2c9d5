import { Component, computed, inject, input } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { contrastTextColor, growingFontSize } from "../../services/branding/style";
import { Pressable } from "./Pressable";

/** A button in the branding's colours. Whoever shows it listens to its clicks or taps. */
@Component({
  selector: "push-button",
  imports: [SvgIconComponent],
  hostDirectives: [Pressable],
  template: `
    @if (iconPath()) {
      <ui-svg-icon [imageUrl]="iconPath()" [color]="color()" [size]="iconSize()" />
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      justify-content: center;
      gap: var(--s2);
      min-height: 44px;
      padding: var(--s2) 22px;
      font-weight: 500;
      vertical-align: middle;
      cursor: pointer;
      user-select: none;
      -webkit-user-select: none;
      transition: filter 150ms;
    }
    @media (hover: hover) {
      :host(:hover) { filter: brightness(1.08); }
    }
    :host(:active) { filter: brightness(1.16); }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    :host(.icon-right) { flex-direction: row-reverse; }
    :host(.icon-left) { padding-left: var(--s2); }
    ui-svg-icon { flex: none; }
  `,
  host: {
    "[class.disabled]": "disabled()",
    "[attr.aria-disabled]": "disabled() || null",
    "[style.background-color]": "backgroundColor()",
    "[style.color]": "color()",
    "[style.border-radius]": "borderRadius",
    "[style.font-size]": "fontSize()",
  },
})
export class PushButton {
  /** Unbound, the style sheet's colours hold. */
  readonly primary = input<boolean>();
  readonly deviceFontSize = input("medium");
  readonly disabled = input(false);
  readonly iconPath = input("");
  readonly iconSize = input(20);

  private readonly branding = inject(BrandingService);
  protected readonly backgroundColor = computed(() => {
    const { branding } = this;
    if (this.primary() === undefined) return "";
    return this.primary()
      ? branding.getBrandingValue(["buttons", "button-continue-bg-color"], branding.primaryColor)
      : branding.getBrandingValue<string>(["buttons", "button-bg-color"], "#e1e7ec");
  });
  protected readonly color = computed(
    () => this.backgroundColor() && contrastTextColor(this.backgroundColor(), this.branding),
  );
  protected readonly borderRadius = this.branding.getBrandingValue(
    ["buttons", "button-radius"],
    this.branding.globalRadius,
  );
  protected readonly fontSize = computed(() =>
    growingFontSize(this.branding, this.deviceFontSize()),
  );
}
