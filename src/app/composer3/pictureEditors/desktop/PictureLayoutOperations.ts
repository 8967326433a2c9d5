import { Component, input, output } from "@angular/core";
import { AssetUrlPipe } from "../../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { type ComposerInput, followEditor, observe } from "../../leftMenu/editorState";
import { PanelButton } from "../../navigationActions/PanelButton";
import { getSelectedPictureElement } from "../selectedPicture";

/** The button that asks for another photo in place of the selected one. */
@Component({
  selector: "picture-layout-operations",
  imports: [AssetUrlPipe, MessagePipe, PanelButton],
  template: `
    <panel-button
      [imageUrl]="'images/button/change_image' | assetUrl"
      [tooltip]="'app.composition.changePhoto.button' | message"
      [showArrow]="false"
      [disabled]="!isPictureSelected()"
      (onSelect)="onPictureChanged.emit()"
    >{{ "app.composition.changePhoto.button" | message }}</panel-button>
  `,
  styles: ":host { display: block; }",
})
export class PictureLayoutOperations {
  readonly composer = input<ComposerInput>();
  readonly onPictureChanged = output();

  private readonly state = followEditor(this.composer);

  readonly isPictureSelected = observe(
    () => [
      this.state.editor()?.onElementSelectionChange,
      this.state.composition()?.onPicturesChange,
    ],
    () => getSelectedPictureElement(this.state.editor()) !== null,
  );
}
