import type { Element } from "../../../composition";
import type { Hud } from "../hud";
import { hudConfig } from "../hud-config";

export type Context = CanvasRenderingContext2D;
type Vector = nuvel.graphics.Vector2;

export const HandleOperation = {
  MOVE: "MOVE",
  MOVE_CONTENT: "MOVE_CONTENT",
  RESIZE: "RESIZE",
  ROTATE: "ROTATE",
} as const;
export type HandleOperation = keyof typeof HandleOperation;

const RADIUS = 7;
/** How near a pointer has to come to a round handle, at least. */
const REACH = { mouse: 10, touch: 22 };

/** A grip on a selected element, in pixels of the overlay. */
export abstract class HudHandle {
  private readonly scratch = new nuvel.graphics.Vector2();

  constructor(
    protected readonly hud: Hud,
    readonly element: Element,
  ) {}

  abstract getOperation(hasModifier: boolean): HandleOperation;

  abstract getCursor(): string;

  abstract contains(point: Vector): boolean;

  abstract draw(context: Context, isActive: boolean): void;

  /** Drawn for all handles before any of them. */
  drawOutline(_context: Context): void {}

  /** The element's centre. */
  getElementPosition(target = new nuvel.graphics.Vector2()): Vector {
    const { element } = this;
    const editor = this.hud.getEditor();
    const viewPage = editor.findViewPageOf(element);
    if (!viewPage) return target.set(element.getX(), element.getY());
    return target.set(
      editor.mapX(element.getX() + viewPage.getX()),
      editor.mapY(element.getY() + viewPage.getY()),
    );
  }

  getElementWidth(): number {
    return this.element.getWidth() * this.hud.getEditor().getZoom();
  }

  getElementHeight(): number {
    return this.element.getHeight() * this.hud.getEditor().getZoom();
  }

  getElementRotation(): number {
    return this.element.getRotation();
  }

  isTouchMode(): boolean {
    return this.hud.isTouchMode();
  }

  protected getScale(): number {
    return this.isTouchMode() ? hudConfig.getTouchHandleZoom() : 1;
  }

  getRadius(): number {
    return RADIUS * this.getScale();
  }

  /** A point of the frame: −1, 0 and 1 stand for its two sides and its middle. Valid until the next call. */
  protected getFramePoint(x: number, y: number, outward = 0): Vector {
    const { x: centreX, y: centreY } = this.getElementPosition(this.scratch);
    const distance = hudConfig.getFramePadding() + outward;
    return this.scratch
      .set(
        x * (this.getElementWidth() / 2 + distance),
        y * (this.getElementHeight() / 2 + distance),
      )
      .rotate(this.getElementRotation())
      .translate(centreX, centreY);
  }

  protected isInReach(point: Vector, position: Vector): boolean {
    const reach = Math.max(this.getRadius(), this.isTouchMode() ? REACH.touch : REACH.mouse);
    return Math.hypot(point.x - position.x, point.y - position.y) <= reach;
  }

  protected drawDiscOutline(context: Context, position: Vector): void {
    traceDisc(context, position, this.getRadius() + hudConfig.getFrameOutlineWidth());
    context.fillStyle = hudConfig.getFrameOutlineColor();
    context.fill();
  }

  protected drawDisc(
    context: Context,
    position: Vector,
    isActive: boolean,
    icon: nuvel.graphics.Path,
    turn: number,
  ): void {
    traceDisc(context, position, this.getRadius());
    context.fillStyle = isActive ? hudConfig.getActiveHandleColor() : hudConfig.getHandleColor();
    paintOver(context, "fill");
    const size = (2 * this.getRadius()) / 1.5;
    context.save();
    context.translate(position.x, position.y);
    context.rotate(this.getElementRotation() + turn);
    context.scale(size, size);
    icon.apply(context, null, true);
    context.fillStyle = hudConfig.getHandleIconColor();
    context.fill();
    context.restore();
  }
}

export function traceDisc(context: Context, { x, y }: Vector, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
}

/** Erases first, so that nothing shows through a translucent colour. */
export function paintOver(context: Context, paint: "fill" | "stroke"): void {
  // A context reports opaque colours in hexadecimal.
  const isOpaque = String(paint === "fill" ? context.fillStyle : context.strokeStyle).startsWith(
    "#",
  );
  if (!isOpaque) {
    context.globalCompositeOperation = "destination-out";
    context[paint]();
    context.globalCompositeOperation = "source-over";
  }
  context[paint]();
}

/** Strokes the path as the light line that lies under frames and antennas. */
export function strokeOutline(context: Context): void {
  context.strokeStyle = hudConfig.getFrameOutlineColor();
  context.lineWidth = 2 * hudConfig.getFrameOutlineWidth() + hudConfig.getFrameWidth();
  context.stroke();
}

export function strokeLine(context: Context, color: string): void {
  context.strokeStyle = color;
  context.lineWidth = hudConfig.getFrameWidth();
  paintOver(context, "stroke");
}

/** Of the frame, clockwise from top left. */
export const CORNERS = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const;
