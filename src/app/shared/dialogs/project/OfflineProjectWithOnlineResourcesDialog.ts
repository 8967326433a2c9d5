import { Component } from "@angular/core";
import { downgrade } from "../../../utils/bridge/marks";
import { OfflineNotification } from "../../online/OfflineNotification";
import { MessagePipe } from "../../pipes/MessagePipe";
import { AbstractDialog } from "../editor/AbstractDialog";

/** Tells why a device project stays closed while the device is offline. */
@downgrade()
@Component({
  selector: "offline-project-with-online-resources-dialog",
  imports: [MessagePipe, OfflineNotification],
  template: `
    <div class="dialog-content" id="offline-project-with-online-resources-dialog-title">
      <offline-notification msgKey="app.offlineNotification.savedProjectWithOnlineDesignContent.message" />
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn continue" (click)="close(true)">
        {{ "app.offlineNotification.savedProjectWithOnlineDesignContent.continue" | message }}
      </button>
    </div>
  `,
  styleUrl: "../editor/editorDialog.css",
  styles: ".dialog-content { padding-top: var(--dialog-space); }",
})
export class OfflineProjectWithOnlineResourcesDialog extends AbstractDialog {}
