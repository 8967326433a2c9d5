import { register } from "../core/registry";

/** An axis-parallel box. Made without arguments it is empty, and grows with each point it is given. */
export class Bounds2 {
  static {
    register(this, "nuvel.graphics.Bounds2");
  }

  private left = Number.POSITIVE_INFINITY;
  private top = Number.POSITIVE_INFINITY;
  private right = Number.NEGATIVE_INFINITY;
  private bottom = Number.NEGATIVE_INFINITY;

  constructor();
  constructor(left: number, top: number, width: number, height: number);
  constructor(left?: number, top = 0, width = 0, height = 0) {
    if (left !== undefined) {
      this.set(left, top, width, height);
    }
  }

  set(left: number, top: number, width: number, height: number): this {
    this.left = left;
    this.top = top;
    this.right = left + width;
    this.bottom = top + height;
    return this;
  }

  reset(): this {
    this.left = this.top = Number.POSITIVE_INFINITY;
    this.right = this.bottom = Number.NEGATIVE_INFINITY;
    return this;
  }

  copy(target = new Bounds2()): Bounds2 {
    target.left = this.left;
    target.top = this.top;
    target.right = this.right;
    target.bottom = this.bottom;
    return target;
  }

  /** Grows the box to include the point. */
  update(x: number, y: number): this {
    if (x < this.left) {
      this.left = x;
    }
    if (x > this.right) {
      this.right = x;
    }
    if (y < this.top) {
      this.top = y;
    }
    if (y > this.bottom) {
      this.bottom = y;
    }
    return this;
  }

  isEmpty(): boolean {
    return this.left > this.right || this.top > this.bottom;
  }

  getLeft(): number {
    return this.left;
  }

  getTop(): number {
    return this.top;
  }

  getRight(): number {
    return this.right;
  }

  getBottom(): number {
    return this.bottom;
  }

  getWidth(): number {
    return Math.max(0, this.right - this.left);
  }

  getHeight(): number {
    return Math.max(0, this.bottom - this.top);
  }

  /** Boxes that touch collide, or the bounds of two crossing level and upright lines would not. */
  collidesWith(other: Bounds2): boolean {
    return (
      this.left <= other.right &&
      other.left <= this.right &&
      this.top <= other.bottom &&
      other.top <= this.bottom
    );
  }
}
