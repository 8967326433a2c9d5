import { Layer } from "@/duvane/scene/Layer";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { Color } from "@/zirca/Color";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../../rendering/ComposerConfig";

/**
 * The help lines of a running gesture, around the centre of an element. It covers the whole scene,
 * so that its cursor holds wherever the pointer goes.
 */
export abstract class GuideNode extends SizedNode {
  constructor(
    protected readonly element: PageElement,
    protected readonly config: ComposerConfig,
  ) {
    super(Number.MAX_SAFE_INTEGER);
    this.setLayers(Layer.GUIDE);
  }

  protected abstract getLabel(): string;

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    this.drawSnapPoints(context, transform);
    if (this.config.guideLabels) this.drawCenterText(context, transform, this.getLabel());
  }

  /** Adds the mark of the centre to the path; `size` is in millimetres. */
  protected traceCenter(context: AnyCanvasContext2D, size: number): void {
    context.moveTo(-size / 2, 0);
    context.lineTo(size / 2, 0);
    context.moveTo(0, -size / 2);
    context.lineTo(0, size / 2);
  }

  /** Strokes the path on its outline. `pixel` is a CSS pixel in the context's units. */
  protected strokeGuide(context: AnyCanvasContext2D, pixel: number): void {
    const { config } = this;
    context.lineCap = "round";
    context.lineJoin = "round";
    stroke(context, config.guideOutlineColor, config.guideOutlineWidth * pixel);
    stroke(context, config.guideColor, config.guideLineWidth * pixel);
  }

  private drawSnapPoints(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const pixel = getDevicePixelRatio() / transform.getScaleX();
    const size = this.config.guideSnapPointSize * pixel;
    context.save();
    transform.apply(context);
    context.beginPath();
    this.traceCenter(context, size);
    for (const across of [-1, 1]) {
      for (const down of [-1, 1]) {
        const x = (across * this.element.getWidth()) / 2;
        const y = (down * this.element.getHeight()) / 2;
        context.moveTo(x - across * size, y);
        context.lineTo(x, y);
        context.lineTo(x, y - down * size);
      }
    }
    this.strokeGuide(context, pixel);
    context.restore();
  }

  private drawCenterText(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    text: string,
  ): void {
    const { config } = this;
    const ratio = getDevicePixelRatio();
    const baseline = config.guideFontSize + config.guideSnapPointSize + 2;
    context.save();
    context.translate(transform.dx, transform.dy);
    context.scale(ratio, ratio);
    context.font = `${config.guideFontSize}px sans-serif`;
    context.textAlign = "center";
    if (config.guideOutlineWidth !== 0) {
      context.strokeStyle = config.guideOutlineColor.toCSS();
      context.lineWidth = config.guideOutlineWidth;
      context.lineCap = "butt";
      context.lineJoin = "round";
      context.strokeText(text, 0, baseline);
    }
    context.fillStyle = config.guideColor.toCSS();
    context.fillText(text, 0, baseline);
    context.restore();
  }
}

/** A canvas ignores a width of 0, and would stroke with the one before. */
export function stroke(context: AnyCanvasContext2D, color: Color, width: number): void {
  if (width === 0) return;
  context.strokeStyle = color.toCSS();
  context.lineWidth = width;
  context.stroke();
}
