import { Component, ViewEncapsulation } from "@angular/core";

/** The dark bar of a mode such as rearranging pages. */
@Component({
  selector: "ui-modal-bar",
  encapsulation: ViewEncapsulation.None,
  template: "<ng-content />",
  styles: `
    ui-modal-bar { z-index: 9999; display: block; overflow: hidden; background: #373a3c; color: #e8e8e8; }
    ui-modal-bar ui-modal-bar-button:not(:last-child) { margin-right: 5px; }
  `,
})
export class ModalBarComponent {}
