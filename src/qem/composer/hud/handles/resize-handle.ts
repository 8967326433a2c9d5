import type { Element } from "../../../composition";
import { getGrowth } from "../anchors";
import type { Hud } from "../hud";
import { type Context, HandleOperation, HudHandle } from "./hud-handle";

const DOT = new nuvel.graphics.Path("M0 5A5 5 0 0 1 10 5A5 5 0 0 1 0 5Z");
/** By octant, from north-west. */
const CURSORS = ["nwse-resize", "ns-resize", "nesw-resize", "ew-resize"];
const OCTANT = Math.PI / 4;
const MIN_RADIUS = 4;

export class ResizeHandle extends HudHandle {
  /** The anchor is the side or corner that stays: the handle sits opposite. */
  constructor(
    hud: Hud,
    element: Element,
    readonly anchor: nuvel.Direction,
  ) {
    super(hud, element);
  }

  override getOperation(): HandleOperation {
    return HandleOperation.RESIZE;
  }

  override getCursor(): string {
    const turn = Math.round(nuvel.math.normalizeRadians(this.getElementRotation()) / OCTANT);
    return CURSORS[(nuvel.Direction.toAngle(this.anchor) + turn) % CURSORS.length];
  }

  /** Smaller on a small element, which the discs would hide. They are as easy to hit. */
  override getRadius(): number {
    const side = Math.min(this.getElementWidth(), this.getElementHeight());
    return Math.min(super.getRadius(), Math.max(MIN_RADIUS, side / 6));
  }

  getPosition(): nuvel.graphics.Vector2 {
    return this.getFramePoint(...getGrowth(this.anchor));
  }

  override contains(point: nuvel.graphics.Vector2): boolean {
    return this.isInReach(point, this.getPosition());
  }

  override drawOutline(context: Context): void {
    this.drawDiscOutline(context, this.getPosition());
  }

  override draw(context: Context, isActive: boolean): void {
    this.drawDisc(
      context,
      this.getPosition(),
      isActive,
      DOT,
      (nuvel.Direction.toAngle(this.anchor) - 1) * OCTANT,
    );
  }
}
