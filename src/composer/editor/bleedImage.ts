import { Path } from "@/duvane/geometry/Path";
import { createCanvasContext2D, loadImage } from "@/zirca/graphics";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import type { BleedArea } from "../model/areas/BleedArea";

/** A sample of the pattern that marks the bleed. Sizes are pixels. */
export async function createBleedImage(
  area: BleedArea,
  width: number,
  height: number,
  elliptic: boolean,
  scaleFactor: number,
): Promise<HTMLImageElement> {
  const context = createCanvasContext2D(width, height);
  const [radiusX, radiusY] = [width / 2, height / 2];
  if (elliptic) {
    context.ellipse(radiusX, radiusY, radiusX, radiusY, 0, 0, 2 * Math.PI);
    context.clip();
  }
  const path = elliptic
    ? new Path(`M${radiusX} 0a${radiusX} ${radiusY} 0 1 0 0.00001 0`)
    : new Path(0, 0, width, height);
  area
    .createShape(scaleFactor)
    .setPath(path)
    .setLineWidth(2 * scaleFactor)
    .draw(context, ImmutableAffineTransform.identity);
  return loadImage(context.canvas);
}
