import { Bounds2 } from "@/duvane/geometry/Bounds2";
import type { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import type { Point } from "@/zirca/math/Point";
import { getDevicePixelRatio } from "@/zirca-ui/window";

/** A part of the editor that a floating control covers, and that handles avoid. In CSS pixels. */
export class BlindSpot {
  constructor(
    private readonly anchor: Direction,
    /** From the anchored sides; along an axis without one, from the middle. */
    private readonly gap: Point,
    private readonly size: Dimension,
  ) {}

  getAnchor(): Direction {
    return this.anchor;
  }

  getGap(): Point {
    return this.gap;
  }

  getSize(): Dimension {
    return this.size;
  }

  equals(other: unknown): boolean {
    return (
      other instanceof BlindSpot &&
      this.anchor === other.anchor &&
      this.gap.equals(other.gap) &&
      this.size.equals(other.size)
    );
  }

  /** In scene coordinates, for a canvas of this size in pixels. */
  createBounds(canvasWidth: number, canvasHeight: number): Bounds2 {
    const ratio = getDevicePixelRatio();
    const gap = this.gap.scale(ratio);
    const width = this.size.getWidth() * ratio;
    const height = this.size.getHeight() * ratio;
    const x = this.getStart(Direction.WEST, Direction.EAST, canvasWidth, width, gap.x);
    const y = this.getStart(Direction.NORTH, Direction.SOUTH, canvasHeight, height, gap.y);
    return new Bounds2(x, y, x + width, y + height);
  }

  private getStart(
    near: Direction,
    far: Direction,
    room: number,
    length: number,
    gap: number,
  ): number {
    if (this.anchor & near) return gap - room / 2;
    return this.anchor & far ? room / 2 - length - gap : gap - length / 2;
  }
}
