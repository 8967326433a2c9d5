import { Component, inject, input, output } from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { SvgIcon } from "../buttons/SvgIcon";
import { MessagePipe } from "../pipes/MessagePipe";

/** A dark title bar between a button that cancels and one that accepts. */
@Component({
  selector: "modal-confirm-bar",
  imports: [MessagePipe, SvgIcon],
  template: `
    <button type="button" [attr.aria-label]="'nuvel.ui.button.cancel' | message" (click)="close(false)">
      <svg-icon path="images/close" normalColor="#fff" />
    </button>
    <h2 [style.font-size]="fontSize">{{ title() }}</h2>
    <button type="button" [attr.aria-label]="'nuvel.ui.button.ok' | message" (click)="close(true)">
      <svg-icon path="images/accept" normalColor="#fff" />
    </button>
  `,
  styles: `
    :host {
      flex: auto;
      align-self: stretch;
      display: flex;
      align-items: center;
      min-height: 44px;
      background: var(--ink);
      color: #fff;
      pointer-events: auto;
    }
    button { flex: none; align-self: stretch; display: grid; place-items: center; width: 52px; outline-offset: -4px; }
    h2 { flex: auto; font-weight: 700; text-align: center; text-transform: uppercase; }
    svg-icon { width: 20px; height: 20px; }
  `,
  host: { "[attr.title]": "null" },
})
export class ModalConfirmBar {
  readonly title = input("");
  /** True for accepted. */
  readonly onClose = output<boolean>();
  protected readonly fontSize = growingFontSize(inject(BrandingService), "small");

  close(confirm: boolean): void {
    this.onClose.emit(confirm);
  }
}
