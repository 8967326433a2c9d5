/*
 * Finds the ready-made image whose aspect ratio is nearest to an element's, and derives from it
 * the sizes that the element may take. getBestResource picks the image, getBestRatio turns its
 * ratio where needed, and approach pulls a size towards that ratio within the tolerance. The valid
 * sizes follow this path for one given shape, whereas the minimums and maximums try the ratios of
 * all resources against one given side. The resources and flags are set in the constructor, which
 * is what lets the list of ratios be cached.
 */
import { cacheResult } from "@/zirca/cache";
import { IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { clamp, round } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { Insets } from "@/zirca/math/Insets";
import type { URI } from "@/zirca/URI";
import { DesignElement, type DesignElementJSON } from "../design/DesignElement";
import { type FramedElement, type FrameSizing, NO_LIMIT } from "./FrameSizing";
import { UniformFrameResource, type UniformFrameResourceJSON } from "./UniformFrameResource";

export interface UniformFrameJSON extends DesignElementJSON {
  readonly uniformFrameResources: readonly UniformFrameResourceJSON[];
  readonly allowAutoRotation?: boolean;
  readonly allowDistortion?: boolean;
  readonly distortionLimit?: number;
}

export function isUniformFrameJSON(json: { readonly type: string }): json is UniformFrameJSON {
  return json.type === "UniformFrame";
}

/** A frame of ready-made images: its element must come near the aspect ratio of one of them. */
@expose("composer.UniformFrame")
export class UniformFrame extends DesignElement implements FrameSizing {
  /**
   * Their order counts, since the first of equally near resources is chosen.
   */
  private readonly uniformFrameResources: readonly UniformFrameResource[];
  private readonly allowAutoRotation: boolean;
  private readonly allowDistortion: boolean;
  private readonly distortionLimit: number;

  constructor(json: UniformFrameJSON, baseURI?: URI | string | null) {
    super(json);
    this.uniformFrameResources = json.uniformFrameResources.map((resource) =>
      UniformFrameResource.fromJSON(resource, baseURI),
    );
    this.allowAutoRotation = json.allowAutoRotation ?? false;
    this.allowDistortion = json.allowDistortion ?? false;
    this.distortionLimit = json.distortionLimit ?? 0;
  }

  static fromJSON(json: UniformFrameJSON, baseURI?: URI | string | null): UniformFrame {
    return new UniformFrame(json, baseURI);
  }

  override toJSON(): UniformFrameJSON {
    return {
      ...super.toJSON(),
      uniformFrameResources: this.uniformFrameResources.map((resource) => resource.toJSON()),
      allowAutoRotation: this.allowAutoRotation,
      allowDistortion: this.allowDistortion,
      distortionLimit: this.distortionLimit,
    };
  }

  getResources(): UniformFrameResource[] {
    // A copy, so that callers can sort or change it without affecting which resource wins a tie.
    return [...this.uniformFrameResources];
  }

  /** Whether a resource may be turned by 90 degrees. */
  isAllowAutoRotation(): boolean {
    return this.allowAutoRotation;
  }

  isAllowDistortion(): boolean {
    return this.allowDistortion;
  }

  /** A fraction of the aspect ratio. With distortion allowed, 0 makes every size valid. */
  getDistortionLimit(): number {
    return this.distortionLimit;
  }

  /** Of all resources, each followed by its inverse where they may be turned. */
  @cacheResult
  getAspectRatios(): readonly number[] {
    // The cached array is handed out again on later calls, hence the readonly type;
    // getInverseRatios maps it to a new one.
    return this.uniformFrameResources.flatMap((resource) => this.getRatiosOf(resource));
  }

  /** The nearest one, and the first of equals. */
  getBestResource(aspectRatio: number): UniformFrameResource {
    // The first resource is the fallback when no distance is below infinity, as for the aspect
    // ratio of an element without height.
    let [best] = this.uniformFrameResources;
    if (best === undefined) throw new IllegalStateError(`Frame has no resources: ${this.getId()}`);
    let bestDistance = Number.POSITIVE_INFINITY;
    for (const resource of this.uniformFrameResources) {
      const distances = this.getRatiosOf(resource).map((ratio) => Math.abs(ratio - aspectRatio));
      const distance = Math.min(...distances);
      // Strictly less, so a later resource at the same distance doesn't replace an earlier one.
      if (distance < bestDistance) {
        best = resource;
        bestDistance = distance;
      }
    }
    return best;
  }

  /** Whether the best resource lies on its side in an element of that aspect ratio. */
  isTurned(aspectRatio: number): boolean {
    const ratio = this.getBestResource(aspectRatio).getAspectRatio();
    // The product is negative only when one is upright and the other lies on its side: an element
    // of 0.667 and a resource of 1.5 give -0.333 * 0.5. If either is square it is 0, and nothing
    // is turned.
    return this.allowAutoRotation && (aspectRatio - 1) * (ratio - 1) < 0;
  }

  /** Not turned with the resource: the crops of stored designs were chosen that way. */
  getEffectivePadding(element: DimensionLike): Insets {
    const size = new Dimension(element);
    return this.getBestResource(size.getAspectRatio()).getEffectivePadding(size);
  }

  /** Keeps the area. */
  getValidSize(subject: DimensionLike): Dimension {
    const size = new Dimension(subject);
    // Has to come first: the tolerance is 0 here as well, and approach would force the exact
    // ratio.
    if (this.isEverySizeValid()) return size;
    const aspectRatio = size.getAspectRatio();
    // For a square of 100, a resource ratio of 1.5 and a limit of 0.1, the ratio 1 is raised to
    // 1.35, which makes about 116.19 by 86.07.
    return size.scaleToAspectRatio(this.approach(aspectRatio, this.getBestRatio(aspectRatio)));
  }

  getValidWidth(_element: FramedElement, width: number, height: number): number {
    if (this.isEverySizeValid()) return width;
    // Holds the height and moves only the width, so unlike getValidSize it changes the area. 100
    // by 50 is nearest to 1.5, whose width of 75 allows up to 83.333.
    return this.approach(width, height * this.getBestRatio(width / height));
  }

  getValidHeight(_element: FramedElement, width: number, height: number): number {
    if (this.isEverySizeValid()) return height;
    // The same with the width held: 100 by 50 has an undistorted height of 66.667, so 50 is raised
    // to 60.
    return this.approach(height, width * (1 / this.getBestRatio(width / height)));
  }

  getMinWidth(_element: FramedElement, height?: number | null, minWidth?: number | null): number {
    return this.getShortestSide(height, this.getAspectRatios(), minWidth);
  }

  getMaxWidth(_element: FramedElement, height?: number | null, maxWidth?: number | null): number {
    return this.getLongestSide(height, this.getAspectRatios(), maxWidth);
  }

  getMinHeight(_element: FramedElement, width?: number | null, minHeight?: number | null): number {
    // Heights follow from a width by the inverse ratios, so both directions can share one
    // calculation. Width 150 at ratio 1.5 and a limit of 0.1 gives 150 * 0.6 = 90.
    return this.getShortestSide(width, this.getInverseRatios(), minHeight);
  }

  getMaxHeight(_element: FramedElement, width?: number | null, maxHeight?: number | null): number {
    return this.getLongestSide(width, this.getInverseRatios(), maxHeight);
  }

  private getRatiosOf(resource: UniformFrameResource): number[] {
    const ratio = resource.getAspectRatio();
    // Both orientations count when looking for the nearest resource, so an upright element can be
    // matched by an image that lies on its side.
    return this.allowAutoRotation ? [ratio, 1 / ratio] : [ratio];
  }

  private getInverseRatios(): number[] {
    return this.getAspectRatios().map((ratio) => 1 / ratio);
  }

  private getBestRatio(aspectRatio: number): number {
    const ratio = this.getBestResource(aspectRatio).getAspectRatio();
    return this.isTurned(aspectRatio) ? 1 / ratio : ratio;
  }

  private isEverySizeValid(): boolean {
    return this.allowDistortion && this.distortionLimit === 0;
  }

  private getTolerance(): number {
    // A stored limit has no effect while distortion isn't allowed, though toJSON still writes it.
    return this.allowDistortion ? this.distortionLimit : 0;
  }

  /** The value, brought as near to the undistorted one as the limit demands. */
  private approach(value: number, undistorted: number): number {
    // A limit of 0.1 allows from 0.9 to about 1.111 times the undistorted value, and 0 allows only
    // that value itself. The limit is expected to stay below 1, where the factor would reach 0 and
    // the range lose its upper end.
    const factor = 1 - this.getTolerance();
    return clamp(value, undistorted * factor, undistorted / factor);
  }

  private getShortestSide(
    otherSide: number | null | undefined,
    ratios: readonly number[],
    limit: number | null | undefined,
  ): number {
    // Without the other side no ratio applies, and the caller's limit or 1 is the answer. A side
    // of 0 still counts as given.
    if (typeof otherSide !== "number") return limit ?? 1;
    const sides = ratios.map((ratio) => otherSide * (ratio - ratio * this.getTolerance()));
    // Rounding keeps a side that misses the limit only by floating-point noise. With no limit each
    // side is compared with itself and stays. Ratios 1.5 and 0.667 at 50 give 75 and 33.33, so a
    // limit of 40 leaves 75; if none is left, Math.min of nothing is Infinity.
    return Math.min(...sides.filter((side) => round(side, 2) >= round(limit ?? side, 2)));
  }

  private getLongestSide(
    otherSide: number | null | undefined,
    ratios: readonly number[],
    limit: number | null | undefined,
  ): number {
    if (typeof otherSide !== "number") return limit ?? NO_LIMIT;
    const sides = ratios.map((ratio) => otherSide * (ratio + ratio * this.getTolerance()));
    // The mirror image: of 75 and 33.33 a limit of 40 leaves 33.33, and a limit of 30 leaves none,
    // for which Math.max gives -Infinity.
    return Math.max(...sides.filter((side) => round(side, 2) <= round(limit ?? side, 2)));
  }
}
