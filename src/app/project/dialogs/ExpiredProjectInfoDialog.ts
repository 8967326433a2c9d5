import { Component } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** Tells of device projects whose product has expired. True means showing the list. */
@downgrade()
@Component({
  selector: "expired-project-info-dialog",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <h1 id="expired-project-info-dialog-title">{{ "app.project.expiredInfoDialog.title" | message }}</h1>
    <div class="dialog-content">
      <div class="notice">
        <ui-svg-icon [size]="32" [imageUrl]="'images/warning' | assetUrl" />
        <p>{{ "app.project.expiredInfoDialog.text" | message }}</p>
      </div>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close(false)">
        {{ "app.project.expiredInfoDialog.later.button" | message }}
      </button>
      <button type="button" class="btn continue" (click)="close(true)">
        {{ "app.project.expiredInfoDialog.showNow.button" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class ExpiredProjectInfoDialog extends AbstractDialog {}
