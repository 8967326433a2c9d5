import { SceneNode } from "@/duvane/scene/SceneNode";
import { ImageNode } from "@/duvane/shape/ImageNode";
import type { EditablePicture } from "@/picture/EditablePicture";
import type { Picture } from "@/picture/Picture";
import { PictureImageLoader } from "@/picture/PictureImageLoader";
import type { Signal } from "@/zirca/Signal";
import type { PictureElement } from "../../composition/PictureElement";

/**
 * Draws a whole picture, in its pixels, so that the element's crop window stands upright around the
 * origin. Cropping thus only moves the image, and never loads another one.
 */
export class PictureNode extends SceneNode {
  private readonly imageNode = new ImageNode<Picture>(0, 0, PictureImageLoader.getInstance(true));

  constructor(
    private readonly picture: EditablePicture,
    private readonly pictureElement: PictureElement,
  ) {
    super();
    // Given afterwards, so that the first load is announced too.
    this.imageNode.setSource(picture);
    this.appendChild(this.imageNode);
  }

  get onLoading(): Signal<boolean> {
    return this.imageNode.onLoading;
  }

  get onError(): Signal<string | null> {
    return this.imageNode.onError;
  }

  getPicture(): EditablePicture {
    return this.picture;
  }

  override activate(): void {
    super.activate();
    this.picture.onChange.connect(this.sync, this);
  }

  override deactivate(): void {
    this.picture.onChange.disconnect(this.sync, this);
    super.deactivate();
  }

  sync(): void {
    const { picture, pictureElement, imageNode } = this;
    const width = picture.getWidth(true);
    const height = picture.getHeight(true);
    const window = pictureElement.getEffectiveCroppingInPixels();
    imageNode.setSize(width, height);
    const transform = imageNode
      .getTransform()
      .setTranslate(-window.getWidth() / 2, -window.getHeight() / 2)
      .transform(picture.createTransform(pictureElement.getEffectiveCropping()))
      .translate(width / 2, height / 2);
    // Flips the stored pixels. For a photo stored on its side, designs add half a turn to the crop.
    if (pictureElement.isMirrored()) transform.scaleX(-1);
    imageNode.invalidate();
  }
}
