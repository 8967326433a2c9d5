import { Component, Input, inject } from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize, sanitizeCssLength } from "../../services/branding/style";
import { NavigationHeader } from "../header/NavigationHeader";
import { AbstractOverlayPanel } from "./AbstractOverlayPanel";
import { ModalConfirmBar } from "./ModalConfirmBar";
import { Slide } from "./Slide";

/** A confirm bar from above and a sheet from below. Between them the screen can still be seen and used. */
@Component({
  selector: "split-overlay-panel",
  imports: [ModalConfirmBar, NavigationHeader, Slide],
  template: `
    @if (isOnScreen()) {
      <navigation-header slide="top" [slideIn]="isOpened" [style.font-size]="fontSize">
        <modal-confirm-bar [title]="title" (onClose)="close($event)" />
      </navigation-header>
      <div class="middle">
        @if (isOpened) {
          <ng-content select=".overlay-content" />
        }
      </div>
      <div
        class="sheet"
        slide="bottom"
        [slideIn]="isOpened"
        [style.height]="toLength(height)"
        [style.min-height]="toLength(minHeight)"
        (slideEnd)="onPanelAnimationDone($event)"
      >
        <ng-content />
      </div>
    }
  `,
  styles: `
    :host { position: fixed; inset: 0; z-index: 49; display: flex; flex-direction: column; pointer-events: none; }
    navigation-header { flex: none; padding: 0; }
    .middle { position: relative; flex: auto; min-height: 0; }
    .sheet { flex: none; background: var(--ground); pointer-events: auto; }
  `,
  host: { "[attr.title]": "null" },
})
export class SplitOverlayPanel extends AbstractOverlayPanel {
  @Input() title = "";
  /** Pixels, or a length with its unit. */
  @Input() height?: number | string;
  @Input() minHeight?: number | string;

  protected readonly fontSize = growingFontSize(inject(BrandingService), "small");
  protected readonly toLength = sanitizeCssLength;
}
