import { Component, input, output } from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { PopOver } from "../../shared/popover/PopOver";
import { PopOverItem } from "../../shared/popover/PopOverItem";
import { PopOverToggle } from "../../shared/popover/PopOverToggle";
import { downgrade } from "../../utils/bridge/marks";
import { FileBrowseButton } from "../shared/pictureList/FileBrowseButton";
import "./ImageSelectionPopOver.css";

/** Wraps a browser's button for adding pictures, and lets the user choose between files and cloud albums. */
@downgrade()
@Component({
  selector: "image-selection-pop-over",
  imports: [FileBrowseButton, MessagePipe, PopOver, PopOverItem, PopOverToggle],
  template: `
    <pop-over>
      <pop-over-toggle [freeHorizontalPosition]="freeHorizontalPosition()"><ng-content /></pop-over-toggle>
      <div class="pop-over-content">
        <pop-over-item iconClass="Icon-localPhotos">
          {{ "app.imageSelectionPopOver.localPhotos" | message }}
          <file-browse-button
            [pictureList]="pictureList()"
            [pictureConsumer]="pictureConsumer()"
            (onLoadingStateChanged)="onLoadingStateChanged.emit($event)"
          />
        </pop-over-item>
        <pop-over-item iconClass="Icon-cloudPhotos" (click)="onCloudImagesSelected.emit()">
          {{ "app.imageSelectionPopOver.cloudPhotos" | message }}
        </pop-over-item>
      </div>
    </pop-over>
  `,
})
export class ImageSelectionPopOver {
  readonly pictureList = input<qem.media.PictureList | null>();
  readonly pictureConsumer = input<FileBrowseButton["pictureConsumer"]>();
  readonly freeHorizontalPosition = input(false);
  readonly onCloudImagesSelected = output();
  readonly onLoadingStateChanged = output<boolean>();
}
