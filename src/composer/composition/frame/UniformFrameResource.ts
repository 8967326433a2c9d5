import { expose } from "@/zirca/expose";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { Insets } from "@/zirca/math/Insets";
import type { URI } from "@/zirca/URI";
import { FrameArtwork, type FrameArtworkJSON } from "./FrameArtwork";

export type UniformFrameResourceJSON = FrameArtworkJSON;

/** A uniform frame as it is drawn for one aspect ratio. */
@expose("composer.UniformFrameResource")
export class UniformFrameResource extends FrameArtwork {
  static fromJSON(
    json: UniformFrameResourceJSON,
    baseURI?: URI | string | null,
  ): UniformFrameResource {
    return new UniformFrameResource(json, baseURI);
  }

  getAspectRatio(): number {
    return this.getOriginalSize().getAspectRatio();
  }

  /** The padding when the images are stretched to the size, in its unit. */
  getEffectivePadding(size: DimensionLike): Insets {
    const originalSize = this.getOriginalSize();
    return this.getPadding().scale(
      size.getWidth() / originalSize.getWidth(),
      size.getHeight() / originalSize.getHeight(),
    );
  }
}
