import type { CancelToken } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { loadImage } from "@/zirca/graphics";
import { resolveURI, type URI } from "@/zirca/URI";

export interface PreviewImageJSON {
  readonly fileName?: string;
  readonly mimeType?: string;
  readonly url: string;
  /** Reading replaces "{SIZE}" by "SIZE" in the record itself. */
  previewUrl: string;
}

const SIZE_PLACEHOLDER = "SIZE";
const PREVIEW_SIZES: readonly number[] = [64, 128, 256, 512, 1024, 1536, 2048];
const SINGLE_PREVIEW: readonly number[] = [1];

const config = new Config("picture");

/** An image file of the design content with its previews, and the rule for which of them to load. */
export class PreviewImage {
  private readonly fileName: string | undefined;
  private readonly mimeType: string | undefined;
  private readonly url: string;
  private readonly previewUrl: string;

  constructor(json: PreviewImageJSON, baseURI?: URI | string | null) {
    // Resolving would percent-encode the braces.
    if (json.previewUrl.includes("{SIZE}")) {
      json.previewUrl = json.previewUrl.replace("{SIZE}", SIZE_PLACEHOLDER);
    }
    this.fileName = json.fileName;
    this.mimeType = json.mimeType;
    this.url = resolveURI(json.url, baseURI);
    this.previewUrl = resolveURI(json.previewUrl, baseURI);
  }

  toJSON(): PreviewImageJSON {
    const { fileName, mimeType, url, previewUrl } = this;
    return {
      ...(fileName !== undefined && { fileName }),
      ...(mimeType !== undefined && { mimeType }),
      previewUrl,
      url,
    };
  }

  getFileName(): string | undefined {
    return this.fileName;
  }

  getMimeType(): string | undefined {
    return this.mimeType;
  }

  /** Of the full-size file. */
  getUrl(): string {
    return this.url;
  }

  isSVG(): boolean {
    return this.mimeType === "image/svg+xml";
  }

  /** Vector images need no previews, and what goes to print must not be drawn from one. */
  isOriginalUsed(): boolean {
    return this.isSVG() || config.getBoolean("production", false);
  }

  getPreviewSizes(): readonly number[] {
    return this.previewUrl.includes(SIZE_PLACEHOLDER) ? PREVIEW_SIZES : SINGLE_PREVIEW;
  }

  /** The smallest one that is large enough, else the largest. */
  getBestPreviewSize(size: number): number {
    const sizes = this.getPreviewSizes();
    return sizes.find((candidate) => candidate >= size) ?? sizes[sizes.length - 1];
  }

  getImageUrl(size: number): string {
    if (this.isOriginalUsed()) return this.url;
    return this.previewUrl.replace(SIZE_PLACEHOLDER, String(this.getBestPreviewSize(size)));
  }

  loadImage(size: number, cancelToken?: CancelToken | null): Promise<HTMLImageElement> {
    return loadImage(this.getImageUrl(size), { cancelToken, crossOrigin: "Anonymous" });
  }
}
