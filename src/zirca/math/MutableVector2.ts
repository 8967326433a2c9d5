import { IllegalStateError } from "../errors";
import { expose } from "../expose";
import type { Cloneable } from "../protocols";
import type { Components } from "./Vector2";
import { VectorArithmetic } from "./VectorArithmetic";

/** A vector whose operations change it and return it, so that steps chain without garbage. */
@expose("zirca.MutableVector2")
export class MutableVector2
  extends VectorArithmetic<MutableVector2>
  implements Cloneable<MutableVector2>
{
  declare x: number;
  declare y: number;

  clone(): MutableVector2 {
    return new MutableVector2(this.x, this.y);
  }

  reset(): this {
    return this.become(0, 0);
  }

  set(vector: Components): this;
  set(x: number, y: number): this;
  set(vectorOrX: Components | number, y?: number): this {
    return typeof vectorOrX === "number"
      ? this.become(vectorOrX, y!)
      : this.become(vectorOrX.x, vectorOrX.y);
  }

  normalize(): this {
    const length = this.getLength();
    if (length === 0) throw new IllegalStateError("Can't normalize origin vector");
    return this.become(this.x / length, this.y / length);
  }

  protected override become(x: number, y: number): this {
    this.x = x;
    this.y = y;
    return this;
  }
}
