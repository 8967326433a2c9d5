/*
 * Turns SVG path commands into a flat list of numbers, which can then be replayed on a canvas
 * without interpreting the commands again. Each step in the list is a code followed by its
 * arguments, in absolute coordinates and canvas angles. While writing the list, the interpreter
 * tracks the current point and the control points for smooth curves, and widens the given bounds.
 * Writer and reader share nothing but the layout of the list, so a change to a step's arguments
 * has to be made on both sides.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import type { Bounds2 } from "./Bounds2";
import { getEllipse, renderEllipse } from "./ellipse";
import type { PathArc, PathCommand } from "./pathCommands";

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
 * Adds to the context's current path; beginning, filling or clipping it is left to the caller.
 * Codes and coordinates are both plain numbers that only their position tells apart, so each case
 * must consume exactly its own arguments.
 */
export function drawPathSteps(context: CanvasPath, steps: readonly number[]): void {
  let i = 0;
  while (i < steps.length) {
    switch (steps[i++]) {
      case Step.MoveTo:
        context.moveTo(steps[i++], steps[i++]);
        break;
      case Step.LineTo:
        context.lineTo(steps[i++], steps[i++]);
        break;
      case Step.BezierCurveTo:
        context.bezierCurveTo(
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
          steps[i++],
        );
        break;
      case Step.QuadraticCurveTo:
        context.quadraticCurveTo(steps[i++], steps[i++], steps[i++], steps[i++]);
        break;
      case Step.Ellipse:
        // The index is passed by value, so the eight arguments are skipped here: centre, radii,
        // rotation, two angles and direction.
        drawEllipse(context, steps, i);
        i += 8;
        break;
      case Step.ClosePath:
        context.closePath();
        break;
    }
  }
}

/** Contexts that know no ellipses get line segments. */
function drawEllipse(context: CanvasPath, steps: readonly number[], i: number): void {
  const centerX = steps[i];
  const centerY = steps[i + 1];
  const width = steps[i + 2];
  const height = steps[i + 3];
  const rotation = steps[i + 4];
  const start = steps[i + 5];
  const end = steps[i + 6];
  if (context.ellipse) {
    const isAnticlockwise = steps[i + 7] !== 0;
    context.ellipse(centerX, centerY, width, height, rotation, start, end, isAnticlockwise);
    return;
  }
  // Canvas angles count from the +x axis towards +y, those of `renderEllipse` from +y towards +x.
  // A start of 0 becomes π/2, whose sine of 1 and cosine of 0 give the same point on the +x side.
  // The direction flag is not needed, since the order of the two angles carries it.
  const angleFrom = Math.PI / 2 - start;
  const angleTo = Math.PI / 2 - end;
  const arc = { centerX, centerY, width, height, rotation: -rotation, angleFrom, angleTo };
  renderEllipse(arc, (x, y) => context.lineTo(x, y));
}

/** Turns commands into drawing steps in absolute coordinates and adds the outline to the bounds. */
export function createPathSteps(
  commands: readonly PathCommand[],
  bounds: Bounds2,
): readonly number[] {
  // An interpreter's state is not reset between paths, so each call needs a new one.
  return new PathInterpreter(bounds).interpret(commands);
}

class PathInterpreter {
  private readonly steps: number[] = [];
  /** Measured last, since most curves lie within the bounds of all end points. */
  private readonly curves: (() => void)[] = [];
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
    for (const addToBounds of this.curves) addToBounds();
    return this.steps;
  }

  private add(command: PathCommand): void {
    // Upper-case letters sort before "a", so this is true for relative types only.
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
        // The continued control point is already absolute, so it gets no `dx` or `dy`.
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

  /**
   * Also puts both continued control points on the current point, where a smooth curve finds them
   * after any other kind of command. The curve methods must therefore set theirs after this call.
   */
  private setCurrent(x: number, y: number): void {
    this.x = this.cubicX = this.quadraticX = x;
    this.y = this.cubicY = this.quadraticY = y;
  }

  /**
   * Has to run before the current point moves on, because it takes that point as the start. A move
   * with nothing drawn after it thus leaves the bounds alone.
   */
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
    // Copied now, since the closure runs after the last command, when the current point has moved
    // on.
    const { bounds, x: x0, y: y0 } = this;
    bounds.update(x, y);
    this.curves.push(() => bounds.updateBezier(x0, y0, x1, y1, x2, y2, x, y));
    this.setCurrent(x, y);
    // Mirrors the second control point in the end point: with an end of 10 and an `x2` of 8, a
    // smooth curve that follows heads for 12.
    this.cubicX = 2 * x - x2;
    this.cubicY = 2 * y - y2;
  }

  private quadraticTo(x1: number, y1: number, x: number, y: number): void {
    this.markStart();
    this.steps.push(Step.QuadraticCurveTo, x1, y1, x, y);
    const { bounds, x: x0, y: y0 } = this;
    bounds.update(x, y);
    this.curves.push(() => bounds.updateQuadraticBezier(x0, y0, x1, y1, x, y));
    this.setCurrent(x, y);
    this.quadraticX = 2 * x - x1;
    this.quadraticY = 2 * y - y1;
  }

  private arcTo(arc: PathArc, x: number, y: number): void {
    const rx = Math.abs(arc.rx);
    const ry = Math.abs(arc.ry);
    // An arc without a radius is a straight line, and `getEllipse` could not divide by an `ry` of
    // 0.
    if (rx === 0 || ry === 0) {
      this.lineTo(x, y);
      return;
    }
    // SVG gives the rotation in degrees clockwise, while `getEllipse` takes radians against the
    // clock, hence the minus sign.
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
      // Converts back to canvas angles. A clockwise arc from π/2 to 0 is stored as 0 to π/2, with
      // 0 for its direction.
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
    // After a mere move there is nothing to close, so "M5 5Z" yields just the move. `isDrawn`
    // stays set after a close, as further drawing begins at the same start.
    if (!this.isDrawn) return;
    this.steps.push(Step.ClosePath);
    this.setCurrent(this.startX, this.startY);
  }
}
