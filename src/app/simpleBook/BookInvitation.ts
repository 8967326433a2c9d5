/*
 * Shows an icon, a title, a text and a button, and leaves the choosing of pictures to its parent,
 * which hears of the click through the output. On low screens the icon and the text give way, so
 * that the title and the button still fit. With the class "beneath" on the host, nothing but the
 * button remains.
 */
import { Component, output } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { AssetUrlPipe } from "../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../shared/pipes/MessagePipe";

/** Asks for the pictures of a book that has none yet. */
@Component({
  selector: "book-invitation",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <ui-svg-icon [imageUrl]="'images/button/addpictures_plusicon' | assetUrl" [size]="56" />
    <h2>{{ "app.simpleBook.invitation.title" | message }}</h2>
    <p>{{ "app.simpleBook.invitation.text" | message }}</p>
    <button type="button" class="btn" (click)="onChoose.emit()">{{ "app.simpleBook.invitation.button" | message }}</button>
  `,
  styles: `
    :host { flex: auto; display: flex; flex-direction: column; align-items: center; justify-content: center; gap: var(--s3); min-height: 0; padding: var(--s4); text-align: center; }
    :host(.beneath) > :not(button) { display: none; }
    ui-svg-icon { color: var(--accent); }
    h2 { font-size: var(--t24); }
    p { max-width: 26em; color: var(--ink-soft); }
    @media (max-height: 424px) { ui-svg-icon, p { display: none; } }
  `,
})
export class BookInvitation {
  /**
   * Carries no value: the parent already knows which cart item it is about.
   */
  readonly onChoose = output();
}
