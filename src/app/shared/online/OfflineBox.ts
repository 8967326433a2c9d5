import { Component, input } from "@angular/core";
import picture from "../../images/noconnection_2x.png?inline";
import { downgrade } from "../../utils/bridge/marks";
import { MessagePipe } from "../pipes/MessagePipe";
import { injectOnlineState } from "./onlineState";

/** Stands above content that needs the server, and shows while the device is offline. */
@downgrade()
@Component({
  selector: "offline-box",
  imports: [MessagePipe],
  template: `
    @if (!deviceOnline()) {
      <div class="offlineBox-overlay">
        <div class="box" role="alert">
          @if (offlineTitle() !== "none") {
            <h2>{{ offlineTitle() || "app.user.login.deviceOffline.title" | message }}</h2>
          }
          <div class="box-content offline">
            <img alt="" [src]="picture" />
            <p>{{ offlineText() || "app.user.login.deviceOffline.txt" | message }}</p>
          </div>
        </div>
      </div>
    }
  `,
  styles: `
    .box {
      position: relative;
      z-index: 2;
      display: grid;
      gap: var(--s2);
      margin-bottom: var(--s4);
      padding: var(--s4);
      border-radius: var(--r-m);
      background: var(--warn-tint);
    }
    h2 { font-size: var(--t16); }
    .box-content { display: flex; align-items: center; gap: var(--s3); }
    img { flex: none; width: 32px; height: 32px; }
  `,
})
export class OfflineBox {
  /** A message key; "none" for no heading. */
  readonly offlineTitle = input<string>();
  /** A message key. */
  readonly offlineText = input<string>();
  readonly deviceOnline = injectOnlineState();
  /** Part of the script: when it is needed, a browser could no longer fetch it. */
  protected readonly picture = picture;
}
