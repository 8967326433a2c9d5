import { Component } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { AssetUrlPipe } from "../pipes/AssetUrlPipe";
import { MessagePipe } from "../pipes/MessagePipe";
import { AbstractDialog } from "./AbstractDialog";

/** Explains the hatched border around a page. */
@downgrade()
@Component({
  selector: "bleed-info-dialog",
  imports: [AssetUrlPipe, MessagePipe],
  template: `
    <h1 id="bleed-info-dialog-title">{{ "app.editor.bleedInfo.description.title" | message }}</h1>
    <div class="dialog-content">
      <p>{{ "app.editor.bleedInfo.description.txt" | message }}</p>
      <div class="illustration shrinking" [style.background-image]="'url(' + ('images/composer/bleedinfo.png' | assetUrl) + ')'"></div>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn" (click)="close(true)">
        {{ "app.editor.bleedInfo.description.close" | message }}
      </button>
    </div>
  `,
  styleUrl: "./editorDialog.css",
})
export class BleedInfoDialog extends AbstractDialog {}
