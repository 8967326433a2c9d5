import { Component, Input } from "@angular/core";
import { ModalConfirmBar } from "../../shared/panels/ModalConfirmBar";
import { Slide } from "../../shared/panels/Slide";
import { AbstractSlidingPanel, createTemplate, slidingPanelStyles } from "./AbstractSlidingPanel";
import { PanelTitleBar } from "./PanelTitleBar";

/** A panel whose changes the user confirms or cancels. */
@Component({
  selector: "confirmation-sliding-panel",
  imports: [ModalConfirmBar, PanelTitleBar, Slide],
  template: createTemplate(`
    @if (noUserConfirmation) {
      <button [panelTitleBar]="title" (click)="close()"></button>
    } @else {
      <div class="bar"><modal-confirm-bar (onClose)="close($event)" /></div>
    }
    <div class="content"><ng-content /></div>
  `),
  styles: [
    slidingPanelStyles,
    `
      .bar { flex: none; display: flex; }
      .content { flex: auto; display: flex; flex-direction: column; justify-content: center; min-height: 0; }
    `,
  ],
})
export class ConfirmationSlidingPanel extends AbstractSlidingPanel {
  @Input() noUserConfirmation = false;
}
