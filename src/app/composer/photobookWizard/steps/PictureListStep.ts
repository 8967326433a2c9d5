import { output } from "../../../utils/bridge/marks";

const scales = { large: 3, medium: 2, small: 1 } as const;

export type PreviewSize = keyof typeof scales;

/** A step that shows the book's pictures, in a size that the user chooses. */
export abstract class PictureListStep {
  @output() onNext?: () => void;
  previewSize: PreviewSize = "small";
  private initialPreviewSize = 100;
  private sizedList?: qem.media.PictureList;

  nextStep(): void {
    this.onNext?.();
  }

  setPreviewSize(size: PreviewSize): void {
    if (size === this.previewSize) return;
    this.previewSize = size;
    this.sizedList?.setImageSize(this.initialPreviewSize * scales[size]);
  }

  $onDestroy(): void {
    this.sizedList?.destroy();
  }

  protected adopt<List extends qem.media.PictureList>(list: List): List {
    this.sizedList = list;
    this.initialPreviewSize = list.getImageSize();
    return list;
  }
}
