import { Component, inject, input } from "@angular/core";
import { UrlResolver } from "../../services/branding/UrlResolver";
import { downgrade } from "../../utils/bridge/marks";
import { MessagePipe } from "../pipes/MessagePipe";

/** Says that something needs a connection. Whoever shows it decides when. */
@downgrade()
@Component({
  selector: "offline-notification",
  imports: [MessagePipe],
  template: `
    <div
      class="content"
      [class]="vertical() ? 'vertical' : 'horizontal'"
      [style.background-image]="backgroundImage"
    >
      {{ msgKey() ?? "app.offlineNotification.message" | message }}
    </div>
  `,
  styles: `
    :host { display: block; }
    .content { background: no-repeat; background-size: 48px; color: var(--ink-soft); }
    .vertical { padding-top: 60px; background-position: center top; text-align: center; }
    .horizontal {
      display: flex;
      align-items: center;
      min-height: 48px;
      padding-left: 64px;
      background-position: left center;
    }
  `,
})
export class OfflineNotification {
  readonly msgKey = input<string | null>(null);
  readonly vertical = input(false);
  protected readonly backgroundImage =
    `url("${inject(UrlResolver).resolve("images/source_selection/noconnection.png")}")`;
}
