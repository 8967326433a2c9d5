import type { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { Insets } from "@/zirca/math/Insets";

export const NO_LIMIT = Number.MAX_SAFE_INTEGER;

/** What frames need to know of a picture element. */
export interface FramedElement extends DimensionLike {
  getFrameScale(): number;
  isOnPage(): boolean;
  getPage(): DimensionLike;
}

/**
 * The sizes that a frame allows its element, in millimetres. The last argument of a minimum or a
 * maximum is the element's own limit; where no size meets it, the answer is infinite.
 */
export interface FrameSizing {
  /** The nearest valid size, for an element or for the picture that it is to be made for. */
  getValidSize(subject: FramedElement | DimensionLike): Dimension;
  getValidWidth(element: FramedElement, width: number, height: number): number;
  getValidHeight(element: FramedElement, width: number, height: number): number;
  getMinWidth(element: FramedElement, height?: number | null, minWidth?: number | null): number;
  getMaxWidth(element: FramedElement, height?: number | null, maxWidth?: number | null): number;
  getMinHeight(element: FramedElement, width?: number | null, minHeight?: number | null): number;
  getMaxHeight(element: FramedElement, width?: number | null, maxHeight?: number | null): number;
  /** From the element's edges to its picture. */
  getEffectivePadding(element: FramedElement): Insets;
}
