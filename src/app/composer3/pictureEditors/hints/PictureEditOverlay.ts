import { Component, DestroyRef, inject, output } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { CssUtilsService } from "../../../services/platform/CssUtilsService";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { OneTimeHint } from "./OneTimeHint";

/** Tells that a picture is edited by tapping it. */
@Component({
  selector: "picture-edit-overlay",
  imports: [MessagePipe],
  template: `
    <button type="button" class="card" [class.hidden]="hint.isHidden()" (click)="close($event)" (touchend)="close($event)">
      <span class="gesture"><span class="finger" [class]="isTouchDevice() ? 'touch' : 'click'"></span></span>
      @if (isTouchDevice()) {
        {{ "app.multiPageSimple.pictureEditOverlay.touchToEdit" | message }}
      } @else {
        {{ "app.multiPageSimple.pictureEditOverlay.clickToEdit" | message }}
      }
    </button>
  `,
  styleUrl: "./hint.css",
  styles: ".card { pointer-events: auto; }",
})
export class PictureEditOverlay {
  /** Only when the user has closed it. */
  readonly onClose = output<true>();

  protected readonly isTouchDevice = toSignal(inject(CssUtilsService).isTouchDevice$);
  protected readonly hint = new OneTimeHint("vrx.pictureEditor.pictureEditSeen");

  constructor() {
    // The user has gone on without it.
    inject(DestroyRef).onDestroy(() => this.hint.hide());
  }

  /** The tap must not reach the page below. */
  protected close(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.hint.hide();
    this.onClose.emit(true);
  }
}
