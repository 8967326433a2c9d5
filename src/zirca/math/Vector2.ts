import { type Equatable, isEqual } from "../protocols";
import type { Optional, PointLike } from "./PointLike";

export type VectorJSON = readonly [x: number, y: number];

/** The components that vectors read from each other; points have them too. */
export interface Components {
  readonly x: number;
  readonly y: number;
}

/**
 * The queries of two-component vectors. Components may be any number, NaN included. Functions that
 * must not change a vector take this type.
 */
export abstract class Vector2 implements PointLike, Equatable {
  readonly x: number;
  readonly y: number;

  /** From a vector or point, or from numbers; a single number is x. */
  constructor(x?: Optional<PointLike | number>, y?: Optional<number>) {
    if (typeof x === "object" && x !== null) {
      this.x = x.getX();
      this.y = x.getY();
    } else {
      this.x = x ?? 0;
      this.y = y ?? 0;
    }
  }

  toJSON(): VectorJSON {
    return [this.x, this.y];
  }

  toString(): string {
    return `[ ${this.x}, ${this.y} ]`;
  }

  /** Mutable and immutable vectors compare alike. */
  equals(other: unknown): boolean {
    return isEqual<Vector2>(this, other, (vector) => this.x === vector.x && this.y === vector.y);
  }

  getX(): number {
    return this.x;
  }

  getY(): number {
    return this.y;
  }

  getSquaredDistance(vector: Components): number;
  getSquaredDistance(x: number, y: number): number;
  getSquaredDistance(vectorOrX: Components | number, y?: number): number {
    const dx = this.x - (typeof vectorOrX === "number" ? vectorOrX : vectorOrX.x);
    const dy = this.y - (typeof vectorOrX === "number" ? y! : vectorOrX.y);
    return dx * dx + dy * dy;
  }

  getDistance(vector: Components): number;
  getDistance(x: number, y: number): number;
  getDistance(vectorOrX: Components | number, y?: number): number {
    return Math.sqrt(this.getSquaredDistance(vectorOrX as number, y as number));
  }

  getSquaredLength(): number {
    return this.x * this.x + this.y * this.y;
  }

  getLength(): number {
    return Math.sqrt(this.getSquaredLength());
  }

  isOrigin(): boolean {
    return this.x === 0 && this.y === 0;
  }

  dot(vector: Components): number {
    return this.x * vector.x + this.y * vector.y;
  }

  /**
   * The angle from the positive y axis towards the positive x axis, in [-π, π]. With a vector, the
   * plain difference to that vector's angle, which may lie outside that range.
   */
  getAngle(vector?: Components): number {
    const angle = Math.atan2(this.x, this.y);
    return vector ? angle - Math.atan2(vector.x, vector.y) : angle;
  }
}
