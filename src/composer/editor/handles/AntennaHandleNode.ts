import { Bounds2 } from "@/duvane/geometry/Bounds2";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Direction } from "@/zirca/math/Direction";
import { Point } from "@/zirca/math/Point";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import { HandleNode } from "./HandleNode";

const EIGHTH_TURN = Math.PI / 4;

/** A handle on a stem, which in every frame picks a place where it can be seen and reached. */
export abstract class AntennaHandleNode extends HandleNode {
  /** In the element's own frame. */
  private direction: Direction | null = null;

  /** On the screen, the most wanted first. */
  protected abstract getDirections(): readonly Direction[];

  protected abstract isInsideAllowed(): boolean;

  /** `octant` counts clockwise on the screen, from north-west. */
  protected abstract getHandleCursor(octant: number): string;

  getAntennaDirection(): Direction | null {
    return this.direction;
  }

  resetAntennaDirection(): void {
    this.direction = null;
  }

  override drawOutline(context: AnyCanvasContext2D): void {
    super.drawOutline(context);
    this.drawStem(context, this.config.elementSelectionFrameOutlineWidth, 0);
  }

  override drawFrame(context: AnyCanvasContext2D): void {
    super.drawFrame(context);
    this.drawStem(context, 0, 2 * this.config.elementSelectionFrameOutlineWidth);
  }

  protected place(width: number, height: number): boolean {
    const { selectionNode: owner } = this;
    const quarterTurns = Math.round(owner.getSceneTransform().getRotation() / (2 * EIGHTH_TURN));
    const length = this.config.elementSelectionHandleAntennaLength * owner.getPixelSize();

    for (const isInside of this.isInsideAllowed() ? [false, true] : [false]) {
      for (const onScreen of this.getDirections()) {
        const direction = Direction.rotate(onScreen, -2 * quarterTurns);
        if (!owner.isUnusedAntennaDirection(direction)) continue;
        // From the far side, the same direction points into the element.
        const anchor = owner.getAnchor(isInside ? Direction.invert(direction) : direction);
        this.getTransform()
          .setTranslate(anchor.x, anchor.y)
          .rotate((Direction.toAngle(direction) - 1) * EIGHTH_TURN)
          .translate(0, -length);
        if (!this.isFree(width, height, isInside)) continue;
        this.direction = direction;
        this.setCursor(this.getHandleCursor(owner.getOctant(direction)));
        return true;
      }
    }
    return false;
  }

  private isFree(width: number, height: number, isInside: boolean): boolean {
    const { config } = this;
    const rim = config.elementSelectionFrameWidth + config.elementSelectionFrameOutlineWidth;
    const reach = (config.elementSelectionRotateHandleSize / 2 + rim) * getDevicePixelRatio();
    const toScene = this.selectionNode.getSceneTransform();
    const { x, y } = Point.ORIGIN.transform(this.getTransform()).transform(toScene);
    if (Math.abs(x) > width / 2 - reach || Math.abs(y) > height / 2 - reach) return false;

    const area = new Bounds2(x - reach, y - reach, x + reach, y + reach);
    if (isInside && this.collidesWithWarningIcon(area, toScene)) return false;
    return !this.editor
      .getBlindSpots()
      .some((spot) => spot.createBounds(width, height).collidesWith(area));
  }

  private collidesWithWarningIcon(area: Bounds2, toScene: AffineTransform): boolean {
    const icon = this.getElementNode().getWarningNode();
    if (icon === null) return false;
    // The icon keeps its size on the screen.
    const polygon = icon.getBoundsPolygon().scale(this.selectionNode.getPixelSize());
    return polygon.transform(icon.getTransform()).transform(toScene).getBounds().collidesWith(area);
  }

  private drawStem(context: AnyCanvasContext2D, growth: number, start: number): void {
    const width = this.config.elementSelectionFrameWidth + 2 * growth;
    const length = this.config.elementSelectionHandleAntennaLength - start;
    this.drawInPlace(context, () => context.rect(-width / 2, start, width, length));
  }
}
