import { Component, inject, input, output } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { EditorUIService } from "../ui/EditorUIService";

/** An entry of the sidebar that leads to a panel. In the collapsed sidebar only its image shows. */
@Component({
  selector: "panel-button",
  imports: [AssetUrlPipe, SvgIconComponent, TapDirective],
  template: `
    <button
      type="button"
      [class.collapsed]="isCollapsed()"
      [disabled]="disabled()"
      [attr.title]="tooltip() || null"
      (uiTap)="onTap()"
    >
      @if (!nonSvgImage()) {
        <ui-svg-icon [imageUrl]="imageUrl()" [size]="size()" />
      } @else if (imageUrl()) {
        <img alt="" [src]="imageUrl()" [width]="size()" [height]="size()" />
      }
      <span [class.unseen]="isCollapsed() && !closablePanels.hasOpenPanel" [style.font-size]="fontSize">
        <ng-content />
      </span>
      @if (showArrow() && !isCollapsed()) {
        <ui-svg-icon class="arrow" [imageUrl]="'images/select_arrow' | assetUrl" [size]="12" />
      }
    </button>
  `,
  styles: `
    :host { flex: none; display: block; }
    button {
      position: relative;
      display: flex;
      align-items: center;
      gap: var(--s3);
      width: 100%;
      min-height: 50px;
      padding: var(--s3) var(--s4);
      border-bottom: 1.5px solid var(--line);
      background: var(--paper);
      outline-offset: -2px;
      transition: background 150ms;
    }
    button.collapsed { justify-content: center; padding-inline: 0; }
    button:disabled { color: var(--ink-soft); opacity: 0.6; }
    ui-svg-icon { color: var(--ink-soft); }
    img { flex: none; background: #fff; box-shadow: var(--shadow-1); object-fit: contain; transition: scale 150ms; }
    span { flex: auto; min-width: 0; font-weight: 700; line-height: 1.3; text-align: left; overflow-wrap: anywhere; }
    /* Out of sight, the words still name the button for screen readers. */
    .unseen { position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
    .arrow { rotate: -90deg; }
    @media (hover: hover) {
      button:enabled:hover { background: var(--accent-tint); color: var(--accent-strong); }
      button:enabled:hover ui-svg-icon { color: inherit; }
      button:enabled:hover img { scale: 1.2; }
    }
  `,
})
export class PanelButton {
  private readonly ui = inject(EditorUIService);
  protected readonly closablePanels = inject(ClosablePanelService);

  readonly disabled = input(false);
  readonly imageUrl = input<string | null>();
  /** The image is a picture, not an icon. */
  readonly nonSvgImage = input(false);
  readonly showArrow = input(true);
  readonly tooltip = input("");
  readonly size = input(30);
  readonly onSelect = output();

  protected readonly isCollapsed = toSignal(this.ui.isSidebarCollapsed$);
  protected readonly fontSize = growingFontSize(inject(BrandingService), "small");

  onTap(): void {
    if (this.disabled()) return;
    this.onSelect.emit();
    this.ui.expandDesktopControls();
  }
}
