import { IllegalArgumentError } from "@/zirca/errors";
import type { AnyCanvasContext2D } from "@/zirca/graphicsDetection";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { type DimensionLike, isDimensionLike } from "@/zirca/math/DimensionLike";
import { isRectangleLike, type RectangleLike } from "@/zirca/math/RectangleLike";
import { isEqual } from "@/zirca/protocols";
import { Bounds2 } from "./Bounds2";
import { getEllipse, renderEllipse } from "./ellipse";
import { Polygon2 } from "./Polygon2";
import {
  formatPathCommands,
  type PathArc,
  type PathCommand,
  parsePathCommands,
  scalePathCommands,
  translatePathCommands,
} from "./pathCommands";

/** A canvas call, followed in the list of drawing steps by its arguments. */
enum Step {
  MoveTo,
  LineTo,
  BezierCurveTo,
  QuadraticCurveTo,
  Ellipse,
  ClosePath,
}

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
    this.steps = new PathInterpreter(this.bounds).interpret(this.commands);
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
  draw(ctx: AnyCanvasContext2D, transform: AffineTransform | null = null, normalize = false): void {
    const isTransformed = transform !== null || normalize;
    if (isTransformed) ctx.save();
    transform?.apply(ctx);
    if (normalize) {
      const scale = this.getNormalScale();
      ctx.scale(scale, scale);
      ctx.translate(-this.bounds.getCenterX(), -this.bounds.getCenterY());
    }
    drawSteps(ctx, this.steps);
    if (isTransformed) ctx.restore();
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

function drawSteps(ctx: CanvasPath, steps: readonly number[]): void {
  let i = 0;
  while (i < steps.length) {
    switch (steps[i++]) {
      case Step.MoveTo:
        ctx.moveTo(steps[i++], steps[i++]);
        break;
      case Step.LineTo:
        ctx.lineTo(steps[i++], steps[i++]);
        break;
      case Step.BezierCurveTo:
        ctx.bezierCurveTo(steps[i++], steps[i++], steps[i++], steps[i++], steps[i++], steps[i++]);
        break;
      case Step.QuadraticCurveTo:
        ctx.quadraticCurveTo(steps[i++], steps[i++], steps[i++], steps[i++]);
        break;
      case Step.Ellipse:
        ctx.ellipse(
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++] !== 0,
        );
        break;
      case Step.ClosePath:
        ctx.closePath();
        break;
    }
  }
}

/** Turns commands into drawing steps in absolute coordinates and adds the outline to the bounds. */
class PathInterpreter {
  private readonly steps: number[] = [];
  private x = 0;
  private y = 0;
  /** Where the drawn part of the current subpath began, once something is drawn. */
  private isDrawn = false;
  private startX = 0;
  private startY = 0;
  /** The control point with which a smooth curve would continue the previous one. */
  private cubicX = 0;
  private cubicY = 0;
  private quadraticX = 0;
  private quadraticY = 0;

  constructor(private readonly bounds: Bounds2) {}

  interpret(commands: readonly PathCommand[]): readonly number[] {
    for (const command of commands) this.add(command);
    return this.steps;
  }

  private add(command: PathCommand): void {
    const isRelative = command.type >= "a";
    const dx = isRelative ? this.x : 0;
    const dy = isRelative ? this.y : 0;
    switch (command.type) {
      case "M":
      case "m":
        this.moveTo(command.x + dx, command.y + dy);
        break;
      case "L":
      case "l":
        this.lineTo(command.x + dx, command.y + dy);
        break;
      case "H":
      case "h":
        this.lineTo(command.x + dx, this.y);
        break;
      case "V":
      case "v":
        this.lineTo(this.x, command.y + dy);
        break;
      case "C":
      case "c":
        this.curveTo(
          command.x1 + dx,
          command.y1 + dy,
          command.x2 + dx,
          command.y2 + dy,
          command.x + dx,
          command.y + dy,
        );
        break;
      case "S":
      case "s":
        this.curveTo(
          this.cubicX,
          this.cubicY,
          command.x2 + dx,
          command.y2 + dy,
          command.x + dx,
          command.y + dy,
        );
        break;
      case "Q":
      case "q":
        this.quadraticTo(command.x1 + dx, command.y1 + dy, command.x + dx, command.y + dy);
        break;
      case "T":
      case "t":
        this.quadraticTo(this.quadraticX, this.quadraticY, command.x + dx, command.y + dy);
        break;
      case "A":
      case "a":
        this.arcTo(command, command.x + dx, command.y + dy);
        break;
      case "Z":
      case "z":
        this.close();
        break;
      default:
        throw new IllegalArgumentError(
          `Unknown path command: ${(command as { type: unknown }).type}`,
        );
    }
  }

  private setCurrent(x: number, y: number): void {
    this.x = this.cubicX = this.quadraticX = x;
    this.y = this.cubicY = this.quadraticY = y;
  }

  private markStart(): void {
    if (this.isDrawn) return;
    this.isDrawn = true;
    this.startX = this.x;
    this.startY = this.y;
    this.bounds.update(this.x, this.y);
  }

  private moveTo(x: number, y: number): void {
    this.steps.push(Step.MoveTo, x, y);
    this.setCurrent(x, y);
    this.isDrawn = false;
  }

  private lineTo(x: number, y: number): void {
    this.markStart();
    this.steps.push(Step.LineTo, x, y);
    this.bounds.update(x, y);
    this.setCurrent(x, y);
  }

  private curveTo(x1: number, y1: number, x2: number, y2: number, x: number, y: number): void {
    this.markStart();
    this.steps.push(Step.BezierCurveTo, x1, y1, x2, y2, x, y);
    this.bounds.updateBezier(this.x, this.y, x1, y1, x2, y2, x, y);
    this.setCurrent(x, y);
    this.cubicX = 2 * x - x2;
    this.cubicY = 2 * y - y2;
  }

  private quadraticTo(x1: number, y1: number, x: number, y: number): void {
    this.markStart();
    this.steps.push(Step.QuadraticCurveTo, x1, y1, x, y);
    this.bounds.updateQuadraticBezier(this.x, this.y, x1, y1, x, y);
    this.setCurrent(x, y);
    this.quadraticX = 2 * x - x1;
    this.quadraticY = 2 * y - y1;
  }

  private arcTo(arc: PathArc, x: number, y: number): void {
    const rx = Math.abs(arc.rx);
    const ry = Math.abs(arc.ry);
    if (rx === 0 || ry === 0) {
      this.lineTo(x, y);
      return;
    }
    const ellipse = getEllipse(
      this.x,
      this.y,
      x,
      y,
      rx,
      ry,
      (-arc.xAxisRotation * Math.PI) / 180,
      arc.largeArcFlag !== 0,
      arc.sweepFlag !== 0,
    );
    if (ellipse !== null) {
      this.markStart();
      this.steps.push(
        Step.Ellipse,
        ellipse.centerX,
        ellipse.centerY,
        ellipse.width,
        ellipse.height,
        -ellipse.rotation,
        Math.PI / 2 - ellipse.angleFrom,
        Math.PI / 2 - ellipse.angleTo,
        ellipse.clockwise ? 0 : 1,
      );
      renderEllipse(ellipse, (arcX, arcY) => this.bounds.update(arcX, arcY));
    }
    this.setCurrent(x, y);
  }

  /** After a close, drawing goes on from the start of the subpath. */
  private close(): void {
    if (!this.isDrawn) return;
    this.steps.push(Step.ClosePath);
    this.setCurrent(this.startX, this.startY);
  }
}
