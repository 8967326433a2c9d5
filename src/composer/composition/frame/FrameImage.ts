/*
 * Gives a frame's overlay or mask the id, dimensions and thumbnail URLs that UrlImage asks for,
 * taking the URLs from PreviewImage and the dimensions from whoever creates it.
 */
import type { UrlImage } from "@/imagecache/UrlImageLoader";
import { expose } from "@/zirca/expose";
import type { Dimension } from "@/zirca/math/Dimension";
import type { URI } from "@/zirca/URI";
import { PreviewImage, type PreviewImageJSON } from "../design/PreviewImage";

export type FrameImageJSON = PreviewImageJSON;

/** The overlay or the mask of a frame. */
@expose("composer.FrameImage")
export class FrameImage extends PreviewImage implements UrlImage {
  constructor(
    json: FrameImageJSON,
    /** In pixels. It is stored with the image's owner. */
    private readonly size: Dimension,
    baseURI?: URI | string | null,
  ) {
    super(json, baseURI);
  }

  static fromJSON(
    json: FrameImageJSON,
    size: Dimension,
    baseURI?: URI | string | null,
  ): FrameImage {
    return new FrameImage(json, size, baseURI);
  }

  getId(): string {
    // Images with the same URL share an id, whatever size they were given.
    return this.getUrl();
  }

  getWidth(): number {
    return this.size.getWidth();
  }

  getHeight(): number {
    return this.size.getHeight();
  }

  getThumbUrls(): Record<string, string> {
    // The preview sizes become string keys; without any, the result is an empty object.
    return Object.fromEntries(this.getPreviewSizes().map((size) => [size, this.getImageUrl(size)]));
  }
}
