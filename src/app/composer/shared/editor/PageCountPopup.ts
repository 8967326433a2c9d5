import { Component, computed, input, output } from "@angular/core";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { downgrade } from "../../../utils/bridge/marks";
import { getPageCountChoice } from "./pageCount";

/** The content of the dialog in which the page count is chosen. */
@downgrade()
@Component({
  selector: "page-count-popup",
  imports: [MessagePipe],
  template: `
    <h1 id="page-count-popup-title">{{ "app.editor.pageCountPopup.title" | message }}</h1>
    <div class="dialog-content">
      <select #list aria-labelledby="page-count-popup-title" (change)="close(list.value)">
        @for (step of choice().steps; track step) {
          <option [value]="step.getId()" [selected]="step === choice().current">{{ step.getName() }}</option>
        }
      </select>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close()">{{ "app.confirm.dialog.cancel" | message }}</button>
    </div>
  `,
  styles: `
    :host { display: contents; }
    select { flex: none; }
  `,
})
export class PageCountPopup {
  readonly cartItem = input<qem.cart.CartItem | null>();
  /** The id of the chosen value; nothing when the user cancels. */
  readonly onClose = output<string | undefined>();

  protected readonly choice = computed(() => getPageCountChoice(this.cartItem()));

  close(id?: string): void {
    this.onClose.emit(id);
  }
}
