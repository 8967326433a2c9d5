import type { Path } from "@/duvane/geometry/Path";
import { Shape } from "@/duvane/shape/Shape";
import { AbstractRGBColor, Color, RGBAColor, RGBColor } from "@/zirca/Color";
import { IllegalStateError } from "@/zirca/errors";
import { createCanvas } from "@/zirca/graphics";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { ViewArea } from "./ViewArea";

const WHITE = new RGBColor(1, 1, 1);
const BLACK = new RGBColor(0, 0, 0);

/** Marks the margin that is cut off after printing. Colours are CSS texts. */
export class BleedArea extends ViewArea {
  constructor(
    targetArea: Rectangle,
    private readonly path: Path,
    private readonly fillColor: string | null = null,
    private readonly strokeColor: string | null = null,
    private readonly hachures: number | null = null,
    ...args: [rotation?: number, mirrorX?: boolean, mirrorY?: boolean, clipping?: Path | null]
  ) {
    super(targetArea, ...args);
  }

  /** The outer edge, then the trimmed pages wound the other way. */
  getPath(): Path {
    return this.path;
  }

  getFillColor(): string | null {
    return this.fillColor;
  }

  getStrokeColor(): string | null {
    return this.strokeColor;
  }

  /** The side of a tile of the hatching, in pixels. */
  getHachures(): number | null {
    return this.hachures;
  }

  createShape(scaleFactor = 1): Shape {
    return new Shape(this.path)
      .setFillStyle(this.createHatching(scaleFactor) ?? this.fillColor)
      .setStrokeStyle(this.strokeColor);
  }

  /** White or black, whichever reads better on the marked margin. */
  getBleedOverlayIconColor(): string {
    const fill = this.fillColor === null ? WHITE : Color.fromString(this.fillColor);
    const hatch = this.strokeColor === null ? BLACK : Color.fromString(this.strokeColor);
    let ground = fill instanceof RGBColor ? fill : WHITE;
    if (fill instanceof RGBAColor) ground = fill.toRGB(WHITE);
    if (hatch instanceof AbstractRGBColor && this.hachures) {
      ground = ground.blend(hatch, 1 / this.hachures);
    }
    const mean = (ground.getRed() + ground.getGreen() + ground.getBlue()) / 3;
    return (mean * mean < 0.5 ? WHITE : BLACK).toCSS();
  }

  private createHatching(scaleFactor: number): CanvasPattern | null {
    const { fillColor, strokeColor, hachures } = this;
    if (strokeColor === null || hachures === null || hachures <= 0) return null;
    // A canvas without pixels makes no pattern.
    const side = Math.max(1, hachures * scaleFactor);
    const context = createCanvas(side, side).getContext("2d");
    if (context === null) throw new IllegalStateError("No 2D rendering context");
    if (fillColor !== null) {
      context.fillStyle = fillColor;
      context.fillRect(0, 0, side, side);
    }
    context.strokeStyle = strokeColor;
    context.lineWidth = scaleFactor;
    context.lineCap = "square";
    context.moveTo(0, side / 2);
    context.lineTo(side / 2, 0);
    context.moveTo(side / 2, side);
    context.lineTo(side, side / 2);
    context.stroke();
    return context.createPattern(context.canvas, "repeat");
  }
}
