import { Component, computed, ElementRef, inject, input, output } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { UrlResolver } from "../../services/branding/UrlResolver";
import { AssetUrlPipe } from "../pipes/AssetUrlPipe";

/** Milliseconds in which the second tap of a double tap passes by. */
const pause = 100;

/** A row that stands for a panel and shows what is chosen there. */
@Component({
  selector: "panel-selector",
  imports: [AssetUrlPipe, SvgIconComponent],
  template: `
    <button type="button" class="PanelSelector-Container" [class.disabled]="disabled()" [disabled]="disabled()">
      <span class="picture" [style.background-image]="isSvg() ? null : 'url(' + quoted() + ')'">
        @if (isSvg()) {
          <ui-svg-icon [imageUrl]="image()" />
        }
      </span>
      <span class="texts">
        <span class="label" [style.font-size]="labelFontSize">{{ label() }}</span>
        <span [style.font-size]="valueFontSize">{{ value() }}</span>
      </span>
      @if (showArrow()) {
        <ui-svg-icon class="arrow" [imageUrl]="'images/head_back_thin' | assetUrl" [size]="32" />
      }
    </button>
  `,
  styles: `
    :host { display: block; }
    button {
      display: flex;
      align-items: center;
      gap: var(--s3);
      width: 100%;
      height: 86px;
      padding: 0 var(--s3);
      text-align: start;
      outline-offset: -2px;
    }
    .disabled { opacity: 0.5; pointer-events: none; }
    .picture {
      flex: none;
      display: grid;
      place-items: center;
      width: 60px;
      height: 60px;
      border-radius: 50%;
      background: var(--accent-tint) center / contain no-repeat;
    }
    .picture > ui-svg-icon { width: 60%; height: 60%; }
    .texts { flex: auto; display: grid; }
    .label, .arrow { color: var(--ink-soft); }
    .arrow { rotate: 180deg; }
  `,
  host: { "[title]": "tooltip()", "(click)": "select()" },
})
export class PanelSelector {
  readonly tooltip = input("");
  readonly imageUrl = input<string | null>();
  readonly label = input("");
  readonly value = input("");
  readonly showArrow = input(true);
  readonly disabled = input(false);
  readonly onSelect = output();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly fallbackImage = inject(UrlResolver).resolve("images/button/settings.svg");
  protected readonly labelFontSize = growingFontSize(inject(BrandingService), "small");
  protected readonly valueFontSize = growingFontSize(inject(BrandingService), "medium");
  protected readonly image = computed(() => this.imageUrl() || this.fallbackImage);
  protected readonly quoted = computed(() => JSON.stringify(this.image()));
  protected readonly isSvg = computed(() => this.image().endsWith(".svg"));

  protected select(): void {
    const { style } = this.element;
    const { pointerEvents } = style;
    if (this.disabled() || pointerEvents === "none") return;
    style.pointerEvents = "none";
    setTimeout(() => Object.assign(style, { pointerEvents }), pause);
    this.onSelect.emit();
  }
}
