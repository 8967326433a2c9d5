import type { Element } from "../../../composition";
import type { Hud } from "../hud";
import { hudConfig } from "../hud-config";
import {
  CORNERS,
  type Context,
  HandleOperation,
  HudHandle,
  strokeLine,
  strokeOutline,
} from "./hud-handle";

type Vector = nuvel.graphics.Vector2;

const QUARTER = Math.PI / 2;
/** Clockwise from the top. */
const SIDES = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
] as const;

abstract class TurningHandle extends HudHandle {
  /** The type counts the corners or sides clockwise, from 0 at the top (left). */
  constructor(
    hud: Hud,
    element: Element,
    protected readonly type: number,
  ) {
    super(hud, element);
  }

  override getOperation(): HandleOperation {
    return HandleOperation.ROTATE;
  }

  override getCursor(): string {
    return "grab";
  }
}

/** A curved arrow around a corner. */
export class RotateHandle extends TurningHandle {
  getPosition(): Vector {
    const [x, y] = CORNERS[this.type];
    return this.getFramePoint(x, y);
  }

  private getRadii(): [inner: number, outer: number] {
    return [
      hudConfig.getRotateHandleInnerRadius() * this.getScale(),
      hudConfig.getRotateHandleOuterRadius() * this.getScale(),
    ];
  }

  override contains(point: Vector): boolean {
    const [inner, outer] = this.getRadii();
    const slack = hudConfig.getFrameOutlineWidth() + outer - inner;
    const way = this.getPosition().sub(point);
    if (way.getLength() < inner - slack || way.getLength() > outer + slack) return false;
    const { normalizeDegrees, toDegrees } = nuvel.math;
    const degrees = normalizeDegrees(
      toDegrees(way.getAngle() + this.getElementRotation() + this.type * QUARTER),
    );
    // The quarter circle, and 20° more at each end.
    return degrees < 110 || degrees > 340;
  }

  override draw(context: Context, isActive: boolean): void {
    const [inner, outer] = this.getRadii();
    const ring = outer - inner;
    const { x, y } = this.getPosition();
    context.save();
    context.translate(x, y);
    context.rotate(this.getElementRotation() + this.type * QUARTER);
    context.beginPath();
    context.moveTo(-inner, 0);
    context.lineTo(ring / 2 - inner, 0);
    context.lineTo(-inner - ring / 2, 1.5 * ring);
    context.lineTo(-outer - ring / 2, 0);
    context.arc(0, 0, outer, 2 * QUARTER, 3 * QUARTER);
    context.lineTo(0, -outer - ring / 2);
    context.lineTo(1.5 * ring, -inner - ring / 2);
    context.lineTo(0, ring / 2 - inner);
    context.arc(0, 0, inner, 3 * QUARTER, 2 * QUARTER, true);
    context.closePath();
    context.fillStyle = isActive
      ? hudConfig.getActiveRotateHandleColor()
      : hudConfig.getRotateHandleColor();
    context.fill();
    context.strokeStyle = hudConfig.getFrameOutlineColor();
    context.lineWidth = hudConfig.getFrameOutlineWidth();
    context.stroke();
    context.restore();
  }
}

/** A disc at the end of a line, which leaves a finger room beside the resize handles. */
export class AntennaRotateHandle extends TurningHandle {
  private readonly icon = new nuvel.graphics.Path(hudConfig.getRotateHandleIcon());

  override getRadius(): number {
    return 1.25 * super.getRadius();
  }

  getPosition(type = this.type, length = hudConfig.getRotateAntennaLength()): Vector {
    const [x, y] = SIDES[type];
    return this.getFramePoint(x, y, length);
  }

  override contains(point: Vector): boolean {
    return this.isInReach(point, this.getPosition());
  }

  override drawOutline(context: Context): void {
    this.drawDiscOutline(context, this.getPosition());
    this.traceAntenna(context);
    strokeOutline(context);
  }

  override draw(context: Context, isActive: boolean): void {
    this.traceAntenna(context);
    strokeLine(context, hudConfig.getHandleColor());
    this.drawDisc(context, this.getPosition(), isActive, this.icon, this.type * QUARTER);
  }

  private traceAntenna(context: Context): void {
    context.beginPath();
    const foot = this.getPosition(this.type, 0);
    context.moveTo(foot.x, foot.y);
    const end = this.getPosition();
    context.lineTo(end.x, end.y);
  }
}
