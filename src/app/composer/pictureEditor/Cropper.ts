import { component, inject } from "../../utils/bridge/marks";

/** Places the crop tool and hands it to its host. The style sheet makes the canvas fill the element. */
@component({
  template: "<canvas></canvas>",
  bindings: { cropperInstance: "=", adaptTargetSizeToPicture: "<?" },
})
@inject("$element")
export class Cropper {
  cropperInstance?: qem.cropper.Cropper;
  adaptTargetSizeToPicture?: boolean;
  private tool?: qem.cropper.Cropper;

  constructor(private readonly element: JQuery) {}

  $postLink(): void {
    this.tool = new qem.cropper.Cropper(this.element.children("canvas")[0]);
    this.tool.setAspectRatioLock(this.element.is("[aspect-ratio-lock]"));
    this.cropperInstance = this.tool;
    this.$onChanges();
  }

  $onChanges(): void {
    this.tool?.setAdaptTargetSizeToPictureAR(this.adaptTargetSizeToPicture ?? false);
  }

  $onDestroy(): void {
    if (!this.tool?.isDestroyed()) this.tool?.destroy();
  }
}
