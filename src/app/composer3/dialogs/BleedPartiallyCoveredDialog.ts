import { Component } from "@angular/core";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** Warns that a picture covers the bleed only in part. True means ordering anyway. */
@downgrade()
@Component({
  selector: "bleed-partially-covered-dialog",
  imports: [AssetUrlPipe, MessagePipe],
  template: `
    <h1 id="bleed-partially-covered-dialog-title">{{ "app.bleedPartiallyCoveredDialog.title" | message }}</h1>
    <div class="dialog-content">
      <p>{{ "app.bleedPartiallyCoveredDialog.message" | message }}</p>
      <div class="illustration" [style.background-image]="'url(' + ('images/zodurazer/bleed_partially_covered.png' | assetUrl) + ')'"></div>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn continue" (click)="close(false)">
        {{ "app.bleedPartiallyCoveredDialog.button.back" | message }}
      </button>
      <button type="button" class="btn quiet" (click)="close(true)">
        {{ "app.bleedPartiallyCoveredDialog.button.continue" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class BleedPartiallyCoveredDialog extends AbstractDialog {}
