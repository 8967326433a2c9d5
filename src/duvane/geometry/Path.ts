import { cacheResult } from "@/zirca/cache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { type DimensionLike, isDimensionLike } from "@/zirca/math/DimensionLike";
import { isRectangleLike, type RectangleLike } from "@/zirca/math/RectangleLike";
import { isEqual } from "@/zirca/protocols";
import { Bounds2 } from "./Bounds2";
import { Polygon2 } from "./Polygon2";
import {
  formatPathCommands,
  type PathCommand,
  parsePathCommands,
  scalePathCommands,
  translatePathCommands,
} from "./pathCommands";
import { createPathSteps, drawPathSteps } from "./pathSteps";

/**
 * An immutable outline in the form of SVG path data. Its commands are interpreted once, so drawing
 * it every frame costs no parsing. In stored data a path is its text.
 */
export class Path {
  readonly commands: readonly PathCommand[];
  private text: string | null = null;
  private readonly bounds = new Bounds2();
  private readonly steps: readonly number[];

  constructor(text: string);
  /** The commands must not change afterwards. */
  constructor(commands: readonly PathCommand[]);
  constructor(polygon: Polygon2);
  constructor(rectangle: RectangleLike);
  /** A rectangle centred on the origin. */
  constructor(dimension: DimensionLike);
  constructor(width?: number, height?: number);
  constructor(x: number, y: number, width: number, height: number);
  constructor(
    first?: string | readonly PathCommand[] | Polygon2 | RectangleLike | DimensionLike | number,
    second?: number,
    width?: number,
    height?: number,
  ) {
    if (typeof first === "string") {
      this.text = first;
      this.commands = parsePathCommands(first);
    } else if (isCommandList(first)) {
      this.commands = first;
    } else if (first instanceof Polygon2) {
      this.commands = fromPolygon(first);
    } else if (isRectangleLike(first)) {
      this.commands = fromRectangle(
        first.getX(),
        first.getY(),
        first.getWidth(),
        first.getHeight(),
      );
    } else if (isDimensionLike(first)) {
      this.commands = fromDimension(first.getWidth(), first.getHeight());
    } else if (first === undefined || second === undefined) {
      this.commands = fromRectangle(0, 0, 0, 0);
    } else if (width === undefined || height === undefined) {
      this.commands = fromDimension(first, second);
    } else {
      this.commands = fromRectangle(first, second, width, height);
    }
    this.steps = createPathSteps(this.commands, this.bounds);
  }

  static fromJSON(json: string): Path {
    return new Path(json);
  }

  toJSON(): string {
    return this.toString();
  }

  /** The text that the path was made from, unchanged, or else that of its commands. */
  toString(): string {
    this.text ??= formatPathCommands(this.commands);
    return this.text;
  }

  /** Compares the texts, blanks included. */
  equals(other: unknown): boolean {
    return isEqual<Path>(this, other, (path) => this.toString() === path.toString());
  }

  /** With `normalize`, centred on the origin with a larger side of 1. */
  getBounds(normalize = false, result = new Bounds2()): Bounds2 {
    result.setBounds(this.bounds);
    if (!normalize || result.isEmpty()) return result;
    return result
      .translate(-result.getCenterX(), -result.getCenterY())
      .scale(this.getNormalScale());
  }

  /** An outline without extent has no size to bring to 1. */
  private getNormalScale(): number {
    const size = Math.max(this.bounds.getWidth(), this.bounds.getHeight());
    return size > 0 ? 1 / size : 1;
  }

  scale(sx: number, sy = sx): Path {
    return new Path(scalePathCommands(this.commands, sx, sy));
  }

  translate(dx: number, dy = dx): Path {
    return new Path(translatePathCommands(this.commands, dx, dy));
  }

  /**
   * Adds the outline to the context's current path. The caller begins that path before, and fills,
   * strokes or clips after, with line widths of its own transform.
   */
  draw(
    context: AnyCanvasContext2D,
    transform: AffineTransform | null = null,
    normalize = false,
  ): void {
    const isTransformed = transform !== null || normalize;
    if (isTransformed) context.save();
    transform?.apply(context);
    if (normalize) {
      const scale = this.getNormalScale();
      context.scale(scale, scale);
      context.translate(-this.bounds.getCenterX(), -this.bounds.getCenterY());
    }
    drawPathSteps(context, this.steps);
    if (isTransformed) context.restore();
  }

  /** Filling this costs a third of telling the context each step again. */
  @cacheResult
  toPath2D(): Path2D {
    const path = new Path2D();
    drawPathSteps(path, this.steps);
    return path;
  }
}

function isCommandList(value: unknown): value is readonly PathCommand[] {
  return Array.isArray(value);
}

function fromPolygon(polygon: Polygon2): PathCommand[] {
  const points = polygon.map(
    ({ x, y }, index): PathCommand => ({ type: index === 0 ? "M" : "L", x, y }),
  );
  return [...points, { type: "Z" }];
}

function fromDimension(width: number, height: number): PathCommand[] {
  return fromRectangle(-width / 2, -height / 2, width, height);
}

function fromRectangle(x: number, y: number, width: number, height: number): PathCommand[] {
  return [
    { type: "M", x, y },
    { type: "h", x: width },
    { type: "v", y: height },
    { type: "h", x: -width },
    { type: "Z" },
  ];
}
