/*
 * Parses path text once on construction and then replays the commands on a canvas or measures
 * them. Drawing needs the bounds just when it normalises; they are computed on first use and kept.
 * Both the drawing and the measuring walk the same command list, but the measuring also tracks the
 * pen, because a command doesn't hold its own starting point.
 */
import { IllegalArgumentError } from "../core/errors";
import { register } from "../core/registry";
import { getEllipse, includeArc, pointOnArc } from "./arc";
import { Bounds2 } from "./bounds2";
import type { Matrix3 } from "./matrix3";
import { type PathCommand, parsePath } from "./path-parser";

/** An outline of lines, curves and elliptical arcs, read from SVG path data. */
export class Path {
  static {
    register(this, "nuvel.graphics.Path");
  }

  static readonly getEllipse = getEllipse;

  private readonly commands: readonly PathCommand[];
  /**
   * Stays valid once set, as text and commands don't change.
   */
  private bounds?: Bounds2;

  constructor(private readonly text: string) {
    try {
      this.commands = parsePath(text);
    } catch (cause) {
      // Parser errors surface here, so an existing path has commands that could be read.
      throw new IllegalArgumentError(`Unable to parse path: ${text}`, cause);
    }
  }

  /** Makes the outline the context's path, ready to be filled, stroked or clipped with. */
  apply(context: CanvasRenderingContext2D, matrix?: Matrix3 | null, normalize = false): void {
    context.save();
    if (matrix) {
      // Multiplies onto the transform the context already has, with the values in the canvas's
      // column order.
      context.transform(matrix.m00, matrix.m10, matrix.m01, matrix.m11, matrix.m02, matrix.m12);
    }
    context.beginPath();
    if (normalize) {
      const bounds = this.getBounds();
      const scale = 1 / Math.max(bounds.getWidth(), bounds.getHeight());
      // Scaling is called first but applies last: points are moved to the centre, then shrunk.
      // With bounds of 100 to 300 and 100 to 200 the corner (100, 100) becomes (-100, -50) and
      // then (-0.5, -0.25).
      context.scale(scale, scale);
      context.translate(
        -(bounds.getLeft() + bounds.getRight()) / 2,
        -(bounds.getTop() + bounds.getBottom()) / 2,
      );
    }
    for (const command of this.commands) {
      draw(context, command);
    }
    // Brings back the caller's transform. The current path isn't part of the saved state, so the
    // outline remains, and a later stroke keeps the caller's line width.
    context.restore();
  }

  /** The exact extent of the outline, control points left out. */
  getBounds(target = new Bounds2()): Bounds2 {
    this.bounds ??= measure(this.commands);
    // Copied into the target, so a caller who changes the result doesn't alter the kept bounds.
    return this.bounds.copy(target);
  }

  equals(other: unknown): boolean {
    // Compares the text, so the same outline written with other spacing is not equal.
    return other instanceof Path && this.text === other.text;
  }

  clone(): this {
    // Sharing is enough, since nothing a caller can see of a path changes.
    return this;
  }

  toObject(): string {
    return this.text;
  }

  toString(): string {
    return this.text;
  }
}

function draw(context: CanvasRenderingContext2D, command: PathCommand): void {
  switch (command[0]) {
    case "M":
      context.moveTo(command[1], command[2]);
      break;
    case "L":
      context.lineTo(command[1], command[2]);
      break;
    case "Q":
      context.quadraticCurveTo(command[1], command[2], command[3], command[4]);
      break;
    case "C":
      context.bezierCurveTo(command[1], command[2], command[3], command[4], command[5], command[6]);
      break;
    case "A": {
      const [, x, y, rx, ry, rotation, start, end, anticlockwise] = command;
      const quarter = Math.PI / 2;
      // The arc's angles run from the positive y axis towards the positive x axis, the canvas's
      // the other way from x: 0 becomes a quarter turn, and a quarter turn becomes 0.
      context.ellipse(x, y, rx, ry, -rotation, quarter - start, quarter - end, anticlockwise);
      break;
    }
    case "Z":
      context.closePath();
  }
}

function measure(commands: readonly PathCommand[]): Bounds2 {
  const bounds = new Bounds2();
  let x = 0;
  let y = 0;
  let start: readonly [number, number] = [0, 0];
  for (const command of commands) {
    switch (command[0]) {
      case "M":
      case "L":
        [, x, y] = command;
        if (command[0] === "M") {
          start = [x, y];
        }
        break;
      case "Q": {
        // A quadratic coordinate from 0 over 30 to 60 gets the cubic control values 20 and 40.
        const [, x1, y1, x2, y2] = command;
        // The same curve as a cubic one.
        const fromX = x + ((x1 - x) * 2) / 3;
        const fromY = y + ((y1 - y) * 2) / 3;
        const toX = x2 + ((x1 - x2) * 2) / 3;
        const toY = y2 + ((y1 - y2) * 2) / 3;
        includeCurve(bounds, [x, fromX, toX, x2], [y, fromY, toY, y2]);
        [x, y] = [x2, y2];
        break;
      }
      case "C": {
        const [, x1, y1, x2, y2, x3, y3] = command;
        includeCurve(bounds, [x, x1, x2, x3], [y, y1, y2, y3]);
        [x, y] = [x3, y3];
        break;
      }
      case "A": {
        const [, ...arc] = command;
        includeArc(bounds, arc);
        // An arc is stored by its centre and angles, so the pen's new place is computed from the
        // end angle.
        ({ x, y } = pointOnArc(arc, arc[6]));
        break;
      }
      case "Z":
        // Drawing may go on after a close without a new move, and then starts here.
        [x, y] = start;
        break;
    }
    // Adds the end point of each command; the curve helpers contribute just what lies between the
    // ends.
    bounds.update(x, y);
  }
  return bounds;
}

/** One coordinate of the end points and control points of a cubic curve. */
type Curve = readonly [number, number, number, number];

function includeCurve(bounds: Bounds2, xs: Curve, ys: Curve): void {
  for (const t of [...getTurns(xs), ...getTurns(ys)]) {
    // Drops turns outside the curve, and also the infinite and NaN results of `getTurns`, as those
    // fail the comparison.
    if (t > 0 && t < 1) {
      bounds.update(getValue(xs, t), getValue(ys, t));
    }
  }
}

function getValue([a, b, c, d]: Curve, t: number): number {
  const s = 1 - t;
  return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
}

/** Where one coordinate of a cubic curve turns back: the zeros of its derivative, not a number without any. */
function getTurns([a, b, c, d]: Curve): [number, number] {
  // The three factors of the derivative divided by 3. For 0, 40, 40, 0 they are 0, -80 and 40, so
  // the root is 80, q is 80 and the turns are Infinity and 0.5, where the curve reaches 30.
  const square = d - 3 * c + 3 * b - a;
  const linear = 2 * (c - 2 * b + a);
  const constant = b - a;
  // NaN when the coordinate never turns, which makes both results NaN.
  const root = Math.sqrt(linear * linear - 4 * square * constant);
  // This form also holds when the curve is no more than quadratic.
  const q = (linear < 0 ? root - linear : -root - linear) / 2;
  // q adds two amounts of the same sign, so nearly equal numbers don't cancel out, and the second
  // result needs no division by `square`.
  return [q / square, constant / q];
}
