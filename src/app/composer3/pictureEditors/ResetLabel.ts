import { Component, input } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";

/** What the reset buttons of the picture editors show. */
@Component({
  selector: "reset-label",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `<ui-svg-icon [imageUrl]="'images/revert' | assetUrl" [size]="20" /> {{ messageKey() | message }}`,
  styles:
    ":host { display: flex; align-items: center; gap: var(--s2); font-size: var(--font-medium); }",
})
export class ResetLabel {
  readonly messageKey = input("app.adjustmentFilters.reset");
}
