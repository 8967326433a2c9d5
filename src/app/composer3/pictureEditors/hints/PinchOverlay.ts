import { Component, effect, input } from "@angular/core";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { OneTimeHint } from "./OneTimeHint";

@Component({
  selector: "pinch-overlay",
  imports: [MessagePipe],
  template: `
    <div class="card" [class.hidden]="hint.isHidden()">
      <span class="gesture">
        <span class="finger pinch" [style.--way]="1"></span>
        <span class="finger pinch" [style.--way]="-1"></span>
      </span>
      {{ "app.pictureTransformations.pinchToZoom.overlay" | message }}
    </div>
  `,
  styleUrl: "./hint.css",
})
export class PinchOverlay {
  readonly userHasPinched = input(false);

  protected readonly hint = new OneTimeHint("vrx.croppingEditor.pinchOverlaySeen");

  constructor() {
    effect(() => this.userHasPinched() && this.hint.hide());
  }
}
