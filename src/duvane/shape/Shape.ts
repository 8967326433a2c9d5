/*
 * Holds a path with its paint and line settings, and draws it on any context under a given
 * transform. Setters pass through one private method, which stores the value and tells listeners,
 * so that nodes sharing the shape can redraw. A draw sets up the path once, then fills and strokes
 * it with paints made from the styles. A style that is still loading is left out, and the draw
 * returns false so that the caller can try again.
 */
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import { Bounds2 } from "../geometry/Bounds2";
import type { Path } from "../geometry/Path";
import { createPaint, preloadStyle, type ShapeStyle } from "./CompositeShapeStyle";

/**
 * A style of null leaves out the fill or the stroke, whereas a line setting of null leaves the
 * value of the context in force.
 */
interface Values {
  path: Path | null;
  fillStyle: ShapeStyle | null;
  strokeStyle: ShapeStyle | null;
  lineWidth: number | null;
  /**
   * Kept by reference, so a change inside the array goes unnoticed. Pass a new array to have
   * listeners told.
   */
  lineDash: readonly number[] | null;
  lineDashOffset: number | null;
  /** Draw the path centred on the origin with a larger side of 1. */
  normalize: boolean;
}

/** How a path is filled and stroked. One shape may be drawn by many nodes. */
export class Shape {
  @signal readonly onChanged!: Signal<Shape>;

  private readonly values: Values;

  constructor(path: Path | null = null) {
    this.values = {
      path,
      fillStyle: null,
      strokeStyle: null,
      lineWidth: null,
      lineDash: null,
      lineDashOffset: null,
      normalize: false,
    };
  }

  getPath(): Path | null {
    return this.values.path;
  }

  setPath(path: Path | null): this {
    return this.change("path", path);
  }

  getFillStyle(): ShapeStyle | null {
    return this.values.fillStyle;
  }

  setFillStyle(style: ShapeStyle | null): this {
    return this.change("fillStyle", style);
  }

  getStrokeStyle(): ShapeStyle | null {
    return this.values.strokeStyle;
  }

  setStrokeStyle(style: ShapeStyle | null): this {
    return this.change("strokeStyle", style);
  }

  getLineWidth(): number | null {
    return this.values.lineWidth;
  }

  setLineWidth(width: number | null): this {
    return this.change("lineWidth", width);
  }

  getLineDash(): readonly number[] | null {
    return this.values.lineDash;
  }

  setLineDash(dash: readonly number[] | null): this {
    return this.change("lineDash", dash);
  }

  getLineDashOffset(): number | null {
    return this.values.lineDashOffset;
  }

  setLineDashOffset(offset: number | null): this {
    return this.change("lineDashOffset", offset);
  }

  isNormalize(): boolean {
    return this.values.normalize;
  }

  setNormalize(normalize: boolean): this {
    return this.change("normalize", normalize);
  }

  /** Of the path; lines reach further. */
  getBounds(result = new Bounds2()): Bounds2 {
    const { path, normalize } = this.values;
    return path === null ? result.reset() : path.getBounds(normalize, result);
  }

  /**
   * With `scale`, line widths, dashes and patterns are measured in the units of `transform`, else in
   * those of the context. Returns false while an image of a style is loading.
   */
  draw(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    scale = false,
    fill = true,
    stroke = true,
  ): boolean {
    const { path, normalize } = this.values;
    // A caller can switch off either half. ShapeNode uses this to draw fill and line in two passes
    // when just the fill may cast a shadow.
    const fillStyle = fill ? this.values.fillStyle : null;
    const strokeStyle = stroke ? this.values.strokeStyle : null;
    // With nothing to draw there is nothing to wait for, which counts as finished.
    if (path === null || (fillStyle === null && strokeStyle === null)) return true;

    context.save();
    context.beginPath();
    if (scale) transform.apply(context);
    // The transform must act once: either the context has it, and lines grow too, or the path
    // applies it to its own points. At a scale of 10, a line width of 1 comes out as 10 in the
    // first case and stays 1 in the second.
    path.draw(context, scale ? null : transform, normalize);
    // The fill comes first, so that the inner half of the line lies on top of it. Both results are
    // taken before they are combined, so a fill that is still loading does not keep the line from
    // being drawn.
    const isFilled = fillStyle === null || this.fill(context, fillStyle);
    const isStroked = strokeStyle === null || this.stroke(context, strokeStyle);
    context.restore();
    return isFilled && isStroked;
  }

  private fill(context: AnyCanvasContext2D, style: ShapeStyle): boolean {
    const paint = createPaint(context, style);
    // Null stands for an image that is still loading. One that has failed does not end up here and
    // so cannot keep the caller waiting for ever.
    if (paint === null) return false;
    context.fillStyle = paint;
    context.fill();
    return true;
  }

  private stroke(context: AnyCanvasContext2D, style: ShapeStyle): boolean {
    const paint = createPaint(context, style);
    if (paint === null) return false;
    const { lineWidth, lineDash, lineDashOffset } = this.values;
    if (lineDashOffset !== null) context.lineDashOffset = lineDashOffset;
    // The cast only satisfies the type, since the canvas copies the list and leaves the array as
    // it is.
    if (lineDash !== null) context.setLineDash(lineDash as number[]);
    // Without a width, or with 0, the context's own holds.
    if (lineWidth) context.lineWidth = lineWidth;
    context.strokeStyle = paint;
    context.stroke();
    return true;
  }

  /** Adds a wait for each image that is still loading. */
  preload(promises: Promise<unknown>[]): void {
    const { strokeStyle, fillStyle } = this.values;
    if (strokeStyle !== null) preloadStyle(strokeStyle, promises);
    if (fillStyle !== null) preloadStyle(fillStyle, promises);
  }

  /**
   * The key ties the value to its type. A value identical to the stored one emits nothing, and
   * otherwise it is stored before the signal, so that listeners already read the new one.
   */
  private change<Key extends keyof Values>(key: Key, value: Values[Key]): this {
    if (value !== this.values[key]) {
      this.values[key] = value;
      this.onChanged.emit(this);
    }
    return this;
  }
}
