import { ChangeDetectionStrategy, Component, input } from "@angular/core";
import type { Picture } from "@/picture/Picture";
import { PictureView } from "../../composer3/pictureManager/PictureView";

/** A picture's tile without badges. */
@Component({
  selector: "wizard-picture-view",
  imports: [PictureView],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<picture-view [picture]="picture()" [size]="size()" [renderSize]="renderSize()" [usedCount]="null" />`,
  styles: ":host { display: block; }",
})
export class WizardPictureView {
  readonly picture = input<Picture | null>();
  /** In pixels, as is `renderSize`. */
  readonly size = input(100);
  readonly renderSize = input(128);
}
