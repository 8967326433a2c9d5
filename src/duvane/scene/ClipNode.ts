import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Bounds2 } from "../geometry/Bounds2";
import type { Path } from "../geometry/Path";
import type { Polygon2 } from "../geometry/Polygon2";
import { type DrawResult, SceneNode } from "./SceneNode";

const pathBounds = new Bounds2();

/** Shows only what lies within a path of all that is below it on the same layers. */
export class ClipNode extends SceneNode {
  private path: Path | null = null;

  constructor(path: Path | null = null) {
    super();
    this.setPath(path);
  }

  getPath(): Path | null {
    return this.path;
  }

  /** Does not ask for a frame: the path changes together with what it clips. */
  setPath(path: Path | null): void {
    if (path === this.path) return;
    this.path = path;
    this.invalidateBounds();
  }

  override updateBoundsPolygon(bounds: Polygon2): void {
    this.path?.getBounds(false, pathBounds).toPolygon(bounds);
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): DrawResult {
    if (this.path === null) return true;
    context.save();
    context.beginPath();
    this.path.draw(context, transform);
    context.clip();
    return restore;
  }

  override getChildAt(x: number, y: number): SceneNode | null {
    return this.contains(x, y) ? super.getChildAt(x, y) : null;
  }

  /** Outside the path, only what is on other layers, such as a warning, can be hit. */
  override getChildrenAt(x: number, y: number, result: SceneNode[] = []): SceneNode[] {
    const count = result.length;
    super.getChildrenAt(x, y, result);
    if (this.contains(x, y)) return result;
    for (let i = result.length - count - 1; i >= 0; i--) {
      if (result[i].getLayers() === this.getLayers()) result.splice(i, 1);
    }
    return result;
  }
}

function restore(context: AnyCanvasContext2D): void {
  context.restore();
}
