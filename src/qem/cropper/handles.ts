import { config } from "./config";
import type { Cropper } from "./cropper";

type Context = CanvasRenderingContext2D;

const { Direction } = nuvel;

export const HandleOperation = { MOVE: "MOVE", RESIZE: "RESIZE" } as const;
export type HandleOperation = (typeof HandleOperation)[keyof typeof HandleOperation];

/** Something to take hold of. Points are CSS pixels on the picture as it is stored. */
export interface Handle {
  getHandlePosition(): nuvel.graphics.Vector2;
  getOperation(hasModifier: boolean): HandleOperation;
  getCursor(): string;
  isVisible(): boolean;
  contains(x: number, y: number, isTouch?: boolean): boolean;
  drawOutline(context: Context): void;
  draw(context: Context, isActive: boolean): void;
}

/** Paints over nothing, so that translucent colours don't mix with what lies below. */
function replace(context: Context, paint: () => void): void {
  context.globalCompositeOperation = "destination-out";
  paint();
  context.globalCompositeOperation = "source-over";
  paint();
}

export class MoveHandle implements Handle {
  constructor(private readonly cropper: Cropper) {}

  getHandlePosition(): nuvel.graphics.Vector2 {
    const { x, y } = this.cropper.getShownBox();
    return new nuvel.graphics.Vector2(x, y);
  }

  getOperation(): HandleOperation {
    return HandleOperation.MOVE;
  }

  getCursor(): string {
    return "move";
  }

  isVisible(): boolean {
    return true;
  }

  contains(x: number, y: number): boolean {
    const box = this.cropper.getShownBox();
    const reach =
      config.getFramePadding() + config.getFrameWidth() + 2 * config.getFrameOutlineWidth();
    return (
      Math.abs(x - box.x) <= box.width / 2 + reach && Math.abs(y - box.y) <= box.height / 2 + reach
    );
  }

  drawOutline(context: Context): void {
    context.strokeStyle = config.getFrameOutlineColor();
    context.lineWidth = 2 * config.getFrameOutlineWidth() + config.getFrameWidth();
    this.strokeFrame(context);
  }

  draw(context: Context): void {
    context.strokeStyle = config.getFrameColor();
    context.lineWidth = config.getFrameWidth();
    replace(context, () => this.strokeFrame(context));
  }

  private strokeFrame(context: Context): void {
    const padding = 2 * config.getFramePadding();
    const { x, y, width, height } = this.cropper.getShownBox().resizeBy(padding, padding);
    context.strokeRect(x - width / 2, y - height / 2, width, height);
  }
}

const CURSORS = ["n", "ne", "e", "se", "s", "sw", "w", "nw"];
/** An upright arrow with two heads. */
const ICON = new nuvel.graphics.Path("M5 0 9 5H6V9H9L5 14 1 9H4V5H1Z");

/** Sits opposite its anchor, the side or corner that stays in place. */
export class ResizeHandle implements Handle {
  constructor(
    private readonly cropper: Cropper,
    private readonly anchor: nuvel.Direction,
  ) {}

  getAnchor(): nuvel.Direction {
    return this.anchor;
  }

  getHandlePosition(): nuvel.graphics.Vector2 {
    const { x, y, width, height } = this.cropper.getShownBox();
    const getSign = (forward: number, backward: number) =>
      Math.sign(this.anchor & forward) - Math.sign(this.anchor & backward);
    return new nuvel.graphics.Vector2(
      x + getSign(Direction.WEST, Direction.EAST) * (width / 2 + config.getFramePadding()),
      y + getSign(Direction.NORTH, Direction.SOUTH) * (height / 2 + config.getFramePadding()),
    );
  }

  getOperation(): HandleOperation {
    return HandleOperation.RESIZE;
  }

  getCursor(): string {
    const octant = Direction.toAngle(this.anchor) - 1 + 2 * this.cropper.getQuarterTurns();
    return `${CURSORS[(octant + 8) % 8]}-resize`;
  }

  isVisible(): boolean {
    if (Direction.isCorner(this.anchor)) return true;
    if (this.cropper.isAspectRatioLock()) return false;
    const { width, height } = this.cropper.getShownBox();
    const room = Direction.isVertical(this.anchor) ? width : height;
    return room > 2 * config.getCornerHandleRadius() + 2 * config.getEdgeHandleRadius();
  }

  private getRadius(): number {
    const isCorner = Direction.isCorner(this.anchor);
    return isCorner ? config.getCornerHandleRadius() : config.getEdgeHandleRadius();
  }

  contains(x: number, y: number, isTouch = false): boolean {
    const distance = this.getHandlePosition().translate(-x, -y).getLength();
    return distance <= (isTouch ? config.getTouchRadius() : this.getRadius());
  }

  drawOutline(context: Context): void {
    context.fillStyle = config.getFrameOutlineColor();
    this.fillDisc(context, this.getRadius() + config.getFrameOutlineWidth());
  }

  draw(context: Context, isActive: boolean): void {
    const radius = this.getRadius();
    context.fillStyle = isActive ? config.getActiveHandleColor() : config.getHandleColor();
    replace(context, () => this.fillDisc(context, radius));
    const { x, y } = this.getHandlePosition();
    const angle = ((Direction.toAngle(this.anchor) - 1) * Math.PI) / 4;
    const matrix = new nuvel.graphics.Matrix3().translate(x, y).rotate(angle);
    ICON.apply(context, matrix.scale((2 * radius) / 1.5), true);
    context.fillStyle = isActive ? config.getActiveIconColor() : config.getIconColor();
    context.fill();
  }

  private fillDisc(context: Context, radius: number): void {
    const { x, y } = this.getHandlePosition();
    context.beginPath();
    context.arc(x, y, radius, 0, 2 * Math.PI);
    context.fill();
  }
}
