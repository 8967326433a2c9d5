import { IllegalArgumentError } from "@/nuvel/core/errors";
import { Dimension, Insets, Rectangle } from "@/nuvel/core/geometry";
import { uiWindow } from "@/nuvel/ui/page";

/** Where a popup of these bounds lies in the window, in CSS pixels. */
export function getWindowArea(bounds: Rectangle | Dimension | Insets): Rectangle {
  const [width, height] = [uiWindow.getWidth(), uiWindow.getHeight()];
  if (bounds instanceof Rectangle) return bounds;
  if (bounds instanceof Dimension) {
    const left = Math.floor((width - bounds.getWidth()) / 2);
    const top = Math.floor((height - bounds.getHeight()) / 2);
    return new Rectangle(left, top, bounds.getWidth(), bounds.getHeight());
  }
  if (bounds instanceof Insets) {
    return new Rectangle(
      bounds.getLeft(),
      bounds.getTop(),
      width - bounds.getHorizontal(),
      height - bounds.getVertical(),
    );
  }
  throw new IllegalArgumentError("Illegal argument.");
}
