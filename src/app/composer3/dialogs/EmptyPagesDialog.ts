import { Component, inject } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

export interface EmptyPagesDialogData {
  readonly titleKey: string;
  readonly msgKey: string;
  readonly emptyPagesCount: number;
}

/** Tells how many places have no picture yet. True means ordering anyway. */
@downgrade()
@Component({
  selector: "empty-pages-dialog",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <h1 id="empty-pages-dialog-title">{{ titleKey | message }}</h1>
    <div class="dialog-content">
      <div class="notice">
        <ui-svg-icon [imageUrl]="'images/button/info' | assetUrl" [size]="32" />
        <p>{{ msgKey | message: emptyPagesCount }}</p>
      </div>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn" style="color: #fff" [style.background]="primaryButtonColor" (click)="close(false)">
        {{ "app.multiPageSimple.emptyPagesDialog.button.back" | message }}
      </button>
      <button type="button" class="btn quiet" (click)="close(true)">
        {{ "app.multiPageSimple.emptyPagesDialog.button.confirm" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class EmptyPagesDialog extends AbstractDialog<EmptyPagesDialogData> {
  private readonly branding = inject(BrandingService);

  readonly titleKey = this.data.titleKey ?? "app.multiPageSimple.emptyPagesDialog.title";
  readonly msgKey = this.data.msgKey ?? "app.multiPageSimple.emptyPagesDialog.message";
  readonly emptyPagesCount = this.data.emptyPagesCount ?? 0;
  readonly primaryButtonColor = this.branding.getBrandingValue(
    ["buttons", "button-continue-bg-color"],
    this.branding.primaryColor,
  );
}
