import { register } from "@/nuvel/core/registry";
import { getCompositionModel, type TextElement } from "../../core/composition-model";
import { ProgressStep } from "../../progress";
import { stoppable } from "./stoppable";

/** Uploads the texts that were drawn on the device. */
export class UploadTexts extends ProgressStep<void> {
  static {
    register(this, "qem.cart.progress.UploadTexts");
  }

  static readonly ID = "uploadTexts";

  constructor(private readonly texts: readonly TextElement[]) {
    super(
      stoppable((checkCanceled) => this.run(checkCanceled)),
      UploadTexts.ID,
      false,
      false,
      texts.length,
    );
  }

  private async run(checkCanceled: () => void): Promise<void> {
    this.setAction("upload");
    for (const [i, element] of this.texts.entries()) {
      const image = await element.getTextImage().upload?.();
      checkCanceled();
      if (image) {
        const id = image.getId();
        element.replaceImage(getCompositionModel().createTextImage(element, false, id), id);
      }
      this.setProgress(i + 1);
    }
  }

  /** The next order sends the texts once more. */
  resetUpload(): void {
    for (const element of this.texts) element.resetUpload();
  }
}
