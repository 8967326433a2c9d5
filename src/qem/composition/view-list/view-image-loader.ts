/*
 * Loads previews of views under an id made from the view's revision and the two settings kept
 * here, so a change to any of these asks for another image.
 */
import type { View } from "../model/view";
import { PreviewImageLoader } from "../rendering/preview-image-loaders";

export class ViewImageLoader extends PreviewImageLoader<View> {
  private imageBackground = "#fff";
  private showPlaceholders = true;

  setImageBackground(color: string): void {
    this.imageBackground = color;
  }

  setShowPlaceholders(show: boolean): void {
    this.showPlaceholders = show;
  }

  protected override getImageId(view: View): string {
    return `view ${view.getRevision()} ${this.showPlaceholders} ${this.imageBackground}`;
  }

  protected override loadFinalImage(view: View, size: number, priority: number) {
    // Read before the callback runs: a setter called while the job waits can't change a picture
    // whose id was made from the former settings.
    const { imageType, imageQuality, imageBackground, showPlaceholders } = this;
    return this.render(priority, (renderer) => {
      renderer.setShowPlaceholders(showPlaceholders);
      return renderer.createViewImage(view, size, imageType, imageQuality, imageBackground);
    });
  }
}
