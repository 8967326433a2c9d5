import { Component, Input } from "@angular/core";
import { sanitizeCssLength } from "../../services/branding/style";
import { NavigationHeader } from "../../shared/header/NavigationHeader";
import { ModalConfirmBar } from "../../shared/panels/ModalConfirmBar";
import { Slide } from "../../shared/panels/Slide";
import { Panel } from "./Panel";
import { PanelTitleBar } from "./PanelTitleBar";

/** Content at the bottom of the screen and the bar to confirm at its top; the editor stays usable between them. */
@Component({
  selector: "confirmation-split-panel",
  imports: [ModalConfirmBar, NavigationHeader, PanelTitleBar, Slide],
  template: `
    @if (isOnScreen()) {
      <div class="layer" role="group" tabindex="-1" [attr.aria-label]="title" [inert]="!isOpen">
        @if (!noUserConfirmation) {
          <navigation-header slide="top" [slideIn]="isOpen">
            <modal-confirm-bar [title]="title" (onClose)="close($event)" />
          </navigation-header>
        }
        <div
          class="content"
          slide="bottom"
          [slideIn]="isOpen"
          [style.min-height]="minHeight"
          (slideEnd)="onPanelAnimationDone($event)"
        >
          @if (noUserConfirmation) {
            <button class="closesAtEnd" [panelTitleBar]="title" (click)="close()"></button>
          }
          <ng-content />
        </div>
      </div>
    }
  `,
  styles: `
    :host { display: contents; }
    .layer, .content { display: flex; flex-direction: column; }
    .layer { position: fixed; inset: 0; z-index: 49; outline: none; pointer-events: none; }
    navigation-header { flex: none; border: 0; }
    .content {
      max-height: 60%;
      margin-top: auto;
      padding-bottom: env(safe-area-inset-bottom);
      background: #f4f4f4;
      box-shadow: var(--shadow-2);
      pointer-events: auto;
    }
  `,
})
export class ConfirmationSplitPanel extends Panel {
  @Input() noUserConfirmation = false;
  @Input({ transform: (length: number | string | null) => sanitizeCssLength(length) })
  minHeight: number | string | null = null;
}
