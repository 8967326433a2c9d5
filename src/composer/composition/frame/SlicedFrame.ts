/*
 * Derives the smallest element and the border of a sliced frame from its image's pixels and the
 * page's size. getEffectiveScale turns the page into millimetres per pixel, getElementFrameScale
 * divides that by the element's frame scale, and the minimums and the padding multiply pixels by
 * the result. Valid sizes are then raised to those minimums, while upper limits come only from the
 * caller. The frame's own values are set in the constructor, so its answers vary only with the
 * element and its page.
 */
import { expose } from "@/zirca/expose";
import { clamp } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import type { URI } from "@/zirca/URI";
import { DesignElement, type DesignElementJSON } from "../design/DesignElement";
import { FrameArtwork, type FrameArtworkJSON } from "./FrameArtwork";
import type { FrameImage } from "./FrameImage";
import { type FramedElement, type FrameSizing, NO_LIMIT } from "./FrameSizing";

export interface SlicedFrameJSON extends DesignElementJSON, FrameArtworkJSON {
  readonly slice: number | Partial<InsetsJSON>;
  /** Reading removes a value of 1 or less from the record itself. */
  initialScale?: number | null;
}

/**
 * Stands in for a missing value when reading and is left out when writing, so another number here
 * would resize the frames of stored records that lack one.
 */
const DEFAULT_INITIAL_SCALE = 5;

export function isSlicedFrameJSON(json: { readonly type: string }): json is SlicedFrameJSON {
  return json.type === "SlicedFrame";
}

/**
 * A frame whose corners keep their shape while its edges stretch. It fits any element that is at
 * least as large as its image, whose size goes with that of the page.
 */
@expose("composer.SlicedFrame")
export class SlicedFrame extends DesignElement implements FrameSizing {
  private readonly artwork: FrameArtwork;
  private readonly slice: Insets;
  private readonly initialScale: number;

  constructor(json: SlicedFrameJSON, baseURI?: URI | string | null) {
    super(json);
    // Has to run before the value is read below: a record with 1 loses it and gets the default of
    // 5. A null stays in the record and also leads to 5.
    if ((json.initialScale ?? DEFAULT_INITIAL_SCALE) <= 1) delete json.initialScale;
    this.artwork = new FrameArtwork(json, baseURI);
    this.slice = Insets.fromJSON(json.slice);
    this.initialScale = json.initialScale ?? DEFAULT_INITIAL_SCALE;
  }

  static fromJSON(json: SlicedFrameJSON, baseURI?: URI | string | null): SlicedFrame {
    return new SlicedFrame(json, baseURI);
  }

  override toJSON(): SlicedFrameJSON {
    const { initialScale } = this;
    // Overlay and mask stay in the rest, which is empty for a frame that has neither.
    const { originalSize, padding, ...images } = this.artwork.toJSON();
    return {
      ...super.toJSON(),
      originalSize,
      padding,
      slice: this.slice.toJSON(),
      ...(initialScale !== DEFAULT_INITIAL_SCALE && { initialScale }),
      ...images,
    };
  }

  getOriginalSize(): Dimension {
    return this.artwork.getOriginalSize();
  }

  getPadding(): Insets {
    return this.artwork.getPadding();
  }

  getOverlay(): FrameImage | null {
    return this.artwork.getOverlay();
  }

  getMask(): FrameImage | null {
    return this.artwork.getMask();
  }

  /** The sizes of the corners, in pixels. */
  getSlice(): Insets {
    return this.slice;
  }

  /** How many times the image's larger side fits into the page's smaller side. */
  getInitialScale(): number {
    return this.initialScale;
  }

  /** Millimetres a pixel, at frame scale 1. */
  getEffectiveScale(pageSize: DimensionLike): number {
    const pageSide = Math.min(pageSize.getWidth(), pageSize.getHeight());
    // An image of 400 by 300 pixels on a page of 200 by 300 with initial scale 5 gives 200 / 400 /
    // 5 = 0.1, so its larger side takes 40 of the page's 200 millimetres.
    return pageSide / this.getOriginalSize().max() / this.initialScale;
  }

  /** Millimetres a pixel. A larger frame scale of the element makes a thinner border. */
  getElementFrameScale(element: FramedElement): number {
    // An element that isn't on a page stands in for the page itself, so its minimum goes with its
    // own shorter side.
    const pageSize = element.isOnPage() ? element.getPage() : element;
    return this.getEffectiveScale(pageSize) / element.getFrameScale();
  }

  getEffectivePadding(element: FramedElement): Insets {
    return this.getPadding().scale(this.getElementFrameScale(element));
  }

  getValidSize(subject: FramedElement | DimensionLike): Dimension {
    const size = new Dimension(subject);
    // A bare picture size has neither a page nor a frame scale to derive a minimum from, so it is
    // returned unchanged.
    if (!("getFrameScale" in subject)) return size;
    return size.trim(NO_LIMIT, NO_LIMIT, this.getMinWidth(subject), this.getMinHeight(subject));
  }

  getValidWidth(element: FramedElement, width: number, _height?: number): number {
    // Height plays no part, as the sides are limited separately. With a minimum of 20, a width of
    // 15 becomes 20 and 25 stays.
    return clamp(width, this.getMinWidth(element), NO_LIMIT);
  }

  getValidHeight(element: FramedElement, _width: number, height: number): number {
    return clamp(height, this.getMinHeight(element), NO_LIMIT);
  }

  getMinWidth(element: FramedElement, _height?: number | null, minWidth?: number | null): number {
    const width = this.getOriginalSize().getWidth() * this.getElementFrameScale(element);
    // The stricter of both limits wins: 400 pixels at 0.05 millimetres need 20, but a minWidth of
    // 30 makes it 30.
    return Math.max(width, minWidth ?? 0);
  }

  getMinHeight(element: FramedElement, _width?: number | null, minHeight?: number | null): number {
    const height = this.getOriginalSize().getHeight() * this.getElementFrameScale(element);
    return Math.max(height, minHeight ?? 0);
  }

  getMaxWidth(_element: FramedElement, _height?: number | null, maxWidth?: number | null): number {
    return maxWidth ?? NO_LIMIT;
  }

  getMaxHeight(_element: FramedElement, _width?: number | null, maxHeight?: number | null): number {
    return maxHeight ?? NO_LIMIT;
  }
}
