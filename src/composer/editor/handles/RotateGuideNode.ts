import { easings } from "@/duvane/scene/easings";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { normalizeDegrees, toDegrees, toRadians } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../../rendering/ComposerConfig";
import { GuideNode, stroke } from "./GuideNode";

/** In degrees: the steps of the scale, and of turning while the pointer is inside it. */
export const ROTATION_STEP = 5;
/** In degrees to each side of the pointer. */
const SCALE_REACH = 30;
/** In CSS pixels. */
const TICK_LENGTH = 10;

/** A scale at the radius where the pointer went down, and a triangle on the pointer's side of it. */
export class RotateGuideNode extends GuideNode {
  private snapped = false;

  /** The radius is in millimetres. The angles are in the element's frame, from its y axis. */
  constructor(
    element: PageElement,
    config: ComposerConfig,
    private readonly radius: number,
    private readonly pointerAngle: number,
    private readonly handleAngle: number,
  ) {
    super(element, config);
    this.setCursor("crosshair");
  }

  /** Whether the pointer is inside the scale. */
  setSnapped(snapped: boolean): void {
    if (snapped === this.snapped) return;
    this.snapped = snapped;
    this.invalidate();
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    super.draw(context, transform);
    const pixel = getDevicePixelRatio() / transform.getScaleX();
    const rotation = transform.getRotation();
    context.save();
    transform.apply(context);
    context.rotate(-rotation);
    this.drawScale(context, Math.PI / 2 + rotation - this.pointerAngle, pixel);
    context.rotate(Math.PI / 2 + rotation - this.handleAngle);
    this.drawTriangle(context, pixel);
    context.restore();
  }

  protected getLabel(): string {
    const degrees = normalizeDegrees(Math.round(toDegrees(this.element.getRotation())));
    return `${degrees > 180 ? degrees - 360 : degrees}°`;
  }

  protected override traceCenter(context: AnyCanvasContext2D, size: number): void {
    context.arc(0, 0, 0.8 * size, -Math.PI / 2, 0);
    context.moveTo(0, -size);
    context.lineTo(0, size / 5);
    context.moveTo(-size / 5, 0);
    context.lineTo(size, 0);
  }

  private drawScale(context: AnyCanvasContext2D, middle: number, pixel: number): void {
    const { config, radius } = this;
    const degrees = toDegrees(middle);
    const inner = radius - TICK_LENGTH * pixel;
    context.lineCap = "round";
    // All outlines first, or those of the ticks would cut the arc.
    for (const [color, width] of [
      [config.guideOutlineColor, config.guideOutlineWidth],
      [config.guideColor, config.guideLineWidth],
    ] as const) {
      context.beginPath();
      context.arc(0, 0, radius, middle - toRadians(SCALE_REACH), middle + toRadians(SCALE_REACH));
      stroke(context, color, width * pixel);
      for (let step = -5; step <= 5; step++) {
        const tick = ROTATION_STEP * (Math.round(degrees / ROTATION_STEP) + step);
        context.save();
        context.globalAlpha *= easings.easeOutSine(1 - Math.abs(tick - degrees) / SCALE_REACH);
        context.rotate(toRadians(tick));
        context.beginPath();
        context.moveTo(radius, 0);
        context.lineTo(inner, 0);
        stroke(context, color, width * pixel);
        context.restore();
      }
    }
  }

  private drawTriangle(context: AnyCanvasContext2D, pixel: number): void {
    const { config, snapped } = this;
    const halfWidth = 5 * config.guideLineWidth * pixel;
    const gap = snapped ? -config.guideOutlineWidth - TICK_LENGTH : config.guideOutlineWidth;
    const tip = this.radius + gap * pixel;
    const base = tip + (snapped ? -3 : 3) * halfWidth;
    context.beginPath();
    context.moveTo(tip, 0);
    context.lineTo(base, -halfWidth);
    context.lineTo(base, halfWidth);
    context.closePath();
    stroke(context, config.guideOutlineColor, (config.guideOutlineWidth / 2) * pixel);
    context.fillStyle = config.guideColor.toCSS();
    context.fill();
  }
}
