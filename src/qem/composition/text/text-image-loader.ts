import { SteppedImageLoader } from "../../loaders/stepped-image-loader";
import type { TextElement } from "./text-element";

/** Texts that look alike share their images. */
export class TextImageLoader extends SteppedImageLoader<TextElement> {
  /** Only the element that loaded an image has heard whether the text fits. */
  private readonly overflows = new WeakMap<object, boolean>();

  protected override getImageId(element: TextElement): string {
    return `text ${element.getTextImageId() ?? ""} ${element.getRenderState()}`;
  }

  protected override loadFinalImage(element: TextElement, size: number) {
    return element.loadImage(size).then((picture) => {
      this.overflows.set(picture.element, picture.overflow ?? false);
      return picture.element;
    });
  }

  override loadImage(element: TextElement, size: number, cache: nuvel.ImageCache) {
    const cached = super.loadImage(element, size, cache);
    if (cached.isFinal()) element.validateTextImage(this.overflows.get(cached.getImage()!));
    return cached;
  }
}

export const textImageLoader = new TextImageLoader();
