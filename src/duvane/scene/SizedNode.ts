/*
 * Keeps a width and a height, tells listeners when they change, and derives from them the
 * rectangle that the node occupies before alignment.
 */
import { type Signal, signal } from "@/zirca/Signal";
import type { Polygon2 } from "../geometry/Polygon2";
import { AlignedNode } from "./AlignedNode";

/** A node with a size, whose bounds are centred on its origin. */
export class SizedNode extends AlignedNode {
  @signal readonly onResize!: Signal<SizedNode>;

  constructor(
    private width: number,
    private height = width,
  ) {
    super();
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  setWidth(width: number): void {
    this.setSize(width, this.height);
  }

  setHeight(height: number): void {
    this.setSize(this.width, height);
  }

  setSize(width: number, height = width): void {
    // Omitting the height makes a square, even if the former height differed.
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    // Both fields are already set, so listeners read the new size.
    this.onResize.emit(this);
    this.invalidate();
    this.invalidateBounds();
  }

  override updateBoundsPolygon(bounds: Polygon2): void {
    bounds.setRectangle(-this.width / 2, -this.height / 2, this.width, this.height);
  }
}
