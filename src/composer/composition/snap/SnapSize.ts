import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { Point } from "@/zirca/math/Point";
import type { SnapLine } from "./SnapLine";
import { SnapProperty } from "./SnapProperty";

const DUPLICATE_DISTANCE = 0.01;

/** A width or a height. */
export class SingleSize {
  constructor(
    readonly length: number,
    readonly isHorizontal: boolean,
  ) {}
}

/** A length to which resizing snaps. One that was derived from lines remembers them, for drawing. */
export class SnapSize extends SnapProperty<SingleSize, DimensionLike> {
  private readonly snapLines: SnapLine[] = [];
  private readonly snapPoints: Point[] = [];

  /** The points are where the resized element meets the line. */
  appendSnapLine(snapLine: SnapLine, points: Point | readonly Point[] | null = null): this {
    this.snapLines.push(snapLine);
    this.snapPoints.push(...[points ?? []].flat());
    return this;
  }

  getSnapLines(): readonly SnapLine[] {
    return this.snapLines;
  }

  getSnapPoints(): readonly Point[] {
    return this.snapPoints;
  }

  isHorizontal(): boolean {
    return this.value.isHorizontal;
  }

  getLength(): number {
    return this.value.length;
  }

  getSnapDistance(size: DimensionLike): number {
    return Math.abs(this.getLength() - (this.isHorizontal() ? size.getWidth() : size.getHeight()));
  }

  isDuplicateOfValue({ length, isHorizontal }: SingleSize): boolean {
    return (
      isHorizontal === this.isHorizontal() &&
      Math.abs(length - this.getLength()) < DUPLICATE_DISTANCE
    );
  }
}
