import { IllegalStateError } from "../errors";
import { expose } from "../expose";
import { VectorArithmetic } from "./VectorArithmetic";

/** A vector whose operations return new vectors. */
@expose("zirca.ImmutableVector2")
export class ImmutableVector2 extends VectorArithmetic<ImmutableVector2> {
  static readonly ORIGIN = new ImmutableVector2();

  normalize(): ImmutableVector2 {
    const length = this.getLength();
    if (length === 0) throw new IllegalStateError("Can't normalize vector with length 0");
    return new ImmutableVector2(this.x / length, this.y / length);
  }

  protected override become(x: number, y: number): ImmutableVector2 {
    return new ImmutableVector2(x, y);
  }
}
