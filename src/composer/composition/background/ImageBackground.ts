import { IllegalArgumentError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { isEqual } from "@/zirca/protocols";
import type { URI } from "@/zirca/URI";
import {
  AbstractBackground,
  type BackgroundImages,
  type BackgroundJSONOptions,
  background,
} from "./AbstractBackground";
import { BackgroundImage, type BackgroundImageJSON } from "./BackgroundImage";

export const IMAGE_BACKGROUND_TYPE = "image";

export interface ImageBackgroundJSON {
  readonly type: typeof IMAGE_BACKGROUND_TYPE;
  /** The image's record, or its id in the design content. */
  readonly image: BackgroundImageJSON | string;
}

/** A background that an image of the design content covers. */
@expose("composer.ImageBackground")
@background(IMAGE_BACKGROUND_TYPE)
export class ImageBackground extends AbstractBackground {
  constructor(private readonly image: BackgroundImage) {
    super();
  }

  static fromJSON(
    { image }: ImageBackgroundJSON,
    baseURI?: URI | string | null,
    designElements?: BackgroundImages | null,
  ): ImageBackground {
    if (typeof image !== "string") {
      return new ImageBackground(BackgroundImage.fromJSON(image, baseURI));
    }
    if (!designElements) {
      throw new IllegalArgumentError(
        "design elements must be given for loading background image by id",
      );
    }
    return new ImageBackground(designElements.getBackground(image));
  }

  toJSON(options?: BackgroundJSONOptions): ImageBackgroundJSON {
    return {
      type: IMAGE_BACKGROUND_TYPE,
      image: options?.referenceById ? this.image.getId() : this.image.toJSON(),
    };
  }

  equals(other: unknown): boolean {
    return isEqual<ImageBackground>(this, other, ({ image }) => this.image.equals(image));
  }

  getImage(): BackgroundImage {
    return this.image;
  }

  override isUsingExternalResources(): boolean {
    return true;
  }
}
