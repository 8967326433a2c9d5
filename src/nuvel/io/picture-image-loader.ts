import { ImageLoader } from "../core/images/image-loader";
import { register } from "../core/registry";
import type { Picture } from "./files";

/** Loads pictures for the screen as they are stored: whoever shows them turns them by their orientation. */
export class PictureImageLoader extends ImageLoader<Picture> {
  static {
    register(this, "nuvel.io.PictureImageLoader");
  }

  protected override getImageId(picture: Picture): string {
    return picture.getId();
  }

  /** The next power of two: lists and previews of about the same size then share their images. */
  protected override normalizeSize(size: number): number {
    return 2 ** Math.ceil(Math.log2(Math.max(64, size)));
  }

  protected override loadFinalImage(picture: Picture, size: number, priority: number) {
    return picture.loadImage(size, priority);
  }
}

export const pictureImageLoader = new PictureImageLoader();
