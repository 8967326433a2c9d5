/*
 * Shows a message beside a button that takes back what was just done. Both texts and the callback
 * come from the toast's data. A tap runs the callback and then closes the toast through its
 * ToastRef.
 */
import { Component, inject } from "@angular/core";
import { VERY_FAST } from "../durations";
import { TapDirective } from "../pointer/TapDirective";
import { TOAST_DATA } from "./ToastConfig";
import { ToastRef } from "./ToastRef";

/**
 * Without a callback the button merely closes the toast.
 */
interface UndoToastData {
  readonly message: string;
  readonly undoMessage: string;
  readonly onUndoClick?: () => void;
}

@Component({
  selector: "ui-simple-undo-toast",
  imports: [TapDirective],
  template: `
    <span>{{ data.message }}</span>
    <button type="button" class="undoField" (uiTap)="undo()">{{ data.undoMessage }}</button>
  `,
  styles: `
    :host { display: flex; flex: 1; align-items: center; justify-content: space-between; }
    .undoField {
      position: relative;
      flex: none;
      margin-left: 12px;
      padding: 4px 8px;
      border: 0;
      border-radius: 5px;
      background: rgb(255 255 255 / 70%);
      color: #000;
      font: inherit;
      cursor: pointer;
      transition: background ${VERY_FAST};
    }
    .undoField:hover { background: rgb(255 255 255 / 50%); }
    .undoField::after { content: ""; position: absolute; inset: -8px; }
  `,
})
export class SimpleUndoToastComponent {
  private readonly toast = inject(ToastRef);
  private isUndone = false;
  /**
   * Must not be null, as the template reads its texts unguarded; createToastConfig passes null on
   * when no data is given.
   */
  readonly data = inject<UndoToastData>(TOAST_DATA);

  /** Once only: a second tap while the toast slides out would undo an earlier step too. */
  protected undo(): void {
    if (this.isUndone) return;
    // Set before the callback runs, so that nothing it triggers can get in a second time.
    this.isUndone = true;
    this.data.onUndoClick?.();
    this.toast.close();
  }
}
