import type { CancelToken } from "@/zirca/async";
import { Dimension, type DimensionJSON } from "@/zirca/math/Dimension";
import type { URI } from "@/zirca/URI";
import { DesignElement, type DesignElementJSON } from "./DesignElement";
import { PreviewImage, type PreviewImageJSON } from "./PreviewImage";

export interface DesignImageJSON extends DesignElementJSON, PreviewImageJSON {
  readonly unicolor?: boolean;
  /** Of the full-size file, in pixels. */
  readonly originalSize: DimensionJSON;
  /** Width by height; by default that of the original size. */
  readonly ratio?: number | null;
}

/** A design element that is one image: a sticker or a background image. */
export abstract class DesignImage extends DesignElement {
  private readonly image: PreviewImage;
  private readonly unicolor: boolean | undefined;
  private readonly originalSize: Dimension;
  private readonly aspectRatio: number;

  constructor(json: DesignImageJSON, baseURI?: URI | string | null) {
    super(json);
    this.image = new PreviewImage(json, baseURI);
    this.unicolor = json.unicolor;
    this.originalSize = Dimension.fromJSON(json.originalSize);
    this.aspectRatio = json.ratio ?? this.originalSize.getAspectRatio();
  }

  override toJSON(): DesignImageJSON {
    const { unicolor } = this;
    return {
      ...super.toJSON(),
      ...this.image.toJSON(),
      ...(unicolor !== undefined && { unicolor }),
      originalSize: this.originalSize.toJSON(),
      ratio: this.aspectRatio,
    };
  }

  getFileName(): string | undefined {
    return this.image.getFileName();
  }

  getMimeType(): string | undefined {
    return this.image.getMimeType();
  }

  isUnicolor(): boolean {
    return this.unicolor ?? false;
  }

  getOriginalSize(): Dimension {
    return this.originalSize;
  }

  getAspectRatio(): number {
    return this.aspectRatio;
  }

  isSVG(): boolean {
    return this.image.isSVG();
  }

  isOriginalUsed(): boolean {
    return this.image.isOriginalUsed();
  }

  getPreviewSizes(): readonly number[] {
    return this.image.getPreviewSizes();
  }

  getBestPreviewSize(size: number): number {
    return this.image.getBestPreviewSize(size);
  }

  getImageUrl(size: number): string {
    return this.image.getImageUrl(size);
  }

  loadImage(size: number, cancelToken?: CancelToken | null): Promise<HTMLImageElement> {
    return this.image.loadImage(size, cancelToken);
  }
}
