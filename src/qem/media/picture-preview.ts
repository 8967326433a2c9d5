/*
 * Asks for a picture's image at the length of the widget's shorter side and shows it in one image
 * view. Setting a picture loads it with the current size, and the owner has the load repeated once
 * layout has given the widget its real size.
 */
import { FOREGROUND_PRIORITY } from "../picedit/editor/editable-picture";
import { createComponent } from "../ui/elements";
import { ImageView } from "../ui/image-view";
import { loadPictureImage, setRotationClass } from "./picture-image";
import "./media.css";

/** One picture, as large as the widget's smaller side. */
export class PicturePreview extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.media.PicturePreview");
  }

  private picture: nuvel.io.Picture | null = null;
  private readonly view = new ImageView(this);

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.append(createComponent("div", "image"));
  }

  setPicture(picture: nuvel.io.Picture | null): void {
    this.picture = picture;
    this.updatePreview();
  }

  /** The owner calls it when the widget has got its size. */
  updatePreview(): void {
    const { picture } = this;
    // A widget of 300 by 200 asks for an image of side 200.
    const side = Math.min(this.getWidth(), this.getHeight());
    const image = picture && loadPictureImage(picture, side);
    image?.setPriority(FOREGROUND_PRIORITY);
    this.view.setImage(image);
    if (picture) setRotationClass(this, picture);
    else this.removeClass("loading");
  }

  override destroy(): void {
    // The view gives up its image before the base class tears the widget down.
    this.view.setImage(null);
    super.destroy();
  }
}
