import { IllegalArgumentError } from "@/nuvel/core/errors";
import { Dimension, Point } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { UiImage } from "@/nuvel/ui/form/image";
import type { PresentationImageRecord, PresentationResourceRecord } from "../records/presentation";
import { composeStencil, type StencilPage } from "./compose-stencil";

export const PresentationResourceType = {
  IMAGE: "IMAGE",
  VAR_IMAGE: "VAR_IMAGE",
  DEVICE_SPECIFIC_IMAGE: "DEVICE_SPECIFIC_IMAGE",
  YOUTUBE_VIDEO: "YOUTUBE_VIDEO",
  STENCIL: "STENCIL",
  VIEW_BACKGROUND: "VIEW_BACKGROUND",
} as const;

export const PresentationVarImageType = {
  SMALL: "SMALL",
  MEDIUM: "MEDIUM",
  LARGE: "LARGE",
} as const;
export type PresentationVarImageType =
  (typeof PresentationVarImageType)[keyof typeof PresentationVarImageType];

export const PresentationDeviceSpecificImageType = { PHONE: "PHONE", DESKTOP: "DESKTOP" } as const;
export type PresentationDeviceSpecificImageType =
  (typeof PresentationDeviceSpecificImageType)[keyof typeof PresentationDeviceSpecificImageType];

type RecordOf<Type extends PresentationResourceRecord["type"]> = Extract<
  PresentationResourceRecord,
  { readonly type: Type }
>;

/**
 * A picture or video that shows a product. URLs of pictures are relative and hold the places %WIDTH%,
 * %HEIGHT% (pixels) and %SCALE%.
 */
export abstract class PresentationResource {
  static {
    register(this, "qem.presentation.PresentationResource");
  }

  constructor(
    private readonly id: string,
    private readonly global: boolean,
  ) {}

  /** Equal resources have equal ids. */
  getId(): string {
    return this.id;
  }

  /** A global resource of a model's node is also shown for the nodes below it. */
  isGlobal(): boolean {
    return this.global;
  }

  static fromObject(record: PresentationResourceRecord): PresentationResource {
    switch (record.type) {
      case PresentationResourceType.IMAGE:
        return PresentationImage.fromObject(record);
      case PresentationResourceType.VAR_IMAGE:
        return new PresentationVarImage(record);
      case PresentationResourceType.DEVICE_SPECIFIC_IMAGE:
        return new PresentationDeviceSpecificImage(record);
      case PresentationResourceType.YOUTUBE_VIDEO:
        return new PresentationYouTubeVideo(record);
      case PresentationResourceType.STENCIL:
        return new PresentationStencil(record);
      case PresentationResourceType.VIEW_BACKGROUND:
        return new PresentationViewBackground(record);
      default: {
        const { type } = record as { readonly type: unknown };
        throw new IllegalArgumentError(`Unknown product presentation resource type: ${type}`);
      }
    }
  }

  static fromObjects(records: readonly PresentationResourceRecord[]): PresentationResource[] {
    return records.map(PresentationResource.fromObject);
  }
}

export class PresentationImage extends PresentationResource {
  static {
    register(this, "qem.presentation.PresentationImage");
  }

  constructor(
    id: string,
    global: boolean,
    private readonly url: string,
    private readonly maxSize: Dimension,
  ) {
    super(id, global);
  }

  getUrl(): string {
    return this.url;
  }

  getMaxWidth(): number {
    return this.maxSize.getWidth();
  }

  getMaxHeight(): number {
    return this.maxSize.getHeight();
  }

  getMaxSize(): Dimension {
    return this.maxSize;
  }

  static override fromObject(record: PresentationImageRecord): PresentationImage {
    const { id, global, url, maxWidth, maxHeight } = record;
    return new PresentationImage(id, global, url, new Dimension(maxWidth, maxHeight));
  }
}

/** One picture in up to three sizes. */
export class PresentationVarImage extends PresentationResource {
  static {
    register(this, "qem.presentation.PresentationVarImage");
  }

  constructor(private readonly record: RecordOf<"VAR_IMAGE">) {
    super(record.largeUrl ?? record.mediumUrl ?? record.smallUrl ?? "", record.global);
  }

