import { Dimension, type DimensionJSON } from "@/zirca/math/Dimension";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import type { URI } from "@/zirca/URI";
import { FrameImage, type FrameImageJSON } from "./FrameImage";

export interface FrameArtworkJSON {
  readonly originalSize: DimensionJSON;
  readonly padding: number | Partial<InsetsJSON>;
  readonly overlay?: FrameImageJSON | null;
  readonly mask?: FrameImageJSON | null;
}

/** The images that draw a frame, and where they leave room for the picture. In pixels. */
export class FrameArtwork {
  private readonly originalSize: Dimension;
  private readonly padding: Insets;
  private readonly overlay: FrameImage | null;
  private readonly mask: FrameImage | null;

  constructor(json: FrameArtworkJSON, baseURI?: URI | string | null) {
    const size = Dimension.fromJSON(json.originalSize);
    this.originalSize = size;
    this.padding = Insets.fromJSON(json.padding);
    this.overlay = json.overlay ? FrameImage.fromJSON(json.overlay, size, baseURI) : null;
    this.mask = json.mask ? FrameImage.fromJSON(json.mask, size, baseURI) : null;
  }

  toJSON(): FrameArtworkJSON {
    const { overlay, mask } = this;
    return {
      originalSize: this.originalSize.toJSON(),
      padding: this.padding.toJSON(),
      ...(overlay && { overlay: overlay.toJSON() }),
      ...(mask && { mask: mask.toJSON() }),
    };
  }

  getOriginalSize(): Dimension {
    return this.originalSize;
  }

  /** From the edges of the images to the picture. */
  getPadding(): Insets {
    return this.padding;
  }

  /** Drawn over the picture. */
  getOverlay(): FrameImage | null {
    return this.overlay;
  }

  /** The picture shows where this image is opaque. */
  getMask(): FrameImage | null {
    return this.mask;
  }
}
