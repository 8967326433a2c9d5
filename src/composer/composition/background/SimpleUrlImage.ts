import type { UrlImage } from "@/imagecache/UrlImageLoader";

/** An image at fixed URLs, such as an icon or a texture. Sizes are in pixels. */
export class SimpleUrlImage implements UrlImage {
  private readonly thumbUrls: Readonly<Record<string, string>>;

  constructor(
    private readonly width: number,
    private readonly height: number,
    private readonly url: string,
    thumbUrls: Readonly<Record<string, string>> = {},
  ) {
    this.thumbUrls = { ...thumbUrls };
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getUrl(): string {
    return this.url;
  }

  getThumbUrls(): Record<string, string> {
    return { ...this.thumbUrls };
  }
}