  /** The nearest size that there is; null when there is none at all. */
  getUrl(type: PresentationVarImageType): string | null {
    const { smallUrl, mediumUrl, largeUrl } = this.record;
    switch (type) {
      case PresentationVarImageType.SMALL:
        return smallUrl ?? mediumUrl ?? largeUrl ?? null;
      case PresentationVarImageType.MEDIUM:
        return mediumUrl ?? smallUrl ?? largeUrl ?? null;
      case PresentationVarImageType.LARGE:
        return largeUrl ?? mediumUrl ?? smallUrl ?? null;
      default:
        throw new IllegalArgumentError(`Unkown PresentationVarImageType: ${type}`);
    }
  }
}

export class PresentationDeviceSpecificImage extends PresentationResource {
  static {
    register(this, "qem.presentation.PresentationDeviceSpecificImage");
  }

  constructor(private readonly record: RecordOf<"DEVICE_SPECIFIC_IMAGE">) {
    super(record.desktopUrl, record.global);
  }

  /** Tablets show what desktops do. */
  getUrl(type: PresentationDeviceSpecificImageType): string {
    const { phoneUrl, desktopUrl } = this.record;
    return type === PresentationDeviceSpecificImageType.PHONE ? phoneUrl : desktopUrl;
  }
}

export class PresentationYouTubeVideo extends PresentationResource {
  static {
    register(this, "qem.presentation.PresentationYouTubeVideo");
  }

  private readonly videoId: string;

  constructor(record: RecordOf<"YOUTUBE_VIDEO">) {
    super(record.videoId, record.global);
    this.videoId = encodeURIComponent(record.videoId);
  }

  /** The service keeps its still pictures in a few fixed widths. */
  getThumbnailUrl(size: Dimension): string {
    const width = size.getWidth();
    const name = width <= 120 ? "default" : width <= 320 ? "mqdefault" : "hqdefault";
    return `https://i.ytimg.com/vi/${this.videoId}/${name}.jpg`;
  }

  getHtmlElement(size: Dimension): HTMLIFrameElement {
    const player = document.createElement("iframe");
    player.src = `https://www.youtube-nocookie.com/embed/${this.videoId}?rel=0`;
    player.width = String(Math.round(size.getWidth()));
    player.height = String(Math.round(size.getHeight()));
    player.allow = "fullscreen; picture-in-picture";
    player.style.border = "0";
    return player;
  }
}

/** A picture of the real product with a place into which a design is drawn. */
export class PresentationStencil extends PresentationResource {
  static {
    register(this, "qem.presentation.PresentationStencil");
  }

  constructor(private readonly record: RecordOf<"STENCIL">) {
    super(record.backgroundUrl ?? record.overlayUrl ?? record.cutmaskUrl ?? "", record.global);
  }

  getBackgroundUrl(): string | null {
    return this.record.backgroundUrl;
  }

  /** The design shows only where this picture is opaque. */
  getCutmaskUrl(): string | null {
    return this.record.cutmaskUrl;
  }

  getOverlayUrl(): string | null {
    return this.record.overlayUrl;
  }

  /** Pixels of the whole picture, in which the place of the design is measured. */
  getViewportSize(): Dimension {
    return Dimension.fromObject(this.record.viewportSize);
  }

  /** The centre of the design. */
  getPosition(): Point {
    return Point.fromObject(this.record.position);
  }

  getSize(): Dimension {
    return Dimension.fromObject(this.record.size);
  }

  /** Radians, about the centre. */
  getRotation(): number {
    return this.record.rotation;
  }

  /** Shows the page on the product; the longer side gets `maxSize` pixels. */
  async createImage(
    page: StencilPage | null,
    maxSize: number,
    mimeType?: string,
    quality?: number,
  ): Promise<UiImage> {
    const source = await composeStencil(this, page, maxSize, mimeType, quality);
    return new UiImage().setSource(source);
  }
}

/** Lies behind the views of a product. */
export class PresentationViewBackground extends PresentationResource {
  static {
    register(this, "qem.presentation.PresentationViewBackground");
  }

  constructor(private readonly record: RecordOf<"VIEW_BACKGROUND">) {
    super(record.url, record.global);
  }

  getUrl(): string {
    return this.record.url;
  }
}
