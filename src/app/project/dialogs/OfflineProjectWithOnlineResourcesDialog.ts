import { Component } from "@angular/core";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { OfflineNotification } from "../../shared/online/OfflineNotification";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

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
  styleUrl: "../../shared/dialogs/editorDialog.css",
  styles: ".dialog-content { padding-top: var(--dialog-space); }",
})
export class OfflineProjectWithOnlineResourcesDialog extends AbstractDialog {}
