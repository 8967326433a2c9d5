import { type Element, TextElement } from "../../../composition";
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

/** The frame around an element. Where the element is fixed, it moves the picture inside. */
export class MoveHandle extends HudHandle {
  constructor(
    hud: Hud,
    element: Element,
    private readonly isMoveAllowed: boolean,
    private readonly isContentMoveAllowed: boolean,
  ) {
    super(hud, element);
  }

  override getOperation(): HandleOperation {
    return this.isMoveAllowed ? HandleOperation.MOVE : HandleOperation.MOVE_CONTENT;
  }

  override getCursor(): string {
    return this.isMoveAllowed ? "move" : "grab";
  }

  override contains(point: nuvel.graphics.Vector2): boolean {
    const margin =
      hudConfig.getFramePadding() +
      hudConfig.getFrameWidth() +
      2 * hudConfig.getFrameOutlineWidth();
    return this.isWithin(point, 1, margin);
  }

  /** The middle of the element, which other handles must leave to it however small it is. */
  hasInCore(point: nuvel.graphics.Vector2): boolean {
    // A text is taken by its words. They begin 2 pixels below its upper edge, which is left to the grip.
    const upperShare =
      this.element instanceof TextElement ? Math.max(0.5, 1 - 4 / this.getElementHeight()) : 0.5;
    return this.isWithin(point, 0.5, 0, upperShare);
  }

  private isWithin(
    point: nuvel.graphics.Vector2,
    share: number,
    margin: number,
    upperShare = share,
  ): boolean {
    if (!this.isMoveAllowed && !this.isContentMoveAllowed) return false;
    const { x, y } = this.getFramePoint(0, 0).sub(point).rotate(-this.getElementRotation());
    return (
      Math.abs(x) <= (share * this.getElementWidth()) / 2 + margin &&
      Math.abs(y) < ((y > 0 ? upperShare : share) * this.getElementHeight()) / 2 + margin
    );
  }

  override drawOutline(context: Context): void {
    this.trace(context);
    strokeOutline(context);
  }

  override draw(context: Context): void {
    this.trace(context);
    strokeLine(context, hudConfig.getFrameColor());
  }

  private trace(context: Context): void {
    context.beginPath();
    for (const [x, y] of CORNERS) {
      const corner = this.getFramePoint(x, y);
      context.lineTo(corner.x, corner.y);
    }
    context.closePath();
  }
}
