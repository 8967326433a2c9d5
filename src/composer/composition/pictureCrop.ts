import type { Cropping } from "@/picture/Cropping";
import { clamp, normalizeRadians } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import type { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import type { PictureElement } from "./PictureElement";

/** In pixels. */
export const SMALLEST_CROP = new Dimension(50, 50);

/** The crop before a turn, by the one after it, which may have shrunk to fit. The next turn starts from the former. */
const turnedCrops = new WeakMap<Cropping, Cropping>();

export function toPixels(element: PictureElement, cropping: Cropping): RotatedRectangle {
  const picture = element.getPictureSize();
  return cropping.toPixels(picture.getWidth(), picture.getHeight());
}

/** The cropping with a size given in pixels; its centre and rotation stay. */
function resize(element: PictureElement, cropping: Cropping, size: DimensionLike): Cropping {
  const picture = element.getPictureSize();
  return cropping.resizeTo(
    size.getWidth() / picture.getWidth(),
    size.getHeight() / picture.getHeight(),
  );
}

function fitIntoPicture(element: PictureElement, cropping: Cropping): Cropping {
  const picture = element.getPictureSize();
  return cropping.fitIntoSize(picture.getWidth(), picture.getHeight());
}

/** The stored cropping in the picture area's shape, covering this many pixels as far as they are there. */
export function getCoveringCropping(element: PictureElement, pixels: Dimension): Cropping {
  const size = element.getPictureArea().cover(pixels);
  return fitIntoPicture(element, resize(element, element.getCropping(), size));
}

/** A crop that is too small in one direction only is left alone. */
export function raiseToMinimum(element: PictureElement, cropping: Cropping): Cropping {
  const size = toPixels(element, cropping).getSize();
  const smallest = element.getMinCropSize();
  if (size.getWidth() >= smallest.getWidth() || size.getHeight() >= smallest.getHeight()) {
    return cropping;
  }
  return resize(element, cropping, size.contain(smallest));
}

export function getZoom(element: PictureElement): number {
  const min = element.getMinCropSize().getWidth();
  const range = element.getMaxCropSize().getWidth() - min;
  // A picture no larger than the smallest crop can't be zoomed; the widths then differ by rounding.
  if (range < 1e-6) return 0;
  const width = element.getEffectiveCroppingInPixels().getWidth();
  return clamp(100 - Math.round((100 * (width - min)) / range), 0, 100);
}

export function setZoom(element: PictureElement, wanted: number, start: Cropping | null): void {
  const zoom = clamp(wanted, 0, 100);
  if (zoom === element.getCropZoom() && !isOtherStart(element, start)) return;

  const cropping = start ?? element.getEffectiveCropping();
  const min = element.getMinCropSize().getWidth();
  const max = element.getMaxCropSize().getWidth();
  const width = min + ((100 - zoom) * (max - min)) / 100;
  const pixels = toPixels(element, cropping);
  const size = new Dimension(width, (width * pixels.getHeight()) / pixels.getWidth());
  element.setCropping(fitIntoPicture(element, resize(element, cropping, size)));
}

export function setRotation(element: PictureElement, angle: number, start: Cropping | null): void {
  const rotation = normalizeRadians(angle);
  if (rotation === element.getCropRotation() && !isOtherStart(element, start)) return;
  const former = turnedCrops.get(start ?? element.getCropping());
  const cropping = former ?? start ?? element.getEffectiveCropping();
  element.setCropping(cropping.rotateTo(rotation));
  turnedCrops.set(element.getCropping(), cropping);
}

function isOtherStart(element: PictureElement, start: Cropping | null): boolean {
  return start !== null && !start.equals(element.getCropping());
}

export function getBestPictureSize(element: PictureElement, printResolution: number): Dimension {
  const area = element.getPictureArea();
  // A frame's padding can leave no room for the picture at all.
  if (area.isEmpty()) return Dimension.EMPTY;
  const largest = area.contain(element.getPictureSize());
  const shown = element.getEffectiveCroppingInPixels();
  return area.scale(
    (printResolution * largest.getWidth()) / shown.getWidth(),
    (printResolution * largest.getHeight()) / shown.getHeight(),
  );
}
